/*
 * Collects one row for each numbered theorem, exercise, caption, section and anchor tag that the
 * page shows, for a list of what a reference can be to. The page tells which parts there are and
 * carries their ids; the model supplies the line of text and the numbers. Each line then has its
 * anchors written out as plain text, is cut to a limit, and has its own references turned to text.
 * Rows come out grouped by the order of the table of kinds, so a caller that needs document order
 * must sort them.
 */
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { ViewElement } from "../../editor-view/types.ts";
import { splitBlocksAt } from "../../model/edit/lineOps.ts";
import {
  type FindNumber,
  findNumberIn,
  numberDocument,
} from "../../model/numbering/documentNumbers.ts";
import { references } from "../../model/numbering/references.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel } from "../../model/records/types.ts";
import type { TagItem } from "./tagSelectModelBuilder.ts";

/** Where the page shows the number of a part, by the reference to it, and what the part begins with. */
const kinds = [
  ["\\theorem-ref", "theorem-name[data-theorem-id]", "theorem"],
  ["\\theorem-ref", ".exercise-number[data-exercise-id]", "question"],
  ["\\image-caption-ref", ".role-image-caption-container", "caption"],
  ["\\table-caption-ref", ".role-table-caption-container", "caption"],
  ["\\diagram-caption-ref", ".role-diagram-caption-container", "caption"],
  ["\\section-ref", "line.root.section", ""],
  ["\\anchor-tag-ref", ".anchor-tag [data-id]", ""],
] as const;

/**
 * Handed to splitBlocksAt as the place to cut; what is beyond it gives way to "...".
 */
const longestText = 50;

/** All that references can be to besides equations, as far as the page shows it. */
export function listNumberedTexts(editor: MathEditor): readonly TagItem[] {
  const root = editor.getEditorHtmlElement();
  const model = editor.getModel();
  const numbers = numberDocument(model);
  // The page holds ids alone, so this map leads from an id back to the composite whose text is
  // wanted.
  const blocks = new Map<string, CompositeBlock>();
  blockContents.visitBlocks(model, (block) => {
    if (block.type === "composite") blocks.set(block.id, block);
  });
  const find = findNumberIn([numbers]);
  return kinds.flatMap(([command, selector, key]) =>
    [...(root?.querySelectorAll<HTMLElement>(selector) ?? [])].flatMap((element): TagItem[] => {
      const { captionBlockId, exerciseId, id: anchorId, lineId, theoremId } = element.dataset;
      const tagId = captionBlockId ?? exerciseId ?? anchorId ?? lineId ?? theoremId ?? "";
      const section = numbers.sections.get(tagId);
      const line = anchorId
        ? getTextAround(element)
        : (section?.line ?? blocks.get(tagId)?.elements[key]?.lines[0]);
      // Never inserted anywhere: it exists so that getText words the name just as it would for a
      // reference to this part.
      const reference = { ...modelFactory.createComposite(command), refTagId: tagId };
      const tagName = section
        ? references.getSectionNumber(section)
        : // A reference to an exercise is its number alone.
          (exerciseId ?? anchorId)
          ? element.textContent
          : references.getText(reference, find);
      // An empty name still makes a row, since the test is for undefined; a part without a line
      // does not.
      if (!line || tagName === undefined) return [];
      // Anchors are written out before the cut, so that their numbers count as text towards the
      // limit. The uncut line stands in if keepTexts gives back nothing.
      const [shown = line] = references.keepTexts([shorten(writeAnchors(line, find))], find);
      return [{ command, element, line: shown, tagId, tagName }];
    }),
  );
}

/**
 * Gives undefined when no text line surrounds the element or its view isn't mounted, and the
 * caller then drops the row.
 */
function getTextAround(element: HTMLElement): LineModel | undefined {
  const line = element.closest<ViewElement<{ getLineData(): LineModel }>>("line.text-mode");
  return line?.componentInstance?.getLineData();
}

/** They would count anew in the list. */
const writeAnchors = (line: LineModel, find: FindNumber): LineModel =>
  blockContents.mapBlocks({ lines: [line] }, (block) =>
    blockKinds.isAnchorTag(block)
      ? modelFactory.createTextBlock(find("anchors", block.id)?.text ?? "")
      : block,
  ).lines[0] ?? line;

/**
 * A line that leaves no rest gets no dots.
 */
function shorten(line: LineModel): LineModel {
  const [blocks, rest] = splitBlocksAt(line, longestText);
  const shown = rest.length > 0 ? [...blocks, modelFactory.createTextBlock("...")] : blocks;
  return modelFactory.createLineFromBlocks(shown);
}
