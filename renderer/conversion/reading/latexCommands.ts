// How each command is read, by its name: in text, and in a formula. What isn't here is the registry's, and
// what nobody knows stays LaTeX.
import type { Block, BlockStyle } from "../../model/records/types.ts";
import { fontSizeCommands } from "../../model/styles/fontSizeResolver.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { keptSource } from "../keptSource.ts";
import {
  type Command,
  createText,
  declares,
  each,
  type MathReading,
  mathSign,
  reads,
  styled,
  type TextReading,
  textSign,
  typewriter,
} from "./commandEntries.ts";
import { formulaCommands } from "./formulaCommands.ts";
import { createUnknown, isCommandAlone, restoreKept } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { glue, toBlanks } from "./latexLengths.ts";
import { layoutCommands, plainLayoutCommands } from "./layoutCommands.ts";
import type { TextReader } from "./TextReader.ts";
import { textCommands } from "./textCommands.ts";

/**
 * Keyed by the command with its backslash. An entry may have a reading for text, one for formulas,
 * or both; `\em`, for example, has only `text`.
 */
type Commands = Readonly<Record<string, Command>>;

/**
 * Keeps the names of a table and turns each value into a command, so a plain table of counts,
 * signs or readers can go into `join` beside hand-written entries.
 */
const map = <T>(table: Readonly<Record<string, T>>, toCommand: (value: T) => Command): Commands =>
  Object.fromEntries(Object.entries(table).map(([name, value]) => [name, toCommand(value)]));

const bold: BlockStyle = { isBold: true };
const italic: BlockStyle = { isItalic: true };
const sansSerif: BlockStyle = { fontName: "helvet" };

/** The styles that hold for the rest of a group. */
export const declaredStyles: Readonly<Record<string, BlockStyle>> = {
  ...each("bfseries bf", bold),
  ...each("itshape it em slshape sl", italic),
  ...each("ttfamily tt", typewriter),
  ...each("sffamily sf", sansSerif),
  ...each("scshape sc rm", {}),
  ...Object.fromEntries(
    Array.from(fontSizeCommands.keys(), (fontSize) => [fontSize, { fontSize }]),
  ),
};

/** Among words in italics, emphasis stands upright. */
const emphasize = ({ isItalic }: TextReader, style: BlockStyle): BlockStyle => ({
  ...style,
  isItalic: !(style.isItalic ?? isItalic),
});
/**
 * The style at hand decides first, and the reader's own slant counts only when the style says
 * nothing. Where nothing is italic the same object comes back, without a needless `isItalic:
 * false`.
 */
const setUpright = ({ isItalic }: TextReader, style: BlockStyle): BlockStyle =>
  (style.isItalic ?? isItalic) ? { ...style, isItalic: false } : style;

/** In place of small capitals, which the page doesn't have. */
const toCapitals = (block: Block): Block =>
  block.type ? block : { ...block, text: block.text.toUpperCase() };

/** Formulas stay formulas over it. */
const line = (textDecoration: "underline" | "line-through"): Command => ({
  ...styled({ textDecoration }),
  // This replaces the formula reading that comes from `styled`. A command with a custom symbol
  // component is read as that symbol; otherwise its content is read with the decoration.
  math: (reader, command) =>
    symbolRegistry.getCustomSymbolComponent(command)
      ? reader.readSymbol(command)
      : reader.readStyled({ textDecoration }),
});

/** Mathematics has one Cyrillic letter. In the font for it, others write it so. */
const sha = "Ш";
const readSha: MathReading = (reader) => reader.toTextBlocks(createText(sha));
const cyrillicFont = /^wncy/;
/**
 * Matches at the current position only: either a whole group such as `{Sh}` or `{X}`, or bare
 * letters right before a closing brace. The lookahead leaves that brace unread, because it still
 * has to end the group around it.
 */
const writtenSha =
  /\s*\{\s*(?:S[hH]|X)\s*\}|\s*(?:\\selectfont(?![a-zA-Z]))?\s*(?:S[hH]|X)(?=\s*\})/y;

/**
 * Later keys win here. `\em` must stand behind the declared styles, whose table also lists it as
 * plain italics; before them it would lose its switch between italic and upright.
 */
