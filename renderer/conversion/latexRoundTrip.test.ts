import { isDeepStrictEqual } from "node:util";
import { beforeAll, describe, expect, test, vi } from "vitest";
import { bibliographyDefinitions } from "../citations/bibliographyDefinitions.tsx";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { wrapDocument } from "../latex-dialogs/tikzDocument.ts";
import { layoutNames } from "../math-composites/long-division/longDivisionNames.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { numberDocument } from "../model/numbering/documentNumbers.ts";
import type { BibliographyBlock } from "../model/records/citationRecords.ts";
import { cslNodeTextRenderer } from "../model/records/cslNodeTextRenderer.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  EditorModel,
  LineModel,
  LineStyle,
} from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { latexSamples } from "./latexSamples.ts";
import { findSurroundings } from "./reading/documentSurroundings.ts";
import { createRawLatex, createUnknown } from "./reading/keptLatex.ts";
import { LatexParser } from "./reading/LatexParser.ts";
import { fullLatexConverter } from "./writing/FullLatexConverter.ts";

beforeAll(() =>
  symbolRegistry.initAll([
    ...mathCompositeDefinitions,
    ...docCompositeDefinitions,
    ...bibliographyDefinitions,
  ]),
);

const parser = new LatexParser();
const text = (content: string, style?: BlockStyle) =>
  modelFactory.createTextBlock(content, style && { style });
const line = (blocks: readonly Block[], style?: LineStyle): LineModel => ({
  ...modelFactory.createLineFromBlocks(blocks),
  ...(style && { style }),
});

/** The content without what is new in every copy, nor elements without content. */
const plain = (lines: readonly LineModel[]): unknown =>
  JSON.parse(
    JSON.stringify(lines, (key, value) => {
      if (key === "id" || key === "tagId" || key.startsWith("___") || value === "")
        return undefined;
      const isEmpty = value?.lines?.every(({ blocks }: LineModel) => blocks.length === 0);
      return isEmpty || (Array.isArray(value) && value.length === 0 && key && key !== "blocks")
        ? undefined
        : value;
    }),
  );

/** Written as another command that means the same, or nothing that LaTeX has. */
const others =
  String.raw`\inline-math \overunderset \array \sqcases \gathered \plot-cases \gather \overrightharpoonup
  \overrightharpoondown \over-left-right-arrow \widehat \widetilde \underline-double \mod \group
  \ring \mathring \small-tilde \small-hat \mathbb \raw-latex \cursor-placement \not-found-symbol
  \horizontal-line \text-mode-group \text-mode-group-inline \math-mode-group \middle|
  \fracslashed \tfracslashed \ceil-fun \log10 \log2 \tag-ref \tvi-tag-ref \section-ref \theorem
  \theorem-ref \image-container \inline-image \exercise \image-caption-ref \table-caption-ref
  \diagram-caption-ref \longdivision \video-container \prefix-block
  \system-toc-underline-placeholder \system-toc-page-number \table-of-content-item
  \underline-section \page-count \page-section-level-1 \page-section-level-2
  \page-section-level-3 \anchor-tag \anchor-tag-ref \tolvane`.split(/\s+/);

test("every composite comes back from LaTeX as it left", () => {
  const changed: string[] = [];
  for (const info of symbolRegistry.getAllSymbols()) {
    const block = symbolRegistry.getModelByInfo({ ...info, isExpanded: true });
    if (block?.type !== "composite") continue;
    const elements = Object.keys(block.elements).map((key, index) => [
      key,
      modelFactory.createEditorWith("abcdefghi"[index]),
    ]);
    const lines = [line([{ ...block, elements: Object.fromEntries(elements) }])];
    const isText = Boolean(info.insertInTextModeOnly);
    const latex = fullLatexConverter.toLatex(lines, { inMathExpression: !isText });
    const back = parser.parse(latex, isText ? "Expression" : "MathExpression");
    const isSame = isDeepStrictEqual(plain(back.slice(0, 1)), plain(lines));
    if (!isSame) changed.push(info.names[0] as string);
  }
  expect(changed.filter((name) => !others.includes(name))).toEqual([]);
});

test("every symbol has a LaTeX text that gives the symbol again", () => {
  const lost = symbolRegistry
    .getAllTextSymbols()
    // Letters with accents come back as an accent over a letter
    .filter(({ filterTag, isHidden }) => !isHidden && filterTag !== "accent")
    .filter((info) => symbolRegistry.getByName(info.names[0] as string) === info)
    // Upright letters, fractions and roots are what they say, not the sign that looks like them
    .filter(({ names }) => !/^\\(?:mathrm\{.\}|tfrac|sqrt)/.test(names[0] as string))
    .filter(({ symbol = "" }) => {
      const latex = fullLatexConverter.toLatex([line([text(symbol)])], { inMathExpression: true });
      return parser.parse(latex, "MathExpression")[0]?.blocks[0]?.text !== symbol;
    })
    .map(({ names }) => names[0]);
  // One more name for the same product sign, a letter in place of its sign, a blank of another kind
  expect(lost).toEqual(["\\vectimes", "\\mathbb{1}", "~"]);
});

const math = (content: string, fields: object = {}): Block => ({
  ...modelFactory.createComposite("\\math-container"),
  elements: { mathValue: modelFactory.createEditorWith(content) },
  displayMode: false,
  ...fields,
});
const display = { displayMode: true };
const lineBreak = modelFactory.createComposite("\\line-break");

