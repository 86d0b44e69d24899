/*
 * Finds the letters that stand for quantities and returns each with the blocks that write it, so
 * that it can be put into a field. The search goes down through nested lines: findUnknowns and
 * listLetters call each other, and on each level the letters bound by an integral, a sum or a
 * limit are taken out. Names are compared as text, with accent and subscript in them, so x and x₁
 * are two unknowns.
 */
import { accentSuffixes, findAccent } from "../../workers/typed-math/accentSuffixes.ts";
import { rankUnknown } from "../../workers/typed-math/rankUnknown.ts";
import { dropFunctionNames } from "../../workers/typed-math/typedFunctions.ts";
import { uprightText } from "../../workers/typed-math/uprightText.ts";
import { scriptSigns } from "../model/fonts/scriptSigns.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, EditorModel } from "../model/records/types.ts";
import { listExpressionBlocks } from "./expressionBlocks.ts";
import type { CasBlocks } from "./types.ts";

interface Unknown {
  /** "x", "x₁" with a subscript, or "x̂". */
  readonly name: string;
  readonly blocks: CasBlocks;
}

/** The variables of an expression, each once, those that are usually asked for first. */
export function listUnknowns(blocks: CasBlocks): readonly Unknown[] {
  const found = new Map<string, Unknown>();
  for (const unknown of findUnknowns(blocks)) {
    // The first occurrence supplies the blocks.
    if (!found.has(unknown.name)) found.set(unknown.name, unknown);
  }
  // The sort is stable: letters of equal rank stay in the order of the expression.
  return [...found.values()].sort((a, b) => rankUnknown(a.name) - rankUnknown(b.name));
}

function findUnknowns(blocks: CasBlocks): readonly Unknown[] {
  const counting = findCountingLetters(blocks);
  // Nested lines are already in this list, so the x under a fraction bar goes as well when the
  // integral in front binds it.
  return listLetters(blocks).filter(({ name }) => !counting.has(name));
}

/** The x of "∫₀ᵇ x² dx", of a sum or a limit has no value outside, unless it stands in a bound, too. */
const findCountingLetters = (blocks: CasBlocks): ReadonlySet<string> =>
  new Set(
    blocks.flatMap((block, index) => {
      if (block.type !== "composite") return [];
      // The lower bound is kept in `to`, the upper one in `from`.
      const [below, above] = [readText(block.elements.to), readText(block.elements.from)];
      // Without both bounds the result still depends on the letter, so "∫ x dx" keeps its x.
      const isIntegral = /^\\o?i+nt$/.test(block.text) && below && above;
      const [sign = "", letter = ""] = /^\s*(\p{L})\s*(=|\\rightarrow|→)/u.exec(below) ?? [];
      const letters = isIntegral ? listDifferentials(blocks.slice(index + 1)) : [letter];
      // The "k =" is cut off first, or k would be found in its own bound: "k = 1" to "n" leaves
      // "1n", so k is bound. From 0 to x leaves "0x", so x stays. Where no letter was found, "" is
      // dropped here, as any string includes it.
      return letters.filter((name) => !`${below.slice(sign.length)}${above}`.includes(name));
    }),
  );

function listDifferentials(blocks: CasBlocks): readonly string[] {
  // A command becomes a space, or "\dfrac" would pass for the differential of f.
  const texts = listExpressionBlocks(blocks).map(({ text, type }) => (type ? " " : text));
  return Array.from(texts.join("").matchAll(/d(\p{L})/gu), ([, name = ""]) => name);
}

