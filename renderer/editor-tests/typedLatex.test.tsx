// What people from LaTeX type into a text, as fast as they can. It becomes what the import makes of it.
import { afterEach, describe, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { TypedLatexParser } from "../conversion/reading/TypedLatexParser.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { numberDocument } from "../model/numbering/documentNumbers.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { setModelNeighbours } from "../model/records/modelNeighbours.ts";
import "../ui/theme.css";
import {
  composite,
  line,
  mountEditor,
  mountLines,
  readText,
  typeWithoutPause,
  unmountEditor,
} from "./mountedEditor.tsx";

afterEach(unmountEditor);

const { raw } = String;
const names: Readonly<Record<string, string>> = {
  "⏎": "Enter",
  "⇥": "Tab",
  "←": "ArrowLeft",
  "→": "ArrowRight",
  "⌫": "Backspace",
};

setModelNeighbours({
  readFormula: (latex, isTyped) =>
    new TypedLatexParser().parse(latex, "MathExpression", { isTyped }),
  readTypedFormula: (text, isDisplayed) =>
    new TypedLatexParser().readTypedFormula(text, isDisplayed),
});

/** Lines are parted by "⏎", those of a list or a heading begin with its kind, or with "+" without a mark
 * of their own. */
async function typeText(keys: string): Promise<string> {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([...keys].map((key) => names[key] ?? key));
  await expect.poll(() => document.querySelector(".auto-complete-container")).toBeNull();
  await editor.rootBatchUpdater.waitFree();
  return editor
    .getModel()
    .lines.map((line) => {
      const { indentIndex, listType, listTypeSkip } = line.style ?? {};
      const kind = listTypeSkip ? "+" : listType;
      const mark = kind ? `${">".repeat(indentIndex ?? 0)}${kind}: ` : "";
      return mark + readText({ lines: [line] });
    })
    .join("⏎");
}

const rows = (table: string) =>
  table
    .trim()
    .split("\n")
    .map((row) => row.trim().split(/ {2,}/) as [keys: string, text: string]);

const check = async (keys: string, text: string) => expect(await typeText(keys)).toBe(text);

describe("what stands complete is read at once", () => {
  test.each(
    rows(raw`
      $\begin{pmatrix}A&B\\C&\R\end{pmatrix}$ x  \inline-math{\matrix{A}{B}{C}{ℝ}} x
      $\begin{pmatrix}x^10&e^-x\end{pmatrix}$ \(x^(a_12+1)y\) x  \inline-math{\matrix{x\power{10}}{e\power{-x}}} \math-container{x\power{(a\index{12}+1)}y} x
      $\begin{pmatrix}e^-x^2&e^-\lambda t&2^|A|&x^1{,}5&|x_1^-|&\mathrm{a}&e^-x\end{pmatrix}$ x  \inline-math{\matrix{e\power{-x\power{2}}}{e\power{-𝜆}t}{2\power{|A|}}{x\power{1,︀5}}{|x\power-index{1}{-}|}{a}{e\power{-x}}} x
      $\mathrm{s^-2K^-p}$ $\mathrm{OH^-(aq)}$ x  \inline-math{s\power{-2}K\power{-}p} \inline-math{OH\power{-}(aq)} x
      \[x_1=2\]⏎so                     \math-container{x\index{1}=2}⏎so
      so \emph{very }good  so very good
      see \(x_1\) and \emph{$y_1$ so} on  see \math-container{x\index{1}} and \math-container{y\index{1}} so on
      \section{On $x_1$}⏎so            section: On \math-container{x\index{1}}⏎so
      T⏎\begin{align*}a_1&=b\\c&=d\end{align*}⏎so  T⏎\align{a\index{1}}{=b}{c}{=d}⏎so
      \begin{itemize}\item a\item b\end{itemize}⏎so  unorder: a⏎unorder: b⏎so
      $\dot p$ $\not a$ $\partial d$ x  \inline-math{\dot{p}} \inline-math{\not{a}} \inline-math{∂d} x
      $\braket{a|b}$ $\pdv{f}{x}$ x    \inline-math{\left\anglea|b\right\angle} \inline-math{\frac{∂f}{∂x}} x
      $T^a{}_b$ $={T^a}_b$ $={0,1}^n$ x  \inline-math{T\power{a}\index{b}} \inline-math{=T\power{a}\index{b}} \inline-math{={0,1}\power{n}} x
      $X\perp\!\!\!\perp Y$ so           \inline-math{X⫫Y} so
      $\bf v$ is $a\over b$ so          \inline-math{v} is \inline-math{\frac{a}{b}} so
      $x={n\choose k}+\sqrt[3$ so        \inline-math{x=\binom{n}{k}+\sqrt[3} so
      $2{\bf Q}$ $2{1+{a\over b}\choose k}!$ $2{\alpha}$ so  \inline-math{2Q} \inline-math{2\binom{1+\frac{a}{b}}{k}!} \inline-math{2{𝛼}} so
      $\frac{1\!}{x}$ and $\sqrt{a\!}$ so  \inline-math{\frac{1}{x}} and \inline-math{\sqrt{a}} so
      $x\text{ for $n_1$ or $m$}$ so    \inline-math{x\text{ for }n\index{1}\text{ or }m} so
      $\frac{\text{$\sum_i$ so}}{\text{\$1}}$ on  \inline-math{\frac{\sum{}{i}\text{ so}}{\text{\$1}}} on
      $\text{if $⌫x$a$⌫⌫y$ so}$ on      \inline-math{\text{if x}y\text{ so}} on
      $x_{\text{US$}}=\text{$5 per $}+\text{($m or $bn)}$ so  \inline-math{x\index{\text{US$}}=\text{$5 per $}+\text{($m or $bn)}} so
      $\text{a if $x^10>\mu^-2$ so}$ on  \inline-math{\text{a if }x\power{10}>𝜇\power{-2}\text{ so}} on
      $a \text{ } b$ $x=\frc←a{1}{2}+y$ and \alha←←p, so  \inline-math{a \text{ }b} \inline-math{x=\frac{1}{2}+y} and 𝛼, so
      $5\text⏎ kN$ or $x\text⏎US$ 5      \inline-math{5\text{ kN}} or \inline-math{x\text{US$ 5}}
      $V_\text⏎RMS$, $x_\text⏎phase 2$ so  \inline-math{V\index{\text{RMS}}}, \inline-math{x\index{\text{phase 2}}} so
      $x_1 \text{ if }y \text{ or }z$ so  \inline-math{x\index{1} \text{if }y \text{or }z} so
      $$x\text{ if $0\le x<1$}$$so      \math-container{x\text{ if }0≤x<1}⏎so
      $$f=\begin{cases}1&\text{if $x>0$,}\\0&\text{else}\end{cases}$$ on  \math-container{f=\cases{1}{\text{if }x>0\text{,}}{0}{\text{else}}}⏎on
      b \eps⏎We show⏎it                b \eps⏎We show⏎it
      so $$x^2=1$$ more                so ⏎\math-container{x\power{2}=1}⏎more
      $$\operatorname*{Res}_{z=0}f$$    \math-container{\underset{z=0}{\operatorname{Res}}f}⏎
      $$\mathop{\mathrm{colim}}_i A$$   \math-container{\underset{i}{\operatorname{colim}}A}⏎
    `),
  )("%s", check);
});

test("braces that hold no argument are signs, and stay when the formula ends", () =>
  check(
    raw`$5{3-[2(x+1)]}$ $\ln{x+1}$ $A\ne{0,1}$ $$3{x-1}$$`,
    raw`\inline-math{5{3-[2(x+1)]}} \inline-math{\ln{x+1}} \inline-math{A≠{0,1}} ⏎\math-container{3{x-1}}⏎`,
  ));

test("Enter leads out of a limit, but gives it another line in braces", () =>
  check(raw`$$\sum_i⏎a+\sum_{i⏎j}b$$`, "\\math-container{\\sum{}{i}a+\\sum{}{i\nj}b}⏎"));

test("who undoes a formula among the words of another one goes on with the words", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([..."$x\\text{in $m/A$"]);
  await editor.rootBatchUpdater.waitFree();
  await userEvent.keyboard("{Control>}z{/Control}");
  await typeWithoutPause([..." so}$ on"]);
  await editor.rootBatchUpdater.waitFree();
  expect(readText(editor.getModel())).toBe("\\inline-math{x\\text{in $m/A$ so}} on");
});

