import { beforeAll, expect, test, vi } from "vitest";
import { docCompositeDefinitions } from "../../../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../../../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../../../symbols/symbolRegistry.ts";
import type { ConvertOptions } from "../../../symbols/types.ts";
import { fullLatexConverter } from "../../writing/FullLatexConverter.ts";
import { LatexParser } from "../LatexParser.ts";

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
    "numbers in a figure without a picture, which is read only once",
    String.raw`\newcounter{a}\newcommand{\n}{\refstepcounter{a}\thea}
\begin{document}\begin{figure}\n\end{figure}\n\end{document}`,
    "1\n\n2",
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
  [
    "definitions that compare signs",
    String.raw`\newcommand{\x}[2][]{\ifx\empty#1\empty\else#1: \fi#2}\begin{document}\x{a}, \x[b]{c}\end{document}`,
    "a, b: c",
  ],
  [
    "letters",
    String.raw`\address{Here}\signature{Me}
\begin{document}\begin{letter}{You}\opening{Dear,}a\closing{Yours,}\end{letter}\end{document}`,
    "\\begin{flushright}\nHere\n\\end{flushright}\nYou\n\nDear,\n\na\n\nYours,\n\nMe",
  ],
])("what classes and packages print: %s", (_, source, expected) => {
  expect(write(source)).toBe(expected);
});
