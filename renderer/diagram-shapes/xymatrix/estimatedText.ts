// A diagram is laid out before it is drawn, and in the same way on every machine. So nothing can be
// measured, and the sizes of its texts are estimated: in pixels, as its cells are drawn.
import { getEditorLatex } from "../../conversion/writing/editorLatex.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { Size } from "./types.ts";

const letterWidths = new Map(
  (
    [
      ["',.;:!|/ijl′", 4.6],
      ["()[]{}⟨⟩tIJ ", 5.8],
      ["cers", 6.7],
      ["abkoqz*∗∘", 7.7],
      ["dghpvxy0123456789", 8.5],
      ["fnuFLSΓ", 9.4],
      ["BEP", 10.4],
      ["mDHNOQUℂℚℝℤ", 13.4],
      ["MW", 16.5],
    ] as const
  ).flatMap(([letters, width]) => [...letters].map((letter) => [letter, width] as const)),
);
const otherWidth = 12;
/** Before and behind a sign together. */
const airs: Readonly<Record<string, number>> = { Binary: 6, Vary: 6, Relation: 10, Punctuation: 3 };
const operatorAir = 3;
const columnAir = 14;
const rootSign = 16;

/** Of the letters in these elements. */
const scales: Readonly<Record<string, number>> = {
  powerValue: 0.75,
  indexValue: 0.75,
  from: 0.75,
  to: 0.75,
  textValue: 0.8,
};

const lineHeight = 22;
/** On both sides together. */
const padding = 6;

/** How large a cell's text will be. Never less than by the number of its letters, by which stored diagrams
 * were laid out. */
export function estimateText(editor: EditorModel): Size {
  const latex = getEditorLatex(editor);
  const lines = latex
    .replace(/\\(begin|end)\{\w+\*?\}/g, "")
    .replace(/\\(left|right|text|math\w+|operatorname)(?![a-z])/gi, "")
    .split("\\\\")
    .map((line) => line.replace(/\\[a-z]+/gi, "x").replace(/[\\{}_^\s]/g, ""));
  return {
    width: Math.max(
      padding + estimateWidth(editor.lines),
      ...lines.map(({ length }) => 7.5 * length),
    ),
    height:
      lineHeight * lines.length + (/[_^]/.test(latex) ? 6 : 0) + (tallCommand.test(latex) ? 12 : 0),
  };
}

const tallCommand = /\\(frac|sqrt|sum|int|prod|matrix|begin)/;

export const estimateWidth = (lines: readonly LineModel[]): number =>
  Math.max(0, ...lines.map(({ blocks }) => sum(blocks.map(getBlockWidth))));

const getBlockWidth = (block: Block): number =>
  block.type === "composite" ? getCompositeWidth(block) : getTextWidth(block.text);

function getCompositeWidth({ elements, text }: CompositeBlock): number {
  // What isn't a table has one column, in which all stands one above another.
  const columns = [0];
  for (const [key, part] of Object.entries(elements)) {
    const column = tabularKeys.getTabularCellIndexFromKey(key).column || 0;
    const width = (scales[key] ?? 1) * estimateWidth(part?.lines ?? []);
    columns[column] = Math.max(columns[column] ?? 0, width);
  }
  const content = sum(columns) + columnAir * (columns.length - 1);
  if (text === "\\sqrt") return rootSign + content;
  return Object.keys(elements).every((key) => key === "from" || key === "to")
    ? getSignWidth(text) + content
    : content;
}

/** Of an arrow, a big operator or the name of a function. Brackets have several to choose from. */
function getSignWidth(command: string): number {
  const [sign = ""] = symbolRegistry.getByName(command)?.symbol?.split(" ") ?? [];
  return getTextWidth(sign) + operatorAir;
}

const getTextWidth = (text: string): number =>
  sum(
    [...text].map(
      (letter) =>
        (letterWidths.get(letter) ?? otherWidth) +
        (airs[symbolRegistry.categoryByUnicodeChar(letter)] ?? 0),
    ),
  );

const sum = (sizes: readonly number[]): number => sizes.reduce((total, size) => total + size, 0);
