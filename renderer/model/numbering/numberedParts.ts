import type { AnchorBlock } from "../records/anchorRecords.ts";
import { blockContents, type ContentPlace } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { blockSpecs } from "../records/blockSpecs.ts";
import type { CaptionedBlock, CaptionInfo, CaptionKind } from "../records/captionRecords.ts";
import { collapsibleGroupHelper } from "../records/collapsibleGroup.ts";
import { tagInfoVisibility } from "../records/tagInfoVisibility.ts";
import type { Block, CompositeBlock, LineModel, TagInfo } from "../records/types.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";

/** Something that a document counts. `rule` is all of its record that its number depends on. */
export type NumberedPart = CountedPart & {
  /** A group keeps it out of sight. */
  readonly isFolded?: boolean | undefined;
};

type CountedPart =
  | { readonly kind: "equation"; readonly id: string | undefined; readonly rule: TagInfo }
  | { readonly kind: "theorem"; readonly id: string; readonly rule: string | undefined }
  | { readonly kind: CaptionKind; readonly id: string; readonly rule: CaptionInfo | undefined }
  | { readonly kind: "footnote"; readonly id: string; readonly rule: CompositeBlock["fnLines"] }
  | { readonly kind: "anchor"; readonly id: string; readonly rule: AnchorBlock["refSettings"] }
  | { readonly kind: "exercise"; readonly id: string; readonly rule?: undefined };

type Parts = readonly NumberedPart[];

const none: Parts = [];
/** A line is the same record until something in it changes. */
const partsOfLines = new WeakMap<LineModel, Parts>();

/**
 * What counts in a line, at any depth, in the order in which it is read. What a group has folded away
 * counts as well, and what stands in a footnote, at the place of its mark.
 */
export function findNumberedParts(line: LineModel): Parts {
  if (!line?.blocks?.some(blockKinds.isComposite)) return none;
  const known = partsOfLines.get(line);
  if (known) return known;
  const found = line.blocks.flatMap(findInBlock);
  const parts = found.length > 0 ? found : none;
  partsOfLines.set(line, parts);
  return parts;
}

/** Whether both lists get the same numbers at the same place. */
export const countAlike = (parts: Parts, others: Parts): boolean =>
  parts.length === others.length &&
  parts.every(({ id, isFolded, kind, rule }, index) => {
    const other = others[index];
    const isSame = id === other?.id && kind === other?.kind && rule === other?.rule;
    return isSame && isFolded === other?.isFolded;
  });

const countedPlaces = new Set<ContentPlace["kind"]>(["element", "figure-label", "footnote"]);

function findInBlock(block: Block): Parts {
  if (!blockKinds.isComposite(block)) return none;
  // Older documents keep what is folded away among the elements.
  if (block.text === "\\text-mode-group") collapsibleGroupHelper.upgrade(block);
  const parts: NumberedPart[] = [...findBlockItself(block), ...findTags(listTagged(block))];
  const folded: NumberedPart[] = [];
  const caption: NumberedPart[] = [];
  for (const { editor, place } of blockContents.list(block)) {
    // The summary of a group counts while it shows, the content always.
    const isFolded = place.kind === "hidden" && !place.isStandIn;
    const counts = isFolded || countedPlaces.has(place.kind);
    if (!counts || editor.hidden) continue;
    // As every walk, it passes over what a damaged block lacks: one that fails would number nothing.
    const found = editor.lines?.flatMap(findNumberedParts) ?? [];
    // Only those on the document's own lines have numbers.
    const inside = found.filter(({ kind }) => kind !== "exercise");
    if (isFolded) folded.push(...inside.map((part) => ({ ...part, isFolded })));
    else if (place.key === "caption") caption.push(...findCaption(block), ...inside);
    else parts.push(...inside);
  }
  const isAbove = (block as CaptionedBlock).capPos === "above";
  return isAbove ? [...caption, ...parts] : [...folded, ...parts, ...caption];
}

function findBlockItself(block: CompositeBlock): Parts {
  const { fnLines, id, text, theoremKey } = block;
  const kind = blockSpecs[text]?.countsAs;
  switch (kind) {
    case "theorem":
      return [{ kind, id, rule: theoremKey }];
    case "exercise":
      return [{ kind, id }];
    case "footnote":
      return [{ kind, id, rule: fnLines }];
    case "anchor":
      return [{ kind, id, rule: (block as AnchorBlock).refSettings }];
    default:
      return none;
  }
}

/** Where the block has one. */
function findCaption(block: CompositeBlock): Parts {
  const kind = blockSpecs[block.text]?.countsAs;
  const isCaption = kind === "image" || kind === "table" || kind === "diagram";
  return isCaption ? [{ kind, id: block.id, rule: (block as CaptionedBlock).cpi }] : none;
}

type Tagged = { readonly tagInfo?: TagInfo | undefined } | undefined;

/** The numbers of equations that are lines, cells or whole blocks. */
export function findTags(places: readonly Tagged[]): Parts {
  return places.flatMap((place): Parts => {
    const { tagInfo } = place ?? {};
    const isShown = tagInfo && tagInfoVisibility.shouldShowTagInfoBy(tagInfo);
    return isShown ? [{ kind: "equation", id: tagInfo.tagId, rule: tagInfo }] : none;
  });
}

function listTagged(block: CompositeBlock): readonly Tagged[] {
  if (blockKinds.isMultiline(block)) return [block];
  if (blockKinds.isMathContainer(block) && block.displayMode) {
    return block.elements.mathValue?.lines ?? [];
  }
  const { column = 0, elements, row = 0 } = block;
  if (!blockKinds.isAlign(block) && !blockKinds.isGather(block)) return [];
  const rows = Array.from({ length: row }, (_, index) => index);
  const columns = Array.from({ length: column }, (_, index) => index).filter((index) =>
    tagInfoVisibility.isTaggedColumn(block, index),
  );
  const getCell = (r: number, c: number) => elements[tabularKeys.getKeyFromRowCol(r, c)];
  const isByColumns = (block as { tagDirection?: string }).tagDirection === "vertical";
  return isByColumns
    ? columns.flatMap((c) => rows.map((r) => getCell(r, c)))
    : rows.flatMap((r) => columns.map((c) => getCell(r, c)));
}
