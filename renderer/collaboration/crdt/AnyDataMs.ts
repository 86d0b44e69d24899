import { blocksMs } from "./blocksMs.ts";
import { CrdtOperationTypeError } from "./crdtErrors.ts";
import { entityListMs } from "./entityListMs.ts";
import { longDivisionElementsMs } from "./longDivisionElements.ts";
import { mapMs } from "./mapMs.ts";
import type { Merged, MergeTarget, MsContext } from "./StructureMs.ts";
import { swapableEntityListMs } from "./swapableEntityListMs.ts";
import { tabularMs } from "./tabularMs.ts";
import { tempElementsMs } from "./tempElements.ts";
import { toggleElementsMs } from "./toggleElements.ts";
import type { CrdtOperation, StructureType } from "./types.ts";

type Merge = (target: MergeTarget<never>, context: MsContext) => Merged;

const mergers: Readonly<Record<CrdtOperation["type"], readonly [StructureType, Merge]>> = {
  mu: ["map", mapMs],
  elu: ["enl", entityListMs],
  selu: ["swel", swapableEntityListMs],
  temu: ["tem", tempElementsMs],
  toemu: ["togem", toggleElementsMs],
  lde: ["lde", longDivisionElementsMs],
  tabu: ["tab", tabularMs],
  blocks: ["blocks", blocksMs],
};

/** Merges an operation of any kind: it tells itself what it is for. */
export function createMerge(
  curLamport: number,
  onLatePut?: MsContext["onLatePut"],
): MsContext["merge"] {
  const merge = (target: MergeTarget): Merged => {
    const { op, crdt } = target;
    const known = Object.hasOwn(mergers, op.type) ? mergers[op.type] : undefined;
    if (!known || (crdt && crdt[0] !== known[0])) {
      throw new CrdtOperationTypeError(op.type, crdt?.[0] ?? "unknown");
    }
    return known[1](target as MergeTarget<never>, context);
  };
  const context: MsContext = { curLamport, onLatePut, merge: merge as MsContext["merge"] };
  return context.merge;
}
