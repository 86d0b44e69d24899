import { beforeAll, expect, test, vi } from "vitest";
import { docCompositeDefinitions } from "../../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { ConvertOptions } from "../../symbols/types.ts";
import { fullLatexConverter } from "../writing/FullLatexConverter.ts";
import { LatexParser } from "./LatexParser.ts";

vi.spyOn(console, "warn").mockImplementation(() => undefined);
beforeAll(() => symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]));

const parser = new LatexParser();
const write = (latex: string): string => {
  const { lines, theoremInfo } = parser.parseWithReport(latex, "Expression");
  return fullLatexConverter.toLatex(lines, { theoremInfo } as ConvertOptions).trim();
};

test.each([
  [
    "numbers with units",
    String.raw`\SI{12345.6e-3}{\kilo\gram\per\metre\squared}, \num{10000}, \ang{30}, \SI{3}{\uF}, \unit[5]{km}, $\qty(a)\xspace$`,
    String.raw`$12\, 345.6\times 10^{-3} \, \mathrm{kg} \, \mathrm{m}^{-2}$, 10\,000, $30^{\circ }$, $3\, \mathrm{\text{\textmu} F}$, $5\, \mathrm{km}$, $\left(a\right)$`,
  ],
  [
    "a formula without its signs",
    String.raw`\frac{a}{b} + x_1 \text{ if so}`,
    String.raw`$\frac{a}{b} +x_{1}\text{ if so}$`,
  ],
  [
    "definitions that the text changes on its way",
    String.raw`\newcommand{\who}{Ann}\begin{document}\who, \renewcommand{\who}{Bob}\who, \def\who{Carl}\who, \renewcommand{\who}{D}[1]\end{document}`,
    "Ann, Bob, Carl, [1]",
  ],
  [
    "names of commands that end before a letter",
    String.raw`\newcommand{\who}{Ann}\newcommand{\of}{\lstinline[a=b]}
\begin{document}\noindent\who\label{a} and \of|%\who| b\end{document}`,
    "Ann and {\\fontfamily{pcr}\\selectfont \\%\\textbackslash who} b",
  ],
  [
    "headings without a number beside others with one",
    "\\section*{A}\\section{B}",
    "\\textbf{{\\large A}}\n\\section{B}",
  ],
])("words in place of commands: %s", (_, source, expected) => {
  expect(write(source)).toBe(expected);
});

test("theorems are counted as the text says, but for those that the document has", () => {
  const source = String.raw`\theoremstyle{definition}\newtheorem{defn}{Definition}[section]
\theoremstyle{plain}\newtheorem{satz}[defn]{Theorem}\newtheorem*{fact}{Fact}
\begin{satz}a\end{satz}\begin{fact}b\end{fact}`;
  expect(write(source).split("\n\n")[0]).toBe(String.raw`\theoremstyle{definition}
\newtheorem{definition}{Definition}[section]
\theoremstyle{plain}
\newtheorem{theorem}[definition]{Theorem}
\newtheorem*{fact}{Fact}`);
  const usesTheorem = (key: string) => key === "theorem";
  const read = (text: string) => parser.parseWithReport(text, "Expression", { usesTheorem });
  const [theorem] = read(source).theoremInfo?.theorems ?? [];
  expect(theorem).toEqual({ key: "theorem", env: "theorem", name: "Theorem" });
  // The first lemma may be written later.
  const declared = read("\\newtheorem{lemma}{Lemma}[section] Hello").theoremInfo?.theorems;
  expect(declared?.[1]).toMatchObject({ key: "lemma", numeringType: "section" });
});

test("theorems without a number stay so beside others of their name", () => {
  const source = String.raw`\newtheorem{theorem}{Theorem}
\newtheorem*{theorem*}{Theorem}
\newtheorem*{claim*}{Claim}


\begin{theorem}
a
\end{theorem}
\begin{theorem*}
b
\end{theorem*}
\begin{claim*}
c
\end{claim*}`;
  expect(write(source)).toBe(source);
});

test.each([
  [String.raw`\numberwithin{equation}{subsection}`, "section2"],
  [String.raw`\renewcommand{\theequation}{\thesection.\arabic{equation}}`, "section1"],
  [String.raw`\appendix\renewcommand{\theequation}{\thesection.\arabic{equation}}`, undefined],
])("equations are counted as a text says: %s", (said, numbering) => {
  const { equationNumbering } = parser.parseWithReport(`\\section{A}${said} a`, "Expression");
  expect(equationNumbering).toBe(numbering);
});

test("a theorem has the text's own word, but not in a document that has another one", () => {
  const source = String.raw`\newtheorem{theorem}{Satz}\begin{theorem}a\end{theorem}`;
  const read = (isUsed: boolean) => {
    const surroundings = { usesTheorem: () => isUsed };
    const { lines, theoremInfo } = parser.parseWithReport(source, "Expression", surroundings);
    const [block] = lines.flatMap(({ blocks }) => blocks);
    const theoremKey = block && "theoremKey" in block ? String(block.theoremKey) : undefined;
    return theoremRules.getTheorem(theoremKey, theoremInfo)?.name;
  };
  expect([read(false), read(true)]).toEqual(["Satz", "Theorem"]);
});

test("a figure whose plot was left out of the export keeps its caption and its number", () => {
  const plot = String.raw`\begin{adjustbox}{max width=\linewidth}
\fbox{1 plot is omitted from this export.}
\end{adjustbox}`;
  const caption = String.raw`\caption{Growth\label{a}}`;
  const { lines } = parser.parseWithReport(
    `\\begin{figure}[H]\n\\centering\n${plot}\n${caption}\n\\end{figure}\nSee \\ref{a}`,
    "Expression",
  );
  const [figure, text] = lines.map(({ blocks }) => blocks);
  expect(figure).toMatchObject([{ latex: plot, elements: { caption: {} } }]);
  expect(text?.[1]).toMatchObject({ text: "\\image-caption-ref", refTagId: figure?.[0]?.id });
});

test("a figure of several pictures is one, with their words in its caption", () => {
  const source = String.raw`Fig.~\ref{b} \begin{figure}[t]\centering % side by side
\begin{subfigure}{3cm}\includegraphics{one}\caption{First}\label{a}\end{subfigure}
\subfloat[Second\label{b}]{\includegraphics{two}}
\caption{Both.}\label{both}\end{figure}`;
  const { lines } = parser.parseWithReport(source, "Expression");
  const [text, figure] = lines;
  expect(text?.blocks[0]).toMatchObject({
    text: "\\image-caption-ref",
    refTagId: figure?.blocks[0]?.id,
  });
  expect(text?.blocks[1]?.text).toBe("b");
  const written = write(source);
  expect(written).toContain("\\caption{Both. (a) First (b) Second}");
  // Each letter stands below its picture, also after the way back.
  for (const latex of [written, write(written)]) {
    expect(latex).toContain("\\includegraphics{one}\\endgraf\\hfil (a)");
    expect(latex).toContain("\\includegraphics{two}\\\\(b)");
  }
  const withWords = String.raw`\begin{figure}{\bf Words}\includegraphics{a}\includegraphics{b}\end{figure}`;
  expect(write(withWords)).toContain("Words");
  const withSource = String.raw`\begin{figure}\includegraphics{a}\caption{A}\\{\small Source: B}\end{figure}`;
  expect(write(withSource)).toContain("\\caption{A Source: B}");
});
