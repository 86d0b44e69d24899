// Sets a document that holds one of everything, as people do who take their text along.
import { execFileSync, spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeAll, expect, test, vi } from "vitest";
import { casItemSymbol } from "../cas/casItemSymbol.ts";
import { bibliographyDefinitions } from "../citations/bibliographyDefinitions.tsx";
import { diagramDefinitions } from "../diagram-view/diagramDefinitions.tsx";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { wrapDocument } from "../latex-dialogs/tikzDocument.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { placeRules } from "../model/records/placeRules.ts";
import type { Block, CompositeBlock, LineModel, LineStyle } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { createRawLatex, createUnknown } from "./reading/keptLatex.ts";
import { LatexParser } from "./reading/LatexParser.ts";
import { fullLatexConverter } from "./writing/FullLatexConverter.ts";
import { settable } from "./writing/takenCommands.ts";

// The charts of drawings ask where their page lies
vi.hoisted(() => Object.assign(globalThis, { location: new URL("http://localhost/") }));

// The rows of the test table hold functions, not blocks: the table is built while this module
// loads, before this hook has filled the registry. Looking up a block outside those functions
// would find a registry that this hook hasn't filled yet.
beforeAll(() =>
  symbolRegistry.initAll([
    ...mathCompositeDefinitions,
    ...docCompositeDefinitions,
    ...bibliographyDefinitions,
    ...diagramDefinitions,
    casItemSymbol,
  ]),
);

/**
 * An error is set only when the program couldn't be started, so a nonzero exit still counts as
 * installed. It has to be known while the module loads, because it decides which tests are
 * registered to run.
 */
const hasTex = !spawnSync("pdflatex", ["--version"]).error;
const text = (content: string) => modelFactory.createTextBlock(content);
/**
 * Without a style the last spread adds nothing, and a style that the factory may have set stays as
 * it is.
 */
const line = (blocks: readonly Block[], style?: LineStyle): LineModel => ({
  ...modelFactory.createLineFromBlocks(blocks),
  ...(style && { style }),
});
/**
 * Wraps the blocks as a single line inside a math container, inline or displayed.
 */
const formula = (blocks: readonly Block[], displayMode: boolean): Block =>
  ({
    ...modelFactory.createComposite("\\math-container"),
    elements: { mathValue: modelFactory.createEditorWith([line(blocks)]) },
    displayMode,
  }) as Block;

/** A block of each kind, with as much in its elements as they take. */
function createBlocks(isWanted: (info: SymbolInfo) => boolean): readonly Block[] {
  // Symbols without a model fall out through the empty array, and models without a type through
  // the filter behind it.
  return symbolRegistry
    .getAllSymbols()
    .filter(isWanted)
    .flatMap((info) => symbolRegistry.getModelByInfo({ ...info, isExpanded: true }) ?? [])
    .filter(({ type }) => type)
    .map((block) => {
      if (block.type !== "composite") return block;
      // Every element that the new block came with gets new content. The bracket in "a]" would end
      // an optional argument too early if it were written there without protection. Elements that
      // take one line only keep the second line, "b", and so go without the bracket.
      const elements = Object.keys(block.elements).map((key) => {
        const lines = [line([text("a]")]), line([text("b")])];
        const isOneLine =
          placeRules.kindInside(block, key) === "plain" ||
          key === "name" ||
          block.text === "\\operatorname";
        return [key, modelFactory.createEditorWith(isOneLine ? lines.slice(1) : lines)];
      });
      return { ...block, elements: Object.fromEntries(elements) };
    });
}

/**
 * The lookarounds leave the bare name: "File `x.sty' not found" gives x.sty, and "=abc at 10pt not
 * loadable" gives abc. The first form is for files, the second for fonts.
 */