const styles: Commands = {
  ...each("text textrm textmd mbox hbox", styled({})),
  "\\textsc": reads(
    (reader, style) => reader.output.writeCapitals(() => reader.readGroup(style)),
    (reader) => reader.toTextBlocks(reader.text.readArgument({}).map(toCapitals)),
  ),
  ...each("textbf", styled(bold)),
  ...each("textit textsl", styled(italic)),
  "\\emph": {
    ...styled(italic),
    ...reads((reader, style) => reader.readGroup(emphasize(reader, style))),
  },
  ...each("textnormal textup", {
    ...styled({}),
    ...reads((reader, style) => reader.readGroup(setUpright(reader, style))),
  }),
  ...each("texttt", styled(typewriter)),
  ...each("textsf", styled(sansSerif)),
  ...each("underline uline", line("underline")),
  ...each("st sout", line("line-through")),
  ...map(declaredStyles, declares),
  "\\em": { text: emphasize },
  "\\upshape": { text: setUpright },
  "\\fontfamily": {
    text: ({ output, source }, style) => {
      const fontName = source.expect(/\s*\{([^{}]*)\}/y)[1] as string;
      // Any other font name becomes part of the style, and so does a Cyrillic one when something
      // else than this letter follows. With `{wncyr}\selectfont Sh}` the letter is written at once
      // in the old style, and the undefined result declares no new one.
      if (!cyrillicFont.test(fontName) || !source.take(writtenSha)) return { ...style, fontName };
      output.addText(sha, style);
      return undefined;
    },
  },
  ...each(
    "textcyr cyr",
    reads(
      (reader, style, command) => {
        // `take` may find nothing, and then the command is kept as unknown instead of being
        // dropped.
        if (reader.source.take(writtenSha)) reader.output.addText(sha, style);
        else reader.addUnknown(command, style);
      },
      (reader, command) =>
        reader.source.take(writtenSha) ? readSha(reader, command) : reader.readUnknown(command),
    ),
  ),
  "\\Sha": { ...textSign(sha), math: readSha },
  "\\fontsize": {
    text: ({ source }, style) => {
      // The second argument is matched only to get past it; its value goes nowhere.
      const size = source.expect(/\s*\{([\d.]+)\s*(em|pt)?\s*\}\s*\{[^{}]*\}/y);
      const value = Number(size[1]);
      // A size in em stays a relative number, so `1.5em` gives `{ value: 1.5 }`. With pt or no
      // unit it becomes absolute: `\fontsize{12}{14}` gives 12 / 0.75 = 16.
      return {
        ...style,
        fontSize: size[2] === "em" ? { value } : { fType: "absolute", value: value / 0.75 },
      };
    },
  },
  "\\color": {
    text: ({ source }, style) => ({ ...style, ...source.readColor() }),
    // In a formula the command stays as an unknown block, and the colour read from its argument
    // goes along as the style of that block.
    math: (reader, command) => [{ ...createUnknown(command), style: reader.source.readColor() }],
  },
  "\\textcolor": reads(
    (reader, style) => reader.readGroup({ ...style, ...reader.source.readColor() }),
    (reader) => reader.readStyled(reader.source.readColor()),
  ),
};

/** The same in text and in formulas. */
const sharedSigns: Readonly<Record<string, string>> = {
  ...{ "\\$": "$", "\\ ": " ", "\\\n": " ", "\\/": "", "\\!": "", "\\@": "", "\\-": "" },
  ...{ "\\quad": "\u2003", "\\qquad": "\u2003\u2003" },
};
/** What a text has in their place. */
const signs: Readonly<Record<string, string>> = {
  ...{ "\\,": "\u2009", "\\:": " ", "\\;": " ", "\\>": " ", "\\~": "~", "\\^": "^" },
  ...{ "\\thinspace": "\u2009", "\\enskip": "\u2002", "\\enspace": "\u2002" },
  ...{ "\\noindent": "", "\\selectfont": "" },
  ...{ "\\textasciitilde": "~", "\\textasciicircum": "^", "\\textbackslash": "\\" },
  ...{ "\\textless": "<", "\\textgreater": ">", "\\textbar": "|", "\\textasciigrave": "`" },
  ...{ "\\textdegree": "°", "\\textcelsius": "℃", "\\textsection": "§", "\\textellipsis": "…" },
  ...{ "\\textregistered": "®", "\\textcopyright": "©", "\\textvisiblespace": "␣" },
  ...{ "\\textquotesingle": "'", "\\textlangle": "⟨", "\\textrangle": "⟩" },
  ...{ "\\glqq": "„", "\\grqq": "“", "\\flqq": "«", "\\frqq": "»" },
  ...{ "\\og": "«\u00a0", "\\LaTeXe": "LaTeX2ε" },
  ...Object.fromEntries(
    "TeX LaTeX AmS BibTeX ConTeXt LuaLaTeX LuaTeX XeLaTeX XeTeX eTeX pdfLaTeX pdfTeX"
      .split(" ")
      .map((name) => [`\\${name}`, name]),
  ),
};

/** Code between two equal signs or in braces. */
function takeCode(source: LatexSource): string {
  // Group 2 is the sign that opens the code, and the same sign has to close it on the same line:
  // `\verb|a_b|` gives `a_b` from group 3. `\lstinline[language=C]{x+1}` gives `x+1` from group 1,
  // which can't hold braces itself.
  const [, braced, , code = ""] = source.expect(
    /\*?(?:\[[^\]\n]{0,500}\])?(?:\{([^{}\n]*)\}|([^a-zA-Z*\s{])([^\n]{0,1000}?)\2)/y,
  );
  return braced ?? code;
}
/**
 * The typewriter style is spread last, so it wins over a font set by the surrounding text.
 */
const readCode: TextReading = ({ output, source }, style) =>
  output.addExactText(takeCode(source), { ...style, ...typewriter });

