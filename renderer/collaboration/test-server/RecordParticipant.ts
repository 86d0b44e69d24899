/*
 * Joins a real session handler to an editor that consists of plain fields, so that tests can write
 * and look at the result without a page. The session's events store the document and status here
 * or are passed to the bridge as requests. The bridge answers with a model or a controller, which
 * go back to the session. Changes from others arrive through the editor's update method and
 * replace the same fields that `write` and `edit` set.
 */
import { stateOf } from "../../model/edit/editorFixture.ts";
import type {
  CursorRoute,
  EditingContext,
  EditorModel,
  EditResult,
} from "../../model/records/types.ts";
import type { ColEditor } from "../BufferedMathType.ts";
import { ColResponseHandler, type SessionEvent } from "../ColResponseHandler.ts";
import { MtStateHandler } from "../MtStateHandler.ts";
import type { SessionStatus } from "../sessionTypes.ts";

/** Somebody with a session and an editor that is a record only, for tests outside a page. */
export class RecordParticipant {
  model: EditorModel | undefined;
  selected: CursorRoute = { lineIndex: 0, charIndex: 0 };
  hidden = false;
  status: SessionStatus = { type: "ok" };
  isClosed = false;
  /**
   * Field initializers run before the constructor's body, so `session` doesn't exist yet when the
   * bridge is made. The callback relies on being called later.
   */
  readonly bridge = new MtStateHandler(500, (event) => {
    if (event.type === "provide-model") this.session.setMtModel(event.model);
    else if (event.type === "provide-col-controller") {
      this.session.setColController(event.controller);
    } else this.session.requestReloadPage(String(event.error), event.error);
  });
  readonly session: ColResponseHandler;

  constructor() {
    const ticket = { token: "t", docUniqId: "d" };
    this.session = new ColResponseHandler("ws://service", ticket, (event) => this.#handle(event));
  }

  /**
   * Lines "ab" and "c" read as "ab|c"; undefined until a document has arrived.
   */
  get text(): string | undefined {
    return this.model?.lines.map(({ blocks }) => blocks.map(({ text }) => text).join("")).join("|");
  }

  /**
   * Meant for a document of one line, because the result has one line with one block. Writing "X"
   * at 1 into "abc" gives "aXbc" with the caret at 2.
   */
  write(text: string, index: number): void {
    const before = this.text ?? "";
    const line = this.model?.lines[0];
    const [block] = line?.blocks ?? [];
    if (!this.model || !line || !block) throw new Error("Nothing to write in");
    const changed = { ...block, text: before.slice(0, index) + text + before.slice(index) };
    this.model = { ...this.model, lines: [{ ...line, blocks: [changed as typeof block] }] };
    this.selected = { lineIndex: 0, charIndex: index + text.length };
  }

  /** As with a key: what `run` makes of the editor's state. */
  edit(run: (state: EditingContext) => EditResult | object | undefined): void {
    if (!this.model) throw new Error("Nothing to write in");
    const result = run(stateOf(this.model, this.selected));
    // A result without a new model changes neither text nor caret.
    if (!result || !("editorModel" in result)) return;
    this.model = result.editorModel;
    this.selected = result.editorSelected;
  }

  leave(): void {
    this.session.endSession();
    this.bridge.end();
  }

  /**
   * The methods read the participant's fields at each call, so the bridge sees what a test has
   * written since.
   */
  readonly #editor: ColEditor = {
    getModel: () => this.model as EditorModel,
    getSafeSelected: () => this.selected,
    getSafeExtendedSelected: () => undefined,
    isColBusy: () => false,
    isHidden: () => this.hidden,
    // A part missing from the update keeps its present value; other parts, such as page settings,
    // are ignored.
    colIncrementUpdate: ({ model, selection }) => {
      this.model = model ?? this.model;
      this.selected = selection?.selected ?? this.selected;
    },
  };

  #handle(event: SessionEvent): void {
    switch (event.type) {
      case "data-state-received":
        // Stored before the editor is handed over, so that `getModel` has a document to give.
        this.model = event.data.model;
        this.bridge.setMathType(this.#editor);
        break;
      case "require-current-model":
        this.bridge.request("model-request");
        break;
      case "require-col-controller":
        this.bridge.request("col-controller-request");
        break;
      case "require-raw-model-json":
        this.session.setRawModelJson({ status: "empty" });
        break;
      case "session-status-change":
        this.status = event.sessionStatus;
        break;
      case "connection-state-change":
        // Follows the latest state, so a later connection state other than closed sets it back to
        // false.
        this.isClosed = event.state.type === "close-state";
    }
  }
}
