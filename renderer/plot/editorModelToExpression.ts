import { blockKinds } from "../model/blockKinds.ts";
import { tabularKeys } from "../model/tabularKeys.ts";
import type { Block, CompositeBlock, EditorModel, TextBlock } from "../model/types.ts";

/** A formula as a row of parts, in the order in which it is read. */
interface Part {
  readonly kind: "value" | "number" | "operator" | "name" | "power" | "index" | "open" | "close";
  /** Of an opening sign: what the engine writes there, such as "abs(". */
  readonly text: string;
}

const names = `sin cos tan cot sec csc asin acos atan acot asec acsc sinh cosh tanh coth sech csch
  asinh acosh atanh acoth asech acsch atan2 exp ln log log10 log2 sqrt cbrt abs floor ceil round fix
  sign max min mod gcd lcm gamma erf factorial hypot nthRoot pow combinations permutations`.split(
  /\s+/,
);

/** What people write, where the engine has another name. */
const otherNames: Readonly<Record<string, string>> = {
  cosec: "csc",
  sgn: "sign",
  "ceil-fun": "ceil",
  ...Object.fromEntries(
    ["sin", "cos", "tan", "cot", "sec", "csc"].flatMap((name) => [
      [`arc${name}`, `a${name}`],
      [`arc${name}h`, `a${name}h`],
    ]),
  ),
};

const byLength = (a: string, b: string) => b.length - a.length;
const allNames = [...names, ...Object.keys(otherNames)].sort(byLength).join("|");
// Letters side by side are a product, but for names: "xsin" is x times a sine.
const tokens = new RegExp(`(${allNames})|(\\d+\\.?\\d*|\\.\\d+)|([<>]=|[^\\s])`, "gu");

const operators: Readonly<Record<string, string>> = {
  "×": "*",
  "⋅": "*",
  "·": "*",
  "∗": "*",
  "÷": "/",
  "∕": "/",
  "−": "-",
  "≤": "<=",
  "≥": ">=",
  "≠": "!=",
};

const constants: Readonly<Record<string, string>> = { π: "pi", "°": "deg", "∘": "deg", "∞": "1/0" };

const opening: Readonly<Record<string, string>> = {
  "(": "(",
  "[": "(",
  "{": "(",
  "⌊": "floor(",
  "⌈": "ceil(",
  "\\left\\lfloor": "floor(",
  "\\left\\lceil": "ceil(",
  "\\left|": "abs(",
};
const closing = new Set([")", "]", "}", "⌋", "⌉", "\\right\\rfloor", "\\right\\rceil", "\\right|"]);

/**
 * A formula of the editor as text for the plot worker. What can't be computed stays in it under its
 * name, so that the worker reports the expression.
 */
export function editorModelToExpression(model: EditorModel): string {
  return write(readBlocks(model.lines.flatMap((line) => line.blocks)));
}

/** Of lists of points, which are plain text. */
export const editorModelToPlainText = (model: EditorModel): string =>
  model.lines.flatMap((line) => line.blocks.map((block) => block.text)).join("");

/** Letters of formulas are characters of their own: an italic alpha isn't the one of a keyboard. */
export const toPlainLetters = (text: string): string =>
  text.replace(/[\u{1d400}-\u{1d7ff}ℎ]/gu, (letter) => letter.normalize("NFKC"));

// Reading

function readBlocks(blocks: readonly Block[]): readonly Part[] {
  const parts: Part[] = [];
  for (const block of blocks) {
    if (blockKinds.isComposite(block)) parts.push(...readComposite(block));
    else if (block.text.startsWith("\\")) parts.push(readDelimiter(block.text));
    else parts.push(...readText(block as TextBlock, parts));
  }
  return parts;
}

