import { PartReader } from "./PartReader.ts";
import { prKit } from "./prKit.ts";
import type { DumpNode, PrNode } from "./types.ts";

/** Reads arrays of any number of dimensions as matrices of matrices. */
export class NDimArrayReader extends PartReader {
  convert({ args = [] }: DumpNode): PrNode {
    const [items, dimensions] = this.main.m(args).map(prKit.extractIfVarList);
    const elements = items ?? [];
    const shape = (dimensions ?? []).map((size) => prKit.extractIntegerValue(size) ?? 0);
    const [rows, columns] = shape;
    if (rows === undefined) return elements[0] ?? prKit.empty();
    // A row that is a table of its own is told from a plain list by a frame.
    if (shape.length === 2 && rows === 1) {
      return prKit.matrix([this.toMatrix(elements, 1, columns as number, [])], 1, 1, "[");
    }
    const even = shape.length % 2 ? [1, ...shape] : shape;
    return this.toMatrix(elements, even[0] as number, even[1] as number, even.slice(2));
  }

  toMatrix(
    elements: readonly PrNode[],
    rows: number,
    columns: number,
    [nextRows = 1, nextColumns = 1, ...rest]: readonly number[],
  ): PrNode {
    const size = Math.floor(elements.length / (rows * columns));
    if (!(size > 1)) return prKit.matrix(elements, rows, columns, "[");
    const groups = Array.from({ length: rows * columns }, (_, index) =>
      this.toMatrix(elements.slice(index * size, (index + 1) * size), nextRows, nextColumns, rest),
    );
    return prKit.matrix(groups, rows, columns, "[");
  }
}
