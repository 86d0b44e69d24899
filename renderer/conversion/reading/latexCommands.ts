// How a command is read, by its name: in text, and in a formula. What a form doesn't have here is the
// registry's, and what the registry doesn't have stays LaTeX.
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, BlockStyle } from "../../model/records/types.ts";
import { fontSizeCommands } from "../../model/styles/fontSizeResolver.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { keptSource } from "../keptSource.ts";
import { createUnknown, isCommandAlone, restoreKept } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { glue, toBlanks } from "./latexLengths.ts";
import { plainGrids } from "./latexNames.ts";
import type { MathReader } from "./MathReader.ts";
import { joinedPictures } from "./plainFigure.ts";
import type { TextReader } from "./TextReader.ts";

type Blocks = readonly Block[];

export interface Command {
  /** Of its argument, which is text in a formula, too. */
  readonly style?: BlockStyle;
  /** What a text has in its place. */
  readonly sign?: string;
  /** What holds behind it in a text, for the rest of its group. */
  readonly declares?: BlockStyle | ((source: LatexSource) => BlockStyle);
  readonly text?: (reader: TextReader, style: BlockStyle, command: string) => void;
  readonly math?: (reader: MathReader, command: string) => Blocks;
}

type Commands = Readonly<Record<string, Command>>;

/** Several with one meaning, without their backslash. */
const all = (names: string, command: Command): Commands =>
  Object.fromEntries(names.split(/\s+/).map((name) => [`\\${name}`, command]));

const createText = (text: string): Blocks => [modelFactory.createTextBlock(text)];
const typewriter = { fontName: "pcr" };
const bold = { isBold: true };
const italic = { isItalic: true };
const sansSerif = { fontName: "helvet" };

