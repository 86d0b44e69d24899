import { expect, test } from "vitest";
import { findTypedLatex } from "./typedLatex.ts";

const { raw } = String;

test.each([
  [raw`\sin{x}`],
  [raw`\sqrt { x }+\frac1{2}x`],
  [raw`|{\uparrow}\rangle+{\bf x}+{x_i}^2`],
  [raw`\int f(x)\,dx \le AB \cdot c`],
  [raw`\log_2 n+\binom nk p^k`],
  [raw`x \text{ is  20 % }~\mathrm{kg}`],
  [raw`\{x | x>0\} for x`, raw`\{x\ |\ x>0\}\ for\ x`],
  [raw`\frac{1}{2} cm+5 m`, raw`\frac{1}{2}\ cm+5\ m`],
  [raw`x\label{e}^{2}\tag{$\dagger$}`, "x^{2}"],
])("%s is LaTeX", (typed, latex = typed) => expect(findTypedLatex(typed)).toBe(latex));

test.each([
  "x+1",
  raw`\alpha x^10`,
  raw`e^-\lambda`,
  raw`\sum_k=1^n`,
  raw`\sqrt(x+1)`,
  raw`\alpha=5%`,
  raw`X ~ \chi^2`,
  raw`sin \alpha`,
  raw`x=1  \alpha`,
  raw`x\in{0,1}`,
  raw`S = {\alpha, \beta}`,
])("%s isn't LaTeX throughout", (typed) => expect(findTypedLatex(typed)).toBeUndefined());
