import type { IsExpired, Merged, MsContext, OperationHandler } from "./StructureMs.ts";
import type { CrdtNode, CrdtOperation, Maybe, SiteOperation } from "./types.ts";

// Some structures consist of others, and so do their operations: `{ type, elements, others }`.

/** Nothing if all parts are absent. */
export function unlessEmpty<O extends { readonly type: string }>(op: O): O | undefined {
  return Object.entries(op).some(([key, part]) => key !== "type" && part) ? op : undefined;
}

export function joinPart<O>(
  { join }: OperationHandler<O>,
  earlier: Maybe<O>,
  later: Maybe<O>,
): Maybe<O> {
  return earlier && later ? join(earlier, later) : (later ?? earlier);
}

export function prunePart<O>(
  { prune }: OperationHandler<O>,
  op: Maybe<O>,
  isExpired: IsExpired,
): Maybe<O> {
  return op && prune(op, isExpired);
}

/** A part without an operation stays as it is. */
export function mergePart<N extends CrdtNode>(
  data: unknown,
  crdt: Maybe<N>,
  parent: SiteOperation,
  op: Maybe<CrdtOperation>,
  { merge }: MsContext,
): Merged<N> {
  return op ? merge<N>({ data, crdt, parent, op }) : { data, crdt: crdt ?? undefined };
}
