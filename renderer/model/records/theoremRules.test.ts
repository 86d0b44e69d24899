/*
 * Checks how kinds of theorems are chosen, merged and written out as LaTeX, on small made-up
 * definitions. The paste tests call `merge` with the document's kinds, the pasted kinds and a
 * predicate for the kinds in use, then look at the new definitions or the renamed keys.
 * Definitions that come back undefined mean that the document keeps its own. The renamed keys are
 * what `modifyLinesWithMergeMod` needs to adapt the pasted lines.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "./modelFactory.ts";
import { theoremRules } from "./theoremRules.ts";
import type { CompositeBlock, TheoremDefinition, TheoremInfo } from "./types.ts";

/**
 * The order of the fields matters: `merge` recognises an unchanged default by its JSON text, so a
 * kind with the fields of a default has to list key, name and env in that order. Overriding `name`
 * through `fields` keeps its place.
 */
const kind = (key: string, fields: Partial<TheoremDefinition> = {}): TheoremDefinition => ({
  key,
  name: key.toUpperCase(),
  env: key,
  ...fields,
});

test("content is italic unless the document or the kind says otherwise", () => {
  const isItalic = theoremRules.theoremShouldItalic;
  const upright: TheoremInfo = { theoremContentStyle: { isItalic: false } };
  expect(isItalic(undefined, kind("a"))).toBe(true);
  expect(isItalic(upright, kind("a"))).toBe(false);
  // `italicContent` is a string, and when set it wins over the style of the whole document.
  expect(isItalic(upright, kind("a", { italicContent: "true" }))).toBe(true);
});

describe("pasted theorems", () => {
  const current: TheoremInfo = { theorems: [kind("a"), kind("b")] };
  const theorem = (theoremKey: string, content = modelFactory.createEmptyEditor()) => ({
    ...modelFactory.createComposite("\\theorem"),
    theoremKey,
    elements: { theorem: content },
  });

  test("take the document's kind of the same name", () => {
    // The keys differ but the name "A" matches, so "x" is renamed to "a" and no definition is
    // added.
    const pasted = { theorems: [kind("x", { name: "A" })] };
    const result = theoremRules.merge(current, pasted, () => true);
    expect(result.info).toBeUndefined();
    // The renamed theorem sits inside another one, which shows that the renaming also reaches
    // nested editors. The outer "b" is not in the map and keeps its key.
    const inner = modelFactory.createEditorWith(theorem("x"));
    const lines = [modelFactory.createLineFromBlock(theorem("b", inner))];
    const [line] = theoremRules.modifyLinesWithMergeMod(lines, result);
    const outer = line?.blocks[0] as CompositeBlock;
    expect(outer.theoremKey).toBe("b");
    expect(outer.elements.theorem?.lines[0]?.blocks[0]).toMatchObject({ theoremKey: "a" });
  });

  test("are of the usual kind that the document has under another name", () => {
    const usual = kind("theorem", { name: "Theorem" });
    // Key and env stay those of the default, and by these `merge` finds the kind again when no
    // name matches.
    const satz = { ...usual, name: "Satz" };
    const mergeInto = (
      theorems: TheoremDefinition[] | undefined,
      pasted: TheoremDefinition[],
      isUsed = true,
    ) => theoremRules.merge(theorems && { theorems }, { theorems: pasted }, () => isUsed).info;
    expect(mergeInto([satz], [usual])).toBeUndefined();
    expect(mergeInto(undefined, [satz])).toBeUndefined();
    // The first theorem of a document brings its word along.
    expect(mergeInto([usual, kind("a")], [satz], false)?.theorems).toEqual([satz, kind("a")]);
    // Two kinds stay two.
    expect(mergeInto([satz], [usual, kind("x", { name: "Satz" })])?.theorems?.at(-1)).toMatchObject(
      { key: "theorem2", name: "Theorem" },
    );
  });

  test("change only kinds that nobody has set or used", () => {
    const usual = (key: string) => theoremRules.getTheorem(key, undefined) as TheoremDefinition;
    const [theorem, lemma, remark] = [usual("theorem"), usual("lemma"), usual("remark")];
    const inSections = { numeringType: "section", section: "section" } as const;
    const shared = { numeringType: "share", shareWith: "theorem" } as const;
    const mergeInto = (theorems: TheoremDefinition[], pasted: TheoremDefinition[], used?: string) =>
      theoremRules.merge({ theorems }, { theorems: pasted }, (key) => key === used).info;
    // Both kinds differ from the defaults, one by its numbering and one by its colour, so they
    // stay although nothing uses them.
    const set = [
      { ...theorem, ...inSections },
      { ...lemma, style: { color: "red" } },
    ];
    expect(mergeInto(set, [theorem, { ...lemma, ...shared }])).toBeUndefined();
    const pasted = [
      { ...theorem, ...inSections },
      { ...lemma, ...shared },
    ];
    expect(mergeInto([theorem, lemma, remark], pasted)?.theorems).toEqual([...pasted, remark]);
    // Only the theorem is in use and keeps its numbering; the unused lemma still takes over the
    // pasted one.
    expect(mergeInto([theorem, lemma], pasted, "theorem")?.theorems).toEqual([theorem, pasted[1]]);
    // The lemma has its number from the theorems.
    expect(mergeInto([theorem, { ...lemma, ...shared }], pasted, "lemma")).toBeUndefined();
  });

  test("bring new kinds along under keys and environments of their own", () => {
    // The keys collide with the document's "a" and "b" but the names don't, so both kinds are new.
    // "a" refers to "b" before that has its new key, so relations can be renamed only after all
    // kinds are placed.
    const pasted = {
      theorems: [
        kind("a", { name: "Fact", numeringType: "share", shareWith: "b" }),
        kind("b", { name: "Claim", numeringType: "with", nestedWith: "gone" }),
      ],
    };
    const { info, renamedKeys } = theoremRules.merge(current, pasted, () => true);
    expect(renamedKeys.get("a")).toBe("a2");
    expect(info?.theorems).toEqual([
      ...(current.theorems ?? []),
      { key: "a2", name: "Fact", env: "a2", numeringType: "share", shareWith: "b2" },
      { key: "b2", name: "Claim", env: "b2" },
    ]);
  });
});

test("LaTeX declares a kind after the one it is counted with", () => {
  const theorems = [
    kind("c", { numeringType: "with", nestedWith: "b" }),
    kind("b", { numeringType: "share", shareWith: "a" }),
    kind("a", { name: "50 % & more", numeringType: "section", section: "section" }),
    kind("d", { ignoreNumbering: true, italicContent: "false" }),
    kind("e", { numeringType: "share", shareWith: "f" }),
    kind("f", { numeringType: "share", shareWith: "e" }),
  ];
  // "a" is not asked for but comes first, because "b" shares its counter. "c" is nested in "b",
  // which has no counter of its own, so it is counted within "a" instead.
  expect(theoremRules.toLatex(["c", "b", "d"], { theorems }).split("\n")).toEqual([
    "\\newtheorem{a}{50 \\% \\& more}[section]",
    "\\newtheorem{c}{C}[a]",
    "\\newtheorem{b}[a]{B}",
    "\\theoremstyle{definition}",
    "\\newtheorem*{d}{D}",
  ]);
  // Each of the two asks for the other's counter; "e" stands first in the definitions and gets its
  // own, which ends the circle.
  expect(theoremRules.toLatex(["e", "f"], { theorems }).split("\n")).toEqual([
    "\\newtheorem{e}{E}",
    "\\newtheorem{f}[e]{F}",
  ]);
});
