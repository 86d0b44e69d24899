import { CrdtError } from "./crdtErrors.ts";
import { siteOperationOfField } from "./crdtIdentifiers.ts";
import { initialFields } from "./mapFields.ts";
import { isSharedField } from "./mapKinds.ts";
import { type AnyDs, type DsContext, type StructureDs, structureDs } from "./StructureDs.ts";
import type { CrdtField, FieldOperation, MapKind, SiteOperation } from "./types.ts";

export type Fields = { readonly [key: string]: unknown };

interface FieldChange {
  readonly key: string;
  readonly value: unknown;
  readonly next: unknown;
  readonly field: CrdtField | undefined;
  readonly parent: SiteOperation;
}

/** How the change of a field travels. */
export type FieldDs = (
  change: FieldChange,
  context: DsContext,
) => { readonly field: CrdtField; readonly op: FieldOperation | undefined };

/** Detects changes of a record, field by field. */
export function mapDs(kind: MapKind, fieldDs: (key: string) => FieldDs): StructureDs<"map"> {
  return structureDs<"map", Fields | null | undefined>("map", (change, context) => {
    const data = change.data ?? {};
    const next = change.next ?? {};
    const content = [...(change.content ?? initialFields(data, kind, change.parent))];
    const ops: FieldOperation[] = [];
    for (const key of new Set([...Object.keys(next), ...Object.keys(data)])) {
      if (!isSharedField(kind, key) || data[key] === next[key]) continue;
      if (isAbsent(data[key]) && isAbsent(next[key])) continue;
      const index = content.findIndex(({ pos }) => pos[1] === key);
      if (index < 0 && !isAbsent(data[key])) {
        throw new CrdtError("field-merging", `missing field '${key}'`);
      }
      const { field, op } = fieldDs(key)(
        { key, value: data[key], next: next[key], field: content[index], parent: change.parent },
        context,
      );
      content[index < 0 ? content.length : index] = field;
      if (op) ops.push(op);
    }
    return { content, op: ops.length > 0 ? { type: "mu", mk: kind, ops } : undefined };
  });
}

/** The field is replaced as a whole. */
export const alwaysNewField: FieldDs = ({ key, next }, { common }) => {
  const pos = common.newFieldPosition(key);
  const ca = common.currentSiteOperationInfo;
  return { field: { pos }, op: { type: "fip", pos, vl: next, ca } };
};

/** The field comes and goes as a whole; while it is there, others change its inside. */
export function causalField(ds: AnyDs): FieldDs {
  return (change, context) => {
    const { value, next, field } = change;
    if (!value || !next) return alwaysNewField(change, context);
    if (!field)
      throw new CrdtError("missing-crdt-field", "prev field has value, it must have crdt");
    const { pos, vl } = field;
    const detected = ds(
      { data: value, next, crdt: vl, parent: siteOperationOfField(pos) },
      context,
    );
    const ca = context.common.currentSiteOperationInfo;
    return {
      field: { pos, vl: detected.crdt },
      op: detected.op && { type: "csfu", pos, vl: detected.op, ca },
    };
  };
}

/** Counts as always there, so that two sites that both make it add to one record or list. */
export function alwaysObjectField(ds: AnyDs, dvl: object): FieldDs {
  return ({ key, value, next, field, parent }, context) => {
    const detected = ds(
      { data: value || dvl, next: next || dvl, crdt: field?.vl, parent },
      context,
    );
    const ca = context.common.currentSiteOperationInfo;
    return {
      field: { pos: field?.pos ?? [parent[0], key, parent[1]], vl: detected.crdt },
      op: detected.op && { type: "awf", key, dvl, vl: detected.op, ca },
    };
  };
}

const isAbsent = (value: unknown): boolean => value === undefined || value === null;
