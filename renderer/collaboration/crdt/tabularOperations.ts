/*
 * Joins successive operations on a table into one and removes expired changes from them. The lists
 * of the grid are handled here, while the other fields and the elements beside the cells go
 * through the operations for maps. Joining only strings the lists together and leaves it to the
 * merge to decide which change wins. Cleaning is shared with the detector, so neither it nor
 * pruning returns an operation without content.
 */
import { mapOperations } from "./mapFields.ts";
import { joinPart, prunePart } from "./operationParts.ts";
import type { IsExpired, OperationHandler } from "./StructureMs.ts";
import type { CellsOperation, Maybe, TabularOperation } from "./types.ts";

export const tabularOperations: OperationHandler<TabularOperation> = {
  join: (earlier, later) => ({
    type: "tabu",
    tk: later.tk ?? earlier.tk,
    cEl: joinCells(earlier.cEl, later.cEl),
    oth: joinPart(mapOperations, earlier.oth, later.oth),
    nEl: joinPart(mapOperations, earlier.nEl, later.nEl),
  }),
  prune: ({ tk, cEl, oth, nEl }, isExpired) =>
    cleanTabularOperation({
      type: "tabu",
      tk,
      cEl: cEl && pruneCells(cEl, isExpired),
      oth: prunePart(mapOperations, oth, isExpired),
      nEl: prunePart(mapOperations, nEl, isExpired),
    }),
};

/** Without empty lists; nothing if nothing is left. */
export function cleanTabularOperation(op: TabularOperation): TabularOperation | undefined {
  // Empty rows with one changed cell leave only the list of cells; if every list is empty, cEl
  // itself becomes undefined.
  const lists = Object.entries(op.cEl ?? {}).filter(([, list]) => list?.length);
  const cEl = lists.length > 0 ? (Object.fromEntries(lists) as CellsOperation) : undefined;
  return cEl || op.oth || op.nEl ? { ...op, cEl } : undefined;
}

function joinCells(
  earlier: Maybe<CellsOperation>,
  later: Maybe<CellsOperation>,
): Maybe<CellsOperation> {
  if (!earlier || !later) return later ?? earlier;
  // Earlier changes stay in front, because the merge lets the later of two size puts with equal
  // versions win.
  return {
    rows: [...(earlier.rows ?? []), ...(later.rows ?? [])],
    cols: [...(earlier.cols ?? []), ...(later.cols ?? [])],
    cells: [...(earlier.cells ?? []), ...(later.cells ?? [])],
    rHs: [...(earlier.rHs ?? []), ...(later.rHs ?? [])],
    cWs: [...(earlier.cWs ?? []), ...(later.cWs ?? [])],
  };
}

function pruneCells(
  { rows, cols, cells, rHs, cWs }: CellsOperation,
  isExpired: IsExpired,
): CellsOperation {
  // The version of the change counts before the position. A deletion made at 90 of a row inserted
  // at 3 is judged by 90; only inserts, which have no ca, are judged by their position.
  const isFresh = (each: { pos?: readonly [number, ...unknown[]]; ca?: readonly number[] }) =>
    !isExpired((each.ca ?? each.pos)?.[0] as number);
  return {
    rows: rows?.filter(isFresh),
    cols: cols?.filter(isFresh),
    cells: cells?.filter(isFresh),
    rHs: rHs?.filter(isFresh),
    cWs: cWs?.filter(isFresh),
  };
}