describe("a word goes on behind the letters and spaces that have commands in it", () => {
  test.each(
    rows(raw`
      caf\'e au lait.⏎Th\'e⏎so            café au lait.⏎Thé⏎so
      \'Etale, na\"{\i}ve, na\"\i ve, ni\~no so  Étale, naïve, naïve, niño so
      Fran\c{c}ois, Fran\c cois, Erd\H os so  François, François, Erdős so
      Gr\"o\ss e, Gr{\"o}{\ss}e, c\oe{}ur so  Größe, Größe, cœur so
      d.\;h. 5\%⏎Donau\-dampf so       d. h. 5%⏎Donaudampf so
      Prof.\ Ems, 5 \AA so             Prof. Ems, 5 Å so
      a {\em b $x_1$ {c}} d {\bf e}, so   a b \math-container{x\index{1}} c d e, so
    `),
  )("%s", check);
});

describe("signs that LaTeX has for itself stay among words, and part cells behind a command", () => {
  test.each(
    rows(raw`
      \alpha% of \emph{5% of} it, so    𝛼% of 5% of it, so
      So \sigma_1=5% of it, so          So \math-container{𝜎\index{1}=5%} of it, so
      $\text{if $x=5%$ so}$ on          \inline-math{\text{if }x=5%\text{ so}} on
      \url{http://a.b/c%20d} so         http://a.b/c%20d so
      \sigma_1 & b, \beta& c, so        \math-container{𝜎\index{1}} & b, 𝛽& c, so
      \begin{tabular}{cc}⏎\sigma_1 & \beta\\\frac{1}{2}\\ c & 5%  \latex-table{\math-container{𝜎\index{1}}}{𝛽}{\math-container{\frac{1}{2}}}{}{c}{5%}
      $|x^2|->0$ $x|->y$ so            \inline-math{|x\power{2}|\rightarrow0} \inline-math{x↦y} so
    `),
  )("%s", check);
});

