// Commands that only formulas have, or that mean something else there than in text.
import { arrowLikes } from "../../math-composites/operators/arrowLikes.ts";
import { mathAlphabets } from "../../model/fonts/mathAlphabets.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { createText, each, type MathReading } from "./commandEntries.ts";

/** Letters of another kind. */
const alphabet =
  (mathType: string): MathReading =>
  (reader) =>
    reader.readStyled({ mathType });

/** Plain TeX has the whole grid in braces behind its name. In some, the second column is text. */
const grid =
  (name: string, hasWords = false): MathReading =>
  (reader, command) =>
    reader.source.sees(/\s*\{/y)
      ? reader.environments.readPlainGrid(name, hasWords)
      : reader.readSymbol(command);

/** Another name of the same sign. */
const same =
  (name: string): MathReading =>
  (reader) =>
    reader.readNamed(`\\${name}`);

/** An accent that has nothing to stand on is a sign. */
const accent =
  (sign: string): MathReading =>
  (reader, command) =>
    reader.source.sees(/\s*[\\{\p{L}\p{N}]/uy) ? reader.readSymbol(command) : createText(sign);

/** With labels, an "x" stands before the name of an arrow. */
const labelledArrows = Object.entries(arrowLikes).flatMap(
  ([command, { aliases = [], latexAlias = command }]): (readonly [string, MathReading])[] =>
    [latexAlias, ...aliases.map((name) => name.replace("\\", "\\x"))].map((name) => [
      name,
      (reader) => reader.build(command, reader.readOption(), reader.readArgument() ?? []),
    ]),
);
/** For arrows that no block draws as long as what they belong to. */
const sign = (text: string) => [
  modelFactory.createLineFromBlock(modelFactory.createTextBlock(text)),
];
const onArrow =
  (arrow: string): MathReading =>
  (reader) =>
    reader.build("\\underset", null, sign(arrow), reader.readArgument() ?? []);
const single =
  (name: string): MathReading =>
  () => [modelFactory.createSingleBlock(name)];

/**
 * Later entries replace earlier ones of the same name, because all of them are spread into one
 * object. A list that is moved can therefore change which reading a command gets.
 */
export const formulaCommands: Readonly<Record<string, MathReading>> = {
  ...Object.fromEntries(mathAlphabets.map((name) => [name, alphabet(name)])),
  ...each("bm pmb", alphabet("\\boldsymbol")),
  ...each("Bbb mathbbm mathds", alphabet("\\mathbb")),
  // They only tell TeX how to space or break their argument
  ...each(
    "mathord mathbin mathopen mathclose mathpunct mathinner mathnormal ensuremath vcenter lefteqn",
    (reader) => reader.toRun(reader.readArgument() ?? []),
  ),

  // Grids
  "\\begin": (reader) => {
    const { name, star } = reader.source.readEnvironmentName();
    return reader.environments.read(name, star, false);
  },
  "\\matrix": grid("\\matrix"),
  "\\pmatrix": grid("\\pmatrix"),
  "\\cases": grid("\\cases", true),
  "\\eqalign": grid("\\aligned"),
  "\\displaylines": grid("\\gathered"),
  "\\multicolumn": (reader) => {
    // The number of columns and their alignment are passed over, and only the content is kept:
    // "\multicolumn{2}{c}{x}" reads as "x". Neither of the first two groups may have braces within
    // it.
    reader.source.expect(/\s*\{[^{}]*\}\s*\{[^{}]*\}/y);
    return reader.toRun(reader.readArgument() ?? []);
  },
  // Lines below a sum stand there as they are
  "\\substack": (reader) => reader.readItem(),

  // Delimiters
  "\\left": (reader) => reader.readDelimited(),
  "\\middle": (reader) => {
    const sign = reader.readDelimiterSign();
    // A sign that has no block of its own behind "\middle" is read as an ordinary sign, so it
    // still appears.
    const block = symbolRegistry.getModelByName(`\\middle${sign}`);
    return block ? [block] : reader.readSign(sign);
  },
  ...each("right ( [", ({ source }) => source.fail()),
  ...Object.fromEntries(
    ["big", "Big", "bigg", "Bigg"].flatMap((size) =>
      ["", "l", "r", "m"].map((side): [string, MathReading] => [
        `\\${size}${side}`,
        (reader) => reader.readBigDelimiter(size, side),
      ]),
    ),
  ),
  "\\lbrace": (reader) => reader.readSign("{"),
  "\\rbrace": (reader) => reader.readSign("}"),
  "\\lVert": single("\\left\\Vert"),
  "\\rVert": single("\\right\\Vert"),
  "\\lvert": single("\\left|"),
  "\\rvert": single("\\right|"),
  "\\norm": (reader) => reader.surround("\\|", reader.readArgument() ?? []),
  "\\abs": (reader, command) =>
    reader.source.sees(/\s*\{/y)
      ? reader.surround("|", reader.readArgument() ?? [])
      : reader.readSymbol(command),
  ...each("braket Braket", (reader) => {
    const content = reader.readArgument() ?? [];
    // This looks at what stands behind the first group, so that group has to be read before.
    // "\braket{a}{b}" becomes one block with two sides, whereas "\braket{a|b}" goes on below and
    // gets an angle on each side of its run.
    if (reader.source.sees(/\s*\{/y)) {
      return reader.build("\\bra\\ket", null, content, reader.readArgument() ?? []);
    }
    // A single argument has its bars in it
    const [left, right] = ["\\left\\angle", "\\right\\angle"].map((sign) =>
      modelFactory.createSingleBlock(sign),
    ) as [Block, Block];
    return [left, ...reader.toRun(content), right];
  }),

  "\\bra": (reader, command) => {
    // "\bra{a}\ket{b}" becomes a single block, with or without blanks between the two. The pattern
    // refuses a letter behind "\ket", so a longer command that begins the same way is left for its
    // own reading. Without a "\ket", the bra stands alone.
    const bra = reader.readArgument() ?? [];
    return reader.source.take(/\s*\\ket(?![a-zA-Z])/y)
      ? reader.build("\\bra\\ket", null, bra, reader.readArgument() ?? [])
      : reader.build(command, null, bra);
  },
  "\\mel": (reader, command) => {
    // Stars are dropped before the arguments are read, since otherwise the first star would stand
    // where an argument is expected.
    reader.source.take(/\*+/y);
    return reader.readSymbol(command);
  },
  "\\expval": (reader, command) => {
    reader.source.take(/\*+/y);
    const operator = reader.readArgument() ?? [];
    // The state is wrapped in a list so that a missing one adds no argument at all, instead of an
    // empty one: "\expval{A}" builds with one argument and "\expval{A}{x}" with two.
    const state = reader.source.sees(/\s*\{/y) ? [reader.readArgument() ?? []] : [];
    return reader.build(command, null, operator, ...state);
  },
  "\\sqrt": (reader, command) =>
    reader.build(command, reader.readOption(), ...reader.readArguments(1)),
  "\\hat": accent("^"),
  "\\tilde": accent("~"),
  ...Object.fromEntries(labelledArrows),
  "\\xtwoheadrightarrow": (reader) => {
    // The option stands before the argument in the source, so it has to be read first, although it
    // is used last.
    const below = reader.readOption();
    const arrow = reader.build("\\overset", null, reader.readArgument() ?? [], sign("↠"));
    const line = modelFactory.createLineFromBlocks(arrow);
    return below ? reader.build("\\underset", null, below, [line]) : arrow;
  },
  "\\underrightarrow": onArrow("⟶"),
  "\\underleftarrow": onArrow("⟵"),
  "\\underleftrightarrow": onArrow("⟷"),

  // Words between or around their arguments
  "\\operatorname": (reader, command) => {
    const { source } = reader;
    // This only looks, so nothing is used up if the word turns out to be unknown. A known name
    // such as "\operatorname{sin}" then skips its group and reads as the symbol itself. A star
    // before the brace keeps the pattern from matching, so starred names take the general way
    // below.
    const word = source.look(/\s*\{\s*([a-z]+)\s*\}/y)?.[1];
    if (word && symbolRegistry.getCustomSymbolComponent(`\\${word}`)?.isConstantText) {
      source.skipGroup();
      return reader.readSymbol(`\\${word}`);
    }
    // The star stands before the name, so it is taken before the argument is read, and remembered
    // until the operator is built and can get its limits.
    const hasLimit = source.take(/\*+/y) !== null;
    const operator = reader.build(command, null, ...reader.readArguments(1));
    return hasLimit ? reader.readLimit(operator) : operator;
  },
  "\\mathop": (reader) => {
    const content = reader.toRun(reader.readArgument() ?? []);
    const [word, ...others] = content;
    // Only a single text block in "\mathrm" counts as a name: "\mathop{\mathrm{lim}}" becomes an
    // "\operatorname" with the bare text "lim". Other content keeps its blocks. Both get their
    // limits in the same way.
    const isName = word && !word.type && word.style?.mathType === "\\mathrm" && others.length === 0;
    return reader.readLimit(
      isName ? reader.build("\\operatorname", null, sign(word.text)) : content,
    );
  },
  "\\pmod": (reader) => [
    ...createText("  "),
    ...reader.readSign("("),
    ...[symbolRegistry.getModelByName("\\mod") ?? []].flat(),
    // Behind a bracket, LaTeX leaves no room around it
    ...createText("\u2009"),
    ...reader.toRun(reader.readArgument() ?? []),
    ...reader.readSign(")"),
  ],
  "\\root": (reader) => {
    // In "\root 3 \of{x}", the degree is everything up to "\of", which is then taken by itself
    // before the argument. The pattern refuses a letter behind it, so a longer command name
    // doesn't end the degree.
    const degree = reader.readLines(/\\of(?![a-zA-Z])/y);
    reader.source.expect(/\\of(?![a-zA-Z])/y);
    return reader.build("\\sqrt", degree, reader.readArgument() ?? []);
  },
  "\\buildrel": (reader) => {
    // Reading stops before "\over", which here only parts the upper text from the base. Elsewhere
    // in a formula the same command makes a fraction of what stands on its two sides.
    const above = reader.readLines(/\\over(?![a-zA-Z])/y);
    reader.source.expect(/\\over(?![a-zA-Z])/y);
    return reader.build("\\overset", null, above, reader.readArgument() ?? []);
  },
  "\\footnote": (reader, command) => {
    // A note holds text, so the reader for text takes the argument, not the one for formulas. An
    // empty note gets no lines, instead of one line without blocks.
    const note = reader.text.readArgument({});
    const lines = note.length > 0 ? [modelFactory.createLineFromBlocks(note)] : [];
    return reader.build(command, null, lines);
  },

  // Other names
  "\\gets": same("leftarrow"),
  "\\to": same("rightarrow"),
  "\\empty": same("emptyset"),
  ...each("dbinom tbinom", same("binom")),
  // A package has other operators under the usual names
  "\\divisionsymbol": same("div"),
  "\\real": same("Re"),
  "\\imaginary": same("Im"),
  // Doubled ones had to be told apart once
  ...Object.fromEntries(
    "Acute Bar Breve Check Ddot Dot Grave Hat Tilde Vec"
      .split(" ")
      .map((name) => [`\\${name}`, same(name.toLowerCase())]),
  ),
};