test.each<[string, () => LineModel[]]>([
  [
    "signs",
    () => [
      line([
        text("5 % of $3 & a_b #1 {x} ~ ^ \\ ls --help ``a'' <<b>> ?` ąđ „c“ 5\u2009km a ≤ α end"),
      ]),
    ],
  ],
  [
    "styles",
    () => [
      line([
        text("a "),
        text("bold ", { isBold: true }),
        text("both", { isBold: true, isItalic: true }),
        text(" small ", { fontSize: "\\small" }),
        math("x", { style: { fontSize: "\\small" } }),
        text(" 1.5", { fontSize: { value: 1.5 } }),
        text(" red", { color: [255, 0, 0] }),
        text("\\footnote", { fontName: "pcr" }),
        text("link", { hyperLink: "https://example.org/a_b#c%20d" }),
      ]),
    ],
  ],
  [
    "paragraphs, formulas and empty lines",
    () => [
      line([text("Let "), math("x"), math("y"), text(" be.")]),
      line([]),
      line([math("z", display)]),
      line([math("z", display)]),
      line([text("End")]),
    ],
  ],
  [
    "lists, sections and alignment",
    () => [
      line([text("Title"), lineBreak, text("below")], { listType: "section" }),
      line([text("Part")], { listType: "section", indentIndex: 1 }),
      line([text("without a mark")], { listType: "unorder", listTypeSkip: true }),
      line([text("[a]")], { listType: "unorder" }),
      line([text("b")], { listType: "order", indentIndex: 1 }),
      line([text("more of b")], { listType: "order", indentIndex: 1, listTypeSkip: true }),
      line([text("c")], { listType: "unorder" }),
      line([text("middle")], { align: "center" }),
      line([text("right")], { align: "right" }),
      line([text("Quotation")], { indentIndex: 1 }),
      line([symbolRegistry.getModelByName("\\page-break") as Block]),
      line([text("End")]),
    ],
  ],
  [
    "footnotes",
    () => {
      const fnLines = [line([text("See "), math("x"), text(".")])];
      const note: Block = { ...modelFactory.createComposite("\\footnote"), fnLines };
      const heading = line([text("On [0, 1]"), note], { listType: "section" });
      return [heading, line([text("Text"), note, text(" goes on")])];
    },
  ],
  [
    "code",
    () => {
      const rawCode = modelFactory.createEditorWith(
        ["a_1 = b % 2", "", "  \\frac{x"].map((code) => line(code ? [text(code)] : [])),
      );
      const code = { ...modelFactory.createComposite("\\code-section"), elements: { rawCode } };
      const chosen = [
        { language: "python", lineNumber: true },
        { language: "rust" },
        { lineNumber: true },
      ].map((fields) => line([{ ...code, ...fields }]));
      return [line([text("First")]), line([code]), ...chosen, line([text("End")])];
    },
  ],
  [
    "theorems",
    () => {
      const theorem = modelFactory.createEditorWith([
        line([text("[1] Let "), math("x"), text(" be.")]),
        line([text("Then "), text("upright", { isItalic: false }), text(".")]),
      ]);
      const block = { ...modelFactory.createComposite("\\theorem"), theoremKey: "lemma" };
      return [line([text("First")]), line([{ ...block, elements: { theorem } }])];
    },
  ],
  [
    "letters with marks",
    () => [line([text("Nguyễn Việt, Ḥasan Ṣadr, ǎǒ, x̄, Ёлка Йод Їжак, Şahin, Győr, Łódź")])],
  ],
  [
    "tables, in boxes and lists too",
    () => {
      const caption = modelFactory.createEditorWith([line([text("Both")], { align: "center" })]);
      // No line between the cells on the right
      const [above, below] = [{ style: { border: 7 } }, { style: { border: 13 } }];
      const cells = { "0_0": {}, "0_1": above, "1_0": {}, "1_1": below };
      const elements = Object.entries(cells).map(([key, fields]) => [
        key,
        {
          ...modelFactory.createEditorWith(
            [line([text(key)]), line([math("x")])].map((each) =>
              key === "0_1" ? { ...each, style: { align: "right" } } : each,
            ),
          ),
          ...fields,
        },
      ]);
      const table = {
        ...modelFactory.createComposite("\\table"),
        elements: { ...Object.fromEntries(elements), caption },
        ...{ row: 2, column: 2, columnWidths: [100, 300] },
      };
      const value = modelFactory.createEditorWith([line([table])]);
      const box = { ...modelFactory.createComposite("\\boxed-container"), elements: { value } };
      return [
        line([text("First")]),
        line([table]),
        line([]),
        line([box]),
        line([table], { listType: "order" }),
        line([text("Last")], { listType: "order" }),
      ];
    },
  ],
  [
    "tables of many rows, which break over pages",
    () =>
      ["above", "below", undefined].map((capPos) => {
        const keys = Array.from({ length: 62 }, (_, cell) => `${cell >> 1}_${cell % 2}`);
        const cells = keys.map((key) => [key, modelFactory.createEditorWith(key)]);
        const caption = modelFactory.createEditorWith([line([text("T")], { align: "center" })]);
        const table = {
          ...modelFactory.createComposite("\\table"),
          elements: { ...Object.fromEntries(cells), ...(capPos && { caption }) },
          ...{ row: 31, column: 2, columnWidths: [100, 300] },
          ...(capPos === "above" && { capPos }),
        };
        return line([table]);
      }),
  ],
  [
    "pictures, which wait for their files",
    () => {
      const latex = "\\includegraphics[width=225pt]{a.png}";
      const create = (command: string, fields: object = {}): Block => ({
        ...modelFactory.createComposite(command),
        ...{ align: "center", imageSize: { width: 300, height: 180 }, latex },
        ...{ scaleOption: "width", url: "" },
        ...fields,
      });
      return [
        line([create("\\image-container", { align: "right" })]),
        line([text("a "), create("\\inline-image"), text(" b")]),
      ];
    },
  ],
  [
    "boxes to tick, notes and raised text in their styles",
    () => {
      const style = { isBold: true, color: [255, 0, 0] } as const;
      const checkbox = { ...modelFactory.createComposite("\\checkbox"), style };
      const tsuperValue = modelFactory.createEditorWith("2");
      const raised = { ...modelFactory.createComposite("\\super-script"), style };
      return [
        line([
          checkbox,
          { ...checkbox, checked: true } as Block,
          text(" a", style),
          { ...raised, elements: { tsuperValue } },
        ]),
      ];
    },
  ],
  ...layoutNames.map((layout): [string, () => LineModel[]] => [
    `long division ${layout}`,
    () => {
      const parts = { quotient: "13", divisor: "12", divident: "156", r_0: "12", r_1: " 36" };
      const elements = Object.entries({ ...parts, r_2: " 36", r_3: "  0" }).map(([key, value]) => [
        key,
        modelFactory.createEditorWith(value),
      ]);
      const division = {
        ...modelFactory.createComposite("\\longdivision"),
        layout,
        elements: Object.fromEntries(elements),
      };
      const mathValue = modelFactory.createEditorWith([line([division, text("=c")])]);
      return [line([math("", { elements: { mathValue } })])];
    },
  ]),
])("a document keeps its %s", (_name, create) => {
  const lines = create();
  const latex = fullLatexConverter.toLatex(lines, {});
  expect(plain(parser.parse(latex)), latex).toEqual(plain(lines));
});

