import { inScope } from "./crdtErrors.ts";
import type {
  CrdtNode,
  CrdtOperation,
  NodeOf,
  SiteOperation,
  Structures,
  StructureType,
} from "./types.ts";

// An operation may come before what it changes. It waits in the node and is tried again with every
// further operation, until it is so old that what it needs was deleted.
const expiredCount = 120;

export interface MergeTarget<O = CrdtOperation> {
  readonly data: unknown;
  readonly crdt: CrdtNode | null | undefined;
  readonly parent: SiteOperation;
  readonly op: O;
}

export interface Merged<N = CrdtNode> {
  readonly data: unknown;
  readonly crdt: N | undefined;
}

/** A field was to be replaced as a whole, but something newer stands there. */
export interface LatePut {
  readonly record: { readonly [key: string]: unknown };
  readonly key: string;
  readonly value: unknown;
  /** The site that made what stands there. */
  readonly winner: number;
}

export interface MsContext {
  readonly curLamport: number;
  readonly onLatePut?: ((put: LatePut) => void) | undefined;
  /** Merges what is nested. */
  readonly merge: <T extends CrdtNode>(target: MergeTarget) => Merged<T>;
}

export type StructureMs<T extends StructureType> = (
  target: MergeTarget<Structures[T]["operation"]>,
  context: MsContext,
) => Merged<NodeOf<T>>;

export interface MsRun<T extends StructureType, D> {
  readonly data: D;
  readonly content: Structures[T]["content"] | undefined;
  readonly parent: SiteOperation;
  readonly op: Structures[T]["operation"];
}

/** How the operations of one kind of structure are put together and cleaned. */
export interface OperationHandler<O> {
  /** Those of the earlier one come first. */
  join(earlier: O, later: O): O;
  /** Without what is too old and what is empty; nothing if nothing is left. */
  prune(op: O, isExpired: IsExpired): O | undefined;
}

export type IsExpired = (lamport: number) => boolean;

/** Nothing expires while a change is detected. */
const never: IsExpired = () => false;

/** What all mergers do around their own work. */
export function structureMs<T extends StructureType, D>(
  type: T,
  handler: OperationHandler<Structures[T]["operation"]>,
  run: (
    target: MsRun<T, D>,
    context: MsContext,
  ) => {
    readonly content: Structures[T]["content"];
    readonly data: D;
    /** What could not be done yet. */
    readonly buffer?: Structures[T]["operation"] | undefined;
  },
): StructureMs<T> {
  return ({ data, crdt, parent, op }, context) => {
    const node = crdt as NodeOf<T> | null | undefined;
    if (!handler.prune(op, never)) return { data, crdt: node ?? undefined };
    const waiting = node?.[2];
    const scope = {
      kind: "strategy",
      name: type,
      existingCrdt: !!node,
      bufferedOperations: (waiting as { ops?: unknown[] } | null | undefined)?.ops?.length,
    } as const;
    return inScope(scope, () => {
      const result = run(
        {
          data: data as D,
          content: node?.[1],
          parent,
          op: waiting ? handler.join(waiting, op) : op,
        },
        context,
      );
      const rest =
        result.buffer &&
        handler.prune(result.buffer, (lamport) => lamport < context.curLamport - expiredCount);
      if (rest) console.warn("operations wait for what they change", rest);
      const merged: NodeOf<T> = rest ? [type, result.content, rest] : [type, result.content];
      return { data: result.data, crdt: merged };
    });
  };
}
