import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  EditResult,
  HotkeyEvent,
  HotkeyMatch,
  ShortcutMatcher,
} from "../../model/records/types.ts";
import { hotkeys } from "../../ui/menus/hotkeys.ts";
import { insertLinesWithMarker } from "./mtTemplateController.ts";
import { proofEnds } from "./proofEnds.ts";

interface HotkeyRequest {
  readonly e: HotkeyEvent;
  readonly containerModel: ContainerModel;
  readonly matcher: ShortcutMatcher | undefined;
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
    // Between its two steps the modifiers may be let go and pressed again.
    if (hotkeys.detect(e).modifierOnly) return undefined;
    const match = matcher?.matchHotkey?.(e, this.storedFirstHotkeyMatch);
    this.storedFirstHotkeyMatch = match?.type === "first-matched" ? match : undefined;
    if (match?.type !== "matched") return match;
    const { textModeLine, mathModeLine } = match.data;
    const isMath = placeRules.placeKind(containerModel) === "math";
    const line = isMath ? mathModeLine : textModeLine;
    if (!line) return undefined;
    const place = proofEnds.findPlace(containerModel, [line]);
    return { type: "matched", visitResult: insertLinesWithMarker([line], place) };
  }
}
