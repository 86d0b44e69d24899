/**
 * What people call it where neither the command nor its description says so, or where the word
 * means this entry before all others that have it.
 */
export const everydayWords: Readonly<Record<string, readonly string[]>> = {
  "\\math-container": ["math", "equation", "formula"],
  "\\image-container": ["picture", "photo", "figure"],
  "\\diagram": ["sketch", "shape", "figure"],
  "\\plot": ["chart", "graph", "curve"],
  "\\code-section": ["program"],
  "\\exercise": ["problem", "task"],
  "\\boxed-container": ["frame", "border"],
  "\\text-mode-group": ["fold"],
  "\\super-script": ["sup"],
  "\\sub-script": ["sub"],
  "\\checkbox": ["check", "tick", "todo"],
  "\\page-break": ["new page", "newpage"],
  "\\page-number": ["page"],
  "\\tag-select": ["reference", "ref", "eqref", "number"],
  "\\cite": ["citation", "source"],
  "\\bibliography": ["references", "sources", "literature"],
  "\\special-char": ["symbol", "sign", "character"],
  "\\qed": ["proof"],

  "\\vec": ["vector"],
  "\\Vert": ["norm"],
  "\\lim": ["limit"],
  "\\binom": ["binomial"],
  "\\bar": ["mean", "average", "conjugate"],
  "\\ldots": ["ellipsis"],
};
