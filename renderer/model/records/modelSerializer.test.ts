/*
 * Tests the ways a document leaves the editor and comes back: saving, which must keep the text
 * exactly, and copying, where pasted or cloned content must get new ids while references inside it
 * still fit together. Foreign input is tried too, both JSON that claims to be ours and plain text.
 * Most cases send records through `modelSerializer` there and back and compare what arrives. The
 * ids come from a running generator, so the tests compare their form and their relations, not
 * fixed new values.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "./modelFactory.ts";
import { modelSerializer } from "./modelSerializer.ts";
import { parseFromSavedModel, stringifyForSave } from "./savedDocument.ts";
import type { Block, CompositeBlock, EditorModel, LineModel, TheoremDefinition } from "./types.ts";

/**
 * With this in front, `fromPasteText` reads the rest as JSON; without it, the input is plain text.
 */
const marker = "/*!)-*&~n/";

/** Every id of the given kind, at any depth. */
function collectIds(value: unknown, pattern: RegExp): string[] {
  // Searching the JSON text reaches each depth without a walk. The pattern needs the g flag, or
  // `match` would give only the first hit; repeated ids are kept.
  return JSON.stringify(value).match(pattern) ?? [];
}

/**
 * The answers for an ordinary selection in the root editor, neither code nor table cells; a test
 * overrides only what it is about.
 */
function copyContext(fields: object = {}) {
  return {
    model: modelFactory.createEmptyEditor("root"),
    insideCodeSection: () => false,
    findInlineMathScope: () => undefined,
    isRootLineSelected: () => true,
    isPlainTextOnly: () => false,
    isTabularCellsSelected: () => false,
    getJointSelected: () => undefined,
    ...fields,
  };
}

function composite(text: string, fields: object): CompositeBlock {
  return { ...modelFactory.createComposite(text), ...fields };
}

describe("saved text", () => {
  // Holds what a round trip could spoil: escaped quotes, a letter outside the basic plane, a
  // nested editor, and names with leading underscores that must survive.
  const text =
    '{"id":"n0.1","lines":[{"id":"n0.2","blocks":[{"id":"n0.3","text":"a \\"b\\" é 𝛼",' +
    '"style":{"annotation:7":true}},{"id":"n0.4","type":"composite","text":"\\\\frac",' +
    '"elements":{"value":{"id":"n0.5","lines":[{"id":"n0.6","blocks":[]}]}},' +
    '"___tempElements":{"name":{"id":"n0.7","lines":[]}}}]}],"___version":3,"___$kept":1}';

  test("comes back byte for byte", () => {
    // Compared as strings, so the order of the fields counts as well as their values.
    expect(stringifyForSave(parseFromSavedModel(text))).toBe(text);
    expect(stringifyForSave(text)).toBe(text);
  });

  test("holds nothing that views note on the records", () => {
    const model = parseFromSavedModel(text) as EditorModel;
    // Two of these names must vanish and the bare `___` must stay, as `___version` does: the
    // underscores alone don't decide what is left out.
    Object.assign(model.lines[0]?.blocks[0] as Block, { ___uniStr: {}, ___cacheText: "a", ___: 1 });
    // The kept field is expected behind `style`, because `Object.assign` adds new names at the
    // end.
    const saved = text.replace('"annotation:7":true}}', '"annotation:7":true},"___":1}');
    expect(stringifyForSave(model)).toBe(saved);
  });

  // The first is broken JSON; the others parse well but are no document record.
  test.each(["{", "null", "5", "[]"])("%s is refused", (broken) => {
    expect(() => parseFromSavedModel(broken)).toThrow();
  });

  // The second spelling turns into the same name only when the JSON is parsed, so a search of the
  // raw text would not find it.
  test.each(["__proto__", "\\u005f_proto__"])("%s cannot change what a copy inherits", (key) => {
    const model = parseFromSavedModel(`{"id":"a","lines":[],"${key}":{"hidden":true}}`);
    // `JSON.parse` makes such a name an ordinary field, but `Object.assign` would then set it on
    // the copy and so replace its prototype; `hidden` would show up by inheritance.
    expect(Object.assign({}, model).hidden).toBeUndefined();
  });
});

