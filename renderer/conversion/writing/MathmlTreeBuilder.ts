/*
 * Turns the blocks of a formula into a tree of MathML nodes. Text is cut into tokens here, while
 * composites and single symbols are looked up in the registry and handed this builder, so that
 * they can call back for their inner editors. On the way, stretched delimiters gather their
 * content into rows, and scripts take over the node before them. The context variant is the one
 * piece of state and is fixed at construction.
 */
import { blockUtils } from "../../model/records/blockUtils.ts";
import { decimalComma } from "../../model/records/decimalComma.ts";
import type { Block, CompositeBlock, EditorModel, SingleBlock } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { MathmlGenerator, MathmlNode } from "../../symbols/types.ts";
import { findStretchedDelimiters } from "./delimiterPairs.ts";

const variants: Readonly<Record<string, string>> = {
  "\\mathbf": "bold",
  "\\mathit": "italic",
  "\\mathrm": "normal",
  "\\mathbb": "double-struck",
  "\\mathcal": "script",
  "\\mathscr": "script",
  "\\mathfrak": "fraktur",
  "\\mathsf": "sans-serif",
  "\\mathtt": "monospace",
  "\\boldsymbol": "bold-italic",
};

/** Builds the MathML tree of mathematics. Composites write themselves and call back. */
export class MathmlTreeBuilder implements MathmlGenerator {
  private readonly contextVariant: string | undefined;

  constructor(contextVariant?: string) {
    this.contextVariant = contextVariant;
  }

  /**
   * Gives a new builder, so a composite that switches the variant for its content leaves its
   * neighbours as they were.
   */
  withContextMathvariant(variant: string): MathmlTreeBuilder {
    return new MathmlTreeBuilder(variant);
  }

  /** A whole formula of a block such as `\math-container`. */
  generateMath(block: CompositeBlock): MathmlNode {
    const node = this.fromComposite(block);
    return node.type === "math" ? node : { type: "math", elements: [node] };
  }

  generateEditor(
    editor: EditorModel | undefined,
    { forceTable }: { readonly forceTable?: boolean } = {},
  ): MathmlNode {
    const lines = (editor?.lines ?? []).map(({ blocks }) => this.fromBlocks(blocks));
    // A single line stands without a table, and no line gives an empty row; when forced, no line
    // gives a table without rows.
    if (lines.length < 2 && !forceTable) return lines[0] ?? toRow([]);
    return {
      type: "mtable",
      mcEditorGroup: true,
      columnalign: "left",
      rows: lines.map((element) => ({ type: "mtr", cells: [{ type: "mtd", element }] })),
    };
  }

  /** Delimiters stretch with their row, so each pair has one of its own. */
  private fromBlocks(blocks: readonly Block[]): MathmlNode {
    const pairs = findStretchedDelimiters(blocks);
    const stretched = new Set(pairs.flat());
    const openings = new Set(pairs.map((members) => members[0]));
    const closings = new Set(pairs.map((members) => members.at(-1)));
    // A stack of open rows. For the blocks a ( b ) with the pair 1 and 3, the opening starts a
    // second row, which the closing wraps in one mrow and adds behind a. A script that follows
    // then takes the whole bracket as its base.
    const rows: MathmlNode[][] = [[]];
    for (const [index, block] of blocks.entries()) {
      if (openings.has(index)) rows.push([]);
      const row = rows.at(-1) as MathmlNode[];
      for (const node of this.fromBlock(block, stretched.has(index))) {
        row.push(blockUtils.isPowerIndex(block) ? withBase(node, row) : node);
      }
      if (closings.has(index)) {
        rows.pop();
        rows.at(-1)?.push({ type: "mrow", elements: row });
      }
    }
    return toRow(rows[0] as MathmlNode[]);
  }

  private fromBlock(block: Block, isStretched: boolean): readonly MathmlNode[] {
    switch (block.type) {
      case "composite":
        return [withStyle(this.fromComposite(block), block)];
      case "single":
        return [withStyle(this.fromComposite({ ...block, ___normal: !isStretched }), block)];
      case "unknown-command":
        return [{ type: "mtext", value: block.text }];
      default:
        return this.fromText(block).map((node) => withStyle(node, block));
    }
  }

