import { decimalComma } from "../../renderer/model/records/decimalComma.ts";
import { graphemeText } from "../../renderer/model/records/graphemeText.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import { toEditorLetters } from "./editorLetters.ts";
import { functionNames } from "./functionNames.ts";
import { sympyConstantNames, unicodeToPythonName } from "./sympyNames.ts";
import type { CasToken, CasTokens, InfixOperator } from "./types.ts";

/** Longer than any character is. */
const longestCharacter = 32;

/** Reads what was typed in one go: letters, numbers and signs. */
export function readText(typed: string): CasTokens {
  const text = typed.replaceAll(decimalComma, ".");
  const tokens: CasToken[] = [];
  for (let start = 0; start < text.length; ) {
    const rest = text.slice(start);
    const [pattern, read] = textRules.find(([rule]) => rule.test(rest)) ?? [];
    const part = pattern?.exec(rest)?.[0] ?? firstCharacter(rest);
    if (read) read(part, tokens);
    else addToken(tokens, readCharacter(part));
    start += part.length;
  }
  return tokens;
}

const firstCharacter = (text: string): string =>
  graphemeText.getGraphemeStringUncached(text.slice(0, longestCharacter)).charAt(0);

/** Neighbouring letters make one word, and "<" and "=" one sign. A minus behind another operator
 * belongs to the number: 3⋅-2. */
function addToken(tokens: CasToken[], token: CasToken) {
  const last = tokens.at(-1);
  if (last?.type === "text-token" && token.type === "text-token") {
    tokens[tokens.length - 1] = { ...last, text: last.text + token.text };
  } else if (
    (last?.type === "op-token" &&
      last.op !== "%" &&
      token.type === "op-token" &&
      !/^[+-]$/.test(token.op)) ||
    (last?.type === "relation-token" && token.type === "relation-token")
  ) {
    tokens[tokens.length - 1] = { ...last, op: last.op + token.op };
  } else if (last?.type !== "space-token" || token.type !== "space-token") tokens.push(token);
}

type ReadPart = (part: string, tokens: CasToken[]) => void;

/** Other functions are found among the letters later; these would fall apart into letters and numbers. */
const numberedNames = [...functionNames].filter((name) => /^\w*[\d_]/.test(name)).join("|");

