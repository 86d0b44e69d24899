import type { LineModel } from "../../model/records/types.ts";
import { isNearWindow } from "./lazyAreaVisibility.ts";
import { lazyLineRules } from "./lazyLineRules.ts";
import { nearestFirstOrder } from "./nearestFirstOrder.ts";

/** One refresh of an area; the refresher counts on over all areas, and may cancel. */
export interface RefreshParams {
  readonly rect?: Pick<DOMRect, "top" | "bottom"> | undefined;
  almostLineProcessingCount: number;
  readonly noDelayToShowProgress?: boolean | undefined;
  cancel?: boolean | undefined;
}

interface DrawnLines {
  /** Lines and placeholders as they stand on the page, one for each line of the model. */
  readonly elements: readonly HTMLElement[];
  readonly lines: readonly LineModel[];
  readonly selectedIndex: number | undefined;
  readonly candidates: Readonly<Record<string, LineModel | undefined>>;
}

/** Decides line by line, from the middle of the window outwards, which are placeholders. */
export const lazyLineVisibilityRunner = {
  async run(
    { elements, lines, selectedIndex, candidates }: DrawnLines,
    params: RefreshParams,
    apply: (candidates: Readonly<Record<string, LineModel | undefined>>) => Promise<void>,
  ): Promise<number> {
    const windowHeight = window.innerHeight;
    const pairs = elements.flatMap((element, index) => {
      const line = lines[index];
      return line ? [{ element, line, isSelected: index === selectedIndex }] : [];
    });
    const ordered = nearestFirstOrder(pairs, windowHeight / 2, ({ element }) =>
      element.getBoundingClientRect(),
    );
    const next = { ...candidates };
    for (const { element, line, isSelected } of ordered) {
      if (params.cancel) return params.almostLineProcessingCount;
      const isDrawn = isSelected || isNearWindow(element.getBoundingClientRect(), windowHeight);
      next[line.id] = isDrawn ? undefined : line;
      if (isDrawn === !candidates[line.id]) continue;
      params.almostLineProcessingCount += 1;
      const paints =
        !params.noDelayToShowProgress &&
        lazyLineRules.shouldDelayToShowProgress(params.almostLineProcessingCount);
      if (!paints) continue;
      await apply({ ...next });
      await lazyLineRules.delay();
    }
    if (!params.cancel) await apply(next);
    return params.almostLineProcessingCount;
  },
};
