/*
 * Tests the symbol registry in two respects: how it takes in definitions of custom symbols, and
 * what it knows of plain characters. Small stand-alone definitions are given to one shared
 * registry before the tests, which then look them up by name, make blocks from them and check
 * their order. The character tests go through the whole table or through chosen samples, comparing
 * names, LaTeX commands and spacing categories. As the registry is shared, a test must leave its
 * contents unchanged.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "./CustomSymbolComponent.ts";
import { SymbolRegistry } from "./symbolRegistry.ts";
import type { SymbolDefinition, SymbolInfo } from "./types.ts";

class Composite extends CustomSymbolComponent {
  private readonly names: readonly string[];
  private readonly elements: ModelMeta["elements"];

  constructor(names: readonly string[], elements: ModelMeta["elements"] = {}) {
    super();
    this.names = names;
    this.elements = elements;
  }

  /**
   * The first name becomes the block's text, so a block made by the alias \to still holds
   * \rightarrow.
   */
  override getModelMeta = () => ({ text: this.names[0] as string, elements: this.elements });
  getSymbolInfo = () =>
    this.fillSymbolInfo({ type: "composite" as const, names: this.names, symbol: "" });
}

/**
 * An element of this kind is absent from a new block until the block is asked for in expanded
 * form.
 */
const hidden = { onRemove: "only", defaultHide: true } as const;
const arrow = new Composite(["\\rightarrow", "\\to"], { top: hidden, bottom: hidden });
/**
 * A definition needn't extend the component class: this one is a plain object that makes its own
 * single block.
 */
const bracket: SymbolDefinition = {
  isBracket: true,
  getSymbolInfo: () => ({ type: "single", names: ["\\left(", "("], symbol: "(" }),
  getModel: () => modelFactory.createSingleBlock("\\left("),
};
const integral = new Composite(["\\int"]);
/**
 * This name and \frac belong to no character in the table, so their definitions have no place
 * there to take.
 */
const unknown = new Composite(["\\my-own"]);
const fraction = new Composite(["\\frac"]);

const registry = new SymbolRegistry();
beforeAll(() => registry.initAll([unknown, arrow, fraction, integral, bracket]));

describe("definitions", () => {
  test("are found by every name and make fresh blocks in their plain form", () => {
    expect(registry.getCustomSymbolComponent("\\to")).toBe(arrow);
    // Two blocks from one definition must differ in id, or an edit could not tell them apart.
    const [first, second] = [registry.getModelByName("\\to"), registry.getModelByName("\\to")];
    expect(first).toMatchObject({ type: "composite", text: "\\rightarrow", elements: {} });
    expect(first?.id).not.toBe(second?.id);
    expect(registry.getModelByName("(")).toMatchObject({ type: "single", text: "\\left(" });
    // No definition was given for this one: the block comes from the character table.
    expect(registry.getModelByName("\\alpha")).toMatchObject({ text: "𝛼" });
    expect(registry.getModelByName("\\nothing")).toBeUndefined();
  });

  test("get the record with what the caller added", () => {
    const info = registry.getByName("\\rightarrow") as SymbolInfo;
    // The flag added to the record has to reach the definition. Both hidden elements then appear,
    // `top` with one empty line.
    const block = registry.getModelByInfo({ ...info, isExpanded: true });
    expect(block).toMatchObject({ elements: { top: { lines: [{ blocks: [] }] }, bottom: {} } });
  });

  test("stand in the place of their character, the others behind all characters in order", () => {
    const names = registry.getAllSymbols().map((info) => info.names[0]);
    // The definition replaces the character's entry and doesn't add a second one. Standing before
    // \infty shows that it kept the place.
    expect(names.filter((name) => name === "\\int")).toHaveLength(1);
    expect(names.indexOf("\\int")).toBeLessThan(names.indexOf("\\infty"));
    // \backslash is the last character. The definitions behind it don't follow the order given to
    // `initAll`, where \my-own came first and the bracket last.
    expect(names.slice(-4)).toEqual(["\\backslash", "\\left(", "\\frac", "\\my-own"]);
  });

  test("are taken once", () => {
    const symbols = registry.getAllSymbols();
    registry.initAll([]);
    // The very same array is expected, so a second call with other definitions neither empties nor
    // rebuilds the list.
    expect(registry.getAllSymbols()).toBe(symbols);
  });
});

describe("characters", () => {
  test("no name stands for two of them", () => {
    const names = registry.getAllTextSymbols().flatMap((info) => info.names);
    const seen = new Set<string>();
    // `add` returns the set, which is truthy, so a name seen for the first time is dropped and a
    // repeated one stays. A failure thus lists the duplicates themselves.
    expect(names.filter((name) => seen.has(name) || !seen.add(name))).toEqual([]);
  });

  test("LaTeX reads each one back as it was written", () => {
    // A registry of its own without definitions, so that a name leads back to a character and not
    // to a custom symbol.
    const characters = new SymbolRegistry();
    characters.initAll([]);
    const wrong = characters.getAllTextSymbols().filter(({ symbol = "" }) => {
      // A character without a command is written as itself, and must then be found under itself.
      const written = characters.getLatexTextCommandFromUnicode(symbol) ?? symbol;
      return characters.getByName(written)?.symbol !== symbol;
    });
    expect(wrong).toEqual([]);
  });

  test.each([
    ["≤", "\\leq", "Relation"],
    ["ℝ", "\\mathbb{R}", "Normal"],
    ["𝒜", "\\mathcal{A}", "Alphabetic"],
    ["é", "\\acute{e}", "Alphabetic"],
    ["|", "\\vert", "Fence"],
    ["−", "\\mathbin{-}", "Vary"],
    ["-", undefined, "Vary"],
    [":", undefined, "Binary"],
    ["+", undefined, "Vary"],
    ["x", undefined, "Normal"],
  ])("%s is written %s and spaced as %s", (character, latex, category) => {
    // Undefined means that the character has no command and goes into LaTeX unchanged, as "+"
    // does.
    expect(registry.getLatexTextCommandFromUnicode(character)).toBe(latex);
    expect(registry.categoryByUnicodeChar(character)).toBe(category);
  });

  // Computer algebra knows constants by these characters, and letters by their category.
  test.each([
    ["\\pi", 0x1d70b],
    ["\\gamma", 0x1d6fe],
    ["\\phi", 0x1d719],
    ["\\tau", 0x1d70f],
    ["\\Gamma", 0x393],
  ])("%s is the letter U+%i", (name, codePoint) => {
    // The lowercase letters are the italic mathematical ones beyond U+FFFF, which take two UTF-16
    // units, so `fromCodePoint` is needed. \Gamma is the ordinary Greek capital.
    const info = registry.getByName(name);
    expect(info).toMatchObject({ symbol: String.fromCodePoint(codePoint), category: "A" });
  });

  // What the list for plot expressions and the text-mode list ask for by name.
  test.each(
    String.raw`\times \plus \minus \slash \percent \exclam \ast \caret \ampersand \vert \degree \pi
      \backslash \infty \emptyset \lvert \rvert`.split(/\s+/),
  )("%s is known", (name) => {
    expect(registry.getByName(name)).toBeDefined();
  });
});