const missingFile = /(?<=[Ff]ile `)[^'\n]+(?=' not found)|(?<==)\S+(?= at \S+ not loadable)/g;

/** The first fault of each paragraph, with the paragraph, and files that this LaTeX lacks. */
function compile(lines: readonly LineModel[]) {
  // Each call works in a folder of its own, so runs can't read each other's log or auxiliary
  // files.
  const folder = mkdtempSync(join(tmpdir(), "latex-"));
  // The set is empty when the converter gets it and is spread only afterwards, so the conversion
  // has to come before the document is wrapped.
  const definitions = new Set<string>();
  const latex = fullLatexConverter.toLatex(lines, { definitions });
  const source = wrapDocument(latex, [...definitions]);
  try {
    writeFileSync(join(folder, "a.tex"), source);
    // In nonstop mode LaTeX goes on after an error where it would otherwise wait for input. The
    // other option puts file and line in front of each message, which the pattern for faults
    // relies on. A nonzero exit makes this call throw; that is ignored, since the log tells what
    // went wrong.
    execFileSync("pdflatex", ["-interaction=nonstopmode", "-file-line-error", "a"], {
      cwd: folder,
    });
  } catch {}
  // The log can hold bytes that aren't valid UTF-8; as Latin-1 every byte becomes one character.
  const log = readFileSync(join(folder, "a.log"), "latin1");
  rmSync(folder, { recursive: true });
  const sourceLines = source.split("\n");
  // LaTeX counts lines from 1, so "./a.tex:12: Undefined control sequence." is shown with
  // sourceLines[11]. Messages without a place, such as missing characters, have an empty number;
  // that becomes index -1, and nothing follows the bar.
  const faults = [...log.matchAll(/^\.\/a\.tex:(\d+): (.*)|^(Missing character: .*|! .*)/gm)].map(
    ([, number = "", fault, other]) =>
      `${fault ?? other} | ${sourceLines[Number(number) - 1] ?? ""}`,
  );
  // A global match gives all names at once, but null when there are none.
  return { faults, missing: log.match(missingFile) ?? [] };
}

const isForText = (info: SymbolInfo) => Boolean(info.insertInTextModeOnly);

// With "for" a row arrives as one argument and the test context as the second, which is where skip
// comes from.
test.runIf(hasTex).for<[string, () => readonly LineModel[]]>([
  [
    "every sign in text and in formulas",
    () =>
      symbolRegistry
        .getAllTextSymbols()
        .map(({ symbol = "" }) => symbol)
        // Put together of others, or in no font at all
        .concat("x\u0304", "①", "ₐ", "😀", "א")
        .map((symbol) => line([text(`a ${symbol} b`), formula([text(symbol)], false)])),
  ],
  [
    "every block of formulas",
    () =>
      createBlocks((info) => !isForText(info)).flatMap((block) => [
        line([text("a"), formula([text("x"), block, text("y")], false)]),
        line([formula([block], true)]),
      ]),
  ],
  [
    "a footnote wherever one may stand",
    () => {
      // One composite serves all places; each call of noted spreads it into a new block with its
      // own note, "b".
      const footnote = modelFactory.createComposite("\\footnote");
      const noted = () => line([text("a"), { ...footnote, fnLines: [line([text("b")])] } as Block]);
      // Puts the line with the footnote into the named elements of a block and leaves its other
      // elements as the registry made them.
      const hold = (name: string, ...keys: string[]) => {
        const block = symbolRegistry.getModelByName(name) as CompositeBlock;
        const editors = keys.map((key) => [key, modelFactory.createEditorWith([noted()])]);
        return line([
          { ...block, elements: { ...block.elements, ...Object.fromEntries(editors) } },
        ]);
      };
      return [
        { ...noted(), style: { listType: "section" } },
        { ...noted(), style: { listType: "order" } },
        hold("\\table", "0_0", "caption"),
        hold("\\latex-table", "0_0", "caption"),
        hold("\\theorem", "theorem"),
        hold("\\boxed-container", "value"),
        hold("\\inline-boxed", "value"),
        hold("\\super-script", "tsuperValue"),
        line([formula(noted().blocks, true)]),
      ];
    },
  ],
  [
    "signs in code",
    () => {
      // Signs beyond ASCII, one of them outside the basic plane, so that it takes two UTF-16 units
      // in the string.
      const rawCode = modelFactory.createEditorWith("if a ≤ b ≝ 😀 − α → é");
      const code = modelFactory.createComposite("\\code-section");
      return [line([{ ...code, elements: { rawCode } }])];
    },
  ],
  [
    "LaTeX that an import kept",
    () =>
      [
        String.raw`\begin{tikzcd} A \arrow[r] & B \end{tikzcd}`,
        String.raw`see \citet[p.~3]{li} and \citep{li}, \ce{H2O} \ding{51} \cref{li}`,
        String.raw`\begin{algorithm}\begin{algorithmic}\State a\end{algorithmic}\end{algorithm}`,
        String.raw`\begin{tikzpicture}\begin{axis}\addplot {x};\end{axis}\end{tikzpicture}`,
        String.raw`\begin{prooftree}\AxiomC{a}\UnaryInfC{b}\end{prooftree}`,
        String.raw`\begin{figure}\begin{subfigure}{3cm}a\caption{b}\end{subfigure}\end{figure}`,
        String.raw`\begin{circuitikz}\draw (0,0) to[R] (2,0);\end{circuitikz}`,
      ].map((source) => line([createRawLatex(source)])),
  ],
  [
    "kept commands that LaTeX has, too",
    () => {
      // These names are added to both lists. Written as they are, \fi and \endgroup would close
      // something that was never opened, and \char would look for a number and find the letter b.
      const others = ["value", "fi", "char", "endgroup"];
      // An item stands in a list that was kept with it
      const alone = ({ alone: names }: { readonly alone: ReadonlySet<string> }) =>
        [...names, ...others].filter((name) => name !== "item");
      // The text behind the command gives it something to take by mistake as its argument.
      const keep = (name: string) => [createUnknown(`\\${name}`), text(" b")];
      // Each command has a line to itself, in text or in an inline formula, so a fault can be
      // traced to its name.
      return [
        ...alone(settable.text).map((name) => line(keep(name))),
        ...alone(settable.math).map((name) => line([formula(keep(name), false)])),
      ];
    },
  ],
  [
    "what others have packages and files for",
    () =>
      new LatexParser().parse(String.raw`\begin{cvlist}[a_b]{C} \item \gls{a_b} \own [c]{d}
\end{cvlist}
\begin{grid}{a_b} a & b \\ c & $d \end{grid} \colorbox{mine}{e} \the\loop \ifown f\else g\fi $\A_\vx\begin{matrix}${"&".repeat(11)}\end{matrix}$
\begin{figure}\includegraphics[width=2cm]{missing}\caption{h}\end{figure} \input{chapters/one}`),
  ],
  [
    "what stands in proofs, tables and drawings only",
    () =>
      new LatexParser().parse(String.raw`\def\fCenter{\vdash}
\AX$A\fCenter B$ \UI$A\fCenter C$ \DP \begin{prooftree}\Axiom$A\fCenter B$\end{prooftree}
$\AxiomC{(a)}\RightLabel{(b)}\UnaryInfC{c}\DisplayProof \={a\vert}$

\begin{schema}{A}b\end{schema} \begin{class}{C}\also d\end{class} \own{a} \own[\value]{b}
\begin{tabular}{l}a\\ \shade{gray}\hline b\end{tabular}
\begin{tikzpicture}\answer{\draw (0,0) -- (1,1);}\end{tikzpicture}`),
  ],
  [
    "drawings that reckon with numbers of the text",
    () =>
      new LatexParser().parse(String.raw`\pgfmathrandominteger{\ax}{1}{2} A
\pgfarrowsdeclarecombine{ring}{ring}{latex'}{latex'}{to}{to}

\begin{tikzpicture}\draw[-ring] (0,0) -- (\ax,1);\end{tikzpicture}`),
  ],
  [
    "kept halves that lost the other one, or stand across a list",
    () => {
      const lines = new LatexParser().parse(String.raw`\begin{document}
\begin{own}a\end{own} \own{b} c

\begin{itemize}\item\begin{own}a\begin{center}b\end{center}c\end{own}\item d\end{itemize}

{e \relax \value \order \num f

\begin{tikzpicture}\draw[decorate,decoration={brace}] (0,0)--(1,1);\end{tikzpicture}
\end{document}`);
      // Both halves of a kept pair are blocks of their own, recognised by their text, so one can
      // be removed without the other.
      const isEnd = ({ text: name }: Block) => name === "\\end{own}" || name === "}";
      // Closing halves are dropped from the first three lines only, after reading, as if someone
      // had deleted them in the editor. Later lines stay as the parser gave them.
      return lines.map((one, index) =>
        index < 3 ? { ...one, blocks: one.blocks.filter((block) => !isEnd(block)) } : one,
      );
    },
  ],
  [
    "references to items with marks of their own",
    () =>
      new LatexParser().parse(String.raw`\begin{enumerate}[label={[\roman*]}]\item\label{a} A
\item\begin{enumerate}\item $x$\end{enumerate}\item\end{enumerate} By \ref{a}`),
  ],
  ["every block of text", () => createBlocks(isForText).map((block) => line([text("a"), block]))],
  [
    "a document that was selected as a whole and made bold, red and underlined",
    () => {
      // The style goes on each block of the line, composites included, and not on the line itself.
      // The matrix is added inside a formula because the blocks of text alone would leave styled
      // math untested.
      const style = { isBold: true, isItalic: true, color: "red", textDecoration: "underline" };
      const matrix = formula([symbolRegistry.getModelByName("\\pmatrix") as Block], false);
      return [...createBlocks(isForText), matrix].map((block) =>
        line([text("a"), block].map((part) => ({ ...part, style }) as Block)),
      );
    },
  ],
  [
    "every block of text in the cells of tables",
    () =>
      ["\\table", "\\latex-table"].flatMap((name) => {
        const table = symbolRegistry.getModelByName(name) as CompositeBlock;
        // What may stand in a cell depends on the table, so the blocks are chosen anew for each of
        // the two.
        const kind = placeRules.kindInside(table, "0_0");
        // A list item, a centred line and a displayed formula share cell 1_1 of every table, next
        // to the block under test.
        const others = modelFactory.createEditorWith([
          line([text("a")], { listType: "order" }),
          line([text("b")], { align: "center" }),
          line([formula([text("c")], true)]),
        ]);
        return createBlocks(
          (info) => isForText(info) && placeRules.mayStand(info.names[0] ?? "", kind),
        ).map((block) => {
          // The block comes second, behind a paragraph, so the cell has to hold more than one
          // line.
          const cell = modelFactory.createEditorWith([line([text("a")]), line([block])]);
          return line([{ ...table, elements: { ...table.elements, "0_0": cell, "1_1": others } }]);
        });
      }),
  ],
])("%s can be set by LaTeX", ([, create], { skip }) => {
  // Only here are the blocks created, when the registry is filled. A missing package or font would
  // cause faults that say nothing about the converter, so the test is skipped before they are
  // compared.
  const { faults, missing } = compile(create());
  // Many have installed only a part of it
  skip(missing.length > 0, `This LaTeX lacks ${missing.join(", ")}`);
  // Comparing with an empty list, not a count, prints each fault with its source line when the
  // test fails.
  expect(faults).toEqual([]);
});

// Takes the place of the whole table when pdflatex can't be started, so that the report gives the
// reason.
test.skipIf(hasTex)("no LaTeX is installed here, so nothing was set", () => {});