describe("reads what other people write", () => {
  const write = (latex: string, isMath = true) =>
    fullLatexConverter.toLatex(parser.parse(latex, isMath ? "MathExpression" : "Expression"), {
      inMathExpression: isMath,
    });

  test.each([
    ["x^23", "x^{2} 3"],
    ["\\frac25", "\\frac{2}{5}"],
    ["a \\choose b \\choose c", "\\binom{a}{bc}"],
    ["1 + \\left( a \\over b \\right)", "1+\\left(\\frac{a}{b}\\right)"],
    ["\\displaystyle\\sum\\nolimits_i^n i", "{\\displaystyle \\sum\\nolimits _{i}^{n} i}"],
    ["\\hphantom{a} \\index{b}c \\R", "\\hphantom {a} c\\R "],
    ["f^{\\prime 2}", "f^{\\prime 2}"],
    ["x_1''+y_{2}'^3+z_3^{\\prime}", "x''_{1} +y^{\\prime 3}_{2} +z'_{3}"],
    ["\\braket{x|y}", "\\left< x\\vert y\\right> "],
    ["\\braket{x}{y}", "\\bra{x}\\ket{y}"],
    ["\\text{if $x$} y", "\\text{if } xy"],
    ["\\text{5\\% a\\_b \\'et}", "\\text{5\\% a\\_b ét}"],
    ["\\bigoplus_i M+⨂\\limits_i^n V", "\\bigoplus _{i} M+\\bigotimes\\limits _{i}^{n} V"],
    ["a \\\\ {}[b", " \\begin{array}{l}\na\\\\\n{}[b\n\\end{array}"],
    [
      "\\begin{array}{@{}l|p{2cm}} a & b \\end{array}",
      "\\begin{array}{ l|l }\na & b\n\\end{array}",
    ],
    [
      "\\begin{array}{ll}\\multicolumn{2}{l}{a}\\\\\\cline{2-2}b&c\\end{array}",
      "\\begin{array}{ l l }\na &  \\\\\nb & c\n\\end{array}",
    ],
    ["E % energy\n = m \\tag{a_1}", "E=m \\tag{a\\_1}"],
    ["\\operatorname{arccosh} x", "\\operatorname{arccosh} x"],
    ["\\operatorname*{argmax}\\limits_x y", "\\operatorname*{argmax}\\limits_{x} y"],
    ["\\underbrace{x}_a^b+\\overbrace y_a", "\\underbrace{x}_{a}^{b} +\\overbrace{y}_{a}"],
    ["\\hat2+\\tilde=", "\\hat{2} +\\sim ="],
    ["{\\rm d}x {\\color{red} y z}", "\\mathrm{d} x\\textcolor[rgb]{1,0,0}{yz}"],
    ["\\sum_{\\substack{i\\\\j}}a", "\\sum _{\\substack{i\\\\\nj}} a"],
    [
      "\\left\\{\\begin{array}{l}a\\\\b\\end{array}\\right.",
      "\\left\\{\\begin{array}{ l }\na \\\\\nb\n\\end{array}\\right. ",
    ],
    ["M_\\mathrm{P}\\tfrac34 \\dbinom32\\bigr.", "M_{\\mathrm{P}}\\tfrac{3}{4}\\binom{3}{2}"],
    ["0\\text{ if }y \\mbox{\\boldmath$K$}", "0\\text{ if } y\\boldsymbol{K}"],
    ["\\pmatrix{a&b\\cr}\\big{[}", "\\begin{pmatrix}\na & b\n\\end{pmatrix}\\bigl["],
    ["\\begin{cases*}a&if $b$\\end{cases*}", "\\begin{cases}\na & \\text{if } b\n\\end{cases}"],
    ["a\\hspace{-1cm}b\\hskip 3mm c\\rule{0pt}{2ex}", "ab\\ \\ \\ c"],
    ["\\End(V)\\own[2]{a}{b} \\ref{a_1}", "\\End \\left(V\\right)\\own[2]{a}{b}\\ref{a_1}"],
    ["\\begin{tikzcd}A\\\\\nB & C\\end{tikzcd}", "\\begin{tikzcd}A\\\\\nB & C\\end{tikzcd}"],
    ["a\\parbox{3cm}{sets of $x$}", "a\\parbox{3cm}{sets of $x$}"],
    ["\\fbox{A sheaf} x", "\\fbox{A sheaf} x"],
    ["x\\in\\N,\\quad y", "x\\in \\N ,\\quad y"],
    ["x\\not \\in A", "x\\notin A"],
    // Scripts before their letter, beside those of a tensor and of a sum
    [
      "\\frac ab{}_2F_1+c^d{}^{14}C",
      "\\frac{a}{b}\\prescript{}{2}{} F_{1} +c^{d}\\prescript{14}{}{} C",
    ],
    ["3{_pF_q}+R^a{}_{bc}V^c", "3\\prescript{}{p}{} F_{q} +R^{a}{}_{bc} V^{c}"],
    ["5\\,{}^\\circ C+T^1{}_2T", "5\\, {}^{\\circ} C+T^{1}{}_{2} T"],
    ["\\int_0^1{}_tp", "\\int _{0}^{1}\\prescript{}{t}{} p"],
    ["(a)²b", "\\left(a\\right){^{2}} b"],
    ["(a){^{2}}b", "\\left(a\\right)^{2} b"],
    ["\\sum{}^{*}a+x{}^2+1", "\\sum {}^{\\ast } a+x^{2} +1"],
    ["a\\pmod{n^2+1}b\\ (\\bmod{k})", "a\\pmod{n^{2} +1}b\\ \\left(\\bmod k\\right)"],
    ["\\norm{v}, \\lbrace a\\rbrace", "\\left\\Vert v\\right\\Vert ,\\left\\{a\\right\\}"],
  ])("%s", (source, latex) => expect(write(source)).toBe(latex));

  test.each([
    ["\\documentclass{a}\\begin{document}Caf\\'e\\end{document}", "Café"],
    ["one\ntwo\n\nthree", "one two\n\nthree"],
    ["\\fbox{\\makecell[l]{a\\\\b}}", "\\fbox{\\makecell[l]{a\\\\b}}"],
    ["\\begin{equation*}a\\end{displaymath}", "\n$$a$$\n"],
    ["\\begin{eqnarray*}a&=&b\\end{eqnarray*}", "\n\\begin{align*}\na & = b\n\\end{align*}\n"],
    [
      "\\begin{align}a&=b\\\\c&=d\\notag\\\\e&=f\\tag{x}\\end{align}",
      "\n\\begin{align}\na & =b \\\\\nc & =d \\notag \\\\\ne & =f \\tag{x}\n\\end{align}\n",
    ],
    [
      "\\begin{align*}a&=b\\\\\n\\intertext{as $c$ is}\nd&=e\\end{align*}",
      "\n\\begin{align*}\na & =b\n\\end{align*}\nas $c$ is\n\\begin{align*}\nd & =e\n\\end{align*}\n",
    ],
    [
      "\\begin{eqnarray}\\label{a}a&=&b\\nonumber\\\\&=&c\\end{eqnarray}",
      "\n\\begin{align}\na & = b \\notag \\\\\n & = c\n\\end{align}\n",
    ],
    ["\\textcyr{Sh}, $\\mbox{\\cyr X}$", "Ш, $\\text{Ш}$"],
    ["{\\fontfamily{wncyr}\\selectfont Sh} $\\Sha$", "Ш $\\text{Ш}$"],
    ["a\n\\appendix\n\\section{B}", "a\n\n\\appendix \n\\section{B}"],
    ["$a&b$ and $c$ cost $5", "$a&b$ and $c$ cost \\$5"],
    [
      "\\own<2>{a}{b_c}\\R{} by \\R x \\cite[p. 3]{a_b}",
      "\\own<2>{a}{b_c}\\R{} by \\R x \\cite[p. 3]{a_b}",
    ],
    ["\\begin{own}{a}b\\end{own}\\qed", "\\begin{own}{a}b\\end{own}\\qed "],
    ["See \\url{https://a.org/b_(c)}", "See \\href{https://a.org/b\\_(c)}{https://a.org/b\\_(c)}"],
    ["\\href{www.a.org/b}{a}", "\\href{https://www.a.org/b}{a}"],
    ["50\\% of x_1", "50\\% of x\\_1"],
    [
      "\\section{One\\\\ title}\\section{A\\protect\\\\b}",
      "\n\\section{One title}\n\\section{A b}",
    ],
    [
      "a\n\n\\begin{tikzpicture}\n\\draw (0,0) -- (1,1);\n\\end{tikzpicture}",
      "a\n\n\\begin{tikzpicture}\n\\draw (0,0) -- (1,1);\n\\end{tikzpicture}",
    ],
    [
      "\\begin{document}\\begin{verbatim}\n\\end{document}\n\\end{verbatim}\\end{document} $",
      "\n\\begin{verbatim}\n\\end{document}\n\\end{verbatim}",
    ],
    ['\\usepackage[german]{babel}\\begin{document}"`"Ubung"\'', "„Übung“"],
    ["\\usepackage[german]{babel}\\begin{document}\\enquote{a} \\og b \\fg", "„a“ «\u00a0b\u00a0»"],
    ["\\begin{equation}a\\end{equation}", "\n\\begin{equation}\na\n\\end{equation}\n"],
    ["so \\frac{a}{b}", "so $\\frac{a}{b}$"],
    ["$$\\operatorname*{A}_x\\] $b\\)", "\n$$\\operatorname*{A}\\limits_{x}$$\n$b$"],
    [
      "\\parindent=0pt a\\hrule height 1pt\\begingroup\\bf b\\endgroup\\raise.5ex\\vbox{c}",
      "a\\textbf{b}c",
    ],
    [
      "10\\,km\\vspace{1cm} by \\LaTeX{}\\@ see~\\ref{part}",
      "10\\,km by LaTeX see\u00a0\\ref{part}",
    ],
    [
      "``a'' `b' -- it's \\verb+c%d_+ e%f",
      "“a” ‘b’ – it's {\\fontfamily{pcr}\\selectfont c\\%d\\_} e",
    ],
    [
      "\\begin{figure}[h]\\centering a\\caption{b}\\end{figure}",
      "\\begin{center}\na\n\nb\n\\end{center}\n",
    ],
    [
      "\\title{On {\\em sums}}\\author{A \\and B}\\begin{document}\\maketitle c\\end{document}",
      "\\begin{center}\n{\\LARGE On \\textit{sums}}\n\nA, B\n\\end{center}\nc",
    ],
    [
      "\\begin{lstlisting}[language=C]\na % b\n\\end{lstlisting} % c",
      "\n\\begin{lstlisting}[language=C,basicstyle=\\ttfamily,columns=fullflexible,keepspaces]\na % b\n\\end{lstlisting}",
    ],
    ["\\begin{spacing}{1.5}\\begin{small}a\\end{small} b\\end{spacing}", "{\\small a}\n\nb"],
    [
      "\\hypertarget{a}{%\n\\section{B}\\label{a}}\n\\char`\\{ \\symbol{92} |\\own|",
      "\n\\section{B}\n\n\\{\\textbackslash \\ {\\fontfamily{pcr}\\selectfont \\textbackslash own}",
    ],
    [
      "\\title{A}\\author{B\\thanks{C}}\\thanks{D.}\\thanks{H.}\\subjclass[2020]{E}\\keywords{F}\\begin{document}\\maketitle g\\end{document}",
      "\\begin{center}\n{\\LARGE A}\n\nB\\footnote{C}\n\nD.\n\nH.\n\\end{center}\n\\textbf{MSC:} E\n\n\\textbf{Keywords:} F\n\ng",
    ],
    [
      "\\begin{document}\\title{A}\\author{B}c\\end{document}",
      "\\begin{center}\n{\\LARGE A}\n\nB\n\\end{center}\nc",
    ],
  ])("%s", (source, latex) => expect(write(source, false)).toBe(latex));

  test("theorems under names of their own, proofs and references to equations", () => {
    const [first, proof] = parser.parse(String.raw`\newtheorem{satz}{Theorem}
\begin{document}
\begin{satz}[Pythagoras]\label{t}By \eqref{e}:\begin{equation}a\label{e}\end{equation}\end{satz}
\begin{proof}Clear.\end{proof}
\end{document}`) as readonly [LineModel, LineModel];
    const [theorem] = first.blocks as readonly [CompositeBlock];
    const content = theorem.elements.theorem as EditorModel;
    const [text, equation] = content.lines as readonly [LineModel, LineModel];
    expect(theorem.theoremKey).toBe("theorem");
    expect(text.blocks.map((block) => block.text)).toEqual(["(Pythagoras) By ", "\\tag-ref", ":"]);
    const { refTagId } = text.blocks[1] as CompositeBlock;
    const [area] = equation.blocks as readonly CompositeBlock[];
    const tagInfo = { type: "auto", tagId: refTagId, label: "e" };
    expect(area?.elements.mathValue?.lines[0]?.tagInfo).toEqual(tagInfo);
    expect(proof.blocks.map((block) => block.text)).toEqual(["Proof. ", "Clear.", "\\qed"]);
  });

  test.each(["title", "author", "date"])("the %s of a text that isn't a whole document", (name) => {
    expect(write(`\\${name}{Notes}`, false)).toContain("Notes");
  });

  test("what the document has: headings with numbers, and parts under their labels", () => {
    const [heading] = parser.parse("\\section*{Thanks}", "Expression", {
      hasNumberedHeadings: true,
    });
    expect(heading?.style?.listType).toBeUndefined();
    const document = modelFactory.createEditorWith(
      parser.parse(String.raw`\section{A}\label{s}
\begin{theorem}\label{t}B\begin{equation}c\label{e}\end{equation}\end{theorem}`),
    );
    const { findLabel } = findSurroundings(document, false);
    const [line] = parser.parse(String.raw`\ref{s}\ref{t}\ref{e}\ref{x}`, "Expression", {
      findLabel,
    });
    expect(line?.blocks.map(({ text }) => text)).toEqual([
      "\\section-ref",
      "\\theorem-ref",
      "\\tag-ref",
      "\\ref{x}",
    ]);
  });

  test("a reference in a formula, whose number has parentheses already", () => {
    const text = parser.parse(String.raw`\begin{equation}a\label{e}\end{equation}
$\overset{(\ref{e})}{=}(\ref{x})$`)[1] as LineModel;
    const [area] = text.blocks as readonly CompositeBlock[];
    const blocks = area?.elements.mathValue?.lines[0]?.blocks as readonly CompositeBlock[];
    const limits = Object.values(blocks[0]?.elements ?? {}).map((limit) => limit?.lines[0]?.blocks);
    expect(limits.flatMap((limit) => limit?.map(({ text }) => text)).sort()).toEqual([
      "=",
      "\\tag-ref",
    ]);
    expect(blocks.map((block) => block.text)).toContain("(");
  });

  test.each([
    ["a&=&b\\label{e}", "0_1"],
    ["a&=&b\\nonumber\\label{e}\\\\&=&c", "1_1"],
    ["a&=&b\\nonumber\\\\&=&c\\label{e}", "1_1"],
  ])("a reference to a row of an old kind of alignment: %s", (rows, key) => {
    const [equations, text] = parser.parse(
      `\\begin{eqnarray}${rows}\\end{eqnarray}by (\\ref{e})`,
    ) as readonly [LineModel, LineModel];
    const [grid] = equations.blocks as readonly [CompositeBlock];
    const { tagId } = grid.elements[key]?.tagInfo ?? {};
    expect(text.blocks).toMatchObject([{ text: "by " }, { text: "\\tag-ref", refTagId: tagId }]);
  });

  test.each([
    ["a\\label{a}", ["all", "a"], "b\\label{b}"],
    ["\\sum_{\\substack{i\\\\j}}a", ["all"], "b\\label{b}"],
  ])("the label of a group finds its number by the first equation: %s", (first, labels, second) => {
    const [text, equations] = parser.parse(
      `${["b", ...labels].map((label) => `\\eqref{${label}}`).join("")}
\\begin{subequations}\\label{all}\\begin{align}${first}\\\\${second}\\end{align}\\end{subequations}`,
    ) as readonly [LineModel, LineModel];
    const [grid] = equations.blocks as readonly [CompositeBlock];
    const [one, two] = ["0_0", "1_0"].map((key) => grid.elements[key]?.tagInfo?.tagId);
    expect(text.blocks).toMatchObject(
      [two, ...labels.map(() => one)].map((refTagId) => ({ refTagId })),
    );
  });

  test("a reference to a group shows the number without a letter, and its equations keep their labels", () => {
    const rows = "a\\label{a}\\\\b\\label{b}";
    const lines = parser.parse(
      `\\begin{subequations}\\label{all}\\begin{align}${rows}\\end{align}\\end{subequations}By \\eqref{all}, \\eqref{a}`,
    );
    const options = { documents: [modelFactory.createEditorWith(lines)] };
    const latex = fullLatexConverter.toLatex(lines, options);
    expect(latex).toMatch(
      /\\tag\{1a\}\\stepcounter\{equation\} \\label\{a\}[\s\S]*\\tag\{1b\} \\label\{b\}[\s\S]*By \(1\), \\eqref\{a\}/,
    );
  });

  test("braces without the command that they belonged to are signs", () => {
    const [kept] = parser.parse("$\\own{x}{y}$") as readonly [LineModel];
    const [formula] = kept.blocks as readonly [CompositeBlock];
    const lines = formula.elements.mathValue?.lines.map((one) => line(one.blocks.slice(1)));
    const elements = { mathValue: modelFactory.createEditorWith(lines) };
    const write = (block: Block) => fullLatexConverter.toLatex([line([block])], {});
    expect(write(formula)).toBe("$\\own {x}{y}$");
    expect(write({ ...formula, elements })).toBe("$\\{x\\}\\{y\\}$");
  });

  test("the equations of a group share a number, and the next one follows it", () => {
    const group = "a\\\\b\\notag\\\\c";
    const lines = parser.parse(
      `$$d\\tag{x}$$\\begin{subequations}\\begin{gather}${group}\\end{gather}e:\\begin{equation}f\\end{equation}\\end{subequations}\\begin{equation}g\\end{equation}`,
    );
    const { equations } = numberDocument(modelFactory.createEditorWith(lines));
    const shown = [...equations].flatMap(([key, text]) => (typeof key === "string" ? [] : text));
    expect(shown).toEqual(["(x)", "(1a)", "(1b)", "(1c)", "(2)"]);
  });

  test("the number of an equation may be named or left out inside of a grid in it", () => {
    const wrap = (rows: string) =>
      `\\begin{equation}\\begin{split}${rows}\\end{split}\\end{equation}`;
    const lines = parser.parse(`\\eqref{e}${wrap("a\\\\b\\label{e}")}${wrap("c\\notag\\\\d")}`);
    const [reference, ...equations] = lines.flatMap(
      ({ blocks }) => blocks as readonly CompositeBlock[],
    );
    const tags = equations.map(({ elements }) => elements.mathValue?.lines[0]?.tagInfo);
    const { refTagId: tagId } = reference as CompositeBlock;
    expect(tags).toEqual([{ type: "auto", tagId, label: "e" }, undefined]);
  });

  test("a command of the text may hold a part of the paper", () => {
    const source = String.raw`\newcommand{\response}[1]{{#1}}\response{\section{A} ${"word ".repeat(5000)}}`;
    expect(parser.parse(source)[0]?.style?.listType).toBe("section");
  });

  test.each([
    ["\\newcommand{\\R}{\\mathbb Q}", "$\\R$ x", "$\\mathbb{Q} $ x"],
    ["\\newcommand{\\pow}[2][2]{#2^{#1}}", "$\\pow{x}+\\pow[p]{y}$", "$x^{2} +y^{p}$"],
    ["\\newcommand\\pair[2]{\\langle#1,#2\\rangle}", "$\\pair xy$", "$\\langle x,y\\rangle $"],
    ["\\newcommand{\\1}{\\mathbf 1}", "$\\1_A$ \\\\1", "$\\mathbf{1}_{A}$\n\n1"],
    ["\\DeclarePairedDelimiter{\\set}{\\{}{\\}}", "$\\set{x}$", "$\\left\\{x\\right\\}$"],
    ["\\DeclareMathOperator{\\End}{End}", "$\\End V$", "$\\operatorname{End} V$"],
    [
      "\\def\\be{\\begin{equation}}\\def\\ee{\\end{equation}}",
      "\\be a\\ee",
      "\n\\begin{equation}\na\n\\end{equation}\n",
    ],
    [
      "\\usepackage[spanish]{babel}\\newcommand{\\tg}{t_g}",
      "$\\sen x+\\arctg x+\\tg$",
      "$\\operatorname{sen} x+\\operatorname{arctg} x+t_{g}$",
    ],
    ["\\let\\old\\vec \\renewcommand{\\vec}[1]{\\old{#1}}", "$\\vec a$", "$\\vec{a}$"],
    ["\\def\\a{\\a\\a}", "\\iffalse $ { \\fi b", "b"],
    ["\\newcommand{\\x}[1]{(#1)}\\let\\y=\\x", "\\x{a}\\y{b}", "(a)(b)"],
    [
      "\\newenvironment{n}[1][Note]{\\begin{center}#1: }{!\\end{center}}",
      "\\begin{n}a\\end{n}\\begin{n}[B]c\\end{n}",
      "\\begin{center}\nNote: a!\n\nB: c!\n\\end{center}\n",
    ],
    ["\\newenvironment{n}{\\bfseries}{}", "\\begin{n}a\\end{n} b", "\\textbf{a} b"],
    [
      "\\lstnewenvironment{code}{}{}",
      "\\begin{code}\n}%\n\\end{code}",
      "\n\\begin{verbatim}\n}%\n\\end{verbatim}",
    ],
    [
      "\\MakeShortVerb{\\|}",
      "|{| a\\DeleteShortVerb{\\|} |b|",
      "{\\fontfamily{pcr}\\selectfont \\{} a |b|",
    ],
    [
      "\\DefineVerbatimEnvironment{hl}{Verbatim}{commandchars=\\\\\\{\\}}",
      "\\begin{hl}[]\n\\K{d\\S{ef}} f\\PY{p}{(}a\\PYZus{}b\\textbackslash{}\\{\n\\end{hl}",
      "\n\\begin{verbatim}\ndef f(a_b\\{\n\\end{verbatim}",
    ],
    [
      "\\newcommand{\\own}[1][]{\\lstinline[a=b,#1]} \\newcommand{\\x}{y}",
      "\\own-\\x- \\x",
      "{\\fontfamily{pcr}\\selectfont \\textbackslash x} y",
    ],
    [
      "\\definecolor{own}{RGB}{0,51,102}",
      "\\textcolor{own}{a} \\textcolor{red!20}{b}",
      "\\textcolor[rgb]{0,0.2,0.4}{a} \\textcolor[rgb]{1,0.8,0.8}{b}",
    ],
    [
      "\\tikzset{box/.style={fill=own}, other/.style=draw}\\definecolor{own}{gray}{0.5}",
      "\\begin{tikzpicture}[x=2]\\node[box]{};\\end{tikzpicture}",
      "\\begin{tikzpicture}[/utils/exec={\\definecolor{own}{gray}{0.5}}, box/.style={fill=own}, x=2]\\node[box]{};\\end{tikzpicture}",
    ],
    [
      "\\newcommand\\own[2]{\\def\\x@y{#1}\\draw(\\x@y,\\z@z);}\\def\\z@z{1}\\newcommand\\other{\\if a}",
      "\\begin{tikzpicture}\\own12\\end{tikzpicture}",
      `\\makeatletter
\\def\\own#1#2{\\def\\x@y{#1}\\draw(\\x@y,\\z@z);}
\\def\\z@z{1}
\\makeatother
\\begin{tikzpicture}\\own12\\end{tikzpicture}`,
    ],
    [
      "\\newcommand\\x{\\mathbf x}\\newcommand\\dot[1]{\\fill(#1);}",
      "\\begin{tikzpicture}\\foreach\\x in {1,2} \\dot{\\x,1}\\end{tikzpicture}$\\x$",
      `\\def\\x{\\mathbf x}
\\begin{tikzpicture}\\foreach\\x in {1,2} \\fill(\\x,1);\\end{tikzpicture}

$\\mathbf{x}$`,
    ],
    ["\\usepackage[ngerman]{babel}", "\\enquote{a \\enquote{b}}", "„a ‚b‘“"],
    ["\\newenvironment{comment}{a}{b}", "\\begin{comment}c\\end{comment}", "acb"],
    [
      "\\newlength{\\w}\\setlength{\\w}{5cm}",
      "\\includegraphics[width=\\w,height=.5\\w]{a}",
      "\\includegraphics[width=5cm,height=.5\\dimexpr 5cm\\relax ]{a}",
    ],
    [
      "\\newcount\\n",
      "\\begin{picture}(1,1)\\the\\n\\end{picture}",
      "\\newcount\\n\n\\begin{picture}(1,1)\\the\\n\\end{picture}",
    ],
    [
      "\\usepackage[french]{babel}\\title{A}",
      "\\begin{abstract}b\\end{abstract}",
      "\\begin{center}\n{\\LARGE A}\n\n\\textbf{Résumé}\n\\end{center}\n\\begin{quote}\nb\n\\end{quote}\n",
    ],
    ["\\begin{verbatim}\\def\\x{}\\end{verbatim}", "\\string\\x{} \\x", "\\textbackslash x \\x "],
  ])("what a text defines for itself: %s", (definition, text, latex) => {
    expect(write(`${definition}\\begin{document}${text}\\end{document}`, false)).toBe(latex);
  });

  test("kinds of theorem that the document lacks come along", () => {
    const { lines, theoremInfo } = parser.parseWithReport(
      String.raw`\newtheorem{s}{Satz}\newtheorem{l}{LEMMA}\newtheorem{unused}{Frage}
%\newtheorem{s}{Notiz}
\begin{document}\begin{s}a\end{s}\begin{l}b\end{l}\end{document}`,
      "Expression",
    );
    const keys = lines.flatMap(({ blocks }) =>
      (blocks as CompositeBlock[]).map((b) => b.theoremKey),
    );
    expect(keys).toEqual(["s", "lemma"]);
    expect(theoremInfo?.theorems?.slice(8)).toEqual([
      { key: "s", env: "s", name: "Satz" },
      { key: "unused", env: "unused", name: "Frage" },
    ]);
  });

  test("an algorithm is a theorem where the document has such a kind, but not in a file of others", () => {
    const theoremInfo = { theorems: [{ key: "a", env: "algorithm", name: "Algorithm" }] };
    const read = (latex: string) =>
      parser.parseWithReport(latex, "Expression", { theoremInfo }).lines[0]?.blocks[0]?.text;
    const latex = "\\begin{algorithm}a\\end{algorithm}";
    expect(read(latex)).toBe("\\theorem");
    expect(read(`\\begin{document}${latex}\\end{document}`)).toBe("\\raw-latex");
  });

  test.each(["[Decay]\nA.", "\n(i) A.", "\n(ZFC) implies A."])(
    "a theorem with and without a name: %s",
    (statement) => {
      const latex = `\\begin{theorem}${statement}\n\\end{theorem}`;
      expect(fullLatexConverter.toLatex(parser.parse(latex), {})).toContain(latex);
    },
  );

  test("references to headings and theorems", () => {
    const [heading, theorem, text] = parser.parse(String.raw`\newtheorem{t}{Main theorem}
\section{A}\label{s}
\begin{t}\label{t}B\end{t}
By Theorem~\ref{t}, main theorem~\ref{t} of Section~\ref{s} and \ref{lost}`) as readonly [
      LineModel,
      LineModel,
      LineModel,
    ];
    expect(text.blocks).toMatchObject([
      { text: "By " },
      { text: "\\theorem-ref", refTagId: theorem.blocks[0]?.id },
      { text: ", " },
      { text: "\\theorem-ref", refTagId: theorem.blocks[0]?.id },
      { text: " of " },
      { text: "\\section-ref", refSettings: { sectionLineId: heading.id } },
      { text: " and " },
      { text: "\\ref{lost}" },
    ]);
  });

  test("a figure of one picture, whose file isn't there", () => {
    const command = "\\includegraphics[width=0.5\\textwidth]{a}";
    const [text, picture] = parser.parse(
      `See Figure~\\ref{f}.\n\\begin{figure}[t]\\centering${command}\\caption{B $x$}\\label{f}\\end{figure}`,
    ) as readonly [LineModel, LineModel];
    const [block] = picture.blocks as readonly CompositeBlock[];
    expect(text.blocks[1]).toMatchObject({ text: "\\image-caption-ref", refTagId: block?.id });
    expect(block).toMatchObject({ text: "\\image-container", imageSize: { width: 230 }, url: "" });
    const latex = fullLatexConverter.toLatex([picture], {});
    expect(latex).toContain(`\\centering\n${command}\n\\caption{B $x$}`);
  });

  test("the sources that a text lists, and their citations", () => {
    const latex = String.raw`By \cite{a,b} and \cite{c}; \cite[see][p.~3]{a}.
\newcommand{\etalchar}[1]{$^{#1}$}\begin{thebibliography}{B{\etalchar{+}}84}
\bibitem{a} A, \emph{On $x^2$}.\bibitem[{\"O}B{\etalchar{+}}84]{b} B\end{thebibliography}`;
    const [text, heading, list] = parser.parse(latex);
    const show = (block: Block | undefined) =>
      fullLatexConverter.toLatex([line(block ? [block] : [])], {});
    const [, cite, , lost] = (text?.blocks ?? []) as readonly (BibliographyBlock | undefined)[];
    const sources = list?.blocks[0] as BibliographyBlock | undefined;
    expect(heading?.blocks).toMatchObject([{ text: "References", style: { isBold: true } }]);
    // A citation has no place for pages
    expect(show(text?.blocks[5])).toBe("\\cite{}");
    expect([text?.blocks[4], text?.blocks[6]]).toMatchObject([
      { text: "; see\u00a0" },
      { text: "\u00a0(p.\u00a03)." },
    ]);
    expect(cslNodeTextRenderer.render(cite?.cslInfo?.nodes ?? [])).toBe("[1, ÖB+84]");
    expect(lost?.text).toBe("\\cite{c}");
    expect(cslNodeTextRenderer.render(sources?.cslInfo?.nodes ?? [])).toBe(
      "[1] A, On x2.\n[ÖB+84] B",
    );
    expect(show(sources)).toContain("\\bibitem[ÖB+84]{b} B\n");
    // As the program has written it, the list comes back
    expect(parser.parse(show(sources)).at(-1)?.blocks[0]).toMatchObject({
      cslInfo: { nodes: [{}, {}] },
    });
  });

  test.each([
    [String.raw`\renewcommand{\refname}{Books}`, ["A", "b", "Books"]],
    [String.raw`\renewcommand{\refname}{}`, ["A", "b"]],
    [String.raw`\renewcommand{\section}[2]{}`, ["A", "b"]],
    [String.raw`\documentclass{beamer}`, ["A", "b"]],
  ])("what stands above a list of sources: %s", (preamble, texts) => {
    const latex = `${preamble}\\section{A} b\\begin{thebibliography}{9}\\bibitem{a} B\\end{thebibliography}`;
    const found = parser.parse(latex).map(({ blocks }) => blocks[0]?.text);
    expect(found).toEqual([...texts, "\\bibliography"]);
  });

  test.each([
    ["S. I. Gelfand and Yu. I. Manin, A, Springer, 2003.", "Gelfand and Manin", 2003],
    ["Ch. Soulé, J. Kramer, and I. Yu. Manin, A, 1992.", "Soulé et al.", 1992],
    ["Y. Xu. On a theorem. J. Math. \\textbf{9} (1957), 1999.", "Xu", 1957],
    ["I. Yu. Manin. A. J. Math. 9 (1957), 1; 10 (1958), 1.", undefined, undefined],
  ])("by whom and when a source is, where that is sure: %s", (source, names, year) => {
    const latex = `\\begin{thebibliography}{9}\\bibitem{a} ${source}\\end{thebibliography}`;
    const list = parser.parse(latex).at(-1)?.blocks[0] as BibliographyBlock | undefined;
    const { "title-short": found, issued } = list?.bibDb?.items?.[0]?.cslObj ?? {};
    expect([found, issued]).toEqual([names, year && { "date-parts": [[year]] }]);
  });

  test.each([
    ["", "", "1. A group\\\\2. b"],
    ["", "[label=\\textup{(\\roman*)}, nosep]", "(i) A group\\\\(ii) b"],
    ["", "[a)]", "a) A group\\\\b) b"],
    ["", "[label={\\Alph*)}, start=3]", "C) A group\\\\D) b"],
    ["", "\\setcounter{enumi}{2}", "3. A group\\\\4. b"],
    ["", "[(H1)]", "(H1) A group\\\\(H2) b"],
    ["\\renewcommand{\\labelenumi}{(\\theenumi)}", "", "(1) A group\\\\(2) b"],
    ["\\setlist[enumerate]{label=\\roman*)}", "", "i) A group\\\\ii) b"],
  ])("the marks of a list: %s%s", (preamble, options, text) => {
    const list = `\\begin{enumerate}${options}\\item A group\\item b\\end{enumerate}`;
    const lines = parser.parse(`${preamble}\\begin{document}${list}\\end{document}`);
    expect(fullLatexConverter.toLatex(lines, { newLineUsingBackSlash: true })).toBe(text);
    expect(plain(parser.parse(fullLatexConverter.toLatex(lines, {})))).toEqual(plain(lines));
  });

  test("numbers go on behind all that an item can hold", () => {
    const inner = "\\begin{enumerate}[a)]\\item $$x$$\\item c\\end{enumerate}";
    const list = `\\begin{enumerate}[(i)]\\item ${inner}\\item\\item b ${inner} d
\\item e\\begin{center}f\\end{center}\\item g\\item h\\end{enumerate}${inner}`;
    const lines = parser.parse(list);
    const text = fullLatexConverter.toLatex(lines, { newLineUsingBackSlash: true });
    expect(text.match(/(?<=^|\\\\)\(?\w+\)/g)?.join(" ")).toBe(
      "(i) a) b) (ii) (iii) a) b) (iv) (v) (vi) a) b)",
    );
    expect(
      fullLatexConverter.toLatex(parser.parse(fullLatexConverter.toLatex(lines, {})), {}),
    ).toBe(fullLatexConverter.toLatex(lines, {}));
  });

  test.each([
    [String.raw`V. Arnol{\cprime}d, \emph{A}. \MR{12}`, "V. Arnol'd, A. MR 12"],
    [String.raw`\bysame, On $\overline{M}_{0}(f,\mathbb{Z}) \to \sqrt{a}$`, "———, On M̄0(f,ℤ)→√(a)"],
  ])("a source as publishers' styles write it: %s", (source, text) => {
    const preamble = String.raw`\providecommand{\bysame}{\hbox to3em{\hrulefill}}
\providecommand{\MR}{\relax\ifhmode\unskip\space\fi MR }`;
    const latex = `${preamble}\\begin{thebibliography}{9}\\bibitem{a} ${source}\\end{thebibliography}`;
    const list = parser.parse(latex).at(-1)?.blocks[0] as BibliographyBlock | undefined;
    expect(cslNodeTextRenderer.render(list?.cslInfo?.nodes ?? [])).toBe(`[1] ${text}`);
  });

  test("references to tables, not to what else stands in their place", () => {
    const latex = String.raw`See Table~\ref{a} and \ref{b}.
\begin{table}\begin{tabular}{c}x\end{tabular}\caption{A\label{a}}\end{table}
\begin{table}x\caption{B}\label{b}\end{table}`;
    const [text, table] = parser.parse(latex) as readonly [LineModel, LineModel];
    const refTagId = table.blocks[0]?.id;
    expect(text.blocks).toMatchObject([
      { text: "See " },
      { text: "\\table-caption-ref", refTagId },
      { text: " and " },
      { text: "\\ref{b}" },
      { text: "." },
    ]);
  });

  test.each([
    "\\begin{table*}\\begin{tabular}{c}x\\end{tabular}\\caption{A}\\label{a}\\end{table*}",
    "\\begin{sidewaystable}\\caption{A}\\label{a}\\begin{tabular}{c}x\\end{tabular}\\end{sidewaystable}",
    "\\begin{table}\\begin{scriptsize}\\begin{tabular}{c}x\\end{tabular}\\caption{A}\\label{a}\\end{scriptsize}\\end{table}",
    "\\begin{longtable}{c}\\caption{A}\\label{a}\\\\ x\\end{longtable}",
  ])("a reference to %s", (latex) => {
    const [text, table] = parser.parse(`\\ref{a}\n\n${latex}`) as readonly [LineModel, LineModel];
    const refTagId = table.blocks[0]?.id;
    expect(text.blocks).toMatchObject([{ text: "\\table-caption-ref", refTagId }]);
  });

  test("what stays LaTeX and what breaks off is named with its line", () => {
    const report = (latex: string) => parser.parseWithReport(latex, "Expression");
    const text = "\\title{A}\n\\begin{document}\n\\maketitle % b\n% c\n$\\R$ \\own\n$\\R$";
    expect(report(text).kept).toEqual([
      { name: "\\R", line: 5 },
      { name: "\\own", line: 5 },
    ]);
    vi.spyOn(console, "warn").mockImplementation(() => {});
    expect(report("a % b\n\\begin{align}\n\na").errorLine).toBe(2);
  });

  test("a paragraph whose braces don't match keeps no other out of a whole file", () => {
    const text = "\\begin{document}\n\\bfseries a\n\nb {c\n\nd\\end{x}\n\ne\n\\end{document}";
    const { kept, lines } = parser.parseWithReport(text, "Expression");
    expect(kept.map(({ line }) => line)).toEqual([4, 6]);
    expect(lines.map(({ blocks }) => blocks[0]?.text)).toEqual(["a", "\\raw-latex", "d", "e"]);
    expect(fullLatexConverter.toLatex(lines, {})).toContain("\\keptlatex{b \\{c}");
  });

  test("a heading is a chapter's only where the text has chapters, not where it names them", () => {
    expect(
      write("\\section{A}\n\\verb|\\chapter| \\ref{a}\n\\section{B}\\label{a}", false),
    ).toContain("\\section{A}");
  });

  test("each chapter of a whole document begins a page, but for one that does already", () => {
    const text = "\\chapter{A}a\n\n\\chapter{B}b\\clearpage\n\n\\chapter*{C}";
    const read = (latex: string) =>
      parser.parse(latex).map(({ blocks }) => blocks[0]?.text.replace("\\page-break", "-"));
    expect(read(`\\begin{document}${text}\\end{document}`)).toEqual([..."Aa-Bb-C"]);
    expect(read(text)).toEqual([..."AaBb-C"]);
  });

  test("the samples of the import dialog", () => {
    expect(parser.parse(latexSamples.document)).toHaveLength(9);
    expect(latexSamples.document).not.toMatch(/unknown/);
  });
});

