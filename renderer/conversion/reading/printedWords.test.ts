import { beforeAll, expect, test, vi } from "vitest";
import { docCompositeDefinitions } from "../../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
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
    "talks",
    String.raw`\begin{frame}<1->[t]{Why}\begin{itemize}[<+->]\item<2-> \alert<3>{a}\pause\end{itemize}
\begin{block}{Note}b\end{block}\only<2>{c}\verb|\n<div>|\end{frame}\frame{\frametitle{More}d}`,
    String.raw`{\large \textbf{Why}}
\begin{itemize}
\item \textcolor[rgb]{1,0,0}{a}
\end{itemize}

\textbf{Note}

b

c{\fontfamily{pcr}\selectfont \textbackslash n<div>}

{\large \textbf{More}}

d`,
  ],
  [
    "sheets",
    String.raw`\begin{questions}\question[5] Solve \begin{parts}\part a\end{parts}\end{questions}`,
    String.raw`\begin{enumerate}
\item (5) Solve
\begin{enumerate}
\item a
\end{enumerate}
\end{enumerate}`,
  ],
  [
    "numbers with units",
    String.raw`\SI{12345.6e-3}{\kilo\gram\per\metre\squared}, \num{10000}, \ang{30}, \SI{3}{\uF}, \unit[5]{km}, $\qty(a)\xspace$`,
    String.raw`$12\, 345.6\times 10^{-3} \, \mathrm{kg} \, \mathrm{m}^{-2}$, 10\,000, $30^{\circ }$, $3\, \mathrm{\mu F}$, $5\, \mathrm{km}$, $\left( a\right)$`,
  ],
  [
    "numbers that the text counts, also those further on",
    String.raw`\newcounter{task}\newcommand{\task}[1][]{\refstepcounter{task}\par\textbf{\thetask)\ifx\relax#1\relax\else\ #1\fi}}
\renewcommand{\thetask}{\Roman{task}}
\begin{document}See \ref{second}. \task a \task[Sums]\label{second} b\end{document}`,
    String.raw`See II.

\textbf{I)} a

\textbf{II) Sums} b`,
  ],
  [
    "numbers that begin anew with each section, and labels behind them",
    String.raw`\newcounter{task}[section]
\begin{document}\section{A}\refstepcounter{task}\thetask\label{one}, \refstepcounter{task}\thetask
\section{B}\refstepcounter{task}\thetask, \alph{task}, \ref{one}
\subsubsection{C}\label{c}d\end{document}`,
    "\\section{A}\n\n1, 2\n\\section{B}\n\n1, a, 1\n\\subsubsection{C}\n\nd",
  ],
  [
    "abbreviations, with their long form the first time",
    String.raw`\newacronym{cpu}{CPU}{processor}\newcommand{\of}{of a \gls{cpu}}
\begin{document}\gls{cpu}, \gls{cpu}, \gls{gpu}\end{document}`,
    String.raw`processor (CPU), CPU, \gls{gpu}`,
  ],
  [
    "definitions that ask what is given",
    String.raw`\NewDocumentCommand{\by}{s O{1} m}{#3/#2\IfBooleanTF{#1}{!}{}}
\newcommand{\of}[1]{\ifthenelse{\equal{#1}{}}{none}{#1}}\by{a} \by*[2]{b} \of{} \of{c}`,
    "a/1 b/2! none c",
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
    "headings without a number beside others with one",
    "\\section*{A}\\section{B}",
    "\\textbf{{\\large A}}\n\\section{B}",
  ],
  [
    "the first page of a paper, with its authors' places and notes",
    String.raw`\documentclass{elsarticle}\begin{document}\begin{frontmatter}\title{T}
\author[bonn]{Ann\corref{c}}\ead{ann@example.org}
\author[lund,bonn]{Bob}
\cortext[c]{Asks for letters}
\affiliation[bonn]{organization={Institute}, city={Bonn}, state={}}
\affiliation[lund]{organization={Centre}}
\begin{keyword} one \sep two \MSC[2020] 65M08\end{keyword}
\end{frontmatter}\end{document}`,
    String.raw`\begin{center}
{\LARGE T}

Ann\textsuperscript{a,}\footnote{Asks for letters}, Bob\textsuperscript{b,a}

\textsuperscript{a}Institute, Bonn

\textsuperscript{b}Centre

ann@example.org
\end{center}
\textbf{Keywords:} one, two

\textbf{MSC:} 65M08`,
  ],
  [
    "authors and places whose commands have a star",
    String.raw`\documentclass{sn-jnl}\begin{document}\title{T}\author*[1]{\fnm{Ann} \sur{Bee}}
\affil*[1]{\orgname{Centre}}\abstract{A.}\maketitle B\end{document}`,
    String.raw`\begin{center}
{\LARGE T}

Ann Bee\textsuperscript{1}

\textsuperscript{1}Centre

\textbf{Abstract}
\end{center}
\begin{quote}
A.
\end{quote}
B`,
  ],
])("words in place of commands: %s", (_, source, expected) => {
  expect(write(source)).toBe(expected);
});

test("theorems are counted as the text says, but not in a document that has some", () => {
  const source = String.raw`\theoremstyle{definition}\newtheorem{defn}{Definition}[section]
\theoremstyle{plain}\newtheorem{satz}[defn]{Theorem}\newtheorem*{fact}{Fact}
\begin{satz}a\end{satz}\begin{fact}b\end{fact}`;
  expect(write(source).split("\n\n")[0]).toBe(String.raw`\theoremstyle{definition}
\newtheorem{definition}{Definition}[section]
\theoremstyle{plain}
\newtheorem{theorem}[definition]{Theorem}
\newtheorem*{fact}{Fact}`);
  const { theoremInfo } = parser.parseWithReport(source, "Expression", { hasTheorems: true });
  const theorem = theoremInfo?.theorems?.find(({ key }) => key === "theorem");
  expect(theorem).toEqual({ key: "theorem", env: "theorem", name: "Theorem" });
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