describe("the backslash is a sign among words, too", () => {
  test.each(
    rows(raw`
      Save it to C:\⏎so              Save it to C:\⏎so
      $x$:\equation⏎1                  \inline-math{x}:⏎\math-container{1}⏎
      C:\d⏎C:\data⏎C:\i or D:\2024\05\⏎so  C:\d⏎C:\data⏎C:\i or D:\2024\05\⏎so
      The "\" and A \ B be so⏎on     The "\" and A \ B be so⏎on
      a\-⏎\w+\@\w+\.com so           a\-⏎\w+\@\w+\.com so
      h\v lines of en \o er, J\o rgen so  h\v lines of en ø er, Jørgen so
      $={\i, \o}$ so                  \inline-math{={ı,ø}} so
    `),
  )("%s", check);
});

describe("words end a formula without its signs, and a line ends with Enter", () => {
  test.each(
    rows(raw`
      half \frac{1}{2} of it⏎so         half \math-container{\frac{1}{2}} of it⏎so
      \lim_{n\to\infty}a_n=a, so⏎b      \math-container{\lim{}{n\rightarrow∞}a\index{n}=a}, so⏎b
      let x\in\R be⏎so                  let x∈\math-container{R} be⏎so
      \int_0^1 x_1 dx is⏎so             \math-container{\int{1}{0}x\index{1}dx} is⏎so
      \mathcal{F} is⏎so                 \math-container{F} is⏎so
      the norm \|x\| is⏎so               the norm ‖x‖ is⏎so
      avec \alpha_1 à b⏎so              avec \math-container{𝛼\index{1}} à b⏎so
      half \frac{1}{2}.⏎so              half \math-container{\frac{1}{2}}.⏎so
      \max(x_1, x_2)=1⏎so               \math-container{\max(x\index{1},x\index{2})=1}so
      So \int_V f dV = 0⏎ is           So \math-container{\int{}{V}fdV=0} is
      So \lambda_1 = hc / E⏎ is        So \math-container{𝜆\index{1}=hc/E} is
      So \sum_i x_i + ab is true       So \math-container{\sum{}{i}x\index{i}+ab} is true
      So \sum_k a_k \cos kx holds,     So \math-container{\sum{}{k}a\index{k}\coskx} holds,
      So \lambda_1 = 500 nm is so      So \math-container{𝜆\index{1}=500} nm is so
      So \ell^2-norm of it             So \math-container{ℓ\power{2}}-norm of it
      So \alpha_1 (see below) be       So \math-container{𝛼\index{1}} (see below) be
      So \varepsilon_0's value         So \math-container{𝜀\index{0}}'s value
      So \sum_i x_i - see below        So \math-container{\sum{}{i}x\index{i}} - see below
      So \rho_w gV is the, \rho_1 kW so    So \math-container{𝜌\index{w}gV} is the, \math-container{𝜌\index{1}} kW so
      So \alpha_1 DNA, GDP and so      So \math-container{𝛼\index{1}} DNA, GDP and so
      So \alpha_1 ms⏎b                 So \math-container{𝛼\index{1}} ms⏎b
      So \rho_1 gh = EI, RC so         So \math-container{𝜌\index{1}gh=EI}, RC so
      So \int_0^1 xdx is so            So \math-container{\int{1}{0}xdx} is so
      So \frac{1}{2} gt⏎b              So \math-container{\frac{1}{2}} gt⏎b
      a \sqrt{} is here⏎b              a \math-container{\sqrt{b}} is here
      a \plus minus 3 \at most 4       a ± 3 ≤ 4
      Name\\⏎Street\\⏎Town             Name⏎Street⏎Town
      Name\\[5pt]⏎Town                 Name\\[5pt]⏎Town
      Name \bigskip⏎Street \par So⏎b   Name ⏎Street So⏎b
      a \emph{b}⏎c \cite{d}⏎\ref{e}⏎f  a b⏎c \cite{d}⏎\ref{e}f
      a \(x\)⏎b (\ref{c})⏎d            a \math-container{x}⏎b (\ref{c})⏎d
      \begin{figure}⏎b⏎\caption{c}⏎\end{figure}⏎d  b⏎\caption{c}⏎d
      a \frac{1}{}⏎b                   a \math-container{\frac{1}{b}}
      \n⏎x                             order: x
    `),
  )("%s", check);
});

