import { scriptSigns } from "../fonts/scriptSigns.ts";
import { blockKinds } from "./blockKinds.ts";
import { blockUtils } from "./blockUtils.ts";
import { decimalComma } from "./decimalComma.ts";
import { modelFactory } from "./modelFactory.ts";
import type { Block, EditorModel } from "./types.ts";

/**
 * The cell of a table as spreadsheets and charts take it: "V (mag)" and "0.29" are words and numbers there,
 * also where they are formulas in the document. What only a formula can say stays one. A power of ten is
 * part of a number only where that is the whole cell: "2.7e-13", but "in 10⁶ people".
 */
export function writePlainFormulas<Cell extends Pick<EditorModel, "lines">>(cell: Cell): Cell {
  const parts = cell.lines.flatMap(({ blocks }) => blocks.filter(({ text }) => text.trim()));
  const write = (block: Block): Block => {
    const signs = blockKinds.isInlineMathArea(block)
      ? toSigns(block.elements.mathValue)
      : undefined;
    if (signs === undefined) return block;
    const text = parts.length === 1 ? signs.replace(powerOfTen, toExponent) : signs;
    return modelFactory.createTextBlock(text, { style: block.style });
  };
  return {
    ...cell,
    lines: cell.lines.map((line) => ({ ...line, blocks: line.blocks.map(write) })),
  };
}

function toSigns(editor: EditorModel | undefined): string | undefined {
  const [line, ...others] = editor?.lines ?? [];
  return others.length > 0 ? undefined : join(line?.blocks.map(toSign) ?? []);
}

/** With a blank where a script would go on: "k_B T", but "v_x²". */
function join(parts: readonly (string | undefined)[]): string | undefined {
  if (parts.includes(undefined)) return undefined;
  return parts.reduce<string>((text, next = "") => {
    const goesOn = /[_^](?:\w+|.)$/u.test(text) && /^[\p{L}\p{Nd}]/u.test(next);
    return text + (goesOn ? " " : "") + next;
  }, "");
}

/** "2.7×10⁻¹³", "10⁵" */
const powerOfTen = /(?<=^-?)(?:(\d[\d.,]*)[×⋅*∗])?10([⁻⁰¹²³⁴-⁹]+)$/;
const toExponent = (_number: string, factor = "1", power = "") =>
  `${factor}e${scriptSigns.toPlain(power, scriptSigns.superscripts)}`;

function toSign(block: Block): string | undefined {
  if (block.type !== "composite") {
    return block.text.replaceAll(decimalComma, ",").replaceAll("−", "-");
  }
  if (!blockUtils.isPowerIndex(block)) return undefined;
  const { indexValue, powerValue } = block.elements;
  const [index, power] = [toSigns(indexValue), toSigns(powerValue)];
  if (index === undefined || power === undefined) return undefined;
  return join([toScript(index, "_", smallIndexes), toScript(power, "^", smallPowers)]);
}

function toScript(text: string, mark: string, small: ReadonlyMap<string, string>): string {
  if (/^[-+\d]*$/.test(text)) return text.replace(/./g, (sign) => small.get(sign) ?? sign);
  return mark + (/^(\w+|.)$/u.test(text) ? text : `(${text})`);
}

const turn = (signs: ReadonlyMap<string, string>) =>
  new Map(Array.from(signs, ([small, plain]) => [plain, small]));
const smallIndexes = turn(scriptSigns.subscripts);
const smallPowers = turn(scriptSigns.superscripts);
