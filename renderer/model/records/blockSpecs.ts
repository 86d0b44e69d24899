import type { CaptionKind } from "./captionRecords.ts";
import type { PlaceKind } from "./placeRules.ts";
import type { CompositeBlock } from "./types.ts";

/** What editing, storing and sharing have to know of a kind of block. */
interface BlockSpec {
  /** What its areas take, but for captions; mathematics where nothing is said. */
  readonly inside?: PlaceKind;
  /** It is no part of what is written above it. */
  readonly beginsPart?: boolean;
  /** It stands alone on its line. */
  readonly fillsLine?: boolean | ((block: CompositeBlock) => boolean);
  /** It stands among letters and is styled like one. */
  readonly isLikeLetter?: boolean;
  /** References name it by its id. */
  readonly isReferenceTarget?: boolean;
  /** With what its number is counted, or that of its caption. */
  readonly countsAs?: "theorem" | "exercise" | "footnote" | "anchor" | CaptionKind;
  /** Which places offer it besides text, where everything may stand. */
  readonly offeredIn?: readonly PlaceKind[];
  /** A sentence keeps it when it is pasted to where only lines of words stand. */
  readonly isBroughtAlong?: boolean;
  /** What comes, goes and moves in it, for people who change it at the same time. */
  readonly parts?: "rows" | "cells" | "shapes" | "boxes" | "sides" | "steps";
  /** Its cells are lines of a formula. */
  readonly hasLinesAsCells?: boolean;
}

const group: BlockSpec = { inside: "text", fillsLine: true };
const part: BlockSpec = { ...group, beginsPart: true, isReferenceTarget: true };
const line: BlockSpec = { inside: "inline-only" };
const grid: BlockSpec = { parts: "rows", hasLinesAsCells: true };
const picture: BlockSpec = { ...line, isReferenceTarget: true, countsAs: "image" };
const table: BlockSpec = { isReferenceTarget: true, countsAs: "table", parts: "cells" };
const sign: BlockSpec = { isLikeLetter: true, isBroughtAlong: true };
const script: BlockSpec = { ...line, isLikeLetter: true, offeredIn: ["inline-only"] };
const anchor: BlockSpec = { isLikeLetter: true, offeredIn: ["inline-only", "math"] };

/**
 * One row for each kind that is more than a sign or a part of a formula. Who adds a kind enters it
 * here, and whatever asks this table knows it. How it is drawn and written is its definition's.
 */
export const blockSpecs: Readonly<Record<string, BlockSpec | undefined>> = {
  // Parts of the document
  "\\theorem": { ...part, countsAs: "theorem" },
  "\\exercise": { ...part, countsAs: "exercise" },
  "\\text-mode-group": { ...group, parts: "sides" },
  "\\boxed-container": group,
  "\\underline-section": group,
  "\\code-section": { inside: "plain", fillsLine: true },
  "\\z-schema": { fillsLine: true, parts: "boxes" },
  "\\z-syntax": { fillsLine: true },
  "\\bibliography": { fillsLine: true, beginsPart: true },
  "\\table-of-content": { fillsLine: true },
  "\\table-of-content-item": { inside: "text" },
  "\\horizontal-line": { fillsLine: true },
  "\\page-break": { fillsLine: true },
  "\\tvi-tag-ref": { fillsLine: true },

  // Tables and pictures
  "\\table": { ...table, ...group },
  "\\latex-table": { ...table, ...line },
  "\\diagram": {
    fillsLine: ({ isInline }) => !isInline,
    isReferenceTarget: true,
    countsAs: "diagram",
    parts: "shapes",
  },
  "\\image-container": { ...picture, fillsLine: true },
  "\\inline-image": picture,
  "\\video-container": { fillsLine: true },

  // Mathematics
  "\\math-container": { fillsLine: ({ displayMode }) => !!displayMode },
  "\\inline-math": { offeredIn: ["raw-latex", "inline-only"] },
  "\\multiline": { fillsLine: true },
  "\\align": { ...grid, fillsLine: true },
  "\\gather": { ...grid, fillsLine: true },
  "\\aligned": grid,
  "\\gathered": grid,
  "\\matrix": grid,
  "\\smallmatrix": { parts: "rows" },
  "\\cases": grid,
  "\\drcases": grid,
  "\\sqcases": grid,
  "\\array": grid,
  "\\longdivision": { parts: "steps" },
  "\\math-mode-group": { parts: "sides" },
  "\\text": { inside: "plain" },
  "\\qed": { offeredIn: ["math"] },

  // Among words
  "\\text-mode-group-inline": { ...line, offeredIn: ["inline-only"], parts: "sides" },
  "\\inline-boxed": { ...line, isBroughtAlong: true },
  "\\raw-latex": { inside: "raw-latex" },
  "\\super-script": script,
  "\\sub-script": script,
  "\\checkbox": { isLikeLetter: true, offeredIn: ["inline-only"] },
  "\\tolvane": { isLikeLetter: true, offeredIn: ["raw-latex", "inline-only"] },
  "\\$": { offeredIn: ["raw-latex", "inline-only"] },
  "\\backslash": { offeredIn: ["raw-latex", "inline-only"] },
  "\\footnote": { ...anchor, countsAs: "footnote" },
  "\\anchor-tag": { ...anchor, isReferenceTarget: true, countsAs: "anchor" },
  "\\anchor-tag-ref": anchor,
  "\\cite": sign,
  "\\tag-ref": sign,
  "\\section-ref": sign,
  "\\theorem-ref": { isBroughtAlong: true },
  "\\image-caption-ref": sign,
  "\\table-caption-ref": sign,
  "\\diagram-caption-ref": sign,
  "\\page-number": sign,
  "\\page-count": sign,
  "\\page-section-level-1": sign,
  "\\page-section-level-2": sign,
  "\\page-section-level-3": sign,
  // The caret's place in a shortcut. It is never stored.
  "\\cursor-placement": { isLikeLetter: true },
};