const takeWidth = (source: LatexSource): string =>
  source.expect(/\*?\s*\{\s*([^{}]*?)\s*\}/y)[1] as string;
/**
 * Compared as written, so only these exact spellings get their own space; other widths go through
 * `toBlanks`.
 */
const narrowKerns = new Map([
  ["0.01em", "\u200a"],
  ["0.4em", "\u2007"],
]);
const readKern: MathReading = ({ source }) => {
  const width = source.take(glue)?.[1] ?? "";
  // Without a width the text is empty and `toBlanks` isn't called. The reading for text differs:
  // it demands a width and doesn't consult `narrowKerns`.
  return createText(narrowKerns.get(width) ?? (width && toBlanks(width)));
};

/** Its sizes stand before its text. */
const readBox: TextReading = (reader, style) => {
  // Skips sizes on both sides of the first braces: `[t]{5cm}` in `\parbox[t]{5cm}{text}`, or
  // `{0.5}[1]` in `\scalebox{0.5}[1]{text}`. The next group is then the text itself.
  reader.source.expect(/(?:\s*\[[^\]]{0,500}\]){0,3}\s*\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2}/y);
  reader.readGroup(style);
};

const others: Commands = {
  "\\verb": reads(readCode, (reader) => reader.toTextBlocks(createText(takeCode(reader.source)))),
  "\\lstinline": reads(readCode),
  "\\mintinline": reads((reader, style, command) => {
    // The language comes first, as in `\mintinline{c}{x+1}`. Unless it is skipped, `readCode`
    // would take `c` for the code.
    reader.source.skipGroup();
    readCode(reader, style, command);
  }),
  "\\hspace": reads(
    ({ output, source }, style) => output.addExactText(toBlanks(takeWidth(source)), style),
    ({ source }) => createText(toBlanks(takeWidth(source))),
  ),
  "\\mspace": { math: ({ source }) => createText(toBlanks(takeWidth(source))) },
  ...each(
    "kern hskip",
    reads(
      ({ output, source }, style) =>
        output.addExactText(toBlanks(source.expect(glue)[1] as string), style),
      readKern,
    ),
  ),
  ...each("mkern mskip", { math: readKern }),
  ...each("parbox scalebox rotatebox", reads(readBox)),
  "\\raisebox": reads(readBox, (reader) => {
    // Drops the shift and up to two sizes, then reads the content as text even inside the formula.
    reader.source.expect(/\s*\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2}/y);
    return reader.toTextBlocks(reader.text.readArgument({}));
  }),
  "\\xymatrix": reads(
    // It needs no formula around it
    (reader, _, command) => reader.readUnsigned(command),
    (reader) => [reader.readDrawing()],
  ),
  [keptSource.command]: reads(
    (reader, style) => {
      // Taken once, since reading moves the source on. A lone command may carry one space at its
      // end, which `trim` removes; anything else, such as `\foo{a}` or a single brace, becomes a
      // block through `restoreKept`.
      const kept = reader.source.takeKeptSource();
      if (isCommandAlone(kept)) reader.addUnknown(kept.trim(), style);
      else reader.output.addBlocks([restoreKept(kept)]);
    },
    (reader) => {
      const kept = reader.source.takeKeptSource();
      return isCommandAlone(kept) ? reader.readUnknown(kept.trim()) : [restoreKept(kept)];
    },
  ),
  ...each(
    "end ) ]",
    reads(
      ({ source }) => source.fail(),
      ({ source }) => source.fail(),
    ),
  ),
};

const layout = (count: number): Command =>
  reads(
    ({ source }) => source.skipArguments(count),
    ({ source }) => {
      // The arguments must still be consumed, or they would show up as content; the empty list
      // adds no block to the formula.
      source.skipArguments(count);
      return [];
    },
  );

/** One name may mean something else in a formula. */
function join(...tables: readonly Commands[]): ReadonlyMap<string, Command> {
  const joined = new Map<string, Command>();
  for (const [name, command] of tables.flatMap((table) => Object.entries(table))) {
    // Merges by reading, not by name alone: a later `{ math }` replaces the formula reading and
    // leaves an earlier `text` in place. A key that is present but undefined would overwrite too,
    // so an entry has to omit what it lacks.
    joined.set(name, { ...joined.get(name), ...command });
  }
  return joined;
}

/**
 * The order of the tables decides between entries with the same name and reading: the later one
 * wins, and `others` comes last. `formulaCommands` brings only `math`, so it can't disturb how a
 * name is read in text.
 */
export const latexCommands = join(
  map(layoutCommands, layout),
  map(plainLayoutCommands, (given) => reads(({ source }) => source.take(given))),
  // Formulas have a block for them
  each(
    "phantom hphantom vphantom",
    reads(({ source }) => source.skipArguments(1)),
  ),
  styles,
  map({ ...signs, ...sharedSigns }, textSign),
  map(sharedSigns, mathSign),
  each("mathstrut negthinspace", mathSign("")),
  { "\\backslash": mathSign("\\") },
  map(textCommands, (read) => reads(read)),
  map(formulaCommands, (math) => ({ math })),
  others,
);