describe("copied content", () => {
  test("gets new ids everywhere, and leaves the document's notes behind", () => {
    // One editor stands in two places of the block below. If the paste gave both the same ids,
    // only 6 different ones would be counted instead of 9.
    const nested = modelFactory.createOneTextEditor("x");
    const line = modelFactory.createLineFromBlocks([
      modelFactory.createTextBlock("a", { style: { isBold: true, "annotation:7": true } }),
      composite("\\text-mode-group", { elements: { value: nested }, hiddenData: nested }),
    ]);
    const text = modelSerializer.toCopyText([line], copyContext());
    expect(text).toMatch(/^\/\*!\)-\*&~n\/\{"isRoot":true,"isTextMode":true,/);
    // Copied text carries no record ids at all; they are made on pasting, so pasting twice can't
    // repeat them.
    expect(text).not.toMatch(/annotation|"id"|theoremInfo/);

    const pasted = modelSerializer.fromPasteText(text, true, false).lines;
    expect(pasted).toMatchObject([{ blocks: [{ text: "a", style: { isBold: true } }, {}] }]);
    const ids = collectIds(pasted, /"id":"n0\.\d+"/g);
    // The line, its two blocks, and editor, line and block of both nested editors.
    expect(new Set(ids).size).toBe(9);
    expect(collectIds(line, /"id":"n0\.\d+"/g).filter((id) => ids.includes(id))).toEqual([]);
  });

  test("keeps ids that are data", () => {
    // This id belongs to the cited work, not to a record of the editor, and must stay though it
    // has the same field name.
    const cited = composite("\\bibliography", { items: [{ cslObj: { id: "newton1687" } }] });
    expect(modelSerializer.cloneBlocks([cited])).toMatchObject([
      { items: [{ cslObj: { id: "newton1687" } }] },
    ]);
  });

  test("renames a tag together with its references", () => {
    // Both blocks go through one call, since the new tag id has to reach the reference in another
    // block.
    const [tag, reference] = modelSerializer.cloneBlocks([
      composite("\\math-container", { tagInfo: { type: "auto", tagId: "tid0.5" } }),
      composite("\\tag-ref", { refTagId: "tid0.5" }),
    ]) as CompositeBlock[];
    expect(tag?.tagInfo?.tagId).toMatch(/^tid0\.\d+$/);
    expect(tag?.tagInfo?.tagId).not.toBe("tid0.5");
    expect(reference?.refTagId).toBe(tag?.tagInfo?.tagId);
  });

  test("renames the entities of a diagram and all that refers to them", () => {
    // The label's text reads just like the id of a shape, so a blind replacement through the whole
    // JSON would be caught at the end of the test.
    const label = (id: string, fields: object = {}) => ({
      ...modelFactory.createOneTextEditor("ds1", id),
      ...fields,
    });
    // An id occurs here as an entity's own id, as a key of `elements`, in links and connections,
    // in a list of plain strings, and as part of a longer key: `dexy_dp2_3` contains its owner
    // `dp2`.
    const diagram = composite("\\diagram", {
      elements: {
        de1: label("de1"),
        dexy_dp2_3: label("dexy_dp2_3", { xyMatrixOwnerId: "dp2" }),
        caption: modelFactory.createEmptyEditor(),
      },
      shapes: [
        { id: "dg1", entities: [{ id: "ds1" }, { id: "dl1", linkedId: "de1" }] },
        { id: "dp2", type: "xymatrix", data: { cells: [[{ editorId: "dexy_dp2_3" }]] } },
      ],
      connections: [{ id: "dc1", fromEditorId: "de1", toEditorId: "de1" }],
      intersections: { id: "di1", items: [{ id: "di2", entities: ["ds1", "dp2"] }] },
    });
    const [copy] = modelSerializer.cloneBlocks([diagram]) as [typeof diagram & Shapes];
    // Relies on the copy keeping the order of the elements, since the new keys can't be known
    // beforehand.
    const [labelId, ownedId, caption] = Object.keys(copy.elements) as [string, string, string];
    const [group, matrix] = copy.shapes;
    expect(caption).toBe("caption");
    expect(labelId).toMatch(/^de\d+$/);
    expect(copy.elements[labelId]).toMatchObject({
      id: labelId,
      lines: [{ blocks: [{ text: "ds1" }] }],
    });
    expect(group).toMatchObject({ entities: [{}, { linkedId: labelId }] });
    // The owner's new id must appear inside the key: were the matrix now `dp12`, the key would
    // begin with `dexy_dp12_`.
    expect(ownedId).toMatch(new RegExp(`^dexy_${matrix?.id}_\\d+$`));
    expect(copy.elements[ownedId]).toMatchObject({ xyMatrixOwnerId: matrix?.id });
    expect(matrix).toMatchObject({ data: { cells: [[{ editorId: ownedId }]] } });
    expect(copy.connections).toMatchObject([{ fromEditorId: labelId, toEditorId: labelId }]);
    // The entities are named by shape ids: first the one inside the group, then the matrix.
    expect(copy.intersections.items).toMatchObject([
      { entities: [group?.entities?.[0]?.id, matrix?.id] },
    ]);
    // Only the two labels' own text still reads like an id.
    expect(collectIds(copy, /"d[ecalsipg]\d"/g)).toEqual(['"ds1"', '"ds1"']);
  });

  interface Shapes {
    readonly shapes: readonly { readonly id: string; readonly entities?: { id: string }[] }[];
    readonly connections: readonly object[];
    readonly intersections: { readonly items: readonly object[] };
  }

  test("brings the definitions of its theorems, and of what they are counted with", () => {
    const theorem = composite("\\theorem", { theoremKey: "b" });
    const define = (key: string): TheoremDefinition => ({ key, name: key, env: key });
    const [a, c] = [define("a"), define("c")];
    const b: TheoremDefinition = { ...define("b"), numeringType: "share", shareWith: "a" };
    // The theorem in use is `b`, which shares its numbering with `a`; `c` is used by nothing.
    const model = { ...modelFactory.createEmptyEditor(), theoremInfo: { theorems: [c, b, a] } };
    const text = modelSerializer.toCopyText(
      [modelFactory.createLineFromBlocks([theorem, theorem])],
      copyContext({ model }),
    );
    const { theoremInfo } = modelSerializer.fromPasteText(text, true, false);
    // Though the theorem is copied twice, `b` comes once, `a` follows because `b` needs it, and
    // `c` stays behind.
    expect(theoremInfo?.theorems).toEqual([b, a]);
  });

  test("is a text when its words stand in a formula", () => {
    const words = { text: modelFactory.createOneTextEditor("if") };
    const formula = composite("\\inline-math", {
      elements: {
        mathValue: modelFactory.createEditorWith([
          modelFactory.createLineFromBlock(composite("\\text", { elements: words })),
        ]),
      },
    });
    const start = { lineIndex: 0, charIndex: 0 };
    // Leads into the formula, the first block of the root; `selected` goes on from within its
    // `mathValue`.
    const inFormula = (selected: object) => ({ ...start, key: "mathValue", selected });
    const isText = (route: object) => {
      const context = copyContext({
        model: modelFactory.createEditorWith([modelFactory.createLineFromBlock(formula)]),
        getJointSelected: () => route,
      });
      const text = modelSerializer.toCopyText([modelFactory.createPureTextLine("if")], context);
      return modelSerializer.fromPasteText(text, true, false).isTextMode;
    };
    // The same words are copied both times and only the route differs: here it goes on into the
    // `\text` block, below it ends in the mathematics itself.
    expect(isText(inFormula({ ...start, key: "text", selected: start }))).toBe(true);
    expect(isText(inFormula(start))).toBe(false);
  });

  test("is plain text when it comes from a code section", () => {
    // The indent of the second line must survive, and no marker may come in front.
    const code = ["if x:", "  y"].map((text) => modelFactory.createPureTextLine(text));
    const context = copyContext({ insideCodeSection: () => true });
    expect(modelSerializer.toCopyText(code, context)).toBe("if x:\n  y");
  });
});