  private fromComposite(block: CompositeBlock | SingleBlock): MathmlNode {
    const definition = symbolRegistry.getCustomSymbolComponent(block.text);
    // An unknown symbol gives an empty node here, where the LaTeX writer throws.
    return definition?.toMathml?.(block, this) ?? { type: "empty" };
  }

  private fromText({ style, text }: Block): readonly MathmlNode[] {
    const { isBold, mathType } = style ?? {};
    const alphabet = mathType ?? (isBold ? "\\mathbf" : "");
    // A math type goes before bold; the context counts where neither names a known variant.
    const mathvariant = variants[alphabet] ?? this.contextVariant;
    // Letters that are set upright make one word.
    const tokens = text.match(mathvariant === "normal" ? wordTokens : letterTokens) ?? [];
    return tokens.map((token): MathmlNode => {
      if (/^\s/.test(token)) return { type: "mspace", count: token.length };
      if (token === "-") return { type: "mo", value: "−" };
      const value = writeInAlphabet(token, alphabet).replaceAll(decimalComma, ",");
      // Letters already swapped for signs of their alphabet carry no variant, which would style
      // them twice.
      const variant = value === token && mathvariant && { mathvariant };
      if (/^\p{Nd}/u.test(value)) return { type: "mn", value, ...variant };
      if (/^\p{L}/u.test(value)) return { type: "mi", value, ...variant };
      const isName = symbolRegistry.categoryByUnicodeChar(value) === "Normal";
      return isName ? { type: "mi", value } : { type: "mo", value };
    });
  }
}

/** The letters themselves, since browsers know no alphabet by its name but the upright one. */
function writeInAlphabet(token: string, alphabet: string): string {
  // Of script letters the capitals go by one name and the others by another
  const names = /^\\math(cal|scr)$/.test(alphabet) ? ["\\mathcal", "\\mathscr"] : [alphabet];
  const find = (letter: string) =>
    names.map((name) => symbolRegistry.getByName(`${name}{${letter}}`)?.symbol).find(Boolean);
  // Splits by code points. A letter that the registry lacks stays as it is; if none changes, the
  // caller sets the variant instead.
  return variants[alphabet] && alphabet !== "\\mathrm"
    ? Array.from(token, (letter) => find(letter) ?? letter).join("")
    : token;
}

/**
 * "3.14x" gives "3.14" and "x". "1,2" gives three tokens, unless U+FE00 follows the comma, which
 * makes it one number. Combining marks stay with their letter.
 */
const letterTokens = /\s+|\d+(?:(?:\.|,\ufe00)\d+)*|.\p{M}*/gu;
const wordTokens = /\s+|\d+(?:(?:\.|,\ufe00)\d+)*|[\p{L}\p{M}]+|.\p{M}*/gu;

function toRow(elements: readonly MathmlNode[]): MathmlNode {
  const [first] = elements;
  return first && elements.length === 1 ? first : { type: "mrow", elements };
}

/** In the document a script stands behind its base, in MathML around it. */
function withBase(script: MathmlNode, row: MathmlNode[]): MathmlNode {
  const before = row.at(-1);
  // For "ab" with a square behind it, b leaves the row and becomes the base, so the caller has to
  // push the result in its place. With nothing or a space before it, the script is returned
  // unchanged.
  if (!("base" in script) || !before || before.type === "mspace") return script;
  row.pop();
  return { ...script, base: before } as MathmlNode;
}

function withStyle(node: MathmlNode, { style }: Block): MathmlNode {
  const { color, mathModeType } = style ?? {};
  const colored =
    color && !colorUtils.isBlackColor(color)
      ? { ...node, mathcolor: colorUtils.colorToHex(color, colorUtils.blackArr) }
      : node;
  // A math node takes a colour but no wrapper, since it can't stand inside mstyle.
  if (!mathModeType || node.type === "math") return colored;
  return { type: "mstyle", displaystyle: mathModeType === "\\displaystyle", element: colored };
}
