// The space between symbols isn't typed: it follows from what kind of symbol stands next to what.
// A text is cut into runs of one kind, which the style sheet pads; names of operators and
// integrals get classes that take some of their own space away.
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { type GraphemeString, graphemeText } from "../../model/records/graphemeText.ts";
import type { Block, TextBlock } from "../../model/records/types.ts";
import type { SpacingCategory } from "../../symbols/spacingCategories.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { PreviousBlockInfo } from "../types.ts";

/** Characters of one text block that are drawn as one `block` element. */
export interface MathTextRun {
  readonly text: string;
  /** The element's class. */
  readonly category: SpacingCategory;
  readonly key: string;
}

const spacedAsNormal: ReadonlySet<SpacingCategory> = new Set([
  "Alphabetic",
  "Diacritic",
  "Fence",
  "Glyph",
  "Large",
  "Space",
  "Special",
]);

/** Beside these an operator's name needs no room of its own. */
const closeToOperatorName: ReadonlySet<SpacingCategory> = new Set([
  "Binary",
  "Closing",
  "Opening",
  "Relation",
  "Space",
  "Unary",
  "Vary",
]);

export const mathSpacingCategories = {
  getTextBlockInfo(
    block: TextBlock,
    graphemes: GraphemeString,
    previous: Partial<PreviousBlockInfo> | undefined,
    renderContext?: string,
  ): MathTextRun[] {
    const runs: MathTextRun[] = [];
    let previousCluster = "";
    let lastCategory: SpacingCategory | undefined;
    for (let index = 0; index < graphemes.length; index++) {
      const cluster = graphemes.charAt(index);
      let category =
        cluster === "."
          ? resolveDotCategory(previousCluster, graphemes.charAt(index + 1))
          : getAbstractCategory(symbolRegistry.categoryByUnicodeChar(cluster));
      if (category === "Vary") category = resolveVaryCategory(lastCategory, previous);
      if (renderContext === "z-spec" && cluster === "|") category = "Binary";

      const run = runs.at(-1);
      if (run && isRelatedCategory(run.category, category, previousCluster, cluster)) {
        runs[runs.length - 1] = { ...run, text: run.text + cluster, category };
      } else {
        runs.push({ text: cluster, category, key: `${block.id}${index}` });
      }
      previousCluster = cluster;
      if (isOpeningBar(cluster, lastCategory, previous)) lastCategory = "Opening";
      else if (!isSpace(cluster)) lastCategory = category;
    }
    return runs;
  },

  buildClassForOperatorName(
    previous: Partial<PreviousBlockInfo> | undefined,
    next: Block | undefined,
  ): string {
    const closeLeft =
      !previous?.block ||
      previous.isOperatorName ||
      // An arrow has room of its own, too.
      previous.category === "Relation" ||
      blockUtils.isIntegralLikeBlock(previous.block) ||
      blockUtils.isOpenBlock(previous.block) ||
      isTextCloseToOperatorName(previous.block, "last");
    return [closeLeft && "close-left", needsNoRoom(next) && "close-right"]
      .filter(Boolean)
      .join(" ");
  },

  /** A relation or an operator has no room towards the bracket that it stands at, as in (→), nor
   * towards its own script. */
  buildClassForSign: (before: Block | undefined, next: Block | undefined): string =>
    [
      blockUtils.isOpenBlock(before) && "close-left",
      (blockUtils.isCloseBlock(next) || blockUtils.isPowerIndex(next)) && "close-right",
    ]
      .filter(Boolean)
      .join(" "),

  /** The script of a name, a relation or an operator keeps the room behind that: sin²x. */
  buildClassForScript(
    previous: Partial<PreviousBlockInfo> | undefined,
    next: Block | undefined,
  ): string | undefined {
    if (!next || blockUtils.isCloseBlock(next)) return undefined;
    if (previous?.isOperatorName) return needsNoRoom(next) ? undefined : "behind-name";
    const category = previous?.category ?? getCategoryAtEdge(previous?.block, "last");
    if (category === "Relation") return "behind-relation";
    return category === "Binary" || category === "Vary" ? "behind-binary" : undefined;
  },

  /** Integrals in a row stand closer, unless limits are in the way. */
  buildClassForIntegral(previous: Partial<PreviousBlockInfo> | undefined): string | undefined {
    return isBehindPlainIntegral(previous) ? "int-ml" : undefined;
  },
  buildClassForOIntegral(previous: Partial<PreviousBlockInfo> | undefined): string | undefined {
    return isBehindPlainIntegral(previous) ? "oint-ml" : undefined;
  },
};

function getAbstractCategory(category: SpacingCategory): SpacingCategory {
  return spacedAsNormal.has(category) ? "Normal" : category;
}

/** It is part of a number, and of three dots for what is left out. */
function resolveDotCategory(before: string, after: string): SpacingCategory {
  return /^[\d.]$/.test(before) || /^[\d.]$/.test(after) ? "Normal" : "Punctuation";
}

/** A minus is a sign or an operator, by what stands before it. */
function resolveVaryCategory(
  last: SpacingCategory | undefined,
  previous: Partial<PreviousBlockInfo> | undefined,
): SpacingCategory {
  if (last === "Unary" || last === "Binary") return last;
  if (last === "Normal" || last === "Closing") return "Binary";
  if (last) return "Unary";
  const block = previous?.block;
  if (!block) return "Unary";
  if (block.type === "single") return blockUtils.isCloseBlock(block) ? "Binary" : "Unary";
  const opensTerm = previous.category === "Relation" || previous.category === "OpOrFn";
  return opensTerm ? "Unary" : "Binary";
}

/** Where a minus would be a sign, and behind an operator: |+⟩, a + |−1|. */
const isOpeningBar = (
  cluster: string,
  last: SpacingCategory | undefined,
  previous: Partial<PreviousBlockInfo> | undefined,
): boolean =>
  /^[|‖]$/.test(cluster) && (last === "Binary" || resolveVaryCategory(last, previous) === "Unary");

/** A colon and a relation behind it are one sign, as in ":="; otherwise a colon stands alone. */
function isRelatedCategory(
  runCategory: SpacingCategory,
  category: SpacingCategory,
  previousCluster: string,
  cluster: string,
): boolean {
  if (cluster === previousCluster) return true;
  if (previousCluster === ":") return category === "Relation";
  if (cluster === ":") return runCategory === "Relation";
  return runCategory === category;
}

function isSpace(cluster: string): boolean {
  return cluster === " " || cluster === "\u2009";
}

function needsNoRoom(next: Block | undefined): boolean {
  return blockUtils.isOpenCloseOrPowerIndex(next) || isTextCloseToOperatorName(next, "first");
}

function isTextCloseToOperatorName(block: Block | undefined, end: "first" | "last"): boolean {
  const category = getCategoryAtEdge(block, end);
  if (category === "Closing" && end === "last") return false;
  return category !== undefined && closeToOperatorName.has(category);
}

function getCategoryAtEdge(
  block: Block | undefined,
  end: "first" | "last",
): SpacingCategory | undefined {
  if (!block || !blockKinds.isTextBlockModel(block)) return undefined;
  const text = graphemeText.getGraphemeString(block);
  return symbolRegistry.categoryByUnicodeChar(text.charAt(end === "first" ? 0 : text.length - 1));
}

function isBehindPlainIntegral(previous: Partial<PreviousBlockInfo> | undefined): boolean {
  const block = previous?.block;
  return blockUtils.isIntegralOrOIntegral(block) && !block.elements.from && !block.elements.to;
}
