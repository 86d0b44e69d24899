/*
 * Turns an array written exactly as one of the known long division patterns back into a division
 * block. The text ahead is first compared with the fixed pieces of each pattern, and only after a
 * match is the source read on. Then the fixed pieces are taken in turn, while the math reader
 * reads the parts between them. The working lines lose their underlines and get keys by their
 * order.
 */
import { longDivisionPatterns } from "../../math-composites/long-division/longDivisionLatex.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type { CompositeBlock, LineModel } from "../../model/records/types.ts";
import { grammarHelper } from "./grammarHelper.ts";
import type { LatexSource } from "./LatexSource.ts";
import type { MathReader } from "./MathReader.ts";

/** A longer one isn't looked for. */
const longest = 5000;

/**
 * LaTeX has no long division: ours leaves as an array. One that looks exactly like that is a
 * division again. Reads behind "\begin{array}", or takes nothing.
 */
export function readLongDivision(
  source: LatexSource,
  math: MathReader,
): CompositeBlock | undefined {
  // The caller has read the beginning already, but the first piece of a pattern contains it, so it
  // is put back for the comparison.
  const text = `\\begin{array}${source.look(ahead)?.[0]}`;
  const pattern = longDivisionPatterns.find(({ pieces }) => isWrittenAs(text, pieces));
  if (!pattern) return undefined;
  const { layout, pieces } = pattern;
  const parts: Record<string, readonly LineModel[]> = {};
  source.expect(toPattern((pieces[0] as string).replace("\\begin{array}", "")));
  // Fixed text has even places and the name of a part odd ones. Each part ends where the next
  // fixed text begins, which is then taken too.
  for (let index = 1; index < pieces.length; index += 2) {
    const end = toPattern(pieces[index + 1] as string);
    parts[pieces[index] as string] = math.readLines(end);
    source.expect(end);
  }
  // A pattern may lack either kind of working line. Both share one count, so with one first line
  // the others begin at index 1.
  const { divident, divisor, firstLine = [], lines = [], quotient } = parts;
  const workingLines = [...firstLine, ...lines].map((line, index) => [
    remainderKeys.buildRemainderKey(index),
    modelFactory.createEditorWith([withoutRule(line)]),
  ]);
  const elements = {
    quotient: modelFactory.createEditorWith(quotient),
    divisor: modelFactory.createEditorWith(divisor),
    divident: modelFactory.createEditorWith(divident),
    ...Object.fromEntries(workingLines),
  };
  return { ...modelFactory.createComposite("\\longdivision"), layout, elements } as CompositeBlock;
}

const ahead = new RegExp(`[\\s\\S]{0,${longest}}`, "y");

/**
 * Looks for the fixed pieces in order, each behind the one before. An inner array or
 * "\multicolumn" in between means another table, as the piece found might belong to that.
 */
function isWrittenAs(text: string, pieces: readonly string[]): boolean {
  if (!text.startsWith(pieces[0] as string)) return false;
  let position = (pieces[0] as string).length;
  for (let index = 2; index < pieces.length; index += 2) {
    const found = text.indexOf(pieces[index] as string, position);
    if (found < 0 || /\{array\}|\\multicolumn/.test(text.slice(position, found))) return false;
    position = found + (pieces[index] as string).length;
  }
  return true;
}

/** The reader skips blanks in front of what ends a part. */
function toPattern(piece: string): RegExp {
  const escaped = piece.trim().replace(/[\\^$.*+?()[\]{}|]/g, "\\$&");
  // Blanks within a piece may be more, fewer or missing in the source.
  return new RegExp(`\\s*${escaped.replace(/\s+/g, "\\s*")}`, "y");
}

/** The block draws the rule under a number itself. */
function withoutRule(line: LineModel): LineModel {
  // An underline gives way to the blocks of its first line, or to nothing if it is empty.
  const blocks = line.blocks.flatMap((block) => {
    const isRule = blockKinds.isComposite(block) && block.text === "\\underline";
    return isRule ? (Object.values(block.elements)[0]?.lines[0]?.blocks ?? []) : [block];
  });
  return { ...line, blocks: grammarHelper.processLine(blocks) };
}
