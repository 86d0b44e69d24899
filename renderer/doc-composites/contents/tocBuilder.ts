import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CaptionKind, ViewElement } from "../../editor-view/types.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  TextFontKey,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import {
  type PrefixBlock,
  type TableOfContentBlock,
  type TocPartKey,
  type TocSettings,
  tocDefaults,
} from "./tocRecords.ts";

interface LineView {
  getLineData(): LineModel;
}

interface AreaView {
  getModel(): EditorModel;
}

type Target = Pick<PrefixBlock, "prefixText" | "lineId" | "captionBlockId" | "tocBlockId">;
type PartStyles = Pick<TocSettings, "partStyle">;

/** Makes the entries of a table of contents from the document as the page shows it. */
export const tocBuilder = {
  /** @param root the document's edit area */
  build(
    block: TableOfContentBlock,
    root: HTMLElement,
    settings: TocSettings,
    baseTextFont: TextFontKey,
  ): TableOfContentBlock {
    const lines = tocBuilder.assignStyles(findEntries(root, settings), settings, baseTextFont);
    const { id = idGenerator.nextId() } = block.tableOfContent ?? {};
    return { ...block, tableOfContent: { id, lines } };
  },

  assignStyles(
    entries: readonly LineModel[],
    { partStyle = {} }: PartStyles,
    baseTextFont: TextFontKey,
  ): readonly LineModel[] {
    return entries.map((entry) => {
      const part = parts[entry.customCn ?? ""];
      if (!part) return entry;
      const { prefixWidthEm, spacing, startPaddingEm, ...style } = partStyle[part] ?? {};
      const [prefix, ...blocks] = entry.blocks;
      const side = entry.style?.textDirection === "rtl" ? "paddingRight" : "paddingLeft";
      return {
        ...entry,
        customViewStyle: {
          ...blockStyles.getHtmlFromBlockStyle(style, false, undefined, "Asana", baseTextFont),
          ...(startPaddingEm && { [side]: `${startPaddingEm}em` }),
        },
        ...(spacing && { style: { ...entry.style, pSpacing: spacing } }),
        blocks: prefixWidthEm
          ? [{ ...(prefix as PrefixBlock), extraStyles: { widthEm: prefixWidthEm } }, ...blocks]
          : entry.blocks,
      };
    });
  },

  /** Whether a reader sees the same entries, whatever their ids are. */
  haveSameText(a: readonly LineModel[], b: readonly LineModel[]): boolean {
    const describe = (lines: readonly LineModel[]) =>
      JSON.stringify(lines, (key, value) =>
        key === "id" || key === "customViewStyle" || key.startsWith("___") ? undefined : value,
      );
    return describe(a) === describe(b);
  },
};

const parts: Readonly<Record<string, TocPartKey | undefined>> = {
  "toc-s1": "section-1",
  "toc-s2": "section-2",
  "toc-s3": "section-3",
  "toc-caption": "caption",
  "toc-item": "toc-item",
};

// Entries, in the order of the document

function findEntries(root: HTMLElement, settings: TocSettings): readonly LineModel[] {
  const { sectionLevel, showSection } = settings;
  const deepest = sectionLevel || tocDefaults.sectionLevel;
  const isListed = (line: HTMLElement) => {
    const level = getSectionLevel(line);
    return level !== undefined && (level <= deepest || deepest >= 3);
  };
  const lines = editAreaDom.findEditLines(root);
  const showsSections = showSection ?? tocDefaults.showSection;
  const indent = showsSections && lines.some(isListed) ? "    " : "";
  const kinds: readonly CaptionKind[] = [
    ...(settings.drawingCaption ? (["diagram"] as const) : []),
    ...(settings.imageCaption ? (["image"] as const) : []),
    ...(settings.tableCaption ? (["table"] as const) : []),
  ];
  return lines.flatMap((line) => {
    if (isListed(line)) return showsSections ? createSectionEntry(line) : [];
    return [
      ...kinds.flatMap((kind) => findCaptions(line, kind, indent)),
      ...(settings.showTocItem ? findItems(line) : []),
    ];
  });
}

function getSectionLevel(line: HTMLElement): number | undefined {
  if (!line.classList.contains("section")) return undefined;
  return Number(/\bsindent-(\d+)/.exec(line.className)?.[1] ?? 0) + 1;
}

function createSectionEntry(line: HTMLElement): readonly LineModel[] {
  const source = viewOf<LineView>(line)?.getLineData();
  if (!source) return [];
  const level = getSectionLevel(line) ?? 1;
  const prefixText = line.querySelector(":scope > prefix")?.textContent ?? "";
  const kind = level <= 3 ? `toc-s${level}` : undefined;
  return [createEntry({ prefixText, lineId: source.id }, source, kind)];
}

function findCaptions(line: HTMLElement, kind: CaptionKind, indent: string): readonly LineModel[] {
  const containers = line.querySelectorAll<HTMLElement>(`.role-${kind}-caption-container`);
  return Array.from(containers, (container) => {
    const prefix = container.querySelector(`.role-${kind}-caption-prefix`)?.textContent ?? "";
    const area = container.querySelector(`editarea.${kind}-caption`);
    return createEntry(
      { prefixText: `${indent}${prefix} `, captionBlockId: container.dataset.captionBlockId },
      viewOf<AreaView>(area)?.getModel().lines[0],
      "toc-caption",
    );
  });
}

function findItems(line: HTMLElement): readonly LineModel[] {
  return Array.from(line.querySelectorAll(".toc-item-symbol")).flatMap((element) => {
    const item = editAreaDom.viewOf(element)?.getModel?.() as CompositeBlock | undefined;
    const text = item?.elements.value?.lines[0];
    return item && text
      ? createEntry({ prefixText: "", tocBlockId: item.id }, text, "toc-item")
      : [];
  });
}

function viewOf<View>(element: Element | null): View | undefined {
  return (element as ViewElement<View> | null)?.componentInstance;
}

function createEntry(
  target: Target,
  source: LineModel | undefined,
  customCn: string | undefined,
): LineModel {
  const prefix: PrefixBlock = { ...modelFactory.createComposite("\\prefix-block"), ...target };
  const text = modelSerializer.cloneBlocks((source?.blocks ?? []).flatMap(sanitize));
  return {
    ...modelFactory.createLineFromBlocks([prefix, ...text]),
    style: { textDirection: source?.style?.textDirection },
    customCn,
  };
}

// The text of an entry has the style of the list, and nothing that counts or would be listed twice.

const leftOut = new Set(["\\table-of-content", "\\anchor-tag", "\\anchor-tag-ref", "\\footnote"]);

function sanitize(block: Block): readonly Block[] {
  const { style: _style, ...plain } = block;
  if (plain.type !== "composite") return [plain as Block];
  if (leftOut.has(plain.text)) return [];
  if (plain.text === "\\table-of-content-item") {
    return (plain.elements.value?.lines[0]?.blocks ?? []).flatMap(sanitize);
  }
  const copy = blockContents.map(plain, (editor) => ({
    ...editor,
    lines: editor.lines.map((line) => ({ ...line, blocks: line.blocks.flatMap(sanitize) })),
  }));
  return [copy];
}