describe("a foreign text behind our marker", () => {
  const line = '{"blocks":[{"text":"a"}]}';

  // Each entry has the words for the test's name and a JSON that is wrong in one respect.
  test.each([
    ["no JSON", "{"],
    ["nothing", "null"],
    ["no lines", '{"lines":[]}'],
    ["a line without blocks", '{"lines":[{}]}'],
    ["a missing block", '{"lines":[{"blocks":[null]}]}'],
    ["a block without text", '{"lines":[{"blocks":[{"text":5}]}]}'],
    ["an unknown kind of block", '{"lines":[{"blocks":[{"text":"a","type":"script"}]}]}'],
    ["a line feed in a text", '{"lines":[{"blocks":[{"text":"a\\nb"}]}]}'],
    [
      "an element that is no editor",
      '{"lines":[{"blocks":[{"type":"composite","text":"\\\\frac","elements":{"value":[]}}]}]}',
    ],
  ])("is refused with %s", (_, json) => {
    // It has to throw; falling back to plain text would put the JSON itself into the document.
    expect(() => modelSerializer.fromPasteText(marker + json, true, false)).toThrow();
  });

  test("can load no file", () => {
    const json = '{"lines":[{"blocks":[{"text":"a","style":{"color":"url(/api/x)"}}]}]}';
    // Unlike the cases above, this paste goes through, and only the value with the address must be
    // gone.
    const { lines } = modelSerializer.fromPasteText(marker + json, true, false);
    expect(JSON.stringify(lines)).not.toContain("api");
  });

  test("passes on only what an envelope holds, in its types", () => {
    // The number 1 must not pass for true, a definition that is a number drops the theorem
    // information, and an unknown field is left out.
    const json = `{"isTextMode":1,"theoremInfo":{"theorems":[5]},"more":1,"lines":[${line}]}`;
    const envelope = modelSerializer.fromPasteText(marker + json, true, false);
    expect(envelope).toMatchObject({ isTextMode: false, lines: [{ blocks: [{ text: "a" }] }] });
    expect(envelope.theoremInfo).toBeUndefined();
    expect(envelope).not.toHaveProperty("more");
  });
});