describe("what LaTeX says about its neighbours", () => {
  test.each(
    rows(raw`
      $$x\label{e}$$ by~(\ref{e}) so   \math-container{x}⏎by \tag-ref so
      \begin{lemma}\label{a}⏎b⏎\end{lemma}⏎By Lemma~\ref{a} so  \theorem{b}⏎By \theorem-ref so
      \begin{lemma}\label{a}⏎b⏎\end{lemma}⏎By Lemma~\ref{a}\emph{b}, Lem.~\ref{a} so \ref{a}\\⏎c  \theorem{b}⏎By \theorem-refb, \theorem-ref so \theorem-ref⏎c
      \section{A}\label{a}⏎\ref{a}--\ref{a}, (\ref{a})--(\ref{a})---\ref{a} so  section: A⏎\section-ref–\section-ref, (\section-ref)–(\section-ref)—\section-ref so
      \section{A}\label{a}⏎See \S\ref{a}. Then \ldots\ so  section: A⏎See §\section-ref. Then … so
      \section{A}⏎\label{a}⏎In Section \ref{a} so  section: A⏎In \section-ref so
      \section{A}\label{a}⏎b \label{b} \ref{a} so  section: A⏎b \section-ref so
      \section{A}⏎\exercise⏎b\label{p} Problem \ref{p} so  section: A⏎\exercise{b Problem \theorem-ref so}{}{}⏎
      $x\in\mathbb R^n$ $\displaystyle\frac ab$ so  \inline-math{x∈ℝ\power{n}} \inline-math{\frac{a}{b}} so
      see \ref{a} so                  see \ref{a} so
      \section*{A}⏎b                   A⏎b
      \section*⏎A, b⏎c                 A, b⏎c
      \ref{t} so⏎\begin{table}⏎\caption{A}⏎\label{t}⏎\begin{tabular}⏎b⏎\end{tabular}⏎\end{table}⏎\ref{t} so  \table-caption-ref so⏎\latex-table{b}{}{A}⏎\table-caption-ref so
      \begin{tabular}⏎b⏎\end{tabular}⏎\caption{A}⏎\label{t}⏎\ref{t} so  \latex-table{b}{}{A}⏎\table-caption-ref so
      \begin{figure}⏎\centering⏎\includegraphics[width=5cm]{a.png}⏎\caption{A}⏎\label{f}⏎\end{figure}⏎\ref{f} so  \image-container{A}⏎\image-caption-ref so
      \chapter{A}⏎\section{B}⏎\subsection{C}⏎so  section: A⏎>section: B⏎>>section: C⏎so
      \begin{thebibliography}{9}⏎\bibitem{a} A.⏎⏎⏎ \bibitem{b} B.⏎\end{thebibliography}⏎so  References⏎\bibliography⏎so
      \author{Anna Weiss}⏎so           Anna Weiss⏎so
      \noindent So \label{a} it       So it
      \newcommand{\a}{b}⏎so           \newcommand{\a}{b}⏎so
      \begin{itemize}⏎\item\emph{a} b⏎\end{itemize}⏎so  unorder: a b⏎so
      By \ref{a}--\ref{b} so⏎\section{A}\label{a}⏎\section{B}\label{b}⏎so  By \section-ref–\section-ref so⏎section: A⏎section: B⏎so
      By (\ref{e}), \ref{a} and Lemma~\ref{b} so⏎$$x\label{e}$$⏎\begin{lemma}\label{b}⏎c  By \tag-ref, \ref{a} and \theorem-ref so⏎\math-container{x}⏎\theorem{c}⏎
      In Section \ref{a}⏎\section{A}\label{a}⏎so  In \section-ref⏎section: A⏎so
      \emph{as (Lemma~\ref{a})}\footnote{By \ref{a}} so⏎\begin{lemma}\label{a}⏎b  as (\theorem-ref)\footnote so⏎\theorem{b}⏎
      \section{On \ref{a}}⏎so⏎\begin{lemma}\label{a}⏎b  section: On \theorem-ref⏎so⏎\theorem{b}⏎
      \cite{a}, \cite{b} so⏎\begin{thebibliography}{9}⏎\bibitem{a} A. B, $x$.⏎\bibitem{b} C.⏎\end{thebibliography}⏎\cite{b} so  \cite, \cite so⏎References⏎\bibliography⏎\cite so
      \begin{lemma}\label{a}⏎\begin{enumerate}⏎\item\label{b} c⏎\end{enumerate}⏎\end{lemma}⏎\ref{a} \ref{b} so  \theorem{\label{b} c}⏎\theorem-ref \ref{b} so
    `),
  )("%s", check);
});

test("a typed table has the rules that are typed", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  const keys = raw`\begin{tabular}{cc}⏎\hline⏎a & b \\ \midrule⏎c & d \\⏎e & f \\⏎\hline\hline⏎\end{tabular}⏎so`;
  await typeWithoutPause([...keys].map((key) => names[key] ?? key));
  const getTable = () => editor.getModel().lines[0]?.blocks[0];
  await expect.poll(getTable).toMatchObject({
    row: 3,
    hLines: [{ nOfLines: 1 }, { nOfLines: 1, booktabRule: true }, null, { nOfLines: 2 }],
  });
});

