// Commands that only text has, or that mean something else there than in a formula.
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, LineAlign } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { each, type TextReading, typewriter } from "./commandEntries.ts";
import { createUnknown } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import { joinedPictures } from "./plainFigure.ts";

/** The registry has it under another name. */
const named =
  (name: string): TextReading =>
  (reader, style) => {
    // An option, such as the number behind \pagebreak, is dropped before the symbol reads its own
    // arguments.
    reader.source.take(/\[[^[\]]{0,200}\]/y);
    reader.readSymbol(name, style);
  };

/** What stands in the second of its two groups. */
const readSecond: TextReading = (reader, style) => {
  // The first group is passed over without a trace, so a language, for example, is not kept.
  reader.source.skipGroup();
  reader.readGroup(style);
};

/**
 * Sections have depth 0, parts lie above them at -1, and lower headings count upwards.
 */
const heading =
  (depth: number): TextReading =>
  (reader, style) =>
    reader.readSection(depth, style);

/**
 * Takes no argument and changes only the alignment in the line style that the output holds, so its
 * other entries stay.
 */
const align =
  (side: LineAlign): TextReading =>
  ({ output }) =>
    output.set({ lineStyle: { ...output.lineStyle, align: side } });

/** What the list has beside headings. */
const contents =
  (shown: object): TextReading =>
  ({ output }) => {
    // Headings are switched off first, and the settings of the caller are laid over that.
    const list = modelFactory.createComposite("\\table-of-content");
    const tocSettings = { showSection: false, ...shown };
    output.addBlocks([{ ...list, tocSettings } as Block]);
  };

/** A box to tick is put together of signs. */
const writtenCheckbox =
  /\[0pt\]\[l\]\{\$\\square\$\}\\raisebox\{\.15ex\}\{\\hspace\{[\d.]+em\}(\$\\checkmark\$)?\}/y;

/**
 * Maps a command to what reads it in text. An entry starts behind the name of its command, and
 * must take the arguments from the source itself. Several names may share one entry.
 */