describe("plain text", () => {
  const texts = (lines: readonly LineModel[]) =>
    lines.map((line) => line.blocks.map((block) => block.text));

  // After the input come the lines expected in text, then those in math. A closing line break
  // gives an empty last line only in text; a tab becomes two spaces; control characters and half a
  // surrogate pair vanish, while a vertical tab breaks the line. In math, signs such as the
  // integral become blocks of their own.
  test.each([
    ["x\ny", [["x"], ["y"]], [["x"], ["y"]]],
    ["x\r\n", [["x"], []], [["x"]]],
    ["a\tb", [["a  b"]], [["a  b"]]],
    ["a∫b]", [["a∫b]"]], [["a", "\\int", "b", "]"]]],
    ["\b\ud800a\u0002b\vc", [["ab"], ["c"]], [["ab"], ["c"]]],
  ])("%j becomes lines of text, or blocks in math", (text, inText, inMath) => {
    expect(texts(modelSerializer.fromPasteText(text, true, false).lines)).toEqual(inText);
    expect(texts(modelSerializer.fromPasteText(text, false, false).lines)).toEqual(inMath);
  });

  test("in a right-to-left script stands on the right", () => {
    // Both lines mix the scripts and are judged one by one: the second stays without a style in
    // spite of its Hebrew word.
    const { lines } = modelSerializer.fromPasteText("שלום a\nThe word שלום", true, true);
    expect(lines.map((line) => line.style)).toEqual([
      { textDirection: "rtl", align: "right" },
      undefined,
    ]);
  });
});