test("all citations that have waited show their numbers", async () => {
  await typeText(
    raw`\cite[p. 3]{a}, \cite{a} and \cite{b} so⏎\begin{thebibliography}{9}⏎\bibitem{a} A.⏎\bibitem{b} B.⏎`,
  );
  const citations = () =>
    Array.from(document.querySelectorAll(".bib-cite"), ({ textContent }) => textContent);
  await expect.poll(citations).toEqual(["[1]", "[1]", "[2]"]);
});

describe("an environment over several lines is a block, or lines, up to its end", () => {
  test.each(
    rows(raw`
      T⏎\begin{align}⏎x &= 1 \\⏎y &\leq 2⏎\end{align}⏎so  T⏎\align{x}{=1}{y}{≤2}⏎so
      T⏎\begin{eqnarray}⏎a &=& b \\⏎&\le& c⏎\end{eqnarray}⏎so  T⏎\align{a}{=b}{}{≤c}⏎so
      T⏎\begin{align*}⏎a=b\\c&:=d\end{align*}⏎so  T⏎\align{a=b}{}{c}{:=d}⏎so
      $x=\begin{cases}⏎a & b \\⏎c & d \\⏎\end{cases}+1$ so  \inline-math{x=\cases{a}{b}{c}{d}+1} so
      \begin{tabular}{cc}⏎a & b \\⏎c & d⏎\end{tabular}⏎so  \latex-table{a}{b}{c}{d}⏎so
      T⏎\[⏎a⏎\]⏎so                     T⏎\math-container{a}⏎so
      T \[a⏎\] so                      T ⏎\math-container{a}⏎so
      \begin{tabular}⏎a & b & c⏎\end{tabular}⏎so  \latex-table{a}{b}{c}⏎so
      \begin{lemma}[L]⏎a⏎\begin{equation}⏎b⏎\end{equation}⏎c⏎\end{lemma}⏎so  \theorem{(L) a⏎\math-container{b}⏎c}⏎so
      \begin{equation}⏎a←→\begin{equation}⏎b\end{equation}⏎so  \math-container{a}⏎\math-container{b}⏎so
      \begin{lemma}⏎a⏎⏎b⏎\end{lemma}⏎so   \theorem{a⏎⏎b}⏎so
      \begin{lemma}⏎a⏎\begin{lemma}⏎b⏎\end{lemma}⏎c⏎\end{lemma}⏎so  \theorem{a⏎\theorem{b}⏎c}⏎so
      \begin{lemma}\begin{align}⏎a&=b⏎\end{align}⏎c⏎\end{lemma}⏎so  \theorem{\align{a}{=b}⏎c}⏎so
      \[x=\begin{pmatrix}⏎a&b⏎\end{pmatrix}\]⏎so  \math-container{x=\matrix{a}{b}}⏎so
      \[\begin{tikzcd}⏎A\arrow[r]&B⏎\end{tikzcd}\]⏎so  \diagram{A}{B}⏎so
      \begin{foo}⏎a⏎\end{foo}⏎so        \begin{foo}⏎a⏎\end{foo}⏎so
      $$\begin{CD}⏎A⏎\end{CD}$$⏎so      \math-container{\begin{CD}A\end{CD}}⏎so
      \begin{verbatim}⏎a_b⏎\end{verbatim}⏎so  \code-section{a_b}⏎so
      \begin{lemma}⏎a $$b$$ c⏎\equation⏎d\end{equation}⏎e⏎\end{lemma}⏎so  \theorem{a ⏎\math-container{b}⏎c⏎\math-container{d}⏎e}⏎so
      \begin{itemize}⏎\item a⏎\begin{enumerate}⏎\item b⏎\end{enumerate}⏎\item c⏎\end{itemize}⏎so  unorder: a⏎>order: b⏎unorder: c⏎so
      \begin{enumerate}⏎\item a⏎$$b$$⏎\item c⏎\[d\]⏎e⏎\item[(f)] g⏎\end{enumerate}⏎so  order: a⏎+: \math-container{b}⏎order: c⏎+: \math-container{d}⏎+: e⏎+: (f) g⏎so
      \begin{enumerate}⏎a⏎$$b$$⏎c⏎\end{enumerate}⏎so  order: a⏎order: \math-container{b}⏎+: c⏎so
      \begin{lemma}[L]\label{a}⏎b⏎\end{lemma}⏎so  \theorem{(L) b}⏎so
      \begin{proof}⏎So:⏎\begin{enumerate}⏎a⏎⏎b⏎\end{proof}⏎so  Proof. So:⏎order: a⏎b\qed⏎so
      \begin{proof}⏎a⏎⏎b\end{proof}⏎so    Proof. a⏎⏎b\qed⏎so
      \begin{proof}⏎a⏎\section{H}⏎so       Proof. a\qed⏎section: H⏎so
      \begin{proof}⏎a⏎\begin{lemma}⏎b⏎\end{lemma}⏎c⏎\end{proof}⏎so  Proof. a⏎\theorem{b}⏎c\qed⏎so
      \begin{proof}⏎a\end{proof}⏎c←←⏎⏎b  Proof. a\qed⏎b⏎c
      \begin{proof}⏎So⏎\[⏎a⏎\]⏎b⏎\end{proof}⏎so  Proof. So⏎\math-container{a}⏎b\qed⏎so
      \begin{proof}⏎So⏎\[a\]⏎\end{proof}⏎so  Proof. So⏎\math-container{a}⏎\qed⏎so
      \begin{enumerate}⏎ \item a⏎⏎ \item b⏎⏎⏎ \item c⏎⏎\end{enumerate}⏎so  order: a⏎order: b⏎order: c⏎so
      \begin{enumerate}⏎ \item a⏎ \begin{itemize}⏎ \item b⏎⏎ \item c⏎ \end{itemize}⏎ \item d⏎\end{enumerate}⏎so  order: a⏎>unorder: b⏎>unorder: c⏎order: d⏎so
      \section{S}⏎←←\begin{itemize}⏎\item a⏎\end{itemize}⏎b  unorder: a⏎b⏎section: S⏎
      \section{S}⏎←←\begin{quote}⏎a⏎\end{quote}⏎b  a⏎b⏎section: S⏎
      \section{S}⏎←←\begin{proof}⏎a⏎\end{proof}⏎b  Proof. a\qed⏎b⏎section: S⏎
      \section{S}⏎←\proof⏎a             section: S⏎Proof. a\qed⏎
      \begin{itemize}⏎\item a⏎⏎b⏎c        unorder: a⏎b⏎c
      \begin{enumerate}⏎\item a⏎⏎b⏎\item c  order: a⏎b⏎order: c
      \begin{enumerate}⏎\item a⏎⏎\section{S}⏎\item b  order: a⏎section: S⏎unorder: b
      \begin{itemize}⏎\item a⏎\begin{enumerate}⏎\item b⏎⏎⏎c⏎- d⏎\item e  unorder: a⏎>order: b⏎c⏎unorder: d⏎unorder: e
      \begin{enumerate}⏎\item a⏎⇥b⏎\item c⏎⏎\item d⏎⇥\item e⏎\end{enumerate}⏎so  order: a⏎>order: b⏎>order: c⏎order: d⏎>order: e⏎so
      \begin{proof}⏎ So:⏎ \begin{enumerate}⏎ \item a⏎⏎ \item b⏎ \end{enumerate}⏎\end{proof}⏎so  Proof. So:⏎order: a⏎order: b\qed⏎so
      \begin{lemma}[L]⏎ \label{a}⏎ b⏎ \begin{equation}⏎⇥c⏎ \end{equation}⏎ d⏎\end{lemma}⏎so  \theorem{(L) b⏎\math-container{c}⏎d}⏎so
      \begin{table}⏎ \centering⏎ \begin{tabular}{cc}⏎ \hline⏎ a & b \\⏎ c & d⏎ \end{tabular}⏎\end{table}⏎so  \latex-table{a}{b}{c}{d}⏎so
      \begin{verbatim}⏎ a⏎\end{verbatim}⏎so  \code-section{ a}⏎so
    `),
  )("%s", async (keys, text) => {
    expect((await typeText(keys)).replaceAll("\n", "⏎")).toBe(text);
  });

  test.each(
    rows(raw`
      Text\section⏎Head                Text⏎section: Head
      Text\enumerate⏎a⏎b               Text⏎order: a⏎order: b
      \secti⏎Head                      section: Head
      Draw it.\hfill⏎(2 P)             Draw it. (2 P)
      \theorem⏎a⏎\section⏎Head⏎b      \theorem{a}⏎section: Head⏎b
      $\pmatrix⏎a&b\\c\&d$ so          \inline-math{\matrix{a}{b}{c&d}{}} so
      T\align⏎a=b⏎=c\\\le d&&x         T⏎\align{a}{=b}{}{}{}{=c}{}{}{}{≤d}{}{x}⏎
      T\align⏎X=Y&=Z\\\Rightarrow P(X=1)=2   T⏎\align{X=Y}{=Z}{⇒P(X=1)}{=2}⏎
      T\align⏎a\iff b\\\iff c          T⏎\align{a}{⟺b}{}{⟺c}⏎
      T\begin{align}⏎a&=b\\c&=d⌫⌫⌫⌫⌫⌫+1  T⏎\align{a}{=b+1}⏎
      T\begin{align}⏎a&=b&&⌫⌫+1       T⏎\align{a}{=b+1}⏎
      so $\farc{a}⌫⌫⌫⌫⌫⌫rac{a}{b}$ on  so \inline-math{\frac{a}{b}} on
      $\alhpa+⌫⌫⌫⌫pha+1$ so           \inline-math{𝛼+1} so
      $\alhpa+⌫⌫⌫⌫pha \xyz+⌫+$ so     \inline-math{𝛼\xyz+} so
      $\alhpa+⌫⌫⌫⌫pha\beta$ so        \inline-math{𝛼𝛽} so
      $\epsiln>0←←←o                  \inline-math{𝜖>0}
      $\fra{1}{2}←←←←←←c              \inline-math{\frac{1}{2}}
      so on←←\emph{a}⏎b               so abon
      so on←←\ref{a}⏎b                so \ref{a}bon
      C:\temp\old→.                    C:\temp\old.
    `),
  )("by other ways: %s", check);

  test.each(
    rows(raw`
      T\align⏎a=b=c←←\\&               T⏎\align{a}{=b}{}{=c}⏎
      $\cases⏎ab&c←←←\\                \inline-math{\cases{a}{}{b}{c}}
      $\pmatrix⏎ab←&                   \inline-math{\matrix{a}{b}{}{}}
      $\pmatrix⏎ab←⏎c                  \inline-math{\matrix{ab}{}{c}{}}
      T\align⏎a⇥\\c                    T⏎\align{a}{=}{c}{}⏎
    `),
  )("what stands behind the caret goes along, but with Enter: %s", check);
});

