import { scriptSigns } from "../fonts/scriptSigns.ts";
import { blockKinds } from "./blockKinds.ts";
import { blockUtils } from "./blockUtils.ts";
import { decimalComma } from "./decimalComma.ts";
import { modelFactory } from "./modelFactory.ts";
import type { Block, EditorModel } from "./types.ts";

/**
 * The cell of a table as spreadsheets and charts take it: "V (mag)" and "0.29" are words and numbers there,
 * also where they are formulas in the document. What only a formula can say stays one.
 */
export function writePlainFormulas<Cell extends Pick<EditorModel, "lines">>(cell: Cell): Cell {
  const write = (block: Block): Block => {
    const text = blockKinds.isInlineMathArea(block) ? toSigns(block.elements.mathValue) : undefined;
    return text === undefined ? block : modelFactory.createTextBlock(text, { style: block.style });
  };
  return {
    ...cell,
    lines: cell.lines.map((line) => ({ ...line, blocks: line.blocks.map(write) })),
  };
}

function toSigns(editor: EditorModel | undefined): string | undefined {
  const [line, ...others] = editor?.lines ?? [];
  const parts = line?.blocks.map(toSign) ?? [];
  if (others.length > 0 || parts.includes(undefined)) return undefined;
  return parts.join("").replace(powerOfTen, (_, factor = "1", power) => {
    return `${factor}e${scriptSigns.toPlain(power, scriptSigns.superscripts)}`;
  });
}

/** "2.7×10⁻¹³", "10⁵" */
const powerOfTen = /(?<=^-?)(?:(\d[\d.,]*)[×⋅])?10([⁻⁰¹²³⁴-⁹]+)$/;

function toSign(block: Block): string | undefined {
  if (block.type !== "composite") {
    return block.text.replaceAll(decimalComma, ",").replaceAll("−", "-");
  }
  if (!blockUtils.isPowerIndex(block)) return undefined;
  const { indexValue, powerValue } = block.elements;
  const [index, power] = [toSigns(indexValue), toSigns(powerValue)];
  if (index === undefined || power === undefined) return undefined;
  return toScript(index, "_", smallIndexes) + toScript(power, "^", smallPowers);
}

function toScript(text: string, mark: string, small: ReadonlyMap<string, string>): string {
  if (/^[-+\d]*$/.test(text)) return text.replace(/./g, (sign) => small.get(sign) ?? sign);
  return mark + (/^(\w+|.)$/u.test(text) ? text : `(${text})`);
}

const turn = (signs: ReadonlyMap<string, string>) =>
  new Map(Array.from(signs, ([small, plain]) => [plain, small]));
const smallIndexes = turn(scriptSigns.subscripts);
const smallPowers = turn(scriptSigns.superscripts);