function readText({ text }: Pick<TextBlock, "text">, before: readonly Part[]): readonly Part[] {
  const parts: Part[] = [];
  for (const [token, name, number] of toPlainLetters(text).matchAll(tokens)) {
    if (name) parts.push(toName(name));
    else if (number) parts.push({ kind: "number", text: number });
    else parts.push(readSign(token, [...before, ...parts]));
  }
  return parts;
}

const toName = (name: string): Part => ({ kind: "name", text: otherNames[name] ?? name });

function readSign(sign: string, before: readonly Part[]): Part {
  const superscript = "⁰¹²³⁴⁵⁶⁷⁸⁹".indexOf(sign);
  if (superscript >= 0) return { kind: "power", text: String(superscript) };
  if (sign === "|") return readBar(before);
  if (sign in opening) return { kind: "open", text: opening[sign] as string };
  if (closing.has(sign)) return { kind: "close", text: ")" };
  const constant = constants[sign];
  if (constant) return { kind: "value", text: `(${constant})` };
  // The engine would take "e x" for a call.
  if (/\p{L}/u.test(sign)) return { kind: "value", text: /e/i.test(sign) ? `(${sign})` : sign };
  return { kind: "operator", text: operators[sign] ?? sign };
}

/** A bar closes what another one has opened, unless it stands where a value has to begin. */
function readBar(before: readonly Part[]): Part {
  const open: Part[] = [];
  for (const part of before) {
    if (part.kind === "open") open.push(part);
    else if (part.kind === "close") open.pop();
  }
  const last = before.at(-1)?.kind;
  const expectsValue = !last || ["operator", "open", "name"].includes(last);
  const isClosing = open.at(-1)?.text === "abs(" && !expectsValue;
  return isClosing ? { kind: "close", text: ")" } : { kind: "open", text: "abs(" };
}

function readDelimiter(text: string): Part {
  if (text in opening) return { kind: "open", text: opening[text] as string };
  if (closing.has(text)) return { kind: "close", text: ")" };
  const isOpening = text.startsWith("\\left");
  const isClosing = text.startsWith("\\right");
  const sign = text.replace(/^\\(left|right)/, "");
  if (isOpening && sign in opening) return { kind: "open", text: "(" };
  if (isClosing && closing.has(sign)) return { kind: "close", text: ")" };
  return { kind: "value", text };
}

function readComposite(block: CompositeBlock): readonly Part[] {
  const { elements, text } = block;
  const get = (key: string) => (elements[key] ? editorModelToExpression(elements[key]) : "");
  const value = (expression: string): readonly Part[] => [{ kind: "value", text: expression }];
  switch (text) {
    case "\\frac":
    case "\\cfrac":
    case "\\dfrac":
    case "\\tfrac":
      return value(`((${get("value")})/(${get("sub1")}))`);
    case "\\sqrt":
      return elements.sub1
        ? value(`((${get("value")})^(1/(${get("sub1")})))`)
        : value(`sqrt(${get("value")})`);
    case "\\binom":
      return value(`combinations(${get("0_0")}, ${get("1_0")})`);
    case "\\power":
      return readPower(get("powerValue"));
    case "\\index":
      return [{ kind: "index", text: get("indexValue") }];
    case "\\power-index":
      return [{ kind: "index", text: get("indexValue") }, ...readPower(get("powerValue"))];
    case "\\plot-cases":
      return value(writeCases(block, get));
    case "\\inline-math":
    case "\\math-container":
      return value(`(${get("mathValue")})`);
    case "\\group":
      return value(`(${get("value")})`);
    default: {
      const name = text.slice(1);
      return names.includes(name) || name in otherNames ? [toName(name)] : value(text);
    }
  }
}

/** Degrees are written as a small circle in the place of an exponent. */
const readPower = (exponent: string): readonly Part[] => [
  exponent === "(deg)" ? { kind: "value", text: exponent } : { kind: "power", text: exponent },
];

/**
 * The first piece whose condition holds. The engine notices by `breakMark` that another piece has
 * begun, so that the curve doesn't run from one to the other.
 */
