/*
 * Walks the captions of the given kinds in page order, works out each one's number and hands the
 * result to its view. The results are also returned by block id, and a second pass gives
 * references what a lookup finds for the id they hold. Numbering is a running count that a new
 * section or a caption's own reset may set back, with the section's number in front where the rule
 * asks for it.
 */
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CaptionKind, ViewElement } from "../../editor-view/types.ts";
import { captionModels } from "../../model/records/captionModels.ts";
import type { CaptionInfo, CaptionResolution } from "../../model/records/captionRecords.ts";
import type { BlockStyle, PageSettings } from "../../model/records/types.ts";
import { countTemplate } from "../references/countTemplate.ts";
import { sectionPrefixBuilder } from "../references/sectionPrefixBuilder.ts";

/** The view behind a caption's element. */
export interface NumberedCaption {
  getInfo(): readonly [info: CaptionInfo | undefined, blockId: string, kind: CaptionKind];
  setResolve(resolution: CaptionResolution, kindStyle: BlockStyle | undefined): void;
}

interface CaptionReference {
  setResolve(resolution: CaptionResolution): void;
}

export type ResolvedCaptions = ReadonlyMap<string, CaptionResolution>;

const sectionRules: Readonly<Record<string, { level: 1 | 2 | 3; restarts: boolean }>> = {
  section: { level: 1, restarts: false },
  subsection: { level: 2, restarts: false },
  subsubsection: { level: 3, restarts: false },
  "section-rs": { level: 1, restarts: true },
  "subsection-rs": { level: 2, restarts: true },
  "subsubsection-rs": { level: 3, restarts: true },
};

const beforeFirstSection = { 1: "0.", 2: "0.0.", 3: "0.0.0." };

/** Numbers the captions of the page as they stand there, and tells captions and references. */
export const captionPrefixBuilder = {
  buildPrefix(
    root: HTMLElement,
    kinds: readonly CaptionKind[],
    numberingRule: string | undefined,
    settings: PageSettings,
  ): ResolvedCaptions {
    const resolved = new Map<string, CaptionResolution>();
    // A rule that is not in the table, such as "default", leaves this undefined: the numbers then
    // have no section prefix, and the search for lines is spared.
    const rule = sectionRules[numberingRule ?? "default"];
    const lines = rule ? editAreaDom.findEditLines(root) : [];
    // One selector for all the kinds, so that they share a single count: an image, a diagram and
    // an image passed together become 1, 2 and 3.
    const selector = kinds.map((kind) => `.role-${kind}-caption-container`).join();
    let count = 0;
    let lastPrefix: string | undefined;
    for (const element of root.querySelectorAll<ViewElement<NumberedCaption>>(selector)) {
      const caption = element.componentInstance;
      // An element whose view is not there is passed over and uses up no number.
      if (!caption) continue;
      let prefix = "";
      if (rule) {
        const line = element.closest("line.root");
        // A caption outside any root line, or one for which no section prefix is found, takes the
        // zeros of its level: at level 2 the first such caption is "0.0.1".
        prefix =
          (line &&
            sectionPrefixBuilder.buildPrefix(line, lines, rule.level, settings.pageSection)) ||
          beforeFirstSection[rule.level];
        // Compared with the caption before, not with the section itself. With prefixes "1.", "1.",
        // "2." a restarting rule gives 1.1, 1.2, 2.1, and one that doesn't restart gives 1.1, 1.2,
        // 2.3.
        if (rule.restarts && prefix !== lastPrefix) count = 0;
        lastPrefix = prefix;
      }
      const [info, blockId, kind] = caption.getInfo();
      // One less, because the number shown is count + 1: a reset at 5 sets 4, shows 5, and the
      // next caption gets 6. It comes after the section's restart and so wins over it. Zero counts
      // as no reset.
      if (info?.resetAtNumber) count = info.resetAtNumber - 1;
      const kindSettings = captionModels.captionModelFromType(settings, kind);
      const resolution = resolve(info, kindSettings?.name ?? "", `${prefix}${count + 1}`);
      resolved.set(blockId, resolution);
      caption.setResolve(resolution, kindSettings?.textStyle);
      const { display } = info ?? {};
      // Such a caption shows the number that is due but doesn't use it up: after 2 it resolves
      // with 3, and so does the next one.
      const keepsNumber = typeof display === "object" && display.type === "custom-ignore";
      if (!keepsNumber) count += 1;
    }
    return resolved;
  },

  buildRef(
    root: HTMLElement,
    findCaption: (blockId?: string) => CaptionResolution | undefined,
  ): void {
    for (const element of root.querySelectorAll<HTMLElement>("[data-caption-ref-id]")) {
      // The view hangs on the parent of the element that carries the id. An id the lookup doesn't
      // know is shown as missing and not left with an old number.
      const view = (element.parentElement as ViewElement<CaptionReference> | null)
        ?.componentInstance;
      view?.setResolve(findCaption(element.dataset.captionRefId) ?? { type: "missing" });
    }
  },
};

function resolve(info: CaptionInfo | undefined, name: string, count: string): CaptionResolution {
  // Only an undefined display becomes "auto"; null gets past the default and ends as missing
  // below.
  const { display = "auto" } = info ?? {};
  if (display === "auto") return { type: "auto", prefix: name, count };
  if (typeof display !== "object" || display === null) return { type: "missing" };
  const prefixResolved = countTemplate.resolve(display.template ?? "", count);
  return { type: "custom", prefixResolved };
}
