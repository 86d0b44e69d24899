/*
 * Builds a small document whose rows each hold a copy of something numbered, and proposes the row
 * that fits the caret. Equations are found by their tags on the page, and each tag's position
 * decides where its line and its element are looked up. On request the numbered texts are merged
 * in. All items are sorted by the model's order, then turned into rows that carry the command and
 * id a reference needs. Since lines and sizes come from mounted views, the page must be drawn
 * before this is called.
 */
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { ViewElement } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { findNumberedParts } from "../../model/numbering/numberedParts.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type {
  CompositeBlock,
  EditorModel,
  LineModel,
  LineSizeInfo,
  PageSettings,
} from "../../model/records/types.ts";
import { listNumberedTexts } from "./listNumberedTexts.ts";

/** What a reference is to. */
export interface ReferenceTarget {
  /** Of the reference. */
  readonly command: string;
  readonly tagId: string;
}

/** One row of the list that the user chooses it from. */
export interface TagSelectBlock extends CompositeBlock, ReferenceTarget {
  readonly tagText: string;
}

export interface TagItem extends ReferenceTarget {
  readonly tagName: string;
  /** The equation, or the beginning of the text. */
  readonly line: LineModel;
  /** Its place on the page. */
  readonly element: HTMLElement;
  /**
   * Measured for equations; the items of listNumberedTexts come without it.
   */
  readonly size?: LineSizeInfo;
}

/**
 * Counted in blocks, not in characters.
 */
const longestLine = 50;

/** A small document with a copy of every numbered equation of some editors, or of all numbered parts. */
export const tagSelectModelBuilder = {
  /** With the one that the caret's line most likely speaks of; nothing when none is numbered. */
  buildSelectModel(
    editors: ReadonlySet<MathEditor>,
    pageSettings: PageSettings | undefined,
    caretLine: HTMLElement | undefined,
    hasAllParts = false,
  ): { readonly model: EditorModel; readonly proposedTag: string } | undefined {
    const items = [...editors].flatMap((editor) => {
      const equations = tagSelectModelBuilder.buildTagItems(editor);
      // Sorted again after merging, because the texts arrive grouped by kind. Several editors stay
      // one after the other, in the order of the set.
      return hasAllParts
        ? inOrder(editor, [...equations, ...listNumberedTexts(editor)])
        : equations;
    });
    // Sections are a second choice. With equation (3), then a heading, then the caret, the
    // equation is proposed although the heading is nearer. With nothing before the caret, or no
    // caret line, it is the first item.
    const parts = items.filter(({ command }) => command !== "\\section-ref");
    const proposed =
      findLastBefore(parts, caretLine) ?? findLastBefore(items, caretLine) ?? items[0];
    if (!proposed) return undefined;
    // The rows can be laid out before they are drawn: their equations have a size already.
    const map: Record<string, Record<string, LineSizeInfo>> = {};
    const rows = items.map(({ command, line, size, tagId, tagName }): TagSelectBlock => {
      // Cloned, so that the row doesn't share its line with the document it was taken from.
      const value = { id: idGenerator.nextId(), lines: [modelSerializer.cloneLine(line)] as const };
      // Filed under the ids of the new value and of its cloned line, as these are what the small
      // document contains.
      if (size) map[value.id] = { [value.lines[0].id]: size };
      const block = modelFactory.createComposite("\\tvi-tag-ref");
      // The command of the target replaces the one that the block was created with, so the spread
      // has to come first.
      return { ...block, command, tagText: tagName, tagId, elements: { value } };
    });
    const lines = rows.map((row) => modelFactory.createLineFromBlocks([row]));
    const model = { ...modelFactory.createEditorWith(lines), delayRenderCache: { av: 1, map } };
    return { model: { ...model, pageSettings }, proposedTag: proposed.tagId };
  },

  buildTagItems(editor: MathEditor): readonly TagItem[] {
    const root = editor.getEditorHtmlElement();
    const zoom = editor.getDocZoomContainer();
    const tags = root?.querySelectorAll<HTMLElement>("ref-tag.line-tag") ?? [];
    const items = [...tags].flatMap((tag) => {
      // A tag that names no position is treated as standing in a line; an unknown position finds
      // no place, and the tag is left out.
      const place = findPlace[tag.dataset.tagPosition ?? "line"]?.(tag);
      const tagId = tag.dataset.tagId;
      if (!place || !tagId) return [];
      const tagName = tag.firstElementChild?.textContent ?? "";
      // Taken with the zoom container, so that the zoom of the page can be allowed for.
      const size = {
        h: zoomRectGeometry.getBCHeight(place.element, zoom),
        w: zoomRectGeometry.getBCWidth(place.element, zoom),
      };
      const line = tagSelectModelBuilder.stripBigLine(place.line);
      return { command: "\\tag-ref", element: place.element, line, size, tagId, tagName };
    });
    return inOrder(editor, items);
  },

  // 50 blocks stay as they are; of 51 the first 49 are kept. The given line is not changed.
  stripBigLine: (line: LineModel): LineModel =>
    line.blocks.length > longestLine
      ? { ...line, blocks: line.blocks.slice(0, longestLine - 1) }
      : line,
};