test("what the preamble of the export defines changes nothing on the way back", () => {
  const source = String.raw`\fbox{a}\uline{b}\own \textbf{c} ε $x\div \Re y$ \include{one}`;
  const write = (latex: string) => fullLatexConverter.toLatex(parser.parse(latex), {});
  const once = write(source);
  expect(write(wrapDocument(once))).toBe(once);
  // A kind of theorem brings its own definition
  const algorithm = "\\begin{algorithm}a\\end{algorithm}";
  expect(wrapDocument(algorithm)).toContain("\\usepackage{algorithm}");
  expect(wrapDocument(`\\newtheorem{algorithm}{A}${algorithm}`)).not.toContain(
    "\\usepackage{algorithm}",
  );
  // To other documents, several blank lines are one
  const spaced = "$$a$$\n\n\nb";
  expect(write(wrapDocument(spaced)).trim()).toBe(spaced);
  expect(write(`\\begin{document}${spaced}\\end{document}`).trim()).toBe("$$a$$\nb");
  // Nor is a single one between two blocks, unless the program has written it
  const parted = "\\pagebreak \n\n\\section{A}";
  expect(parser.parse(parted)).toHaveLength(2);
  expect(parser.parse(wrapDocument(parted))).toHaveLength(3);
  expect(once).toContain("\\div ");
});

