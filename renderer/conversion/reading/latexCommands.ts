// How each command is read, by its name: in text, and in a formula. What isn't here is the registry's, and
// what nobody knows stays LaTeX.
import type { BlockStyle } from "../../model/records/types.ts";
import { fontSizeCommands } from "../../model/styles/fontSizeResolver.ts";
import { keptSource } from "../keptSource.ts";
import { type Command, createText, each, type MathReading, typewriter } from "./commandEntries.ts";
import { formulaCommands } from "./formulaCommands.ts";
import { createUnknown, isCommandAlone, restoreKept } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { glue, toBlanks } from "./latexLengths.ts";
import { layoutCommands, plainLayoutCommands } from "./layoutCommands.ts";
import { textCommands } from "./textCommands.ts";

type Commands = Readonly<Record<string, Command>>;

const bold: BlockStyle = { isBold: true };
const italic: BlockStyle = { isItalic: true };
const sansSerif: BlockStyle = { fontName: "helvet" };

const styles: Commands = {
  ...each("text textrm textnormal textup textmd textsc mbox hbox", { style: {} }),
  ...each("textbf", { style: bold }),
  ...each("textit emph textsl", { style: italic }),
  ...each("texttt", { style: typewriter }),
  ...each("textsf", { style: sansSerif }),
  ...each("underline uline", { style: { textDecoration: "underline" } }),
  ...each("st sout", { style: { textDecoration: "line-through" } }),
  ...each("bfseries bf", { declares: bold }),
  ...each("itshape it em slshape sl", { declares: italic }),
  ...each("ttfamily tt", { declares: typewriter }),
  ...each("sffamily sf", { declares: sansSerif }),
  ...each("scshape sc rm", { declares: {} }),
  ...Object.fromEntries(
    Array.from(fontSizeCommands.keys(), (fontSize) => [fontSize, { declares: { fontSize } }]),
  ),
  "\\fontfamily": {
    declares: (source) => ({ fontName: source.expect(/\s*\{([^{}]*)\}/y)[1] }),
  },
  "\\fontsize": {
    declares: (source) => {
      const size = source.expect(/\s*\{([\d.]+)\s*(em|pt)?\s*\}\s*\{[^{}]*\}/y);
      const value = Number(size[1]);
      return {
        fontSize: size[2] === "em" ? { value } : { fType: "absolute", value: value / 0.75 },
      };
    },
  },
  "\\color": {
    declares: (source) => source.readColor(),
    math: (reader, command) => [{ ...createUnknown(command), style: reader.source.readColor() }],
  },
  "\\textcolor": {
    text: (reader, style) => reader.readGroup({ ...style, ...reader.source.readColor() }),
    math: (reader) => reader.readStyled(reader.source.readColor()),
  },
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
  const [, braced, , code = ""] = source.expect(
    /\*?(?:\[[^\]\n]{0,500}\])?(?:\{([^{}\n]*)\}|([^a-zA-Z*\s{])([^\n]{0,1000}?)\2)/y,
  );
  return braced ?? code;
}
const code: Command = {
  text: ({ output, source }, style) =>
    output.addExactText(takeCode(source), { ...style, ...typewriter }),
};

const takeWidth = (source: LatexSource): string =>
  source.expect(/\*?\s*\{\s*([^{}]*?)\s*\}/y)[1] as string;
const narrowKerns = new Map([
  ["0.01em", "\u200a"],
  ["0.4em", "\u2007"],
]);
const readKern: MathReading = ({ source }) => {
  const width = source.take(glue)?.[1] ?? "";
  return createText(narrowKerns.get(width) ?? (width && toBlanks(width)));
};

/** Its sizes stand before its text. */
const box: Command = {
  text: (reader, style) => {
    reader.source.expect(/(?:\s*\[[^\]]{0,500}\]){0,3}\s*\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2}/y);
    reader.readGroup(style);
  },
};

const others: Commands = {
  "\\verb": { ...code, math: (reader) => reader.toTextBlocks(createText(takeCode(reader.source))) },
  "\\lstinline": code,
  "\\mintinline": {
    text: (reader, style, command) => {
      reader.source.skipGroup();
      code.text?.(reader, style, command);
    },
  },
  "\\hspace": {
    text: ({ output, source }, style) => output.addExactText(toBlanks(takeWidth(source)), style),
    math: ({ source }) => createText(toBlanks(takeWidth(source))),
  },
  "\\mspace": { math: ({ source }) => createText(toBlanks(takeWidth(source))) },
  ...each("kern hskip", {
    text: ({ output, source }, style) =>
      output.addExactText(toBlanks(source.expect(glue)[1] as string), style),
    math: readKern,
  }),
  ...each("mkern mskip", { math: readKern }),
  ...each("parbox scalebox rotatebox", box),
  "\\raisebox": {
    ...box,
    math: (reader) => {
      reader.source.expect(/\s*\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2}/y);
      return reader.toTextBlocks(reader.text.readArgument({}));
    },
  },
  "\\xymatrix": {
    // It needs no formula around it
    text: (reader, _, command) => reader.readUnsigned(command),
    math: (reader) => [reader.readDrawing()],
  },
  [keptSource.command]: {
    text: (reader, style) => {
      const kept = reader.source.takeKeptSource();
      if (isCommandAlone(kept)) reader.addUnknown(kept.trim(), style);
      else reader.output.addBlocks([restoreKept(kept)]);
    },
    math: (reader) => {
      const kept = reader.source.takeKeptSource();
      return isCommandAlone(kept) ? reader.readUnknown(kept.trim()) : [restoreKept(kept)];
    },
  },
  ...each("end ) ]", {
    text: ({ source }) => source.fail(),
    math: ({ source }) => source.fail(),
  }),
};

const layout = (count: number): Command => ({
  text: ({ source }) => source.skipArguments(count),
  math: ({ source }) => {
    source.skipArguments(count);
    return [];
  },
});

/** One name may mean something else in a formula. */
function join(...tables: readonly Commands[]): ReadonlyMap<string, Command> {
  const joined = new Map<string, Command>();
  for (const [name, command] of tables.flatMap((table) => Object.entries(table))) {
    joined.set(name, { ...joined.get(name), ...command });
  }
  return joined;
}

const map = <T>(table: Readonly<Record<string, T>>, toCommand: (value: T) => Command): Commands =>
  Object.fromEntries(Object.entries(table).map(([name, value]) => [name, toCommand(value)]));

export const latexCommands = join(
  map(layoutCommands, layout),
  map(plainLayoutCommands, (given) => ({ text: ({ source }) => source.take(given) })),
  // Formulas have a block for them
  each("phantom hphantom vphantom", { text: ({ source }) => source.skipArguments(1) }),
  styles,
  map(signs, (sign) => ({ sign })),
  map(sharedSigns, (sign) => ({ sign, formulaSign: sign })),
  each("mathstrut negthinspace", { formulaSign: "" }),
  { "\\backslash": { formulaSign: "\\" } },
  map(textCommands, (text) => ({ text })),
  map(formulaCommands, (math) => ({ math })),
  others,
);