export const textCommands: Readonly<Record<string, TextReading>> = {
  // Lines
  ...each("par newline \\", (reader, style, command) => reader.breakLine(command, style)),
  "\\item": (reader, style) => reader.startItem(style),
  "\\part": heading(-1),
  "\\chapter": (reader, style) => reader.readChapter(style),
  "\\section": heading(0),
  "\\subsection": heading(1),
  "\\subsubsection": heading(2),
  ...each("paragraph subparagraph", (reader, style) => {
    // The star has no meaning for the model. The heading becomes bold words at the start of a new
    // line, and the text that follows runs on behind a blank.
    reader.source.take(/\*/y);
    reader.output.endLine();
    reader.readGroup({ ...style, isBold: true });
    reader.output.addText(" ", style);
  }),
  "\\centering": align("center"),
  "\\raggedleft": align("right"),
  "\\centerline": (reader, style) => {
    // Ends the current line first, so that words before the command aren't centred with it. The
    // collected lines get a new style in place of their own, not one merged with it.
    reader.output.endLine();
    const lines = reader.output.collect(() => reader.readGroup(style));
    reader.output.addLines(lines.map((line) => ({ ...line, style: { align: "center" } })));
  },

  // Words and signs
  "\\hfill": ({ output }, style) => output.addText(" ", style),
  "\\unskip": ({ output }) => output.cutBlank(),
  "\\xspace": ({ output, source }, style) => {
    // A blank is added before a letter, for instance, but not before a comma, a closing bracket,
    // another blank or the end.
    if (!source.sees(/[\s.,;:!?'")\]}~-]|$/y)) output.addText(" ", style);
  },
  "\\enquote": (reader, style) => reader.readQuote(style),
  "\\fg": ({ output }, style) => {
    // Any blank before the closing quote gives way to one that can't break.
    output.cutBlank();
    output.addExactText("\u00a0»", style);
  },
  ...each("symbol char", ({ output, source }, style) =>
    output.addExactText(takeCharacter(source), style),
  ),
  "\\string": ({ output, source }, style) => output.addExactText(takeName(source), style),
  "\\cmd": ({ output, source }, style) =>
    output.addExactText(takeName(source), { ...style, ...typewriter }),
  "\\boldmath": (reader, style) => {
    // The old way to a single bold letter
    const mathType = "\\boldsymbol";
    // Without a single dollar sign behind it the command does nothing, and a double one is left
    // alone too.
    if (reader.source.take(/\s*\$(?!\$)/y)) reader.readFormula("$", { ...style, mathType });
  },
  "\\ensuremath": (reader, style) => {
    // There are three results: a symbol that has this very command in text, a single plain sign,
    // or else a formula. The name is only looked at, so that the group is still there for the
    // other two.
    const { output, source } = reader;
    const name = source.look(/\s*\{\s*(\\[a-zA-Z]+)\s*\}/y)?.[1] ?? "";
    const { symbol = "" } = symbolRegistry.getByName(name) ?? {};
    // Some are operators in a formula
    if (symbol && symbolRegistry.getLatexTextCommandFromUnicode(symbol) === name) {
      // The name was not taken yet, and would be read a second time without this.
      source.skipGroup();
      output.addExactText(symbol, style);
      return;
    }
    const lines = reader.math.readArgument() ?? [];
    // Only the first block is checked for being a plain sign, so any others rule it out. Spreading
    // the text counts code points, which makes a sign of two code units count as one.
    const [sign, ...others] = lines.flatMap(({ blocks }) => blocks);
    // Text that leaves has single signs so
    const isSign = sign && !sign.type && !sign.style && [...sign.text].length === 1;
    if (isSign && others.length === 0) output.addExactText(sign.text, style);
    else reader.addArea(lines, true, {});
  },

  // It is no part of a paragraph, which is printed.
  "\\appendix": (reader, style, command) => {
    reader.output.endLine();
    reader.addUnknown(command, style);
    reader.output.endLine();
  },

  // Groups with something before or behind them
  "\\foreignlanguage": readSecond,
  "\\hypertarget": (reader, style, command) => {
    // Converters put a heading into its target
    const target = /\s*\{[^{}]*\}\s*\{\s*\\(?:sub)*(?:section|chapter|paragraph)/y;
    // With a heading inside, the target's name is given up for the sake of the heading. Any other
    // target is kept as an unknown command.
    if (reader.source.sees(target)) readSecond(reader, style, command);
    else reader.addUnknown(command, style);
  },
  "\\texorpdfstring": (reader, style) => {
    // The second one is for the list of contents that viewers show
    reader.readGroup(style);
    // Left in the source, the second group would show up as text behind the first.
    reader.source.skipGroup();
  },
  ...each("makebox makecell", (reader, style) => {
    // Must be tried before the options are taken, because it begins with the same brackets. Its
    // group is filled only if the box is ticked.
    const checkbox = reader.source.take(writtenCheckbox);
    if (checkbox) {
      const block = modelFactory.createComposite("\\checkbox");
      reader.addStyled([checkbox[1] ? ({ ...block, checked: true } as Block) : block], style);
      return;
    }
    // Width and position, as in [3cm][l], are dropped and the content is read as plain text.
    reader.source.take(/(?:\s*\[[^\]]{0,500}\]){1,2}/y);
    reader.readGroup(style);
  }),
  ...each("vbox vtop", (reader, style) => {
    // A height such as "to 3cm" is dropped. The lookahead leaves the brace for the group.
    reader.source.take(/\s*(?:to|spread)[^{}]{1,50}(?=\{)/y);
    reader.readGroup(style);
  }),
  ...each("begingroup bgroup", (reader, style) => {
    // It also stops at \end or a closing brace, so a group that is never closed can't run out of
    // what surrounds it. Those two aren't taken below, and stay for whoever opened them.
    reader.readUntil(/\\(?:endgroup|egroup|end)(?![a-zA-Z])|\}/y, style);
    reader.source.take(/\\(?:endgroup|egroup)(?![a-zA-Z])(?:\{\}|[ \t]*)/y);
  }),

  // Links, references and lists of them
  "\\href": (reader, style) => reader.readGroup({ ...style, hyperLink: takeLink(reader.source) }),
  "\\url": ({ output, source }, style) => {
    // The address serves as both the text and the link.
    const hyperLink = takeLink(source);
    output.addText(hyperLink, { ...style, hyperLink });
  },
  "\\label": ({ references }) => references.readLabel(),
  ...each("bibliography printbibliography", (reader, style, command) => {
    const { output, source } = reader;
    const { createBibliography, sourceFiles } = reader.context;
    // Only looked at for now, because a list that can't be made leaves the command with its
    // argument to addUnknown. An empty sourceFiles counts as none.
    const file = source.look(/\s*\{([^{}]*)\}/y)?.[1] ?? (sourceFiles || undefined);
    const list = createBibliography(file);
    if (!list) {
      reader.addUnknown(command, style);
      return;
    }
    // Once the list exists, the argument is taken so that it isn't printed as text.
    source.take(/\s*(?:\[[^\]]{0,500}\]|\{[^{}]*\})/y);
    output.endLine();
    output.addBlocks(list);
  }),
  "\\listoffigures": contents({ drawingCaption: true, imageCaption: true }),
  "\\listoftables": contents({ tableCaption: true }),

  // Pictures
  "\\caption": ({ environments }, style) => environments.readCaption(style),
  "\\captionof": ({ environments }, style) => environments.readCaptionOf(style),
  "\\includegraphics": ({ environments }, style, command) =>
    environments.readPicture(command, style),
  // All the pictures taken here go into one block that keeps their LaTeX.
  [joinedPictures]: ({ output, source }) =>
    output.addBlocks([createUnknown(source.takePictures())]),
  "\\tikz": (reader, _, command) => {
    // Two forms are possible: a group in braces, or a single path up to its semicolon. For a group
    // the pattern stops before the brace, so its match doesn't end with a semicolon and skipGroup
    // takes the rest.
    const { source } = reader;
    const drawing = /\s*(?:\[[^\]]{0,500}\]\s*)?(?:(?=\{)|[^;{}]*(?:\{[^{}]*\}[^;{}]*)*;)/y;
    const skip = () => source.expect(drawing)[0].endsWith(";") || source.skipGroup();
    reader.addRawLatex(source.keep(command, skip));
  },

  // Blocks that LaTeX has under other names
  ...each("boxed fbox", named("\\inline-boxed")),
  "\\boxedcontainer": named("\\boxed-container"),
  ...each("textsuperscript up", named("\\super-script")),
  "\\textsubscript": named("\\sub-script"),
  "\\tableofcontents": named("\\table-of-content"),
  ...each("newpage clearpage cleardoublepage pagebreak", named("\\page-break")),
  "\\thanks": named("\\footnote"),
  "\\thepage": named("\\page-number"),
};

/** By its number, or behind a quote. */
function takeCharacter(source: LatexSource): string {
  // The numbers 65, "41 and '101 all give A, being decimal, hexadecimal and octal. Behind a
  // backquote the sign itself is taken, with or without a backslash.
  const isGroup = source.take(/\s*\{\s*/y);
  const [, quoted, kind = "", digits] = source.expect(/\s*(?:`\\?([\s\S])|(["']?)([\dA-F]+)) ?/y);
  if (isGroup) source.expect(/\}/y);
  // Digits that don't fit their base can give NaN, which fails both comparisons and ends in
  // fail().
  const code = Number.parseInt(digits ?? "", kind === '"' ? 16 : kind === "'" ? 8 : 10);
  // The fonts of LaTeX have other signs elsewhere
  return quoted ?? (code >= 33 && code < 127 ? String.fromCodePoint(code) : source.fail());
}

/**
 * Takes a whole command name, a backslash with one sign, or a single sign. Before a blank or a
 * brace it takes nothing and gives an empty text.
 */
const takeName = (source: LatexSource): string =>
  source.take(/\\[a-zA-Z]+|\\[\s\S]|[^\s{}]/uy)?.[0] ?? "";

/**
 * Escaped signs are matched in pairs, so \} doesn't end the link, and then lose their backslash:
 * \% becomes %. Braces within it must be escaped.
 */
const takeLink = (source: LatexSource): string =>
  (source.expect(/\s*\{((?:\\[\s\S]|[^\\{}])*)\}/y)[1] as string).replace(
    /\\([\\^#$%&~_{}])/g,
    "$1",
  );
