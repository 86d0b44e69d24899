import { cursorPositionResolver } from "../../editor-view/caret/cursorPositionResolver.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { ColCommand, RemoteCursor, SelectionRoutes } from "../types.ts";
import type { ColSession } from "./ColSession.ts";
import { cursorReposition, type PlacedDocument } from "./cursorReposition.ts";
import type { FollowedText } from "./followText.ts";
import type { MergedDocument } from "./types.ts";

type Route = CursorRoute | null | undefined;

/** Gathers what the merges of a tick mean for the editor, so that it changes once. */
export class TickCommandsBuilder {
  readonly #session: ColSession;
  readonly #siteId: number;
  #before: PlacedDocument;
  readonly #given: SelectionRoutes;
  /** Where it stands in `#before`. */
  #selection: SelectionRoutes;
  readonly #cursors = new Map<number, RemoteCursor>();
  readonly #changed = { editor: false, pageSettings: false, theoremInfo: false };

  /** To be made before the merges. */
  constructor(session: ColSession, selection: SelectionRoutes, siteId: number) {
    this.#session = session;
    this.#before = session.getDocument();
    this.#given = selection;
    this.#selection = selection;
    this.#siteId = siteId;
  }

  merge({ editor, pageSettings, theoremInfo }: MergedDocument): void {
    this.#changed.editor ||= editor !== "unchanged";
    this.#changed.pageSettings ||= pageSettings !== "unchanged";
    this.#changed.theoremInfo ||= theoremInfo !== "unchanged";
  }

  /** To be called as soon as text has moved, with the document before. */
  moveCarets(before: PlacedDocument, { moveCaret }: FollowedText): void {
    const after = this.#session.getDocument();
    const move = (route: Route) => {
      const at = this.#reposition(route, before);
      const place = cursorReposition.reposition(at, before, after, this.#siteId);
      return at && place && moveCaret(at, place, this.#siteId);
    };
    const { selected, extendedSelected } = this.#selection;
    this.#selection = { selected: move(selected), extendedSelected: move(extendedSelected) };
    this.#before = after;
  }

  cursor(cursor: RemoteCursor): void {
    this.#cursors.set(cursor.siteId, cursor);
  }

  build(): ColCommand[] {
    const commands: ColCommand[] = [];
    const session = this.#session;
    if (this.#changed.editor) {
      const selection = this.#moveSelection();
      const model = session.getEditor();
      commands.push({ type: "set-model", model, ...(selection && { selection }) });
    }
    if (this.#changed.pageSettings) {
      commands.push({ type: "set-page-settings", pageSettings: session.getPageSettings() });
    }
    if (this.#changed.theoremInfo) {
      commands.push({ type: "set-theorem-info", theorem: session.getTheoremInfo() });
    }
    if (this.#cursors.size > 0) {
      commands.push({ type: "set-remote-cursors", cursors: [...this.#cursors.values()] });
    }
    return commands;
  }

  #reposition(route: Route, after: PlacedDocument): CursorRoute | undefined {
    return cursorReposition.reposition(route, this.#before, after, this.#siteId);
  }

  /** Nothing if it stays where it is. */
  #moveSelection(): SelectionRoutes | undefined {
    const after = this.#session.getDocument();
    const move = (name: keyof SelectionRoutes) => this.#reposition(this.#selection[name], after);
    const moved = { selected: move("selected"), extendedSelected: move("extendedSelected") };
    const { selected, extendedSelected } = this.#given;
    const isSame =
      isSameSelection(moved.selected, selected ?? undefined) &&
      isSameSelection(moved.extendedSelected, extendedSelected ?? undefined);
    return isSame ? undefined : moved;
  }
}

function isSameSelection(a: CursorRoute | undefined, b: CursorRoute | undefined): boolean {
  const [cells, others] = [a, b].map((route) => route && modelQueries.findLeafSelected(route).keys);
  return cursorPositionResolver.isSelectedDeepEqual(a, b) && String(cells) === String(others);
}
