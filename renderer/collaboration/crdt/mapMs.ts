/*
 * Applies a record's operation field by field and gives back the new data, the field versions and
 * what must wait. Each change goes to `mergeField`, which puts a value, hands a nested operation
 * to the context's `merge`, or answers that the change is outdated or too early. The record and
 * its list of versions are copied first, so keys are set and deleted on the copies. Changes that
 * came too early return in `buffer`, inside the same operation.
 */
import { fieldScope, inScope } from "./crdtErrors.ts";
import { compareSiteOperation, siteOperationOfField } from "./crdtIdentifiers.ts";
import type { Fields } from "./mapDs.ts";
import { initialFields, mapOperations } from "./mapFields.ts";
import { isSharedField } from "./mapKinds.ts";
import { type MsContext, structureMs } from "./StructureMs.ts";
import type { CrdtField, FieldOperation, MapKind, SiteOperation } from "./types.ts";

const elementMapKind: MapKind = 6;

/** Merges changes of a record. The latest put of a field wins. */
export const mapMs = structureMs<"map", Fields | null | undefined>(
  "map",
  mapOperations,
  (target, context) => {
    const { op, parent } = target;
    const data = { ...target.data };
    const content = [...(target.content ?? initialFields(data, op.mk, parent))];
    const waiting: FieldOperation[] = [];
    // What waits for a put must find it, also when both come in one operation.
    const puts = op.ops.filter(({ type }) => type === "fip");
    const updates = op.ops.filter(({ type }) => type !== "fip");
    for (const operation of [...puts, ...updates]) {
      const key = operation.type === "awf" ? operation.key : operation.pos[1];
      if (!isSharedField(op.mk, key)) continue;
      const index = content.findIndex(({ pos }) => pos[1] === key);
      const result = inScope(fieldScope(key), () =>
        mergeField(operation, data[key], content[index], parent, context),
      );
      if (result === "ignored") {
        const winner = content[index]?.pos[2];
        if (operation.type === "fip" && winner !== undefined) {
          // A put that lost is still reported, with the site whose version stands in its place.
          context.onLatePut?.({ record: data, key, value: operation.vl, winner });
        }
        continue;
      }
      if (result === "op-buffered") {
        console.warn("operation add to buffer", operation);
        waiting.push(operation);
        continue;
      }
      content[index < 0 ? content.length : index] = result.field;
      // A falsy element loses its key, but its version stays in `content`, so an older put that
      // arrives later is still ignored.
      if (op.mk === elementMapKind && !result.value) delete data[key];
      else data[key] = result.value;
    }
    return { data, content, buffer: { ...op, ops: waiting } };
  },
);

function mergeField(
  operation: FieldOperation,
  value: unknown,
  field: CrdtField | undefined,
  parent: SiteOperation,
  { merge }: MsContext,
): { field: CrdtField; value: unknown } | "ignored" | "op-buffered" {
  if (operation.type === "awf") {
    // An `awf` names no version, so it applies to whatever stands there, or to its default `dvl`
    // if the value is falsy.
    const { key, dvl, vl: op } = operation;
    const pos = field?.pos ?? [parent[0], key, parent[1]];
    const merged = merge({ data: value || dvl, crdt: field?.vl, parent, op });
    return { field: { pos, vl: merged.crdt }, value: merged.data };
  }
  const { pos } = operation;
  const version = siteOperationOfField(pos);
  const age = field && compareSiteOperation(siteOperationOfField(field.pos), version);
  if (operation.type === "fip") {
    // The same put again would undo what was changed inside since.
    return age !== undefined && age >= 0 ? "ignored" : { field: { pos }, value: operation.vl };
  }
  // An update belongs to one exact put. If the field stands at time 5, an update for the put of
  // time 7 waits, and one for the put of time 3 is ignored.
  if (age === undefined || age < 0) return "op-buffered";
  if (age > 0 || !value) return "ignored";
  const merged = merge({ data: value, crdt: field?.vl, parent: version, op: operation.vl });
  return { field: { pos, vl: merged.crdt }, value: merged.data };
}