test.each([
  ["שלום לכולם, $x$ LaTeX", "rtl"],
  ["The letter א", undefined],
])("a line runs as most of its letters do: %s", (source, textDirection) => {
  const content = `${source}\\begin{theorem}${source}\\end{theorem}`;
  const [first, second] = parser.parse(content) as readonly [LineModel, LineModel];
  const { elements } = second.blocks[0] as CompositeBlock;
  for (const found of [first, elements.theorem?.lines[0]]) {
    expect(found?.style?.textDirection).toBe(textDirection);
  }
  const [kept] = parser.parse(source, "Expression", { keepsDirection: true });
  expect(kept?.style).toBeUndefined();
});

test("small capitals come in as capitals, and tabs leave as wide blanks", () => {
  const [read] = parser.parse("dog.\\textsc{pl \\textbf{det} $x$} end") as readonly [LineModel];
  const written = fullLatexConverter.toLatex(
    [read, line([modelFactory.createTextBlock("a\tb")])],
    {},
  );
  expect(written).toContain("dog.PL \\textbf{DET} $x$ end");
  expect(written).toContain("a\\quad b");
});

test("a delimiter stretches only together with its partner", () => {
  const write = (...names: string[]) => {
    const blocks = names.map((name) => symbolRegistry.getModelByName(name) as Block);
    return fullLatexConverter.toLatex([line(blocks)], { inMathExpression: true });
  };
  expect(write("(", "\\right|")).toBe("\\left(\\right| ");
  expect(write("(", "(", ")")).toBe("(\\left(\\right)");
  expect(write("\\left\\angle")).toBe("\\langle ");
  expect(write("\\middle|")).toBe(" | ");
  // A style can't end between them
  const [open, close] = ["(", ")"].map((name) => symbolRegistry.getModelByName(name) as Block);
  const style = { color: "#ff0000" };
  const blocks = [{ ...open, style }, text("a", style), close] as Block[];
  expect(fullLatexConverter.toLatex([line(blocks)], { inMathExpression: true })).toBe(
    "\\left(\\textcolor[rgb]{1,0,0}{a}\\right)",
  );
});

