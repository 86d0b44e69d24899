import type { MathEditor } from "../../editor-view/MathEditor.tsx";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import type { Block } from "../../model/types.ts";

export type FindMode = "plain-text" | "math-mode";
/** Blocks are of mathematics. */
export type FindInput = string | readonly Block[];

export interface FoundInfo {
  readonly result: { readonly total: number };
  /** Of the match that the user is at, from 0. */
  readonly index?: number | undefined;
}

/** What the search of an editor offers; the mode of a replacement is that of the last search. */
export interface FindOperations {
  find(search: FindInput, mode: FindMode): FoundInfo;
  findNext(): number | undefined;
  findPrevious(): number | undefined;
  requestReplace(replacement: FindInput, mode: FindMode): void;
  requestReplaceAll(replacement: FindInput, mode: FindMode): void;
  closeFindSession(): void;
}

interface FindReplaceHandler extends Omit<FindOperations, "find"> {
  find(search: FindInput, mode: FindMode, zoom: DocZoomContainer): FoundInfo;
}

/** Nothing while the editor can't search. */
export function findOperations(editor: MathEditor | null): FindOperations | undefined {
  const handler = editor?.handlers.findReplaceHandler as Partial<FindReplaceHandler> | undefined;
  if (!editor || !handler?.find) return undefined;
  const whole = handler as FindReplaceHandler;
  return {
    find: (search, mode) => whole.find(search, mode, editor.getDocZoomContainer()),
    findNext: () => whole.findNext(),
    findPrevious: () => whole.findPrevious(),
    requestReplace: (replacement, mode) => whole.requestReplace(replacement, mode),
    requestReplaceAll: (replacement, mode) => whole.requestReplaceAll(replacement, mode),
    closeFindSession: () => whole.closeFindSession(),
  };
}
