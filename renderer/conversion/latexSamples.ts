/** What the import dialog shows before anything was typed in it. */
export const latexSamples = {
  formula: "\\frac{a}{b}",
  short: "$$\na^2\n$$",
  document: String.raw`Big Matrix
$$
\begin{vmatrix}
a_{1, 1} & a_{1, 2} & \ldots & a_{1, j} & \ldots & a_{1, n} \\
a_{2, 1} & a_{2, 2} & \ldots & a_{2, j} & \ldots & a_{2, n} \\
\vdots & \vdots & \ddots & \vdots & \ddots & \vdots \\
a_{i, 1} & a_{i, 2} & \ldots & a_{i, j} & \ldots & a_{i, n} \\
\vdots & \vdots & \ddots & \vdots & \ddots & \vdots \\
a_{n, 1} & a_{n, 2} & \ldots & a_{n, j} & \ldots & a_{n, n}
\end{vmatrix}
$$

Repeating fractions
$$
\frac{1}{\Bigl(\sqrt{\phi \sqrt{5}} - \phi\Bigr) e^{\frac25 \pi}}
= 1 + \frac{e^{-2 \pi}}{1 + \frac{e^{-4 \pi}}{1 + \frac{e^{-6 \pi}}{1 + \frac{e^{-8 \pi}}{1 + \cdots}}}}
$$

Summation notation
$$
\left( \sum_{k=1}^n a_k b_k \right)^2
\leq \left( \sum_{k=1}^n a_k^2 \right) \left( \sum_{k=1}^n b_k^2 \right)
$$

Sum of a Series
$$
\displaystyle \sum_{i=1}^{k+1} i = 1 + 2 + \cdots + k + (k+1) = \frac{(k+1)(k+2)}{2}
$$`,
};