test("what LaTeX can't set is written as source, and comes back as it was kept", () => {
  const source = "\\begin{lrbox}{\\own}\n  a--b ~^`%\n\\end{lrbox}";
  const lines = [line([createUnknown("\\value"), text(" a")]), line([createRawLatex(source)])];
  const latex = fullLatexConverter.toLatex(lines, {});
  expect(latex).toContain("\\keptlatex{\\textbackslash{}value} a\n");
  const blocks = parser.parse(latex).flatMap((one) => one.blocks);
  expect(blocks[0]).toMatchObject({ type: "unknown-command", text: "\\value" });
  const piece = blocks.find((block) => block.text === "\\raw-latex") as CompositeBlock;
  const kept = Object.values(piece.elements)[0]?.lines ?? [];
  expect(kept.map((one) => one.blocks.map((block) => block.text).join("")).join("\n")).toBe(source);
  // With the arguments of a command
  for (const written of [
    "$\\keptlatex{\\textbackslash{}H}{ab}$",
    "\\keptlatex{\\textbackslash{}value}{a} b",
  ])
    expect(fullLatexConverter.toLatex(parser.parse(written), {})).toContain(written);
});

test("a whole file is never refused, and a line of it may be as long as a book", () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const start = process.cpuUsage();
  for (const content of [
    "{".repeat(100_000),
    "word ".repeat(100_000),
    "\\end{a}\n\n".repeat(2_000),
  ]) {
    const lines = parser.parse(`\\begin{document}${content}\\end{document}`);
    expect(lines.length, content.slice(0, 10)).toBeGreaterThan(0);
    expect(fullLatexConverter.toLatex(lines, {}).length).toBeGreaterThan(100);
  }
  // Quadratic, any of these takes much longer
  expect(process.cpuUsage(start).user).toBeLessThan(10_000_000);
});

