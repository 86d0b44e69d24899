import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { SectionReference, ViewElement } from "../../editor-view/types.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { type SectionRefBlock, sectionRefTemplate } from "../../model/records/sectionRefRecords.ts";
import type { LineModel } from "../../model/records/types.ts";

/** The mounted references, by the id of the line that they are to. */
export type SectionRefMap = ReadonlyMap<string, ReadonlySet<SectionReference>>;

/** Gives the references to sections what they show, as the page has the sections now. */
export const sectionRefDisplay = {
  build(root: HTMLElement, references: SectionRefMap): void {
    if (references.size === 0) return;
    const missing = new Map(references);
    for (const htmlLine of editAreaDom.findEditLines(root)) {
      const { lineId = "" } = htmlLine.dataset;
      if (!references.has(lineId)) continue;
      const view = (htmlLine as ViewElement<{ getLineData(): LineModel }>).componentInstance;
      if (!view) continue;
      missing.delete(lineId);
      sectionRefDisplay.updateTextFor(htmlLine, view.getLineData(), references);
    }
    for (const instances of missing.values()) {
      for (const instance of instances) instance.setDisplayRendered("?");
    }
  },

  updateTextFor(htmlLine: HTMLElement, line: LineModel, references: SectionRefMap): void {
    const number = htmlLine.querySelector(":scope > prefix")?.textContent?.trim() ?? "";
    // The dot belongs to the heading; within a sentence it would end that.
    const prefix = number.replace(/\.$/, "");
    const title = getTitle(line);
    for (const instance of references.get(line.id) ?? []) {
      const { refSettings } = instance.getModel() as SectionRefBlock;
      const template = refSettings?.display || getDefault(prefix);
      const text = template
        .replaceAll(sectionRefTemplate.prefix, () => prefix)
        .replaceAll(sectionRefTemplate.text, () => title);
      // Where headings have no number, a reference to the number alone would vanish.
      instance.setDisplayRendered(text.trim() ? text : title);
    }
  },
};

/** "Section 2.1", but "Chapter 2" where the number says so itself, and the title where there is none. */
function getDefault(prefix: string): string {
  if (!prefix) return sectionRefTemplate.text;
  return /\p{L}{2,}\s/u.test(prefix) ? sectionRefTemplate.prefix : sectionRefTemplate.default;
}

const getTitle = ({ blocks }: LineModel): string =>
  blocks.map((block) => (blockKinds.isTextBlockModel(block) ? block.text : " ")).join("");
