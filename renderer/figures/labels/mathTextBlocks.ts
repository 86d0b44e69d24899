// The texts of figures are written with the small letters and digits of Unicode: "Vₘₐₓ", "x²". Those
// come from several fonts and look uneven, so they are drawn as the editor's own scripts. So is the dot of
// a rate, which fonts put where it can't be seen.
import { scriptSigns } from "../../model/fonts/scriptSigns.ts";
import type { Block, CompositeBlock, EditorModel, TextBlock } from "../../model/records/types.ts";

const { superscripts, toPlain } = scriptSigns;
/** The sun's sign is one, too: "L☉" */
const subscripts = new Map([...scriptSigns.subscripts, ["☉", "⊙"]]);

const [low, high] = [subscripts, superscripts].map((table) => [...table.keys()].join(""));
/** Plain signs, a subscript and a superscript, each of which may be missing */
const pieces = new RegExp(`([^${low}${high}]*)([${low}]*)([${high}]*)`, "gu");

const dot = "\u0307";
const dottedLetter = /(\p{L}\u0307)/u;

/** What stands behind a number: " m/s", "°C" */
export const unitPattern = /[ /°]\p{L}.*/gu;
/** Names like "max"; a letter alone is a quantity. */
const names = /[A-Za-z]{3,}|\b(?:Re|Im)\b/;
/** Behind the quantity of an axis: "t (s)" */
const axisUnit = /(?<= )\((?:°C|[µkMGmnp]?(?:Hz|[msgVAKMΩ])(?:\/s)?)\)$/;
/** "K⁺", "SO₄²⁻" */
const ion = /^(?:[A-Z][a-z]?[₀-₉]*)+(?=[²³⁴]?[⁺⁻]$)/;
const wordPattern = new RegExp([names, axisUnit, ion].map(({ source }) => source).join("|"), "gu");

/** Formulas have their own space around these. */
const spacedSigns = / ?([=≈<>≤≥→]) ?| ([+−×]) (?=\S)/gu;
/** The star of a name: "x*", "σ*(2p)". Elsewhere it is a product. */
const star = /(?<=\p{L})\*(?! ?[\p{L}\d(])|(?<=[σπ])\*(?=\()/gu;

/** The blocks of a formula that is given as text; what the pattern finds is upright. */
export function getMathTextBlocks(
  given: string,
  id: string,
  upright = wordPattern,
): readonly Block[] {
  const blocks: Block[] = [];
  const text = given.replace(spacedSigns, "$1$2").replace(star, scriptSigns.raisedStar);
  const add = (run: string, isUpright: boolean) => {
    for (const [, plain, subscript, superscript] of run.matchAll(pieces)) {
      const nextId = () => (blocks.length > 0 ? `${id}-${blocks.length}` : id);
      for (const part of plain?.split(dottedLetter) ?? []) {
        if (part.endsWith(dot)) {
          blocks.push(createComposite(nextId(), "\\dot", { value: part.slice(0, -1) }));
        } else if (part) blocks.push(createTextBlock(nextId(), part, isUpright));
      }
      const scripts = {
        ...(superscript && { powerValue: toPlain(superscript, superscripts) }),
        ...(subscript && { indexValue: toPlain(subscript, subscripts) }),
      };
      if (subscript || superscript) {
        const only = superscript ? "\\power" : "\\index";
        const command = subscript && superscript ? "\\power-index" : only;
        blocks.push(createComposite(nextId(), command, scripts));
      }
    }
  };
  let end = 0;
  for (const { 0: found, index } of text.matchAll(upright)) {
    add(text.slice(end, index), false);
    add(found, true);
    end = index + found.length;
  }
  add(text.slice(end), false);
  return blocks;
}

function createComposite(
  id: string,
  command: string,
  texts: { readonly [element: string]: string },
): CompositeBlock {
  const elements = Object.entries(texts).map(([key, text]): [string, EditorModel] => {
    const block = createTextBlock(`${id}-${key}-text`, text, isName(text));
    return [key, { id: `${id}-${key}`, lines: [{ id: `${id}-${key}-line`, blocks: [block] }] }];
  });
  return { id, type: "composite", text: command, elements: Object.fromEntries(elements) };
}

/** "max" and "in" are names, "ij" and "xy" are two indices. */
const isName = (script: string): boolean =>
  /^[a-z]{2,}$/.test(script) && !/^[ijkxyz]+$/.test(script);

const createTextBlock = (id: string, text: string, isUpright: boolean): TextBlock =>
  isUpright
    ? { id, text, style: { mathType: "\\mathrm" } }
    : { id, text: text.replace(/[α-ω]/g, toItalic) };

/** Greek letters of formulas are signs of their own; the plain ones are upright in LaTeX. */
const toItalic = (letter: string): string =>
  String.fromCodePoint(letter.charCodeAt(0) - 0x3b1 + 0x1d6fc);

/** One text where there were several: the space around a sign comes from what stands before it. */
export function joinTextBlocks(blocks: readonly Block[]): readonly Block[] {
  const joined: Block[] = [];
  for (const block of blocks) {
    const last = joined.at(-1);
    const isSame = last && !last.type && !block.type && !last.style && !block.style;
    if (isSame) joined[joined.length - 1] = { ...last, text: last.text + block.text };
    else joined.push(block);
  }
  return joined;
}
