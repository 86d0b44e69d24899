import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { LineModel } from "../../model/records/types.ts";
import type { PlaceholderCandidates } from "./LazyEditArea.tsx";
import { lazyLineRules } from "./lazyLineRules.ts";

type ClientRect = Pick<DOMRect, "top" | "bottom">;

/** How far beside the window lines are drawn, so that slow scrolling shows no placeholder. */
const viewDelta = appEnvironment.retrieveOptimizerDelta();

export function isNearWindow({ top, bottom }: ClientRect, windowHeight: number): boolean {
  return bottom > -viewDelta && top < windowHeight + viewDelta;
}

/** What a refresh has to do for an area as a whole; nothing when it is as it should be. */
export function lazyAreaVisibility(
  rect: ClientRect,
  windowHeight: number,
  candidates: PlaceholderCandidates,
  lines: readonly LineModel[],
): "full-visible" | "partial-visible" | "invisible" | undefined {
  const allDrawn = candidates ? "full-visible" : undefined;
  if (lazyLineRules.shouldAlwaysShown(lines)) return allDrawn;
  if (!isNearWindow(rect, windowHeight)) return candidates === "all" ? undefined : "invisible";
  const isWithin = rect.top > -viewDelta && rect.bottom < windowHeight + viewDelta;
  return isWithin && lines.length <= 2 ? allDrawn : "partial-visible";
}