test("a modulus goes into its bracket, and the formula ends behind that", async () => {
  expect(await typeText(raw`$a\pmod⏎7$ so`)).toMatch(/^\\inline-math\{a\s*\(\\mod\s*7\)\} so$/);
});

async function paste(editor: MathEditor, text: string): Promise<void> {
  await editor.rootBatchUpdater.waitFree();
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", text);
  const options = { clipboardData, bubbles: true, cancelable: true };
  document.activeElement?.dispatchEvent(new ClipboardEvent("paste", options));
}

test("pasted rows go on in the cells of an environment", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([..."\\begin{align}", "Enter", ..."a&="]);
  await paste(editor, raw`b \\ c &= \frac{1}{2}`);
  await expect
    .poll(() => readText(editor.getModel()))
    .toMatch(/^\\align\{a\}\{=b\}\{c\}\{=\\frac\{1\}\{2\}\}/);
});

test.each([
  ["behind the caret", "{End}{ArrowLeft}", raw`+x \\ y&=z`, raw`\align{a}{=+x}{y}{=zb}{c}{=d}`],
  [
    "above their row",
    "{Home}{ArrowLeft}{Home}",
    raw`x&=1 \\ y&=z\\`,
    raw`\align{x}{=1}{y}{=z}{a}{=b}{c}{=d}`,
  ],
  [
    "for what is selected",
    "{End}{Shift>}{ArrowLeft}{/Shift}",
    raw`x \\ y&=z`,
    raw`\align{a}{=x}{y}{=z}{c}{=d}`,
  ],
])(
  "pasted rows leave written equations as they are, and stand %s",
  async (_place, keys, latex, shown) => {
    const editor = await mountEditor({ model: modelFactory.createEditorWith() });
    await typeWithoutPause([..."\\begin{align}", "Enter", ...raw`a&=b\\c&=d`]);
    await editor.rootBatchUpdater.waitFree();
    await userEvent.keyboard(`{ArrowUp}${keys}`);
    await paste(editor, latex);
    await expect.poll(() => readText(editor.getModel())).toContain(shown);
  },
);