/** As they are counted: aligned equations can do so down their columns. */
function inOrder(editor: MathEditor, items: readonly TagItem[]): readonly TagItem[] {
  // Ids of lines are included because a section is referred to by the id of its line. A line comes
  // before the parts within it.
  const ids = editor
    .getModel()
    .lines.flatMap((line) => [line.id, ...findNumberedParts(line).map(({ id }) => id)]);
  const order = new Map(ids.map((id, index) => [id, index]));
  // Items that the model doesn't list come first, and keep their order among themselves as the
  // sort is stable.
  const getIndex = ({ tagId }: TagItem) => order.get(tagId) ?? -1;
  return items.toSorted((a, b) => getIndex(a) - getIndex(b));
}

/**
 * An element that contains the caret's line counts as before it, but the very same element
 * doesn't.
 */
const findLastBefore = (items: readonly TagItem[], line: HTMLElement | undefined) =>
  items.findLast(
    ({ element }) =>
      line && element.compareDocumentPosition(line) & Node.DOCUMENT_POSITION_FOLLOWING,
  );

type Place = Pick<TagItem, "line" | "element">;

/**
 * By the value of data-tag-position. Each gives the line to copy and the element to measure and
 * compare with the caret.
 */
const findPlace: Readonly<Record<string, (tag: HTMLElement) => Place | undefined>> = {
  line(tag) {
    const element = tag.closest<ViewElement<{ getLineData(): LineModel }>>("line");
    const line = element?.componentInstance?.getLineData();
    return element && line ? { element, line } : undefined;
  },

  editarea(tag) {
    const area = tag.closest<HTMLElement>("editarea");
    const line = area && getModelOfArea(area)?.lines[0];
    // The whole row, as the equation can spread over several cells.
    const element = tag.closest<HTMLElement>(".align-row, tr");
    if (!line || !element) return undefined;
    const previous = area.closest(".align-cell")?.previousElementSibling;
    const isAlign = editAreaDom.isAlignBlock(area.closest("compositeblock"));
    const areaBefore = isAlign && previous?.querySelector<HTMLElement>(":scope > editarea");
    // An equation of an alignment begins in the cell before.
    const before = (areaBefore && getModelOfArea(areaBefore)?.lines[0]?.blocks) || [];
    // With "x" in the cell before and "= 1" in this one, the copy reads "x = 1". It is a new line
    // object, so the model keeps its cells.
    return { element, line: { ...line, blocks: [...before, ...line.blocks] } };
  },

  // The tag belongs to the last line of the block, so model and page are both asked for their last
  // one.
  block(tag) {
    const area = tag.closest("compositeblock")?.querySelector<HTMLElement>(":scope > editarea");
    const line = area && getModelOfArea(area)?.lines.at(-1);
    const element = area && editAreaDom.getLastEditLine(area);
    return element && line ? { element, line } : undefined;
  },
};

/**
 * Undefined as long as no view is mounted on the area.
 */
function getModelOfArea(area: HTMLElement): EditorModel | undefined {
  return (area as ViewElement<{ getModel(): EditorModel }>).componentInstance?.getModel();
}