function writeCases({ elements }: CompositeBlock, get: (key: string) => string): string {
  const rows = Object.keys(elements).filter((key) => key.endsWith("_0")).length;
  const cell = (row: number, column: number) => tabularKeys.getKeyFromRowCol(row, column);
  return Array.from({ length: rows }, (_, row) => row).reduceRight((otherwise, row) => {
    const { comparison = ">" } = elements[cell(row, 0)] as { comparison?: string };
    const sign = comparison === "=" ? "==" : (operators[comparison] ?? comparison);
    const condition = `(${get(cell(row, 1))}) ${sign} (${get(cell(row, 2))})`;
    return `(${condition} ? (${get(cell(row, 0))}) + breakMark(${row + 1}) : ${otherwise})`;
  }, "NotANumber()");
}

// Writing

function write(parts: readonly Part[]): string {
  return new Writer(parts).writeRest();
}

class Writer {
  private position = 0;
  private readonly parts: readonly Part[];

  constructor(parts: readonly Part[]) {
    this.parts = parts;
  }

  /** To the end, or to the sign that closes this group. */
  writeRest(): string {
    const written: string[] = [];
    while (this.next && this.next.kind !== "close") written.push(this.writePart());
    return written.join(" ");
  }

  private get next(): Part | undefined {
    return this.parts[this.position];
  }

  private take(): Part {
    return this.parts[this.position++] as Part;
  }

  private writePart(): string {
    const before = this.parts[this.position - 1]?.kind;
    const part = this.take();
    switch (part.kind) {
      case "name":
        return this.writeCall(part.text);
      case "open":
        return this.writeGroup(part.text);
      case "power":
        return `^(${part.text})`;
      case "number":
        return before === "power" ? `(${part.text})` : part.text;
      case "index":
        return `_${part.text}`;
      case "value":
        // A letter before a parenthesis would be a function.
        return this.next?.kind === "open" && part.text.length === 1 ? `(${part.text})` : part.text;
      default:
        return part.text;
    }
  }

  private writeGroup(opening: string): string {
    const content = this.writeRest();
    const isClosed = this.next?.kind === "close";
    if (isClosed) this.position++;
    return `${opening}${content}${isClosed ? ")" : ""}`;
  }

  /** sin x, sin² x, sin⁻¹ x, log₂ x and all of them with parentheses. */
  private writeCall(name: string): string {
    let power: string | undefined;
    let base = "";
    while (this.next?.kind === "power" || this.next?.kind === "index" || this.next?.text === "^") {
      const { kind, text } = this.take();
      if (kind === "index") base = text;
      else power = kind === "power" ? text : this.writeExponent();
    }
    const isInverse = power?.replaceAll(" ", "") === "-1" && names.includes(`a${name}`);
    const called = isInverse ? `a${name}` : name;
    const plainCall = `${called}(${this.writeArgument()})`;
    const call = base ? `(${plainCall}/${called}(${base}))` : plainCall;
    return power === undefined || isInverse ? call : `(${call})^(${power})`;
  }

  private writeExponent(): string {
    const sign = this.next?.text === "-" ? this.take().text : "";
    return this.next ? sign + this.writePart() : sign;
  }

  private writeArgument(): string {
    if (this.next?.kind === "open") {
      const { text } = this.take();
      const group = this.writeGroup(text);
      return text === "(" ? group.slice(1, -1) : group;
    }
    const written: string[] = [];
    if (this.next?.text === "-") written.push(this.take().text);
    const start = this.position;
    while (this.next && !endsArgument(this.next, this.position > start)) {
      written.push(this.writePart());
    }
    return written.join(" ");
  }
}

/** Without parentheses a function takes the factors up to the next function or operator. */
const endsArgument = ({ kind, text }: Part, hasBegun: boolean): boolean =>
  kind === "close" ||
  (kind === "operator" && text !== "!" && text !== "^") ||
  (kind === "name" && hasBegun);