const listLetters = (blocks: CasBlocks): readonly Unknown[] =>
  blocks.flatMap((block, index) => {
    if (uprightText(block) !== undefined) return [];
    // Other boxes are searched inside, while an accented letter goes on below as one name. A
    // subscript is left out here because it belongs to the letter in front.
    if (block.type === "composite" && !findAccent(block)) {
      return blockContents
        .listWritten(block)
        .filter(({ place }) => place.key !== "indexValue")
        .flatMap(({ editor }) => editor.lines.flatMap((line) => findUnknowns(line.blocks)))
        .filter(({ name }) => name !== "d" || !isDerivative(block));
    }
    const subscript = readSubscript(blocks[index + 1]);
    if (block.type) return block.type === "composite" ? [withSubscript(block, subscript)] : [];
    // With a subscript, i and e are no constants.
    const [constant = ""] = (subscript && /(?<!\p{L})[ei]$/u.exec(block.text)) || [];
    // findLetters drops i and e, so the one with a subscript is put back at the end, where it
    // stood.
    const letters = [...findLetters(block.text, readBehind(blocks, index)), ...constant];
    // The subscript belongs to the last sign of the text: in "xy" to y alone, in "(x)" to no
    // letter. Array.from keeps letters of two code units whole.
    const isLastMeant = subscript && letters.at(-1) === Array.from(block.text).at(-1);
    return letters.map((letter, place) =>
      withSubscript(
        modelFactory.createTextBlock(letter),
        isLastMeant && place === letters.length - 1 ? subscript : undefined,
      ),
    );
  });

/** d/dx or d²/dx² */
const isDerivative = ({ elements: { sub1, value } }: CompositeBlock): boolean =>
  /^d(\\power.*)?$/.test(readText(value)) && /^d\p{L}/u.test(readText(sub1));

function findLetters(text: string, behind: string): readonly string[] {
  const formula = dropFunctionNames(text.replaceAll(/°[CF]/g, " "), behind);
  // "pi" goes as a pair, or its p would be left as a variable.
  return formula.replaceAll(/pi|[π𝜋ei]/gu, "").match(/\p{L}/gu) ?? [];
}

/** What a function at the end of a block has for its argument: sin²(x). */
const readBehind = (blocks: CasBlocks, index: number): string =>
  ` ${blocks.slice(index + 1).find(({ text }) => !/^\\(power|index)/.test(text))?.text ?? ""}`;

/**
 * An empty subscript box counts as none.
 */
const readSubscript = (block: Block | undefined): EditorModel | undefined =>
  block?.type === "composite" && readText(block.elements.indexValue)
    ? block.elements.indexValue
    : undefined;

function withSubscript(block: Block, subscript: EditorModel | undefined): Unknown {
  const letter = block.type === "composite" ? readText(block.elements.value) : block.text;
  const accent = accentSigns[accentSuffixes.get(block.text) ?? ""] ?? "";
  if (!subscript) return { name: letter + accent, blocks: [block] };
  // Built anew with the subscript alone, so that a power in the same box doesn't get into the
  // variable.
  const sign = { ...modelFactory.createComposite("\\index"), elements: { indexValue: subscript } };
  const small = Array.from(
    blockContents.readLetters(subscript),
    (plain) => smallSigns.get(plain) ?? `_${plain}`,
  );
  // The accent has to follow its letter directly, since it is mostly a combining sign.
  return { name: [letter, accent, ...small].join(""), blocks: [block, sign] };
}

/** For the words of `accentSuffixes`. */
const accentSigns: Readonly<Record<string, string>> = {
  ...{ acute: "\u0301", breve: "\u0306", check: "\u030c", grave: "\u0300", hat: "\u0302" },
  ...{ dot: "\u0307", ddot: "\u0308", dddot: "\u20db", ddddot: "\u20dc", mathring: "\u030a" },
  ...{ Bar: "\u0304", prime: "′", tilde: "\u0303", underline: "\u0332", vec: "\u20d7" },
};

/**
 * Turned round, from the plain sign to the small one.
 */
const smallSigns = new Map(Array.from(scriptSigns.subscripts, ([sign, plain]) => [plain, sign]));

/**
 * Reads one level: of a nested box it gives the command, not the content.
 */
const readText = (editor: EditorModel | undefined): string =>
  (editor?.lines ?? []).flatMap(({ blocks }) => blocks.map(({ text }) => text)).join("");
