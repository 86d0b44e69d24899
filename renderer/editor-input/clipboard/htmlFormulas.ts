// Formulas of web pages. Their scripts and encyclopedias write MathML, mostly with its LaTeX in an
// annotation, and beside it what the eye sees: signs that are hidden from readers, or a picture.

/** What is shown stands right beside the MathML that says the same. */
export const isSecondForm = (element: Element): boolean =>
  (element.tagName === "IMG" || element.ariaHidden === "true") && isBesideMathml(element);

/** Word processors put a span around the picture. */
function isBesideMathml(element: Element): boolean {
  const { nextSibling, parentElement: parent, previousSibling } = element;
  const isAlone = parent?.localName === "span" && parent.textContent?.trim() === "";
  return (
    [previousSibling, nextSibling].some(
      (beside) => beside instanceof Element && findMathml(beside),
    ) ||
    (isAlone && isBesideMathml(parent))
  );
}

const findMathml = (element: Element) =>
  element.localName === "math" ? element : element.querySelector("math");

/** The page gives the formula a line of its own. */
export const isDisplayed = (element: Element): boolean =>
  element.getAttribute("display") === "block" || element.closest(".katex-display") !== null;

/** The LaTeX of the formula that the element is; nothing for any other element. */
export function readFormula(element: Element): string | undefined {
  const latex = element.localName === "math" ? readMathml(element) : readPicture(element);
  return latex
    ?.replace(/(?<!\\)%.*(?:\n|$)/g, "")
    .replace(/\s+/g, " ")
    .trim()
    .replace(/^\{\\(?:display|text)style(?![a-z]) ?(.*)\}$/, "$1");
}

/** Its name is LaTeX; `IMG_1.jpg` is none. */
function readPicture(element: Element): string | undefined {
  const name = element.tagName === "IMG" ? element.getAttribute("alt") : undefined;
  return name && /\\[a-z]|\^|_\{|^\w_\w/i.test(name) ? name : undefined;
}

/** Text with a line above it, which documents have in formulas only. */
export const writeOverlined = (text: string): string => `\\overline{\\text{${toSigns(text)}}}`;

function readMathml(math: Element): string {
  const annotation = math.querySelector('annotation[encoding="application/x-tex"]');
  return annotation?.textContent || toLatex(math);
}

const accents: Readonly<Record<string, string>> = {
  "¯": "\\bar",
  "‾": "\\overline",
  "^": "\\hat",
  "~": "\\tilde",
  "→": "\\vec",
  "˙": "\\dot",
  "¨": "\\ddot",
  "⏞": "\\overbrace",
  "⏟": "\\underbrace",
  "\\_": "\\underline",
};

function toLatex(element: Element): string {
  if (element.childElementCount === 0) return readToken(element);
  const parts = [...element.children].map(toLatex);
  const [base = "", second = "", third = ""] = parts;
  switch (element.localName) {
    case "mfrac":
      return element.getAttribute("linethickness")?.startsWith("0")
        ? `\\begin{matrix}${base}\\\\${second}\\end{matrix}`
        : `\\frac{${base}}{${second}}`;
    case "msqrt":
      return `\\sqrt{${parts.join(" ")}}`;
    case "mroot":
      return `\\sqrt[${second}]{${base}}`;
    case "msub":
      return `${toBase(base)}_{${second}}`;
    case "msup":
      return `${toBase(base)}^{${second}}`;
    case "msubsup":
      return `${toBase(base)}_{${second}}^{${third}}`;
    case "munder":
    case "mover":
      return toStack(base, second, element.localName === "munder" ? "_" : "^");
    case "munderover":
      return isOperator(base)
        ? `${base}_{${second}}^{${third}}`
        : `\\underset{${second}}{\\overset{${third}}{${base}}}`;
    case "mtable":
      return `\\begin{matrix}${parts.join("\\\\")}\\end{matrix}`;
    case "mtr":
      return parts.join("&");
    case "semantics":
      return base;
    case "mphantom":
      return "";
    default:
      return parts.join(" ").replace(openCases, "\\begin{cases}$1\\end{cases}");
  }
}

function readToken({ localName, textContent }: Element): string {
  const signs = toSigns(textContent.replace(/^[ \t\r\n]+|[ \t\r\n]+$/g, ""));
  const isName = localName === "mi" && /^[a-z]{2,}$/i.test(signs);
  if (isName) return `\\operatorname{${signs}}`;
  return signs && /^m(?:s|text)$/.test(localName) ? `\\text{${signs}}` : signs;
}

/** A brace on the left alone. */
const openCases = /\\\{ \\begin\{matrix\}((?:(?!\\end\{matrix\}).)*)\\end\{matrix\}$/;

/** An integral sign in braces would take no limits. */
const toBase = (latex: string): string => (latex.length > 1 ? `{${latex}}` : latex);

function toStack(base: string, label: string, sign: "_" | "^"): string {
  if (isOperator(base)) return `${base}${sign}{${label}}`;
  const accent = accents[label];
  if (accent) return `${accent}{${base}}`;
  return sign === "_" ? `\\underset{${label}}{${base}}` : `\\overset{${label}}{${base}}`;
}

const isOperator = (latex: string) => /^(?:[∏-∑∫-∳⋀-⋃⨀-⨌]|\\operatorname\{.*\})$/.test(latex);

/** The minus is typed as a hyphen; applied functions and products have signs that nobody sees. */
const toSigns = (text: string): string =>
  text
    .replace(/[\u2061-\u2064]/g, "")
    .replaceAll("\u2212", "-")
    .replace(/[\\{}#$%&_]/g, (sign) => (sign === "\\" ? "\\backslash " : `\\${sign}`));
