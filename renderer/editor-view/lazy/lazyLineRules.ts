import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { findNumberedParts } from "../../model/numbering/numberedParts.ts";
import type { LineModel } from "../../model/records/types.ts";
import type { ViewElement } from "../types.ts";

export const lazyLineRules = {
  /** Lines that cost less than the placeholder that would stand for them, and those with a footnote or
   * an anchor, which references lead to. */
  shouldAlwaysShownOn1Line(line: LineModel): boolean {
    const [block] = line.blocks;
    if (!block) return true;
    const isShort = line.blocks.length === 1 && block.type === undefined && block.text.length < 4;
    return isShort || findNumberedParts(line).length > 0;
  },

  shouldAlwaysShown(lines: readonly LineModel[]): boolean {
    const [line] = lines;
    return lines.length === 1 && !!line && lazyLineRules.shouldAlwaysShownOn1Line(line);
  },

  /** While lines are swapped the page paints after the 1st, 2nd, 4th, 6th, 9th ..., so that the
   * first ones show early and the many behind them don't wait for each other. */
  shouldDelayToShowProgress(count: number): boolean {
    if (count <= 2) return true;
    if (count <= 6) return count % 2 === 0;
    if (count <= 12) return count % 3 === 0;
    return count % (count <= 20 ? 5 : 7) === 0;
  },

  /** Lets the page paint and take input. */
  delay: (): Promise<void> =>
    new Promise((resolve) => setTimeout(resolve, appEnvironment.getDelayToShowProgress())),

  /** Placeholders have no view and keep the size they have. */
  tryRunStoreCacheSizeOnHtmlLine(element: HTMLElement): void {
    const view = (element as ViewElement<{ storeCacheSize?(): void }>).componentInstance;
    view?.storeCacheSize?.();
  },
};
