// The handlers of an editor: one object per feature, made with the editor. Their classes stand on
// higher floors, which register them at start (`registerEditorHandlers`). A feature that is not there
// simply has no handler.
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import type { DelayRenderHandler } from "../lazy/delayRenderHandler.tsx";
import type { KeyHandledResult } from "../types.ts";
import { EditorHandler } from "./EditorHandler.ts";
import type { MathEditor } from "./MathEditor.tsx";

/** One state of a document, as the undo history keeps it. */
export interface HistoryEntry {
  readonly mainModel: EditorModel;
  readonly mainSelected?: CursorRoute | undefined;
  readonly extendedMainSelected?: CursorRoute | undefined;
}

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

/** The controller is none: it knows no editor. */
export function listFeatures(handlers: EditorHandlers): readonly EditorHandler[] {
  return Object.values<unknown>(handlers).filter((handler) => handler instanceof EditorHandler);
}
