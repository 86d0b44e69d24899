import type { ContainerModel } from "../editor-view/ContainerModel.ts";
import type { InputShortcut } from "../editor-view/types.ts";
import type { EditResult } from "../model/types.ts";
import type { KeyPress } from "./keyCommandMapper.ts";
import { insertLinesWithMarker } from "./mtTemplateController.ts";

/** The part of the shortcut matcher that knows keys; a matcher of typed text only has none. */
export interface HotkeyMatcher {
  matchHotkey?(event: KeyPress, first: HotkeyMatch | undefined): HotkeyMatch | undefined;
}

export type HotkeyMatch =
  { readonly type: "first-matched" } | { readonly type: "matched"; readonly data: InputShortcut };

interface HotkeyRequest {
  readonly e: KeyPress;
  readonly containerModel: ContainerModel;
  readonly matcher: HotkeyMatcher | undefined;
}

/** Inserts what the user has put on keys of their own, each of one or two steps. */
export class UserHotkeyMatcher {
  private storedFirstHotkeyMatch: HotkeyMatch | undefined;

  /** Nothing when the key belongs to no hotkey, or to one without content for this place. */
  handle({
    e,
    containerModel,
    matcher,
  }: HotkeyRequest):
    | { readonly type: "first-matched" }
    | { readonly type: "matched"; readonly visitResult: EditResult | undefined }
    | undefined {
    const match = matcher?.matchHotkey?.(e, this.storedFirstHotkeyMatch);
    this.storedFirstHotkeyMatch = match?.type === "first-matched" ? match : undefined;
    if (match?.type !== "matched") return match;
    const { textModeLine, mathModeLine } = match.data;
    const line = containerModel.isTextModeSelected() ? textModeLine : mathModeLine;
    if (!line) return undefined;
    return { type: "matched", visitResult: insertLinesWithMarker([line], containerModel) };
  }
}
