/*
 * Gives a record its first field versions, and joins and prunes the operations that change
 * records.
 */
import { isSharedField } from "./mapKinds.ts";
import type { OperationHandler } from "./StructureMs.ts";
import type { CrdtField, MapKind, MapOperation, SiteOperation } from "./types.ts";

/** The versions of the fields that a record was made with. */
export function initialFields(
  data: object,
  kind: MapKind,
  [lamport, siteId]: SiteOperation,
): CrdtField[] {
  return Object.keys(data)
    .filter((key) => isSharedField(kind, key))
    .map((key) => ({ pos: [lamport, key, siteId] }));
}

export const mapOperations: OperationHandler<MapOperation> = {
  join: (earlier, later) => ({ ...earlier, ops: [...earlier.ops, ...later.ops] }),
  prune(op, isExpired) {
    // Expiry goes by the time in `ca`; once no change is left, the whole operation gives way to
    // undefined.
    const ops = op.ops.filter(({ ca }) => !isExpired(ca[0]));
    return ops.length > 0 ? { ...op, ops } : undefined;
  },
};