test.each([
  ["align", raw`b\tag{*}\label{e} \\ &=c\nonumber \\ &=d`, ["(*)", "(1)"], "(*)"],
  ["align*", raw`b \\ &=c\label{e} \\ &=d`, ["(1)"], "(1)"],
  ["gather", raw`b\label{e}`, ["(1)"], "(1)"],
  ["equation", raw`b\label{e}`, ["(1)"], "(1)"],
  ["multline", raw`b \\ +c\tag{*}\label{e}`, ["(*)"], "(*)"],
])(
  "pasted rows of %s have the numbers that they say, and references find them",
  async (environment, latex, tags, reference) => {
    const editor = await mountEditor({ model: modelFactory.createEditorWith() });
    await typeWithoutPause([...raw`By \eqref{e} so`, "Enter"]);
    await typeWithoutPause([...`\\begin{${environment}}`, "Enter", ..."a="]);
    await paste(editor, latex);
    await expect.poll(() => readText(editor.getModel())).toMatch(/^By \\tag-ref so/);
    const { equations } = numberDocument(editor.getModel());
    expect([...new Set(equations.values())]).toEqual(tags);
    const named = [...equations].find(([tag]) => typeof tag !== "string" && tag.label === "e");
    expect(named?.[1]).toBe(reference);
  },
);

