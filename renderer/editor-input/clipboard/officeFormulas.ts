// A word processor writes its formulas in elements of its own (`m:f` is a fraction), inside a comment:
// what other programs see is the picture beside it, which no clipboard carries.

export const officeFormulas = {
  /** The HTML with these formulas as MathML. */
  toMathml: (html: string): string =>
    html.replace(/<!--\[if gte msEquation \d+\]>(.*?)<!\[endif\]-->/gs, (_comment, content) => {
      // HTML has no elements that close themselves.
      const open = content.replace(/<(m:\w+)([^<>]*)\/>/g, "<$1$2></$1>");
      const { body } = new DOMParser().parseFromString(open, "text/html");
      const display = body.querySelector("m\\:omathpara") ? ' display="block"' : "";
      const formulas = [...body.querySelectorAll("m\\:omath")];
      return formulas.map((formula) => `<math${display}>${writeAll(formula)}</math>`).join("");
    }),
};

/** With the same parts in the same order. */
const sameElements: Readonly<Record<string, string>> = {
  "m:ssup": "msup",
  "m:ssub": "msub",
  "m:ssubsup": "msubsup",
  "m:limlow": "munder",
  "m:limupp": "mover",
  "m:m": "mtable",
  "m:mr": "mtr",
};

/** They stand alone in MathML. */
const accents: Readonly<Record<string, string>> = {
  "\u0302": "^",
  "\u0303": "~",
  "\u0304": "¯",
  "\u0305": "‾",
  "\u0307": "˙",
  "\u0308": "¨",
  "\u20d7": "→",
};

const writeAll = ({ children }: Element): string => [...children].map(write).join("");

function write(element: Element): string {
  const { localName: name } = element;
  if (name === "m:r") return writeRun(element);
  // Beside the parts stands what they look like: `m:fPr`.
  const contents = [...element.children].filter((child) => !child.localName.endsWith("pr"));
  const parts = contents.map((part) => `<mrow>${write(part)}</mrow>`);
  const [first = "", second = "", third = ""] = parts;
  const read = (key: string, usual: string) => readProperty(element, key) ?? usual;
  switch (name) {
    case "m:f":
      return `<mfrac${read("type", "") === "noBar" ? ' linethickness="0"' : ""}>${first}${second}</mfrac>`;
    case "m:rad":
      return contents[0]?.textContent.trim()
        ? `<mroot>${second}${first}</mroot>`
        : `<msqrt>${second}</msqrt>`;
    case "m:nary":
      return writeLimits(toSign(read("chr", "∫")), contents) + third;
    case "m:d": {
      const inner = parts.join(toSign(read("sepchr", "|")));
      const [start, end] = [toSign(read("begchr", "(")), toSign(read("endchr", ")"))];
      return `<mrow>${start}${inner}${end}</mrow>`;
    }
    case "m:acc": {
      const accent = read("chr", "\u0302");
      return `<mover>${first}${toSign(accents[accent] ?? accent)}</mover>`;
    }
    case "m:bar":
    case "m:groupchr": {
      const isAbove = read("pos", "bot") === "top";
      const sign = name === "m:bar" ? (isAbove ? "‾" : "_") : read("chr", "⏟");
      const mathml = isAbove ? "mover" : "munder";
      return `<${mathml}>${first}${toSign(sign)}</${mathml}>`;
    }
    case "m:eqarr":
      return `<mtable>${parts.map((part) => `<mtr>${part}</mtr>`).join("")}</mtable>`;
    default: {
      const mathml = sameElements[name];
      return mathml ? `<${mathml}>${parts.join("")}</${mathml}>` : writeAll(element);
    }
  }
}

/** Empty ones are hidden. */
function writeLimits(operator: string, [lower, upper]: readonly Element[]): string {
  const limits = { sub: lower, sup: upper };
  const shown = Object.entries(limits).filter(([, limit]) => limit?.textContent.trim());
  if (shown.length === 0) return operator;
  const mathml = `m${shown.map(([name]) => name).join("")}`;
  const parts = shown.map(([, limit]) => `<mrow>${limit ? write(limit) : ""}</mrow>`);
  return `<${mathml}>${operator}${parts.join("")}</${mathml}>`;
}

/** A run may be a whole equation; upright, it is the name of a function. */
function writeRun(run: Element): string {
  const text = run.textContent;
  if (run.querySelector("m\\:nor")) return `<mtext>${escapeHtml(text)}</mtext>`;
  const isUpright = run.querySelector("m\\:sty")?.getAttribute("m:val") === "p";
  const tokens = isUpright ? /[a-z]{2,}|\d+|[^\s&]/giu : /\d+|[^\s&]/gu;
  return (text.match(tokens) ?? []).map((token) => `<mi>${escapeHtml(token)}</mi>`).join("");
}

function readProperty({ children }: Element, key: string): string | null | undefined {
  const properties = [...children].find(({ localName }) => localName.endsWith("pr"));
  return properties?.querySelector(`m\\:${key}`)?.getAttribute("m:val");
}

const toSign = (text: string): string => text && `<mo>${escapeHtml(text)}</mo>`;

const escapeHtml = (text: string): string => text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
