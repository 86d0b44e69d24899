/*
 * Builds a tensor from its head, its indices and the values given to them. Each index becomes a
 * script with a height, neighbours of equal height are merged, and every script that remains is
 * written on a base of its own. Only the first sits on the head; the others sit on empty bases,
 * which keeps the order of indices visible when heights alternate.
 */
import { PartReader } from "./PartReader.ts";
import { prKit } from "./prKit.ts";
import type { DumpNode, PrNode } from "./types.ts";

/** Indices that stand side by side at the same height. */
interface Script {
  readonly isUp: boolean;
  readonly contents: readonly PrNode[];
}

/** Reads tensors: upper and lower indices stand one behind the other, in their order. */
export class TensorReader extends PartReader {
  tensor({ args: [head, indices, values] = [] }: DumpNode): PrNode {
    const base = this.main.c(head as DumpNode);
    const read = this.main.m(values?.args ?? []);
    // Values belong to indices by position; an integer 1 turns the index i into the equation i=1,
    // other values are ignored.
    const scripts = (indices?.args ?? []).map((index, position) =>
      this.convertIndex(index, read[position]),
    );
    if (scripts.length === 0) return base;
    // One integer value is enough to put commas into all scripts of the tensor, as equations would
    // run together without them.
    const separator = read.some(prKit.isIntType) ? "," : undefined;
    // Upper i, upper j and lower k give two parts: the head with ij above, then an empty base with
    // k below.
    const written = mergeIdx(scripts).map((script, position) =>
      writeScript(position === 0 ? base : prKit.empty(), script, separator),
    );
    return prKit.bin(written, "empty", { precedentValue: 1000, nativeType: "Tensor" });
  }

  tensorIndex(index: DumpNode): PrNode {
    return writeScript(prKit.empty(), this.convertIndex(index));
  }

  private convertIndex({ args = [], isUp = false }: DumpNode, value?: PrNode): Script {
    const symbol = this.main.c(args[0] as DumpNode);
    return { isUp, contents: [prKit.isIntType(value) ? prKit.rel("==", symbol, value) : symbol] };
  }
}

function mergeIdx(scripts: readonly Script[]): readonly Script[] {
  const merged: Script[] = [];
  for (const script of scripts) {
    const last = merged.at(-1);
    if (last?.isUp === script.isUp) {
      merged[merged.length - 1] = { ...last, contents: [...last.contents, ...script.contents] };
    } else merged.push(script);
  }
  return merged;
}

function writeScript(base: PrNode, { contents, isUp }: Script, separator?: string): PrNode {
  const [only] = contents;
  const content = contents.length === 1 && only ? only : prKit.varList(contents, { separator });
  return isUp ? prKit.pow(base, content) : prKit.index(base, content);
}
