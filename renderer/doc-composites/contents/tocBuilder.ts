/*
 * Turns a document into the lines of its table of contents and styles them. `build` has the
 * document numbered once, walks its lines in order to make entries from sections, captions and
 * marked items, then passes these through `assignStyles`. The two steps are linked by `customCn`:
 * an entry is made with a class such as `toc-s1`, and its style is looked up by that class.
 * Entries hold cleaned clones of the source text, so the document keeps its own blocks.
 */
import { type DocumentNumbers, numberDocument } from "../../model/numbering/documentNumbers.ts";
import { references } from "../../model/numbering/references.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { CaptionKind } from "../../model/records/captionRecords.ts";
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

/**
 * Each caller sets `prefixText` and just one of the three ids, which decides where the entry
 * leads.
 */
type Target = Pick<PrefixBlock, "prefixText" | "lineId" | "captionBlockId" | "tocBlockId">;
type PartStyles = Pick<TocSettings, "partStyle">;

/** Makes the entries of a table of contents from the document. */
export const tocBuilder = {
  build(
    block: TableOfContentBlock,
    document: EditorModel,
    settings: TocSettings,
    baseTextFont: TextFontKey,
  ): TableOfContentBlock {
    const lines = tocBuilder.assignStyles(findEntries(document, settings), settings, baseTextFont);
    // A block that has a list keeps its id on a rebuild; otherwise a new one is drawn. Nothing
    // else of the old list is carried over, so `isPreview` is gone after a build.
    const { id = idGenerator.nextId() } = block.tableOfContent ?? {};
    return { ...block, tableOfContent: { id, lines } };
  },

  assignStyles(
    entries: readonly LineModel[],
    { partStyle = {} }: PartStyles,
    baseTextFont: TextFontKey,
  ): readonly LineModel[] {
    return entries.map((entry) => {
      // An entry whose class has no part, such as `toc-s4`, passes through as it is.
      const part = parts[entry.customCn ?? ""];
      if (!part) return entry;
      // These three are taken out because they aren't plain block styles: they end up as the width
      // of the prefix, the paragraph spacing and the padding. The rest goes to `blockStyles`.
      const { prefixWidthEm, spacing, startPaddingEm, ...style } = partStyle[part] ?? {};
      const [prefix, ...blocks] = entry.blocks;
      // The indent belongs where the text starts: with 2 em, a right-to-left entry gets a
      // `paddingRight` of `2em`, others a `paddingLeft`.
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
    // Only keys named exactly `id` are dropped, so `lineId`, `captionBlockId` and `tocBlockId`
    // still count: the same words leading elsewhere make a difference. The order of the keys
    // matters too, as the JSON strings are compared.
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

function findEntries(document: EditorModel, settings: TocSettings): readonly LineModel[] {
  const { sectionLevel, showSection } = settings;
  const numbers = numberDocument(document);
  // Levels count from 0: a `sectionLevel` of 2 gives 1, which lists levels 0 and 1. Zero or no
  // value falls back to 3. From 3 up, `isListed` takes every numbered section, however deep.
  const deepest = (sectionLevel || tocDefaults.sectionLevel) - 1;
  const isListed = ({ id }: LineModel) => {
    const { level } = numbers.sections.get(id) ?? {};
    return level !== undefined && (level <= deepest || deepest >= 2);
  };
  const showsSections = showSection ?? tocDefaults.showSection;
  // Captions are indented only when there are section entries for them to stand under.
  const indent = showsSections && document.lines.some(isListed) ? "    " : "";
  const kinds: readonly CaptionKind[] = [
    ...(settings.drawingCaption ? (["diagram"] as const) : []),
    ...(settings.imageCaption ? (["image"] as const) : []),
    ...(settings.tableCaption ? (["table"] as const) : []),
  ];
  return document.lines.flatMap((line) => {
    // A listed section line ends here, so captions and items inside it make no entries, even with
    // sections switched off. A section too deep to be listed is searched like other lines.
    if (isListed(line)) return showsSections ? createSectionEntry(line, numbers) : [];
    // Within one line the entries are grouped: diagrams, images, tables, then items. Only across
    // lines do they follow the document.
    const blocks = line.blocks.flatMap(listShown);
    return [
      ...kinds.flatMap((kind) => findCaptions(blocks, kind, indent, numbers)),
      ...(settings.showTocItem ? blocks.flatMap(createItemEntry) : []),
    ];
  });
}

/** The block and those inside it, but for what the page doesn't show: no entry can lead there. */
function listShown(block: Block): readonly CompositeBlock[] {
  if (!blockKinds.isComposite(block)) return [];
  const shown = blockContents
    .list(block)
    .filter(({ place }) => place.kind === "element" || place.kind === "figure-label");
  const inside = shown.flatMap(({ editor }) => editor.lines.flatMap(({ blocks }) => blocks));
  // A block comes before what it contains, so an outer caption is listed ahead of an inner one.
  return [block, ...inside.flatMap(listShown)];
}

function createSectionEntry(source: LineModel, { sections }: DocumentNumbers) {
  const { level = 0, text = "" } = sections.get(source.id) ?? {};
  return [createEntry({ prefixText: text, lineId: source.id }, source, `toc-s${level + 1}`)];
}

function findCaptions(
  blocks: readonly CompositeBlock[],
  kind: CaptionKind,
  indent: string,
  { captions }: DocumentNumbers,
): readonly LineModel[] {
  return blocks.flatMap(({ elements, id }) => {
    const caption = captions.get(id);
    if (caption?.kind !== kind) return [];
    const name = references.getCaptionName(caption.resolution);
    // With an indent, the name `Figure 2` gives four spaces and `Figure 2: `. An empty name gets
    // no colon, just the indent and a space.
    const prefixText = `${indent}${name && `${name}:`} `;
    return createEntry(
      { prefixText, captionBlockId: id },
      elements.caption?.lines[0],
      "toc-caption",
    );
  });
}

function createItemEntry({ elements, id, text }: CompositeBlock): readonly LineModel[] {
  // Only the first line of an item is listed, and an item without a value makes no entry.
  const source = text === "\\table-of-content-item" ? elements.value?.lines[0] : undefined;
  return source ? [createEntry({ prefixText: "", tocBlockId: id }, source, "toc-item")] : [];
}

function createEntry(
  target: Target,
  source: LineModel | undefined,
  customCn: string | undefined,
): LineModel {
  const prefix: PrefixBlock = { ...modelFactory.createComposite("\\prefix-block"), ...target };
  // Without a source, as for a figure that has no caption text, the entry is the prefix alone.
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
    // The item is replaced by the blocks of its first line; kept whole, its marker would appear
    // again inside the list.
    return (plain.elements.value?.lines[0]?.blocks ?? []).flatMap(sanitize);
  }
  const copy = blockContents.map(plain, (editor) => ({
    ...editor,
    lines: editor.lines.map((line) => ({ ...line, blocks: line.blocks.flatMap(sanitize) })),
  }));
  return [copy];
}