test.each([
  ["a new row before written cells", "{ArrowRight}{ArrowRight}", "{a}{b}{c}{d}{}{2}{3}{4}"],
  [
    "selected cells",
    "{ArrowRight}{ArrowRight}{Shift>}{ArrowRight}{ArrowDown}{/Shift}",
    "{a}{b}{c}{d}",
  ],
])("LaTeX pasted into a matrix goes into %s", async (_place, keys, shown) => {
  const cells = { "0_0": "", "0_1": "2", "1_0": "3", "1_1": "4" };
  const matrix = composite("\\matrix", cells, { row: 2, column: 2 });
  const editor = await mountLines([line(composite("\\inline-math", { mathValue: matrix }))]);
  await userEvent.keyboard(keys);
  await paste(editor, raw`a & b \\ c & d`);
  const expected = raw`\inline-math{\matrix${shown}}`;
  await expect.poll(() => readText(editor.getModel())).toBe(expected);
});

test("an alphabet without braces holds for one letter", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([...raw`$\mathfrak g^n+x\mathbf xy\mathrm d x$`, " "]);
  await expect.poll(() => readText(editor.getModel())).toMatch(/ $/);
  const letters: string[] = [];
  blockContents.visitBlocks(editor.getModel(), ({ style, text }) => {
    if (style?.mathType) letters.push(text);
  });
  expect(letters).toEqual(["g", "x", "d"]);
});

test.each([
  [raw`$$a\tag{$\dagger$}\label{e}$$`, ["(†)"]],
  [raw`\begin{align}⏎a&=b\tag{*}\\c&=d\end{align}`, ["(*)", "(1)"]],
  [raw`\begin{align*}⏎a&=b\tag{*}\\c&=d\end{align*}`, ["(*)"]],
  [raw`\begin{multline}⏎a\\b\tag{A}\end{multline}`, ["(A)"]],
  [raw`\begin{alignat}{2}⏎a&=b\tag{*}\\c&=d&e&=f\end{alignat}`, ["(*)", "(1)"]],
])("a typed tag stands in place of the number: %s", async (keys, tags) => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([...keys].map((key) => names[key] ?? key));
  const getTags = () => [...new Set(numberDocument(editor.getModel()).equations.values())];
  await expect.poll(getTags).toEqual(tags);
});

test("a chosen reference takes the word before it", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([...raw`\begin{lemma}a\end{lemma} By Lemma \ref`, "Enter"]);
  await expect.poll(() => document.querySelector("[aria-modal=true]")?.textContent).toContain("1");
  await typeWithoutPause(["Enter"]);
  await expect.poll(() => readText(editor.getModel())).toBe("\\theorem{a}\nBy \\theorem-ref");
});

test("emphasis stands upright in a theorem", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([...raw`\begin{lemma}`, "Enter", ...raw`a \emph{b} c {\em d} e`]);
  await expect.poll(() => readText(editor.getModel())).toMatch(/e\}/);
  const upright: string[] = [];
  blockContents.visitBlocks(editor.getModel(), ({ style, text }) => {
    if (style?.isItalic === false) upright.push(text);
  });
  expect(upright).toEqual(["b", "d"]);
});

test("a style ends with the brace of its command", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([..."a \\textbf{b} c \\emph{d}", "Enter", "e"]);
  await expect.poll(() => readText(editor.getModel())).toBe("a b c d\ne");
  const styled = editor
    .getModel()
    .lines.flatMap(({ blocks }) => blocks)
    .filter(({ style }) => style);
  expect(styled.map(({ text }) => text)).toEqual(["b", "d"]);
});

test.each([
  raw`\begin{table}\centering⏎\begin{tabular}{c}⏎a⏎\end{tabular}⏎\end{table}⏎b`,
  raw`\begin{table}⏎\centering⏎\begin{tabular}{c}⏎a⏎\end{tabular}⏎\end{table}⏎b`,
  raw`\begin{minipage}{5cm}⏎\centering a⏎\end{minipage}⏎b`,
])("what is centred ends with its environment: %s", async (keys) => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  await typeWithoutPause([...keys].map((key) => names[key] ?? key));
  await expect.poll(() => readText(editor.getModel())).toMatch(/b$/);
  const sides = editor.getModel().lines.map(({ style }) => style?.align);
  expect(sides).toEqual(["center", undefined]);
});

test("a typed exercise is none of the theorems, and its numbered items are upright", async () => {
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  const keys = raw`\begin{lemma}a\end{lemma}⏎\begin{exercise}⏎\begin{enumerate}⏎\item[(i)] b`;
  await typeWithoutPause([...keys].map((key) => names[key] ?? key));
  await expect.poll(() => readText(editor.getModel())).toMatch(/b\}/);
  const { theorems } = numberDocument(editor.getModel());
  const shown = Array.from(theorems.values(), ({ prefix, count }) => `${prefix} ${count}`);
  expect(shown).toEqual(["Lemma 1", "Exercise 1"]);
  blockContents.visitBlocks(editor.getModel(), ({ style }) => expect(style).toBeUndefined());
});
