import type { AnchorBlock } from "../records/anchorRecords.ts";
import { blockContents } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import type { CaptionResolution } from "../records/captionRecords.ts";
import { citedSources } from "../records/citedSources.ts";
import { type SectionRefBlock, sectionRefTemplate } from "../records/sectionRefRecords.ts";
import type { Block, CompositeBlock, LineModel } from "../records/types.ts";
import { countTemplate } from "./countTemplate.ts";
import type { FindNumber, SectionNumber } from "./documentNumbers.ts";

type Lines = readonly LineModel[];

interface Reference {
  readonly getTarget: (block: CompositeBlock) => string | undefined;
  readonly getText: (block: CompositeBlock, find: FindNumber) => string | undefined;
}

const getTagTarget = ({ refTagId }: CompositeBlock): string | undefined => refTagId;

const toCaption: Reference = {
  getTarget: getTagTarget,
  getText({ refTagId }, find) {
    const { resolution } = find("captions", refTagId) ?? {};
    return resolution && references.getCaptionName(resolution);
  },
};

const kinds: Readonly<Record<string, Reference | undefined>> = {
  "\\tag-ref": {
    getTarget: getTagTarget,
    getText({ isGroupRef, refTagId }, find) {
      const text = find("equations", refTagId);
      return isGroupRef ? text?.replace(/[a-z]\)$/, ")") : text;
    },
  },
  "\\theorem-ref": {
    getTarget: getTagTarget,
    getText({ refTagId }, find) {
      const theorem = find("theorems", refTagId);
      // The documents have words of their own for exercises: "Problem 1".
      if (!theorem) return find("exercises", refTagId)?.toString();
      return `${theorem.prefix} ${withoutDot(theorem.count)}`.trimEnd();
    },
  },
  "\\image-caption-ref": toCaption,
  "\\table-caption-ref": toCaption,
  "\\diagram-caption-ref": toCaption,
  "\\section-ref": {
    getTarget: ({ refSettings }: SectionRefBlock) => refSettings?.sectionLineId,
    getText({ refSettings }: SectionRefBlock, find) {
      const section = find("sections", refSettings?.sectionLineId);
      return section && writeSection(section, refSettings?.display);
    },
  },
  "\\anchor-tag-ref": {
    getTarget: ({ refSettings }: AnchorBlock) => refSettings?.refBlockId,
    getText({ refSettings = {} }: AnchorBlock, find) {
      const anchor = find("anchors", refSettings.refBlockId);
      if (!anchor || refSettings.useAnchorDisplay) return anchor?.text;
      return countTemplate.resolve(refSettings.display ?? "", anchor.count);
    },
  },
};

/** The blocks that name another part of the document by its number. */
export const references = {
  /** The id of what it is to: a tag, a block, or the line of a heading. */
  getTarget: (block: Block): string | undefined =>
    blockKinds.isComposite(block) ? kinds[block.text]?.getTarget(block) : undefined,

  /** What it shows; nothing when the document lacks its target, unless it came from another one. */
  getText(block: Block, find: FindNumber): string | undefined {
    const kind = blockKinds.isComposite(block) ? kinds[block.text] : undefined;
    if (!kind || !blockKinds.isComposite(block)) return undefined;
    const { copiedText } = block;
    return kind.getText(block, find) ?? (typeof copiedText === "string" ? copiedText : undefined);
  },

  /** It shows a question mark: what it was to is gone, or never was chosen. */
  isLost(block: Block, find: FindNumber): boolean {
    if (citedSources.isCitation(block)) {
      const { bibIds = [], nodes = bibIds } = block.cslInfo ?? {};
      return nodes.length === 0;
    }
    return Object.hasOwn(kinds, block.text) && references.getText(block, find) === undefined;
  },

  /** A copy says what its references show, since it may go where their targets aren't. */
  keepTexts: (lines: Lines, find: FindNumber): Lines =>
    blockContents.mapBlocks({ lines }, (block) => {
      const copiedText = references.getText(block, find);
      return copiedText === undefined ? block : ({ ...block, copiedText } as Block);
    }).lines,

  /** Such as "Figure 3"; nothing for a caption without. */
  getCaptionName(resolution: CaptionResolution): string {
    if (resolution.type === "custom") return resolution.prefixResolved;
    return resolution.type === "auto" ? `${resolution.prefix} ${resolution.count}` : "";
  },

  getSectionNumber: ({ text }: SectionNumber): string => withoutDot(text),
};

/** It belongs to the heading or the theorem; within a sentence it would end that. */
const withoutDot = (number: string): string => number.trim().replace(/\.$/, "");

function writeSection(section: SectionNumber, display: string | undefined): string {
  const title = getTitle(section.line);
  const number = references.getSectionNumber(section);
  const text = (display || getDefault(number))
    .replaceAll(sectionRefTemplate.prefix, () => number)
    .replaceAll(sectionRefTemplate.text, () => title);
  // Where headings have no number, a reference to the number alone would vanish.
  return text.trim() ? text : title;
}

/** "Section 2.1", but "Chapter 2", "Art. 2" or "§ 2" where the number says so itself, unlike "II. 2", and the
 * title where there is none. */
function getDefault(number: string): string {
  if (!number) return sectionRefTemplate.text;
  const isNamed = /§|\p{L}{2,}\s|\p{L}\p{Ll}+\.\s/u.test(number);
  return isNamed ? sectionRefTemplate.prefix : sectionRefTemplate.default;
}

const getTitle = ({ blocks }: LineModel): string =>
  blocks.map((block) => (blockKinds.isTextBlockModel(block) ? block.text : " ")).join("");
