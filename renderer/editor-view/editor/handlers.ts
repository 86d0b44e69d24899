// The handlers of an editor: one object per feature, made with the editor. Their classes stand on
// higher floors, which register them at start (`registerEditorHandlers`). A feature that is not there
// simply has no handler.
import type { KeyboardEvent } from "react";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import type { DelayRenderHandler } from "../lazy/delayRenderHandler.tsx";
import type { CursorContext, ElementRectCache, KeyHandledResult } from "../types.ts";
import type { MathEditor } from "./MathEditor.tsx";

/** One state of a document, as the undo history keeps it. */
export interface HistoryEntry {
  readonly mainModel: EditorModel;
  readonly mainSelected?: CursorRoute | undefined;
  readonly extendedMainSelected?: CursorRoute | undefined;
}

export interface CaretFlags {
  readonly insideDiagram: boolean;
  readonly isTextModeSelected: boolean;
  readonly isCursorControlled: boolean;
  readonly insideCodeSection: boolean;
  readonly insideCodeSectionDarkTheme: boolean;
  readonly cursorContext: CursorContext;
  readonly domElementRectCache?: ElementRectCache | undefined;
}

/** The caret's box in the editor's own pixels. */
export interface DrawnCaret {
  readonly left: number;
  readonly top: number;
  readonly cursorHeight: number;
}

/** Copied content: for other programs, and as the editor pastes it back. */
export interface ClipboardPayload {
  readonly text: string;
  readonly json: string;
}

/** A misspelt word with its place in the document. */
export interface SpellingSuggestions {
  readonly word: string;
  readonly suggestions?: readonly string[] | undefined;
  readonly selected: CursorRoute;
  readonly extendedSelected: CursorRoute;
}

/** A key as it was pressed, for who acts on it later. */
export type KeyPress = Pick<KeyboardEvent, "key" | "keyCode" | "shiftKey">;

/**
 * All handlers by name. Each floor adds those that it registers; `delayRenderHandler` is the
 * editor's own.
 */
export interface AllEditorHandlers {
  delayRenderHandler: DelayRenderHandler;
}

export type HandledResults = KeyHandledResult | readonly KeyHandledResult[] | null | undefined;

export type EditorHandlers = Partial<AllEditorHandlers>;

export type HandlerFactories = {
  [K in keyof AllEditorHandlers]?: (editor: MathEditor) => AllEditorHandlers[K] | undefined;
};

/** The handlers of a floor, each with how it is made for an editor. */
export type FloorHandlers = Readonly<Record<string, (editor: MathEditor) => object | undefined>>;

/** What a floor's factories make: its part of `AllEditorHandlers`. */
export type HandlersOf<Factories extends FloorHandlers> = {
  [K in keyof Factories]: NonNullable<ReturnType<Factories[K]>>;
};

const factories: HandlerFactories = {};

/** Called once by each higher floor when the page starts, before the first editor mounts. */
export function registerEditorHandlers(added: HandlerFactories): void {
  Object.assign(factories, added);
}

export function createEditorHandlers(editor: MathEditor): EditorHandlers {
  return Object.fromEntries(
    Object.entries(factories).map(([name, create]) => [name, create(editor)]),
  );
}