const styles: Commands = {
  ...all("text textrm textnormal textup textmd textsc mbox hbox", { style: {} }),
  ...all("textbf", { style: bold }),
  ...all("textit emph textsl", { style: italic }),
  ...all("texttt", { style: typewriter }),
  ...all("textsf", { style: sansSerif }),
  ...all("underline uline", { style: { textDecoration: "underline" } }),
  ...all("st sout", { style: { textDecoration: "line-through" } }),
  ...all("bfseries bf", { declares: bold }),
  ...all("itshape it em slshape sl", { declares: italic }),
  ...all("ttfamily tt", { declares: typewriter }),
  ...all("sffamily sf", { declares: sansSerif }),
  ...all("scshape sc rm", { declares: {} }),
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

const signs: Commands = Object.fromEntries(
  Object.entries({
    ...{ textasciitilde: "~", textasciicircum: "^", textbackslash: "\\", $: "$" },
    ...{ " ": " ", "\n": " ", "/": "", ",": "\u2009", thinspace: "\u2009", ":": " ", ";": " " },
    ...{ ">": " ", "!": "", "@": "", quad: "\u2003", qquad: "\u2003\u2003", "-": "" },
    ...{ enskip: "\u2002", enspace: "\u2002", noindent: "", selectfont: "" },
    ...{ textdegree: "°", textcelsius: "℃", textless: "<", textgreater: ">", textbar: "|" },
    ...{ textasciigrave: "`", textregistered: "®", textsection: "§", textellipsis: "…" },
    ...{ textquotesingle: "'", textlangle: "⟨", textrangle: "⟩", textcopyright: "©" },
    ...{ textvisiblespace: "␣", "~": "~", "^": "^" },
    ...{ glqq: "„", grqq: "“", flqq: "«", frqq: "»", og: "«\u00a0", fg: "\u00a0»" },
    ...Object.fromEntries(
      "TeX LaTeX AmS BibTeX ConTeXt LuaLaTeX LuaTeX XeLaTeX XeTeX eTeX pdfLaTeX pdfTeX"
        .split(" ")
        .map((name) => [name, name]),
    ),
    LaTeXe: "LaTeX2ε",
  }).map(([name, sign]) => [`\\${name}`, { sign }]),
);

/** It only says where things stand on paper, and so do its arguments. */
const layout = (count: number): Command => ({
  text: (reader) => reader.source.skipArguments(count),
  math: (reader) => {
    reader.source.skipArguments(count);
    return [];
  },
});
const amount =
  /\s*=?\s*[-+]*\s*(?:[\d.,]*\s*(?:\\[a-zA-Z]+|(?:true\s*)?(?:pt|pc|in|bp|cm|mm|dd|cc|sp|em|ex|mu)(?![a-zA-Z]))|\d+)/;
const amounts = `${amount.source}(?:\\s*(?:plus|minus)${amount.source}l*)*`;
const edges = `(?:\\s*(?:width|height|depth)${amount.source})*`;
/** Those of plain TeX have no braces around their arguments. */
const plainLayout = (given: RegExp): Command => ({ text: (reader) => reader.source.take(given) });

const layouts: Commands = {
  ...all(
    `smallskip medskip bigskip vfill hfil vfil null protect frenchspacing
    raggedright raggedleft sloppy indent normalfont rmfamily mdseries upshape appendix
    frontmatter mainmatter backmatter makeatletter makeatother leavevmode ignorespaces unboldmath
    qedhere break linebreak nolinebreak nopagebreak allowbreak nobreak relax strut
    endgroup egroup hss vss hrulefill raggedbottom samepage twocolumn onecolumn
    newblock medbreak bigbreak smallbreak obeylines obeyspaces phantomsection maketitle listfiles RaggedRight`,
    layout(0),
  ),
  ...all(
    `vspace pagestyle thispagestyle bibliographystyle pagenumbering
    title titlerunning author authorrunning date index nocite graphicspath
    hyphenation enlargethispage selectlanguage typeout
    stepcounter refstepcounter captionsetup hypersetup lstset tikzset sisetup tcbset markright
    fontencoding fontseries fontshape DeclareGraphicsExtensions documentclass documentstyle`,
    layout(1),
  ),
  ...all(
    `numberwithin counterwithin setlength addtolength setcounter addtocounter rule settowidth
    markboth addtocontents pdfbookmark`,
    layout(2),
  ),
  ...all("addcontentsline definecolor", layout(3)),
  // Formulas have a block for them
  ...all("phantom hphantom vphantom", { text: (reader) => reader.source.skipArguments(1) }),
  ...all(
    `parindent parskip baselineskip lineskip leftskip rightskip hsize vsize hoffset
    voffset textwidth textheight topmargin oddsidemargin evensidemargin tabcolsep fboxsep
    fboxrule unitlength itemsep parsep topsep columnsep arrayrulewidth tolerance hbadness
    vbadness penalty emergencystretch raise lower moveleft moveright overfullrule`,
    plainLayout(new RegExp(amounts, "y")),
  ),
  ...all("advance", plainLayout(new RegExp(`\\s*\\\\[a-zA-Z@]+\\s*(?:by)?${amounts}`, "y"))),
  ...all("catcode", plainLayout(/\s*(?:`\\?[\s\S]|\d+)\s*=?\s*(?:\d+|\\active(?![a-zA-Z]))/y)),
  ...all("hrule vrule", plainLayout(new RegExp(edges, "y"))),
  ...all("vskip", plainLayout(glue)),
};

/** Behind "\\verb" and its like: code between two equal signs or in braces. */
const verbatim = /\*?(?:\[[^\]\n]{0,500}\])?(?:\{([^{}\n]*)\}|([^a-zA-Z*\s{])([^\n]{0,1000}?)\2)/y;
const takeCode = (source: LatexSource): string => {
  const [, braced, , code = ""] = source.expect(verbatim);
  return braced ?? code;
};
const takeWidth = (source: LatexSource): string =>
  source.expect(/\*?\s*\{\s*([^{}]*?)\s*\}/y)[1] as string;
const code: Command = {
  text: (reader, style) =>
    reader.output.addExactText(takeCode(reader.source), { ...style, ...typewriter }),
};
const narrowKerns = new Map([
  ["0.01em", "\u200a"],
  ["0.4em", "\u2007"],
]);
const readKern = (reader: MathReader): Blocks => {
  const width = reader.source.take(glue)?.[1] ?? "";
  return createText(narrowKerns.get(width) ?? (width && toBlanks(width)));
};
/** Sizes stand before its text. */
const box: Command = {
  text: (reader, style) => {
    reader.source.expect(/(?:\s*\[[^\]]{0,500}\]){0,3}\s*\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2}/y);
    reader.readGroup(style);
  },
};
/** A box to tick is put together of signs. */
const writtenCheckbox =
  /\[0pt\]\[l\]\{\$\\square\$\}\\raisebox\{\.15ex\}\{\\hspace\{[\d.]+em\}(\$\\checkmark\$)?\}/y;
const fail = ({ source }: TextReader | MathReader): never => source.fail();

/** What text and formulas both have. */
const shared: Commands = {
  ...all("end ) ]", { text: fail, math: fail }),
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
  "\\verb": { ...code, math: (reader) => reader.toTextBlocks(createText(takeCode(reader.source))) },
  "\\hspace": {
    text: (reader, style) => reader.output.addExactText(toBlanks(takeWidth(reader.source)), style),
    math: (reader) => createText(toBlanks(takeWidth(reader.source))),
  },
  ...all("kern hskip", {
    text: (reader, style) =>
      reader.output.addExactText(toBlanks(reader.source.expect(glue)[1] as string), style),
    math: readKern,
  }),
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
  "\\ensuremath": {
    text: (reader, style) => {
      const { source } = reader;
      const name = source.look(/\s*\{\s*(\\[a-zA-Z]+)\s*\}/y)?.[1] ?? "";
      const { symbol = "" } = symbolRegistry.getByName(name) ?? {};
      // Some are operators in a formula
      if (symbol && symbolRegistry.getLatexTextCommandFromUnicode(symbol) === name) {
        source.skipGroup();
        reader.output.addExactText(symbol, style);
        return;
      }
      const lines = reader.math.readArgument() ?? [];
      const [sign, ...others] = lines.flatMap(({ blocks }) => blocks);
      // Text that leaves has single signs so
      const isSign = sign && !sign.type && !sign.style && [...sign.text].length === 1;
      if (isSign && others.length === 0) reader.output.addExactText(sign.text, style);
      else reader.addArea(lines, true, {});
    },
  },
};

/** The registry has it under another name. */
const named = (command: string): Command => ({
  text: (reader, style) => {
    reader.source.take(/\[[^[\]]{0,200}\]/y);
    reader.readSymbol(command, style);
  },
});
const contents = (shown: object): Command => ({
  text: (reader) => {
    const list = modelFactory.createComposite("\\table-of-content");
    const tocSettings = { showSection: false, ...shown };
    reader.output.addBlocks([{ ...list, tocSettings } as Block]);
  },
});
const link = /\s*\{((?:\\[\s\S]|[^\\{}])*)\}/y;
const takeLink = (source: LatexSource): string =>
  (source.expect(link)[1] as string).replace(/\\([\\^#$%&~_{}])/g, "$1");
const second: Command = {
  text: (reader, style) => {
    reader.source.skipGroup();
    reader.readGroup(style);
  },
};
const bibliography: Command = {
  text: (reader, style, command) => {
    const { output, source } = reader;
    const { createBibliography, sourceFiles } = reader.context;
    const file = source.look(/\s*\{([^{}]*)\}/y)?.[1] ?? (sourceFiles || undefined);
    const list = createBibliography(file);
    if (!list) {
      reader.addUnknown(command, style);
      return;
    }
    source.take(/\s*(?:\[[^\]]{0,500}\]|\{[^{}]*\})/y);
    output.endLine();
    output.addBlocks(list);
  },
};
const character: Command = {
  text: ({ output, source }, style) => {
    const isGroup = source.take(/\s*\{\s*/y);
    const [, quoted, kind = "", digits] = source.expect(/\s*(?:`\\?([\s\S])|(["']?)([\dA-F]+)) ?/y);
    if (isGroup) source.expect(/\}/y);
    const code = Number.parseInt(digits ?? "", kind === '"' ? 16 : kind === "'" ? 8 : 10);
    // The fonts of LaTeX have other signs elsewhere
    if (!quoted && !(code >= 33 && code < 127)) source.fail();
    output.addExactText(quoted ?? String.fromCodePoint(code), style);
  },
};
const takeName = (source: LatexSource): string =>
  source.take(/\\[a-zA-Z]+|\\[\s\S]|[^\s{}]/uy)?.[0] ?? "";

const ofText: Commands = {
  // Lines
  ...all("par newline \\", { text: (reader, style, command) => reader.breakLine(command, style) }),
  ...all("item", { text: (reader, style) => reader.startItem(style) }),
  ...Object.fromEntries(
    ["part", "chapter", "section", "subsection", "subsubsection"].map(
      (name, index): [string, Command] => [
        `\\${name}`,
        { text: (reader, style) => reader.readSection(index - 2, style) },
      ],
    ),
  ),
  ...all("paragraph subparagraph", {
    text: (reader, style) => {
      reader.source.take(/\*/y);
      reader.output.endLine();
      reader.readGroup({ ...style, ...bold });
      reader.output.addText(" ", style);
    },
  }),
  "\\centering": {
    text: ({ output }) => output.set({ lineStyle: { ...output.lineStyle, align: "center" } }),
  },
  "\\centerline": {
    text: (reader, style) => {
      reader.output.endLine();
      const lines = reader.output.collect(() => reader.readGroup(style));
      reader.output.addLines(lines.map((line) => ({ ...line, style: { align: "center" } })));
    },
  },

  // Words and signs
  "\\hfill": { text: (reader, style) => reader.output.addText(" ", style) },
  "\\unskip": { text: (reader) => reader.output.cutBlank() },
  "\\xspace": {
    text: (reader, style) => {
      if (!reader.source.sees(/[\s.,;:!?'")\]}~-]|$/y)) reader.output.addText(" ", style);
    },
  },
  "\\enquote": {
    text: (reader, style) => {
      reader.output.addText("“", style);
      reader.readGroup(style);
      reader.output.addText("”", style);
    },
  },
  ...all("symbol char", character),
  "\\string": {
    text: (reader, style) => reader.output.addExactText(takeName(reader.source), style),
  },
  "\\cmd": {
    text: (reader, style) =>
      reader.output.addExactText(takeName(reader.source), { ...style, ...typewriter }),
  },
  "\\lstinline": code,
  "\\mintinline": {
    text: (reader, style, command) => {
      reader.source.skipGroup();
      code.text?.(reader, style, command);
    },
  },
  "\\boldmath": {
    // The old way to a single bold letter
    text: (reader, style) => {
      const mathType = "\\boldsymbol";
      if (reader.source.take(/\s*\$(?!\$)/y)) reader.readFormula("$", { ...style, mathType });
    },
  },

  // Groups with something before or behind them
  "\\foreignlanguage": second,
  "\\hypertarget": {
    text: (reader, style, command) => {
      // Converters put a heading into its target
      const heading = /\s*\{[^{}]*\}\s*\{\s*\\(?:sub)*(?:section|chapter|paragraph)/y;
      if (reader.source.sees(heading)) second.text?.(reader, style, command);
      else reader.addUnknown(command, style);
    },
  },
  "\\texorpdfstring": {
    text: (reader, style) => {
      // The second one is for the list of contents that viewers show
      reader.readGroup(style);
      reader.source.skipGroup();
    },
  },
  ...all("parbox scalebox rotatebox", box),
  "\\makebox": {
    text: (reader, style) => {
      const checkbox = reader.source.take(writtenCheckbox);
      if (checkbox) {
        const block = modelFactory.createComposite("\\checkbox");
        const ticked = { ...block, checked: true } as Block;
        reader.addStyled([checkbox[1] ? ticked : block], style);
        return;
      }
      reader.source.take(/(?:\s*\[[^\]]{0,500}\]){1,2}/y);
      reader.readGroup(style);
    },
  },
  ...all("vbox vtop", {
    text: (reader, style) => {
      reader.source.take(/\s*(?:to|spread)[^{}]{1,50}(?=\{)/y);
      reader.readGroup(style);
    },
  }),
  ...all("begingroup bgroup", {
    text: (reader, style) => {
      reader.readUntil(/\\(?:endgroup|egroup|end)(?![a-zA-Z])|\}/y, style);
      reader.source.take(/\\(?:endgroup|egroup)(?![a-zA-Z])(?:\{\}|[ \t]*)/y);
    },
  }),

  // Links and references
  "\\href": {
    text: (reader, style) => reader.readGroup({ ...style, hyperLink: takeLink(reader.source) }),
  },
  "\\url": {
    text: (reader, style) => {
      const hyperLink = takeLink(reader.source);
      reader.output.addText(hyperLink, { ...style, hyperLink });
    },
  },
  "\\label": { text: (reader) => reader.references.readLabel() },
  ...all("bibliography printbibliography", bibliography),
  "\\listoffigures": contents({ drawingCaption: true, imageCaption: true }),
  "\\listoftables": contents({ tableCaption: true }),

  // Pictures
  "\\caption": { text: (reader, style) => reader.environments.readCaption(style) },
  "\\captionof": { text: (reader, style) => reader.environments.readCaptionOf(style) },
  "\\includegraphics": {
    text: (reader, style, command) => reader.environments.readPicture(command, style),
  },
  [joinedPictures]: {
    text: (reader) => reader.output.addBlocks([createUnknown(reader.source.takePictures())]),
  },
  "\\tikz": {
    text: (reader, _, command) => {
      const { source } = reader;
      const drawing = /\s*(?:\[[^\]]{0,500}\]\s*)?(?:(?=\{)|[^;{}]*(?:\{[^{}]*\}[^;{}]*)*;)/y;
      const skip = () => source.expect(drawing)[0].endsWith(";") || source.skipGroup();
      reader.addRawLatex(source.keep(command, skip));
    },
  },

  // Of the registry
  ...all("boxed fbox", named("\\inline-boxed")),
  "\\boxedcontainer": named("\\boxed-container"),
  ...all("textsuperscript up", named("\\super-script")),
  "\\textsubscript": named("\\sub-script"),
  "\\tableofcontents": named("\\table-of-content"),
  ...all("newpage clearpage cleardoublepage pagebreak", named("\\page-break")),
  "\\thanks": named("\\footnote"),
  "\\thepage": named("\\page-number"),
};

/** Letters of another kind. */
const alphabet = (mathType: string): Command => ({
  math: (reader) => reader.readStyled({ mathType }),
});
/** It only tells TeX how to space or break its argument. */
const transparent: Command = { math: (reader) => reader.toRun(reader.readArgument() ?? []) };
/** Another name of the same sign. */
const same = (name: string): Command => ({ math: (reader) => reader.readSymbol(`\\${name}`) });
const single = (name: string): Command => ({ math: () => [modelFactory.createSingleBlock(name)] });
/** Plain TeX has the whole grid in braces behind its name. */
const grid: Command = {
  math: (reader, command) =>
    reader.source.sees(/\s*\{/y)
      ? reader.environments.readPlainGrid(command)
      : reader.readSymbol(command),
};

const ofFormulas: Commands = {
  ...Object.fromEntries(
    "mathbf mathit mathrm mathbb mathcal mathscr mathfrak mathsf mathtt boldsymbol"
      .split(" ")
      .map((name) => [`\\${name}`, alphabet(`\\${name}`)]),
  ),
  ...all("bm pmb", alphabet("\\boldsymbol")),
  ...all("Bbb mathbbm mathds", alphabet("\\mathbb")),
  ...all(
    "mathop mathord mathbin mathopen mathclose mathpunct mathinner mathnormal ensuremath vcenter lefteqn",
    transparent,
  ),
  ...Object.fromEntries(Array.from(plainGrids.keys(), (name) => [name, grid])),
  "\\begin": {
    math: (reader) => {
      const { name, star } = reader.source.readEnvironmentName();
      return reader.environments.read(name, star, false);
    },
  },

  // Delimiters
  ...Object.fromEntries(
    ["big", "Big", "bigg", "Bigg"].flatMap((size) =>
      ["", "l", "r", "m"].map((side): [string, Command] => [
        `\\${size}${side}`,
        { math: (reader) => reader.readBigDelimiter(size, side) },
      ]),
    ),
  ),
  "\\left": { math: (reader) => reader.readDelimited() },
  "\\middle": {
    math: (reader) => {
      const sign = reader.readDelimiterSign();
      const block = symbolRegistry.getModelByName(`\\middle${sign}`);
      return block ? [block] : reader.readSign(sign);
    },
  },
  ...all("right ( [", { math: fail }),
  "\\lbrace": { math: (reader) => reader.readSign("{") },
  "\\rbrace": { math: (reader) => reader.readSign("}") },
  "\\lVert": single("\\left\\Vert"),
  "\\rVert": single("\\right\\Vert"),
  "\\lvert": single("\\left|"),
  "\\rvert": single("\\right|"),
  "\\norm": { math: (reader) => reader.surround("\\|", reader.readArgument() ?? []) },
  "\\abs": {
    math: (reader, command) =>
      reader.source.sees(/\s*\{/y)
        ? reader.surround("|", reader.readArgument() ?? [])
        : reader.readSymbol(command),
  },
  ...all("braket Braket", {
    math: (reader) => {
      const content = reader.readArgument() ?? [];
      if (reader.source.sees(/\s*\{/y)) {
        return reader.build("\\bra\\ket", null, content, reader.readArgument() ?? []);
      }
      // A single argument has its bars in it
      const [left, right] = ["\\left\\angle", "\\right\\angle"].map((sign) =>
        modelFactory.createSingleBlock(sign),
      ) as [Block, Block];
      return [left, ...reader.toRun(content), right];
    },
  }),

  // Room
  ...all("mkern mskip", { math: readKern }),
  "\\mspace": { math: (reader) => createText(toBlanks(takeWidth(reader.source))) },

  // Commands with words between or around their arguments
  "\\substack": {
    // Lines below a sum stand there as they are
    math: (reader) => reader.readItem(),
  },
  "\\pmod": {
    math: (reader) => [
      ...createText("  "),
      ...reader.readSign("("),
      ...[symbolRegistry.getModelByName("\\mod") ?? []].flat(),
      // Behind a bracket, LaTeX leaves no room around it
      ...createText("\u2009"),
      ...reader.toRun(reader.readArgument() ?? []),
      ...reader.readSign(")"),
    ],
  },
  "\\root": {
    math: (reader) => {
      const degree = reader.readLines(/\\of(?![a-zA-Z])/y);
      reader.source.expect(/\\of(?![a-zA-Z])/y);
      return reader.build("\\sqrt", degree, reader.readArgument() ?? []);
    },
  },
  "\\buildrel": {
    math: (reader) => {
      const above = reader.readLines(/\\over(?![a-zA-Z])/y);
      reader.source.expect(/\\over(?![a-zA-Z])/y);
      return reader.build("\\overset", null, above, reader.readArgument() ?? []);
    },
  },
  "\\footnote": {
    math: (reader, command) => {
      const note = reader.text.readArgument({});
      const lines = note.length > 0 ? [modelFactory.createLineFromBlocks(note)] : [];
      return reader.build(command, null, lines);
    },
  },
  "\\multicolumn": {
    math: (reader) => {
      reader.source.expect(/\s*\{[^{}]*\}\s*\{[^{}]*\}/y);
      return reader.toRun(reader.readArgument() ?? []);
    },
  },

  // Other names
  "\\gets": same("leftarrow"),
  "\\to": same("rightarrow"),
  "\\empty": same("emptyset"),
  ...all("dbinom tbinom", same("binom")),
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

export const latexCommands: ReadonlyMap<string, Command> = joinForms(
  styles,
  signs,
  layouts,
  shared,
  ofText,
  ofFormulas,
);

/** One name may mean something else in a formula. */
function joinForms(...tables: readonly Commands[]): ReadonlyMap<string, Command> {
  const joined = new Map<string, Command>();
  for (const [name, command] of tables.flatMap((table) => Object.entries(table))) {
    joined.set(name, { ...joined.get(name), ...command });
  }
  return joined;
}
