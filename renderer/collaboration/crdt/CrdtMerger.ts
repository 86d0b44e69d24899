import type { CursorRoute } from "../../model/records/types.ts";
import { createMerge } from "./AnyDataMs.ts";
import type { ColSession } from "./ColSession.ts";
import { type CrdtCommon, defaultSiteOperation } from "./CrdtCommon.ts";
import { cursorReposition } from "./cursorReposition.ts";
import type { MsContext } from "./StructureMs.ts";
import type {
  CrdtCursor,
  MapNode,
  MapOperation,
  Maybe,
  MergedDocument,
  RootOperations,
} from "./types.ts";

type StoredCursor = CrdtCursor | null | undefined;

/** Applies changes of others to the session's document. It stores nothing. */
export class CrdtMerger {
  readonly #session: ColSession;
  readonly #common: CrdtCommon;
  readonly #onLatePut: MsContext["onLatePut"];

  constructor(session: ColSession, common: CrdtCommon, onLatePut?: MsContext["onLatePut"]) {
    this.#session = session;
    this.#common = common;
    this.#onLatePut = onLatePut;
  }

  applyChange({ editor, pageSettings, theoremInfo }: RootOperations): MergedDocument {
    const crdt = this.#session.getCrdt() ?? {};
    const merge = createMerge(this.#common.lamport, this.#onLatePut);
    const apply = <T>(data: T, node: Maybe<MapNode>, op: Maybe<MapOperation>) => {
      if (!op) return { data: "unchanged", crdt: node } as const;
      const merged = merge<MapNode>({ data, crdt: node, parent: defaultSiteOperation, op });
      return { data: merged.data as T, crdt: merged.crdt };
    };
    const root = apply(this.#session.getEditor(), crdt.editor, editor);
    const settings = apply(this.#session.getPageSettings(), crdt.pageSettings, pageSettings);
    const theorems = apply(this.#session.getTheoremInfo(), crdt.theoremInfo, theoremInfo);
    return {
      editor: root.data,
      pageSettings: settings.data,
      theoremInfo: theorems.data,
      crdtEditor: { editor: root.crdt, pageSettings: settings.crdt, theoremInfo: theorems.crdt },
    };
  }

  /** Where a participant's caret stands in the session's document now. */
  applyRemoteCursorChange(cursor: StoredCursor): CursorRoute | undefined {
    return cursorReposition.toCursorSelected(cursor, this.#session.getDocument());
  }
}
