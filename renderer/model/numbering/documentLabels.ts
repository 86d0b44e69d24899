// The names by which people who write LaTeX refer to parts of a document. Each part has its own in its
// record: a heading in its line, an equation in its tag, all else in its block.
import { blockContents } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { blockSpecs } from "../records/blockSpecs.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { tagInfoVisibility } from "../records/tagInfoVisibility.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
  TagInfo,
} from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { numberDocument } from "./documentNumbers.ts";

/** Of blocks, by what they count as. */
const kinds = {
  diagram: "drawing",
  exercise: "exercise",
  image: "figure",
  table: "table",
  theorem: "theorem",
} as const;
type BlockKind = (typeof kinds)[keyof typeof kinds];

interface LabelledPart {
  /** "other" is whatever keeps its label as LaTeX. */
  readonly kind: BlockKind | "equation" | "section" | "other";
  readonly id: string;
}

export const documentLabels = {
  /** The part that has the label. Of several with one name LaTeX knows only one. */
  find(document: EditorModel, label: string): LabelledPart | undefined {
    const { equations, sections } = numberDocument(document);
    for (const tag of equations.keys()) {
      if (typeof tag !== "string" && tag.label === label && tag.tagId) {
        return { kind: "equation", id: tag.tagId };
      }
    }
    for (const [id, { line }] of sections) if (line.label === label) return { kind: "section", id };
    let found: LabelledPart | undefined;
    blockContents.visitBlocks(document, (block) => {
      const kind =
        blockKinds.isComposite(block) && block.label === label ? getKind(block) : undefined;
      if (kind) found ??= { kind, id: block.id };
      const isKept = block.type === "unknown-command" && block.text === `\\label{${label}}`;
      if (isKept) found ??= { kind: "other", id: "" };
    });
    return found;
  },

  /** Names the innermost part around the place, or the heading above it. An item has no name: nothing. */
  nameAt(document: EditorModel, place: CursorRoute, label: string): EditorModel | undefined {
    const named = nameInside(document, place, { label });
    if (named) return named === document ? undefined : named;
    const { lines } = document;
    const index = lines.findLastIndex(
      ({ style }, at) => at <= place.lineIndex && style?.listType === "section",
    );
    // Further labels in a section don't take the name that references know; one in its heading does.
    const isNamed = index < place.lineIndex && lines[index]?.label;
    return index < 0 || isNamed
      ? document
      : immutableUpdate.setFromProps(document, ["lines", index, "label"], label);
  },

  /** What the equation around the place shows in place of its number. */
  tagAt: (document: EditorModel, place: CursorRoute, tag: TagInfo): EditorModel =>
    nameInside(document, place, tag) ?? document,

  /** @param labels by the ids that the parts have */
  keep(lines: readonly LineModel[], labels: ReadonlyMap<string, string>): readonly LineModel[] {
    const { mapItems, merge } = immutableUpdate;
    const name = <T extends LineModel | Block>(part: T): T => {
      const label = labels.get(part.id);
      return label ? { ...part, label } : part;
    };
    const nameTagOf = <T extends object>(part: T & Tagged): T => {
      const label = labels.get(part.tagInfo?.tagId ?? "");
      return label ? { ...part, tagInfo: { ...part.tagInfo, label } } : part;
    };
    const keepIn = (inner: readonly LineModel[]): readonly LineModel[] =>
      mapItems(inner, (line) => {
        const blocks = mapItems(line.blocks, (block) =>
          name(
            blockContents.map(nameTagOf<Block>(block), (editor) =>
              nameTagOf({ ...editor, lines: keepIn(editor.lines) }),
            ),
          ),
        );
        return name(nameTagOf(merge(line, { blocks })));
      });
    return labels.size > 0 ? keepIn(lines) : lines;
  },
};

interface Tagged {
  readonly tagInfo?: TagInfo | undefined;
}

/** Nothing when what is around the editor has the name. */
function nameInside(
  editor: EditorModel,
  place: CursorRoute,
  name: Partial<TagInfo>,
): EditorModel | undefined {
  const line = editor.lines[place.lineIndex];
  // The number of an item is none that references know, and what the list is in has its own name.
  const isItem = line && blockStyles.isItem(line);
  return nameBlockAt(editor, place, name) ?? (isItem ? editor : undefined);
}

function nameBlockAt(
  editor: EditorModel,
  { charIndex, key, lineIndex, selected }: CursorRoute,
  name: Partial<TagInfo>,
): EditorModel | undefined {
  const line = editor.lines[lineIndex];
  const found = line && selected ? modelQueries.blockFromIndex(line, charIndex) : undefined;
  const element = found?.block.type === "composite" && key ? found.block.elements[key] : undefined;
  if (!found || !element || !key || !selected) return undefined;
  const block = found.block as CompositeBlock;
  const inner = nameInside(element, selected, name);
  const named = inner
    ? immutableUpdate.setFromProps(block, ["elements", key], inner)
    : nameBlock(block, key, selected.lineIndex, name);
  return (
    named &&
    immutableUpdate.setFromProps(editor, ["lines", lineIndex, "blocks", found.blockIndex], named)
  );
}

/** Nothing for what has no number. */
function nameBlock(
  block: CompositeBlock,
  key: string,
  lineIndex: number,
  name: Partial<TagInfo>,
): CompositeBlock | undefined {
  if (blockKinds.isMultiline(block)) return nameTag(block, name);
  if (blockKinds.isMathContainer(block) && block.displayMode) {
    const line = block.elements[key]?.lines[lineIndex];
    const path = ["elements", key, "lines", lineIndex];
    return line && immutableUpdate.setFromProps(block, path, nameTag(line, name));
  }
  if (blockKinds.isAlign(block) || blockKinds.isGather(block)) {
    const { column: width = 1 } = block;
    const { row } = tabularKeys.getTabularCellIndexFromKey(key);
    const keys = Array.from({ length: width }, (_, at) => tabularKeys.getKeyFromRowCol(row, at));
    const tagged =
      keys.find((cell) => block.elements[cell]?.tagInfo) ??
      keys.findLast((_, column) => tagInfoVisibility.isTaggedColumn(block, column));
    const cell = tagged && block.elements[tagged];
    return cell
      ? immutableUpdate.setFromProps(block, ["elements", tagged], nameTag(cell, name))
      : undefined;
  }
  const kind = getKind(block);
  const isNumbered = kind === "theorem" || kind === "exercise" || (kind && block.elements.caption);
  return isNumbered && name.label ? { ...block, label: name.label } : undefined;
}

/** Who names an equation refers to its number, so it gets one. References know it by the id it has. */
const nameTag = <T extends Tagged>(part: T, name: Partial<TagInfo>): T => ({
  ...part,
  tagInfo: {
    ...(part.tagInfo ?? { type: "auto" }),
    ...name,
    tagId: part.tagInfo?.tagId ?? name.tagId ?? idGenerator.nextTagId(),
  },
});

const getKind = ({ text }: Block): BlockKind | undefined =>
  kinds[blockSpecs[text]?.countsAs as keyof typeof kinds];
