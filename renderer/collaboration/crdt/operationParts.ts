import type { IsExpired, Merged, MsContext, OperationHandler } from "./StructureMs.ts";
import type { CrdtNode, CrdtOperation, SiteOperation } from "./types.ts";

// Some structures consist of others, and so do their operations: `{ type, elements, others }`.

/** Nothing if all parts are absent. */
export function unlessEmpty<O extends { readonly type: string }>(op: O): O | undefined {
  return Object.entries(op).some(([key, part]) => key !== "type" && part) ? op : undefined;
}

export function joinPart<O>(
  { join }: OperationHandler<O>,
  earlier: O | undefined,
  later: O | undefined,
): O | undefined {
  return earlier && later ? join(earlier, later) : (later ?? earlier);
}

export function prunePart<O>(
  { prune }: OperationHandler<O>,
  op: O | undefined,
  isExpired: IsExpired,
): O | undefined {
  return op && prune(op, isExpired);
}

/** A part without an operation stays as it is. */
export function mergePart<N extends CrdtNode>(
  data: unknown,
  crdt: N | null | undefined,
  parent: SiteOperation,
  op: CrdtOperation | undefined,
  { merge }: MsContext,
): Merged<N> {
  return op ? merge<N>({ data, crdt, parent, op }) : { data, crdt: crdt ?? undefined };
}