test("broken and hostile LaTeX gives no lines, and soon", () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const start = process.cpuUsage();
  for (const source of [
    "{a",
    "\\begin{pmatrix}a\\end{equation}",
    "{".repeat(100_000),
    "\\frac".repeat(100_000),
    `${"\\cite[".repeat(100_000)}{`,
    `\\begin{${" ".repeat(100_000)}`,
    "\\begin{verbatim}".repeat(100_000),
  ]) {
    expect(parser.parse(source), source.slice(0, 40)).toEqual([]);
  }
  expect(parser.parse("\\own{".repeat(50) + "}".repeat(50), "MathExpression")).toHaveLength(1);
  expect(parser.parse("a+b ".repeat(20_000))).toHaveLength(1);
  expect(parser.parse("\\begin{thebibliography}{9}".repeat(20_000))).toHaveLength(1);
  const figures = `${"\\begin{figure}\\own ".repeat(1000)}\\end{figure}`;
  parser.parse(`\\newcommand{\\own}{a}${figures.repeat(30)}`);
  for (const beginning of [
    "\\begin{mycode}",
    "\\gls{",
    "\\ifthenelse{",
    "\\newcounter{a}\\stepcounter{a",
    "\\SI{1}{\\m",
  ]) {
    parser.parse(beginning.repeat(30_000));
  }
  const words = Array.from({ length: 20_000 }, (_, index) =>
    text("a", index % 2 ? { isBold: true } : undefined),
  );
  expect(fullLatexConverter.toLatex([line(words)], {})).toContain("\\textbf{a}");
  // Quadratic or worse, any of these takes minutes.
  expect(process.cpuUsage(start).user).toBeLessThan(20_000_000);
});