/** What is more than one character, or more than one token. The first that fits reads the text. */
const textRules: readonly (readonly [pattern: RegExp, read: ReadPart])[] = [
  [/^Naturals0/, (text, tokens) => addToken(tokens, { type: "text-token", text })],
  [
    // In "log2x" the 2 may be the base or a factor.
    new RegExp(`^(${numberedNames})(?=\\p{L})`, "u"),
    (text) => {
      throw new Error(`Unclear argument:${text.replace(/\d+$/, "")}`);
    },
  ],
  [
    new RegExp(`^(${numberedNames})(?!\\d)`),
    (text, tokens) => tokens.push({ type: "name-token", text }),
  ],
  [
    /^\d+\.\d+[eE][-−+]\d{1,3}(?=\p{L})/u,
    (text) => {
      throw new Error(`Unclear number:${text}`);
    },
  ],
  // 2.5e-3 and 1e-6, but 2e-3 is a difference
  [/^(\d+\.\d+[eE]|1e)[-−+]?\d{1,3}(?![\d.\p{L}])/u, addPowerOfTen],
  [/^\d+(\.\d*)?e\d{1,2}(?!\d)/, addPowerOfTen],
  // 1 000 000
  [/^(\d{1,3}([ \u00a0\u2009\u202f]\d{3})+(?!\d)|\d+)(\.\d*)?/, addNumber],
  [/^\.\d+/, addNumber],
  [/^[⁺⁻]?[⁰¹²³⁴⁵⁶⁷⁸⁹]+|^ⁿ/, (text, tokens) => tokens.push(script(readText(toPlain(text))))],
  [/^[₀-₉]+/, (text, tokens) => tokens.push(script([], toPlain(text)))],
  [/^[¼-¾⅐-⅞]/, addFraction],
  // Not that of a definition
  [/^:(?!=)/, (op, tokens) => addToken(tokens, { type: "op-token", op })],
  [
    /^[⌊⌈]/,
    (text, tokens) => {
      tokens.push(
        { type: "name-token", text: namedBrackets.get(text) as string },
        openBracket("("),
      );
    },
  ],
  [/^['′]/, (_, tokens) => addPrime(tokens)],
  // Of a definition
  [/^(:=|≔)/, (_, tokens) => addToken(tokens, { type: "relation-token", op: "=" })],
];

const toPlain = (text: string): string => text.normalize("NFKC");

/** A point between letters, or a second one, is no part of a number. */
function addNumber(text: string, tokens: CasToken[]) {
  const last = tokens.at(-1)?.type;
  if (text.startsWith(".") && (last === "number-token" || last === "text-token")) {
    throw new Error('Unexpected "." character');
  }
  tokens.push({ type: "number-token", text: text.replace(/\s/g, "") });
}

function addPowerOfTen(text: string, tokens: CasToken[]) {
  addNumber(String(Number(text.replace("−", "-"))), tokens);
}

/** As the block of a power or a subscript. */
function script(power: CasTokens, index?: string): CasToken {
  return {
    type: "container-token",
    groupType: "power-index",
    power,
    readIndex: () => (index ? [{ type: "number-token", text: index }] : []),
    indexRaw: index ? modelFactory.createOneTextEditor(index) : undefined,
  };
}

/** 2½ is a sum. */
function addFraction(text: string, tokens: CasToken[]) {
  const [enumerator = [], denominator = []] = toPlain(text).split("⁄").map(readText);
  const whole = tokens.at(-1)?.type === "number-token" ? tokens.pop() : undefined;
  if (whole) tokens.push(openBracket("("), whole, { type: "op-token", op: "+" });
  tokens.push({ type: "container-token", groupType: "frac", enumerator, denominator });
  if (whole) tokens.push(closeBracket(")"));
}

/** A prime belongs to the letter before it: xy′ is x times y′. */
function addPrime(tokens: CasToken[]) {
  const last = tokens.pop();
  if (last?.type === "encoded-var-token") {
    tokens.push({ ...last, name: `${last.name}prime` });
    return;
  }
  if (last?.type !== "text-token") throw new Error("Unsupported operation:′");
  const clusters = graphemeText.getGraphemeStringUncached(last.text);
  const before = clusters.substring(0, clusters.length - 1);
  if (before) tokens.push({ ...last, text: before });
  tokens.push({ type: "encoded-var-token", name: `${clusters.charAt(clusters.length - 1)}prime` });
}

function readCharacter(character: string): CasToken {
  const sign = sameSigns.get(character) ?? toEditorLetters(character);
  if (/^\s/.test(sign)) return { type: "space-token" };
  if (sign === ".") throw new Error('Unexpected "." character');
  if (/^[-+*/×^%]$/.test(sign)) return { type: "op-token", op: sign };
  if (/^[=<>≤≥≠≡≢→]$/.test(sign)) return { type: "relation-token", op: sign };
  if (/^[∧∨⇒⇔⊻∈∪∩∖]$/.test(sign)) return { type: "infix-func-token", op: sign as InfixOperator };
  if (/^[({[]$/.test(sign)) return openBracket(sign);
  if (/^[)}\]⌋⌉]$/.test(sign)) return closeBracket(sign);
  if (sign === ",") return { type: "coma-token" };
  if (sign === "|") return { type: "bar-token" };
  if (sign === "!") return { type: "factorial-token" };
  if (sign === "¬") return { type: "name-token", text: "Not" };
  if (isOtherOperator(sign)) throw new Error(`Unsupported operation:${sign}`);
  return { type: "text-token", text: sign };
}

/** What the editor makes of typed signs, and what its menus insert, beside the plain character. */
const sameSigns: ReadonlyMap<string, string> = new Map([
  ["−", "-"],
  ["⋅", "*"],
  ["·", "*"],
  ["∗", "*"],
  ["÷", "/"],
  // Between numbers with a decimal comma
  [";", ","],
  ["∕", "/"],
  ["∣", "|"],
  ["&", "∧"],
  ["⩽", "≤"],
  ["⩾", "≥"],
  ["⟹", "⇒"],
  ["⟺", "⇔"],
  ["ℕ", "Naturals"],
  ["ℤ", "Integers"],
  ["ℚ", "Rationals"],
  ["ℝ", "Reals"],
  ["ℂ", "Complexes"],
  ["∅", "EmptySet"],
]);

/** As a letter, the sign of a ± b would become a third variable. */
function isOtherOperator(sign: string): boolean {
  return (
    /^[\p{Sm}\p{Sc}\p{Sk}\p{P}]/u.test(sign) &&
    !unicodeToPythonName.has(sign) &&
    !sympyConstantNames.has(sign)
  );
}

export function openBracket(text: string): CasToken {
  return { type: "bracket-token", state: "open", text };
}

export function closeBracket(text: string): CasToken {
  return { type: "bracket-token", state: "close", text };
}

/** Brackets that do something to what they hold. */
export const namedBrackets: ReadonlyMap<string, string> = new Map([
  ["\\left|", "abs"],
  ["\\left\\lfloor", "floor"],
  ["\\left\\lceil", "ceiling"],
  ["⌊", "floor"],
  ["⌈", "ceiling"],
]);
