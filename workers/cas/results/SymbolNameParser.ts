/*
 * Turns the plain text of a symbol name into a tree of base, index, exponent and accents. The name
 * is first cut into base and scripts; each part goes through the name tables and then to a builder
 * that depends on the entry point. The builder for decorated names peels suffixes off the end and
 * calls itself on the rest. Names with a bar take another way, since the stored data behind the
 * bar must not be cut up.
 */
import { prKit } from "./prKit.ts";
import type { PrNode, ResultVocabulary } from "./types.ts";

type NodeBuilder = (text: string) => PrNode;

/** Reads the scripts, accents and letters that a name of SymPy spells out: "alphahat_1". */
export class SymbolNameParser {
  private readonly symbolLatexNames: ResultVocabulary["symbolLatexNames"];

  constructor(symbolLatexNames: ResultVocabulary["symbolLatexNames"]) {
    this.symbolLatexNames = symbolLatexNames;
  }

  /** Letters and scripts may both be decorated. */
  parseSymbol(name: string, bold = false): PrNode {
    const build = (text: string) => this.matchModifier(text, bold);
    return this.split(name, build, build);
  }

  /** With a base of the caller's own and plain scripts. */
  parse(name: string, buildBase: NodeBuilder): PrNode {
    return this.split(name, buildBase, prKit.var);
  }

  private split(name: string, buildBase: NodeBuilder, buildScript: NodeBuilder): PrNode {
    const bar = name.indexOf("|");
    // A bar at the very start doesn't count, as no base would stand before it. The check has to
    // precede the script forms, which could split the stored data at an underscore or caret.
    if (bar > 0) return this.handleJsonIdx(name, bar, buildBase);

    // "x12" gives x with index 12, "x_1^2" gives index 1 and exponent 2, and "a__b_c" gives
    // exponent b and index c. A name that fits no form is all base.
    const parts = scriptForms.map((form) => form.exec(name)?.groups).find(Boolean);
    const { base = name, low, high } = parts ?? {};
    const baseNode = buildBase(this.nameMap(base));
    const script = (text: string) => buildScript(this.nameMap(text));
    if (high) return prKit.pow(baseNode, script(high), low ? script(low) : undefined);
    return low ? prKit.index(baseNode, script(low)) : baseNode;
  }

  /** The index is editor content, written by `modelSerializer`. */
  handleJsonIdx(name: string, bar: number, buildBase: NodeBuilder): PrNode {
    const index = { type: "JsonData", kind: "Leaf", data: name.slice(bar + 1) } as const;
    return prKit.index(buildBase(this.nameMap(name.slice(0, bar))), index);
  }

  /** A text that is nothing but a suffix is a name. */
  matchModifier(text: string, bold = false): PrNode {
    if (!text) return prKit.empty();
    // Quoted text becomes upright text, and no suffix is looked for in it. Empty quotes fall
    // through to the ordinary handling.
    const [, words] = /^"(.*)"$/.exec(text) ?? [];
    if (words) return prKit.var(words, { normalText: true });
    const lower = text.toLowerCase();
    // Case is ignored, so "xHat" matches as well. Demanding a longer text keeps "hat" or "bar"
    // alone from becoming an accent over nothing.
    const match = modifierMap.find(
      ([suffix]) => text.length > suffix.length && lower.endsWith(suffix),
    );
    // The tables are asked again because the caller could look up only the undivided text: "alpha"
    // appears once "hat" is cut off.
    if (!match) return prKit.var(this.nameMap(text), bold ? { bold } : undefined);
    const [suffix, decorate] = match;
    // The last suffix is the outermost decoration: "xhatdot" is a dot over x with a hat.
    return decorate(this.matchModifier(text.slice(0, -suffix.length), bold));
  }

  /**
   * Python spellings are undone first so that the other tables are asked for "lambda". Look-alikes
   * win over the LaTeX names, a leading backslash is ignored only in the LaTeX lookup, and a text
   * in no table comes back as it was.
   */
  nameMap(text: string): string {
    const name = pythonSpellings[text] ?? text;
    return greekLookAlikes[name] ?? this.symbolLatexNames[name.replace(/^\\/, "")] ?? name;
  }
}

/** The first one that fits decides. */
const scriptForms = [
  /^(?<base>[^\d_^]+)(?<low>\d+)$/,
  /^(?<base>[^_^]+)_(?<low>[^_^]+)(?:\^|__)(?<high>.+)$/,
  /^(?<base>[^_^]+)(?:\^|__)(?<high>[^_^]+)_(?<low>[^_^]+)$/,
  /^(?<base>[^_^]+)(?:\^|__)(?<high>.+)$/,
  /^(?<base>[^_^]+)_(?<low>.+)$/,
];

const accent = (name: string) => (node: PrNode) => prKit.over(name, node);
const between = (bracket: "|" | "<") => (node: PrNode) => prKit.varList([node], { bracket });
const embolden =
  (bold: true | "boldsymbol") =>
  (node: PrNode): PrNode => {
    // Boldness passes through accents down to the variable beneath; nodes of other types come back
    // unchanged.
    if (node.type === "OverSymbol") return prKit.over(node.accent, embolden(bold)(node.symbols[0]));
    return node.type === "Var" ? { ...node, bold } : node;
  };
const prime = (node: PrNode) => prKit.varList([node, prKit.var("'")]);

/** Suffixes in the order of matching: "ddot" isn't a dot over a d. */
const modifierMap: readonly (readonly [suffix: string, decorate: (node: PrNode) => PrNode])[] = [
  ["underline", accent("underline")],
  ["mathring", accent("ring")],
  ["check", accent("check")],
  ["breve", accent("breve")],
  ["acute", accent("acute")],
  ["grave", accent("grave")],
  ["tilde", accent("small-tilde")],
  ["prime", prime],
  ["ddddot", accent("ddddot")],
  ["dddot", accent("dddot")],
  ["ddot", accent("ddot")],
  ["bold", embolden(true)],
  ["norm", between("|")],
  ["avg", between("<")],
  ["hat", accent("small-hat")],
  ["dot", accent("dot")],
  ["bar", accent("overline")],
  ["vec", accent("overrightarrow")],
  ["abs", between("|")],
  ["mag", between("|")],
  ["prm", prime],
  ["bm", embolden("boldsymbol")],
];

/** "lambda" is a word of Python. */
const pythonSpellings: Readonly<Record<string, string>> = { lamda: "lambda", Lamda: "Lambda" };

/** Greek capitals that look like Latin ones are written as those. */
const greekLookAlikes: Readonly<Record<string, string>> = {
  Alpha: "A",
  Beta: "B",
  Epsilon: "E",
  Zeta: "Z",
  Eta: "H",
  Iota: "I",
  Kappa: "K",
  Mu: "M",
  Nu: "N",
  Omicron: "O",
  Rho: "P",
  Tau: "T",
  Upsilon: "Y",
  tau: "𝜏",
  TAU: "𝜏",
  taU: "𝜏",
  hslash: "ℏ",
  hbar: "ℏ",
  wp: "℘",
  ell: "ℓ",
  mho: "℧",
  gimel: "ℷ",
  beth: "ℶ",
  aleph: "ℵ",
  eth: "ð",
  daleth: "ℸ",
};
