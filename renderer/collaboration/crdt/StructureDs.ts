import type { CrdtCommon } from "./CrdtCommon.ts";
import type {
  CrdtNode,
  CrdtOperation,
  NodeOf,
  SiteOperation,
  Structures,
  StructureType,
} from "./types.ts";

/** A value before and after an edit, with what is known of it. */
export interface Change<D = unknown> {
  readonly data: D;
  readonly next: D;
  readonly crdt: CrdtNode | null | undefined;
  /** Where the value stands; the places of what it was made with are counted from there. */
  readonly parent: SiteOperation;
}

export interface DsContext {
  readonly common: CrdtCommon;
  /** What comes back by an undo or redo is marked. */
  readonly undoRedo: boolean;
  /** The user made the change, so words may have been replaced. */
  readonly isTyped?: boolean | undefined;
}

/** The node after the change and, unless nothing shared has changed, what others are to do. */
interface Detected<N, O> {
  readonly crdt: N | undefined;
  readonly op: O | undefined;
}

/** Finds out what an edit has changed in a value. */
export type AnyDs = (change: Change, context: DsContext) => Detected<CrdtNode, CrdtOperation>;

export type StructureDs<T extends StructureType> = (
  change: Change,
  context: DsContext,
) => Detected<NodeOf<T>, Structures[T]["operation"]>;

export interface DsRun<T extends StructureType, D> {
  readonly data: D;
  readonly next: D;
  /** Absent while nobody has changed the value. */
  readonly content: Structures[T]["content"] | undefined;
  readonly parent: SiteOperation;
}

/** What all detectors do around their own work: the same object is never looked into. */
export function structureDs<T extends StructureType, D>(
  type: T,
  run: (
    change: DsRun<T, D>,
    context: DsContext,
  ) => {
    readonly content: Structures[T]["content"];
    readonly op: Structures[T]["operation"] | undefined;
  },
): StructureDs<T> {
  return ({ data, next, crdt, parent }, context) => {
    const node = crdt as NodeOf<T> | null | undefined;
    if (data === next) return { crdt: node ?? undefined, op: undefined };
    const change = { data: data as D, next: next as D, content: node?.[1], parent };
    const { content, op } = run(change, context);
    return { crdt: node?.[2] ? [type, content, node[2]] : [type, content], op };
  };
}
