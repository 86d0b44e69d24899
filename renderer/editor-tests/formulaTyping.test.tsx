import { afterEach, describe, expect, test } from "vitest";
import { getEditorLatex } from "../conversion/writing/editorLatex.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import "../ui/theme.css";
import {
  composite,
  enter,
  mountEditor,
  pressKey,
  typeWithoutPause,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const names: Readonly<Record<string, string>> = {
  ...{ "⏎": "Enter", "⇥": "Tab", "⌫": "Backspace", "→": "ArrowRight", "␣": " " },
};

/** What the keys give in an empty formula. The blanks between commands don't count. */
async function typeFormula(keys: string): Promise<string> {
  const model = modelFactory.createEditorWith(composite("\\inline-math"));
  const editor = await mountEditor({ model, selected: enter(["mathValue"]) });
  await typeWithoutPause([...keys].map((key) => names[key] ?? key));
  await expect.poll(() => document.querySelector(".auto-complete-container")).toBeNull();
  await whenDrawn();
  return getEditorLatex(editor.getModel()).replace(/\s/g, "");
}

const { raw } = String;

/** Keys and the LaTeX that they give, parted by blanks. */
const rows = (table: string) =>
  table
    .trim()
    .split("\n")
    .map((row) => row.trim().split(/ {2,}/) as [keys: string, latex: string]);

async function check(keys: string, latex: string): Promise<void> {
  expect(await typeFormula(keys)).toBe(`$${latex.replace(/\s/g, "")}$`);
}

test("a font chosen at the caret holds for what is typed there, until the caret is moved", async () => {
  const model = modelFactory.createEditorWith(composite("\\inline-math"));
  const editor = await mountEditor({ model, selected: enter(["mathValue"]) });
  editor.setStyle("mathType", "\\mathrm");
  await typeWithoutPause([..."NaX", "Backspace", ..."Cl", "ArrowLeft", "ArrowRight", "x"]);
  await whenDrawn();
  expect(getEditorLatex(editor.getModel())).toBe("$\\mathrm{NaCl} x$");
});

test("fractions chosen to be large are that in the whole rest of the formula", async () => {
  const model = modelFactory.createEditorWith(composite("\\inline-math"));
  const editor = await mountEditor({ model, selected: enter(["mathValue"]) });
  editor.setStyle("mathModeType", "\\displaystyle");
  await typeWithoutPause([..."\\frac12+x^2-\\frac13"]);
  await whenDrawn();
  expect(getEditorLatex(editor.getModel())).toContain(
    "{\\displaystyle \\frac{1}{2} +x^{2} -\\frac{1}{3}}",
  );
});

test.each([
  ["\\to", "$p\\rightarrow rq$"],
  ["\\xrightarrow", "$p\\xrightarrow[r]{\\land } q$"],
])(
  "a plain arrow takes the place of what is selected, one with labels takes it in: %s",
  async (name, latex) => {
    const formula = composite("\\inline-math", { mathValue: "p∧q" });
    const model = modelFactory.createEditorWith(formula);
    const editor = await mountEditor({ model, selected: enter(["mathValue"], 2) });
    await pressKey(editor, 37, { key: "ArrowLeft", shiftKey: true });
    await typeWithoutPause([...name, "Enter", "r"]);
    await whenDrawn();
    expect(getEditorLatex(editor.getModel())).toBe(latex);
  },
);

test.each(
  rows(raw`
    F=5\unit⏎N\cdot⏎m^{-1}s=ma          F=5\mathrm{N\cdot m}^{-1}\mathrm{s}=ma
    \mathcal⏎L(x)=\mathcal⏎Lu           \mathcal{L}(x)=\mathcal{L}u
    x\in\mathbb⏎RP^n,y>0                x\in\mathbb{RP}^{n},y>0
    \mathrm⏎H_2O+\mathrm⏎e^{-x}y        \mathrm{H}_{2}\mathrm{O}+\mathrm{e}^{-x}y
    x_{\mathrm⏎max}y+\mathbf⏎\hat{v}w  x_{\mathrm{max}}y+\mathbf{\hat{\mathbf{v}}}w
  `),
)("a font chosen by its name ends with what is named in it: %s", check);

describe("typed as in LaTeX", () => {
  test.each(
    rows(raw`
      \int_a^b\mathrm{d}x              \int_{a}^{b} \mathrm{d}x
      \sum_{i=1}^n\mathbb{E}[X_i]      \sum_{i=1}^{n} \mathbb{E}[X_{i}]
      x_\text{max}+1                   x_{\text{max}}+1
      H_{\text{\'et}}^2+1                H_{\text{ét}}^{2}+1
      \text{\c{c}a \"{\i} a\_b C:\temp}+1  \text{ça ï a_b C:\temp}+1
      x␣<␣-2⇥                          x<-2
      p<->q                            p\leftrightarrow q
      T_\mathrm{eff}^4                 T_{\mathrm{eff}}^{4}
      x_\max+e^\sin x→+1               x_{\max}+e^{\sin x}+1
      \mathbf{B}\cdot\mathcal{A}_1     \mathbf{B}\cdot\mathcal{A}_{1}
      \boldsymbol{\mu}+1               \boldsymbol{\mu}+1
      c_\mathrm{acid}⏎=2               c_{\mathrm{acid}}=2
      6\,\mathrm{N}+\mathrm{K}⏎        6\,\mathrm{N}+\mathrm{K}
    `),
  )("what is inserted whole is one term: %s", check);

  test.each(
    rows(raw`
      \hat x_i+1                       \hat{x}_{i}+1
      \frac12x                         \frac{1}{2}x
      \frac d{dr}f                     \frac{d}{dr}f
      \frac\rho{2n}                    \frac{\rho}{2n}
      \frac{\dot\phi^2}{16}V           \frac{\dot{\phi}^{2}}{16}V
      x^\frac12+\sqrt\frac a b         x^{\frac{1}{2}}+\sqrt{\frac{a}{b}}
      \sqrt{2+\sqrt3}-\sqrt[n]x-1      \sqrt{2+\sqrt{3}}-\sqrt[n]{x}-1
      \binom nk\not=0                  \binom{n}{k}\not{=}0
      \sup A+\lim a_n                  \sup A+\lim a_{n}
      \langle\hat H\rangle+1           \langle\hat{H}\rangle+1
      \frac{\lvert x\rvert}2+1          \frac{|x|}{2}+1
    `),
  )("an argument without braces is one sign: %s", check);

  test.each(
    rows(raw`
      \left|x\right\rangle\left\langle y\right|+1  |x\rangle\langle y|+1
      \frac{\left(x\right\}}2+1          \frac{(x\}}{2}+1
      \left[0,1\right[+\left(x\right \|_0  [0,1[+(x\Vert_{0}
    `),
  )("a bracket is closed by any other: %s", check);

  test.each(
    rows(raw`
      f(0^-)                           f\left(0^{-}\right)
      (v^+-v^-,x^-=1                   (v^{+}-v^{-},x^{-}=1
      |x^-|+e^-|x|+1                   \vert x^{-}\vert+e^{-\vert x\vert}+1
      K^-\to\pi^-+\pi^0                K^{-}\rightarrow\pi^{-}+\pi^{0}
      OH^-(aq)+NO_3^-(aq)              OH^{-}(aq)+NO_{3}^{-}(aq)
      Ae^-(x+1)+2^-(n+1)x              Ae^{-(x+1)}+2^{-(n+1)}x
    `),
  )("a minus may be the whole power: %s", check);

  test.each(
    rows(raw`
      \begin{aligned}a&=b\\&=c\end{aligned},x  \begin{aligned}a&=b\\&=c\end{aligned},x
      \bigl(x\bigr)+\Big[y\Big]z       \bigl(x\bigr)+\Bigl[y\Bigr]z
      \underbrace{a+b}_n+\overbrace c^{n+1}x  \underbrace{a+b}_{n}+\overbrace{c}^{n+1}x
      A\xrightarrow{f}B                A\xrightarrow{f}B
      \underset{x}{\min}f              \underset{x}{\min}f
      \operatorname*{argmax}_xf        \operatorname{argmax}_{x}f
      \operatorname*{Res}_{z=0}f^2     \operatorname{Res}_{z=0}f^{2}
      f_n'(x)+\psi_0''(1)              f'_{n}(x)+\psi''_{0}(1)
      \hat u_i'+(x)_1''                \hat{u}'_{i}+(x)''_{1}
      41'16"+f_n"(x)+f'"+"a"           41'16''+f''_{n}(x)+f'''+"a"
      \bigoplus_i=1^n V_i              \bigoplus_{i=1}^{n}V_{i}
      \frac{\sum_i}{n}+\sqrt[3]{\sum_ia}x  \frac{\sum_{i}}{n}+\sqrt[3]{\sum_{i}a}x
      \sum\limits_{i=1}^nx_i           \sum\limits_{i=1}^{n}x_{i}
      f:\R\to\R,\abs{x}+\Q+1           f:\mathbb{R}\rightarrow\mathbb{R},|x|+\mathbb{Q}+1
      1{,}5+f(1,5)                     1{,}5+f(1,5)
      {}_tp_x=a+{}^{14}_6C             \prescript{}{t}{}p_{x}=a+\prescript{14}{6}{}C
      \int_0^1{}_t\hat V\to {}^4\text{He}  \int_{0}^{1}\prescript{}{t}{}\hat{V}\rightarrow\prescript{4}{}{}\text{He}
      25{}^\circ C+T^1{}_1T+(x){}^2y    25^{\circ}C+T^{1}{}_{1}T+(x)^{2}y
      {x}^{2}+{10}^3+{\alpha}_1+\{1\}^n  x^{2}+10^{3}+\alpha_{1}+\{1\}^{n}
      {\hat x}^2+{12.5}^2+{1,2}^2      \hat{x}^{2}+12.5^{2}+\{1,2\}^{2}
      X/{\sim}+x{=}y,L={<},\{=\},X/{x}  X/\sim+x=y,L=\{<\},\{=\},X/\{x\}
      {(x+f(1))}^2+{|x|}_n+{(1),(2)}^2  (x+f(1))^{2}+\vert x\vert_{n}+\{(1),(2)\}^{2}
      \SI{5}{m}+\SI{2}{\meter}=x        5\,\mathrm{m}+2\,\mathrm{m}=x
      \frac{\prescript{14}{6}{C_{2}}}2x   \frac{\prescript{14}{6}{}C_{2}}{2}x
      e^-0{,}2x+x_1{,}x_2              e^{-0{,}2}x+x_{1}{,}x_{2}
    `),
  )("commands of a kind of their own: %s", check);

  test.each(
    rows(raw`
      \sum_{i=1}^{n}{x_i}+\int_0^1{x+1}dx  \sum_{i=1}^{n}x_{i}+\int_{0}^{1}x+1dx
      \frac{\partial^2{f}}{\partial{x}^2}  \frac{\partial^{2}f}{\partial x^{2}}
      \log_{2}{n}+\ln{|x|}+\sin^2{x}     \log_{2}n+\ln\vert x\vert+\sin^{2}x
      x{^2}+10{\,}000+\hbar{}x+\pi{=}4   x^{2}+10\,000+\hbar x+\pi=4
      ^{14}{C}\to{}^{14}{N}             ^{14}C\rightarrow\prescript{14}{}{}N
      \int_0^1{}_tp+\ln{x^2}           \int_{0}^{1}\prescript{}{t}{}p+\ln x^{2}
    `),
  )("braces that only group aren't kept: %s", check);

  test.each(
    rows(raw`
      A={1,2}={x|x>0}={a}={}            A=\{1,2\}=\{x\vert x>0\}=\{a\}=\{\}
      A\setminus{x}\cup{*}+{0,1}^n      A\setminus\{x\}\cup\{\ast\}+\{0,1\}^{n}
      \max{a,b}+\sup{A}+P{X=1}+\sum{1,2}  \max\{a,b\}+\sup\{A\}+P\{X=1\}+\sum\{1,2\}
      \ln{x+1}+{a+b}^2+\sin\{x\}+x\{=\}y  \ln\{x+1\}+\{a+b\}^{2}+\sin\{x\}+x\{=\}y
      {a_n}_{n=1}^3+L={a}^n=5{2}^3       \{a_{n}\}_{n=1}^{3}+L=\{a\}^{n}=5\{2\}^{3}
      E{X}-E{X}^2+\ln{2}x+A\Delta{x}    E\{X\}-E\{X\}^{2}+\ln\{2\}x+A\Delta\{x\}
      \bigcup_n{0}+P{}                  \bigcup_{n}\{0\}+P\{\}
    `),
  )("braces of sets, or in place of brackets, are signs: %s", check);

  test.each(
    rows(raw`
      \bigl(x\bigr)⏎+1                 \bigl(x\bigr)+1
      x\bigr]⏎+\Big]⏎                  x\bigr]+\Bigr]
      x+\mathbf{B}⏎+1                  x+\mathbf{B}+1
      \sqrt{\Big]→+1                    \sqrt{\Bigr]}+1
    `),
  )("a name with signs behind it, at the end: %s", check);
});

describe("blanks as in LaTeX", () => {
  test.each(
    rows(raw`
      a␣=␣b␣+␣c                        a=b+c
      \frac12␣R␣+␣x_1␣y^2␣z            \frac{1}{2}R+x_{1}y^{2}z
      \log_2␣8␣+␣\sin␣x                \log_{2}8+\sin x
      \{␣x␣\in␣A␣\mid␣x␣>␣0␣\}+1      \{x\in A\mid x>0\}+1
      \|␣x␣\|␣+␣|y␣|␣+␣2␣\,␣z           \Vert x\Vert+\vert y\vert+2\,z
      (␣a,␣b␣)␣\to␣f␣\sum_i␣a           (a,b)\rightarrow f\sum_{i}a
    `),
  )("leave no gap beside a sign with room, and where they end something: %s", check);

  test.each(
    rows(raw`
      2␣x␣3                            2\ x\ 3
      3␣+␣␣␣=␣7                        3+\ \ \ =7
      a␣␣=b                            a\ \ =b
      x=5.␣y                           x=5.\ y
      10^6␣\unit⏎N+x_1␣\text{if}       10^{6}\ \mathrm{N}+x_{1}\ \text{if}
      5^3␣\mathrm{m}+5^{\circ}␣\mathrm{C}+x^T␣\mathrm{A}=x  5^{3}\ \mathrm{m}+5^{\circ}\mathrm{C}+x^{T}\mathrm{A}=x
      x^2␣\text{,␣so}+p^2␣\text{␣if}   x^{2}\text{, so}+p^{2}\ \text{if}
      10^{-4}␣Pa+10^3␣n+2^3␣ab=\text{H}_2␣\text{O}+m^3␣\text{/s}  10^{-4}\ Pa+10^{3}n+2^{3}ab=\text{H}_{2}\text{O}+m^{3}\text{/s}
      2^3␣x+\mathrm{m}^2␣\mathrm{s}^{-2}+\mathrm{e}^x␣\mathrm{d}x  2^{3}x+\mathrm{m}^{2}\ \mathrm{s}^{-2}+\mathrm{e}^{x}\mathrm{d}x
    `),
  )("are room between ordinary signs, before units and words, and two in a row: %s", check);
});

describe("typed with Enter, Tab and →", () => {
  test.each(
    rows(raw`
      \hat⏎AB→+c                       \widehat{AB}+c
      \frac⏎12⇥3→+\sqrt⏎x+1→y          \frac{12}{3}+\sqrt{x+1}y
      x^\frac⏎1⇥2→→+1                  x^{\frac{1}{2}}+1
      \frac1⇥23→+x^{ab→+1              \frac{1}{23}+x^{ab}+1
      \lim⏎x->0→f+\lim⏎\Delta x->2\pi g  \lim_{x\rightarrow0}f+\lim_{\Delta x\rightarrow2\pi}g
      A\xrightarrow⏎f→B                A\xrightarrow{f}B
      \lim⏎n->\infty a_n               \lim_{n\rightarrow\infty}a_{n}
      \sum_n⏎a+\lim⏎x->0⏎f+\max_x⏎f  \sum_{n}a+\lim_{x\rightarrow0}f+\max_{x}f
      \sum_{n=1}⏎^N⏎a                 \sum_{n=1}^{N}a
      x\greater or equal⏎y\similar⏎z   x\geq y\sim z
      \aligned⏎a⇥b                     \begin{aligned}a&=b\end{aligned}
      \aligned⏎a⇥\leq b                \begin{aligned}a&\leq b\end{aligned}
      \aligned⏎a␣=␣b=c                 \begin{aligned}a&=b=c\end{aligned}
      \aligned⏎a<=b                    \begin{aligned}a&\leqslant b\end{aligned}
      \aligned⏎a:=b                    \begin{aligned}a:=b&=\end{aligned}
    `),
  )("%s", check);
});

describe("Backspace right behind what was typed", () => {
  test.each(
    rows(raw`
      c^3⌫2+1                          c^{2}+1
      x_n⌫m^2                          x_{m}^{2}
      e^-x⌫y+x^2^3⌫4+1                 e^{-y}+x^{2^{4}}+1
      x^{n+1}⌫2+x^(n)⌫)+1              x^{n+2}+x^{(n)}+1
      x^1⌫⌫y+x_i^2⌫⌫z                  xy+x_{i}z
      \hat x⌫y+\frac1⌫23+1             \hat{y}+\frac{2}{3}+1
      \sqrt{x^2}⌫3+e^{-x_1}⌫2+1        \sqrt{x^{3}}+e^{-x_{2}}+1
      |x_{ij}⌫|+\frac1{ab}⌫⇥=1          \vert x_{i}\vert+\frac{1}{a}=1
      \frac{a}⌫b}{cd}⌫}+\sqrt{x_i^2}⌫⌫+1  \frac{b}{c}+\sqrt{x_{i}}+1
      \sum_{i=1}⌫0^nx                  \sum_{i=0}^{n}x
      a+␣⌫⌫-b^⌫c                       a-bc
      x^2$⌫+1                          x^{2}+1
      \⌫y+\a⌫⌫x                        y+x
    `),
  )("takes the last sign, not the whole: %s", check);
});
