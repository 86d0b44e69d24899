// What the program itself makes of typed characters: "->" becomes an arrow. A sequence may begin
// with a sign that another one gives, so that "<<<" becomes "≪" and then "⋘".

import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import type { Block, InputShortcut, LineModel } from "../records/types.ts";

const { createTextBlock, createLineFromBlocks, createPureTextLine } = modelFactory;

/** The lists are built anew at every call. An id may stand twice: it is only a label. */
export const charSequenceShortcuts = {
  get: (): readonly InputShortcut[] => [
    createShortcut("id1", "->", createPureTextLine("→"), createBlockLine("\\rightarrow")),
    createShortcut("id2", "<-", createPureTextLine("←"), createBlockLine("\\leftarrow")),
    createShortcut("id2", "\\leftarrow>", undefined, createPureTextLine("↔")),
    ...createSigns(generalSigns),
    ...createSigns(numberSigns).map((data) => ({
      ...data,
      shortcut: { ...data.shortcut, staysInWords: true },
    })),
    ...formulaSigns.map(([id, sequence, sign]) =>
      createShortcut(id, sequence, undefined, createPureTextLine(sign)),
    ),
    createShortcut("id27", " mod ", undefined, createBlockLine("\\mod")),
    // Behind a bracket, LaTeX leaves no room around it.
    atWordStart(createShortcut("id29", "mod ", undefined, createBlockLine("\\mod", "\u2009"))),
  ],

  /** Inside Z notation, where nothing else is replaced. */
  getForZSpec: (): readonly InputShortcut[] => [
    ...createSigns(zSpecSigns),
    createZKeyword("id8", "if"),
    createZKeyword("id9", "else"),
    createZKeyword("id10", "then"),
    createZKeyword("id11", "let"),
    createZOperator("id12", "mod"),
    createZOperator("id13", "div"),
  ],
};

type Sign = readonly [id: string, sequence: string, sign: string];

const generalSigns: readonly Sign[] = [
  ["id2", "<->", "↔"],
  ["id2", "-->", "⟶"],
  ["id2", "|->", "↦"],
  ["id3", "<=", "⩽"],
  ["id4", "=>", "⟹"],
  ["id4", "==>", "⟹"],
  ["id4", "⩽>", "⟺"],
  ["id4", "<==>", "⟺"],
  ["id5", ">=", "⩾"],
  ["id8", "<<", "≪"],
  ["id9", "≪<", "⋘"],
  ["id10", ">>", "≫"],
  ["id11", "≫>", "⋙"],
  ["id12", "~~", "≈"],
  ["id13", "≈/", "≉"],
  ["id14", "≈=", "≃"],
  ["id15", "=~", "≂"],
  ["id17", "≃=", "≅"],
  ["id20", "==", "≡"],
  ["id21", "=/", "≠"],
  ["id22", "≡/", "≢"],
  ["id23", ">~", "≳"],
  ["id24", "<~", "≲"],
  // Typed as "\perp\!\!\!\perp".
  ["id28", "⟂⟂", "⫫"],
];

/** Right behind a word they belong to that: "Na+-Ionen", "Potential:-0,5 V", "<p><b>". */
const numberSigns: readonly Sign[] = [
  ["id6", "+-", "±"],
  ["id7", "-+", "∓"],
  ["id18", ":-", "÷"],
  ["id19", "-:", "÷"],
  ["id22", "><", "≷"],
];

/** Among words they belong to paths and tags: "~/data", ">/dev/null", "</p>". */
const formulaSigns: readonly Sign[] = [
  ["id16", "~/", "≁"],
  ["id25", "</", "≮"],
  ["id26", ">/", "≯"],
];

const zSpecSigns: readonly Sign[] = [
  ["id1", "->", "→"],
  ["id4", "=>", "⇒"],
  ["id5", ">=", "≥"],
  ["id6", "<=", "≤"],
  ["id7", "=/", "≠"],
  ["id7", "@", "•"],
];

function createSigns(signs: readonly Sign[]): readonly InputShortcut[] {
  return signs.map(([id, sequence, sign]) =>
    createShortcut(id, sequence, createPureTextLine(sign), createPureTextLine(sign)),
  );
}

/** Only at the start of a word, or "elif " would end in one. */
function createZKeyword(id: string, word: string): InputShortcut {
  const blocks = [createTextBlock(word, { style: { mathType: "\\mathbf" } }), createTextBlock(" ")];
  return atWordStart(createShortcut(id, `${word} `, undefined, createLineFromBlocks(blocks)));
}

const atWordStart = (data: InputShortcut): InputShortcut => ({
  ...data,
  shortcut: { ...data.shortcut, startAtLineOrWhiteSpace: true },
});

function createZOperator(id: string, word: string): InputShortcut {
  const name = createTextBlock(word, { style: { mathType: "\\mathrm" } });
  const blocks: Block[] = [createTextBlock(" "), name, createTextBlock(" ")];
  return createShortcut(id, ` ${word} `, undefined, createLineFromBlocks(blocks));
}

function createBlockLine(command: string, space = ""): LineModel {
  const block = modelNeighbours.getModelByName(command);
  return createLineFromBlocks(space ? [block, createTextBlock(space)] : [block]);
}

function createShortcut(
  id: string,
  sequence: string,
  textModeLine: LineModel | undefined,
  mathModeLine: LineModel | undefined,
): InputShortcut {
  return { id, shortcut: { type: "char-sequence", sequence }, textModeLine, mathModeLine };
}
