import type { MathmlNode } from "../../symbols/types.ts";

type NodeType = MathmlNode["type"];
/** The nodes as a table needs them: by the names of their fields. */
type AnyNode = Readonly<Record<string, unknown>>;

const namespace = "http://www.w3.org/1998/Math/MathML";

/** Assistive technology reads it; nobody sees it, and it takes no room. */
const hiddenStyle =
  "position:absolute;top:0;left:0;clip:rect(1px,1px,1px,1px);width:100%;height:1px;" +
  "padding-top:1px;overflow:hidden;user-select:none";

/** The fields that hold the children of an element, in the order in which MathML wants them. */
const children: Partial<Record<NodeType, readonly string[]>> = {
  math: ["elements"],
  mi: ["value"],
  mn: ["value"],
  mo: ["value"],
  mtext: ["value"],
  mspace: [],
  mrow: ["elements"],
  msqrt: ["base"],
  mroot: ["base", "index"],
  mfrac: ["numerator", "denominator"],
  msub: ["base", "subscript"],
  msup: ["base", "superscript"],
  msubsup: ["base", "subscript", "superscript"],
  mover: ["base", "overscript"],
  munder: ["base", "underscript"],
  munderover: ["base", "underscript", "overscript"],
  mstyle: ["element"],
  menclose: ["element"],
  none: [],
};

/** The fields that are attributes, by the name that they have in MathML. */
const attributes = new Map(
  [
    ..."display mathcolor mathvariant form fence separator accent accentunder largeop".split(" "),
    ..."maxsize minsize stretchy symmetric width scriptlevel displaystyle notation".split(" "),
    ..."columnwidth columnspacing rowspacing rowlines columnlines rowalign".split(" "),
    ..."framespacing columnalign style".split(" "),
  ].map((name) => [name, name]),
).set("movablelimit", "movablelimits");

/** Writes MathML trees as markup. */
export const mathmlElementGenerator = {
  /** The formula, and the same for assistive technology beside a formula that is drawn. */
  generate(root: MathmlNode): { readonly mathml: string; readonly mathmlContainer: string } {
    const mathml = write(root).replace("<math", `<math xmlns="${namespace}"`);
    const mathmlContainer = `<span role="presentation" style="${hiddenStyle}">${mathml}</span>`;
    return { mathml, mathmlContainer };
  },
};

function write(node: unknown): string {
  if (typeof node === "string") return toMarkup(node);
  if (Array.isArray(node)) return node.map(write).join("");
  if (!node) return "<mi></mi>";
  const { type } = node as MathmlNode;
  if (type === "empty") return "";
  if (type === "mtable") return writeTable(node as AnyNode);
  const fields = children[type];
  if (!fields) throw new Error("element not supported");
  const content = fields.map((name) => write((node as AnyNode)[name])).join("");
  const style = type === "menclose" && getFrameStyle((node as { notation: string }).notation);
  return writeElement(type, { ...withWidth(node as AnyNode), ...(style && { style }) }, content);
}

/** Browsers know neither the alignment nor the rules of a table, but those of its cells' styles. */
function writeTable(table: AnyNode): string {
  const rules = (name: string) => String(table[name] ?? "").split(" ");
  const [aligns, columnLines, rowLines] = ["columnalign", "columnlines", "rowlines"].map(rules);
  const at = (list: readonly string[] = [], index: number) => list[index] ?? list.at(-1);
  const rows = (table.rows as readonly { readonly cells: readonly AnyNode[] }[]).map(
    ({ cells }, row) => {
      const written = cells.map(({ borders = "", columnalign, element }, column) => {
        const align = String(columnalign ?? at(aligns, column) ?? "");
        const style = [
          align === "left" && "text-align:left",
          // Chromium aligns what stands in a cell by a value of its own
          align === "right" && "text-align:right;text-align:-webkit-right",
          column > 0 && at(columnLines, column - 1) === "solid" && "border-left:1px solid",
          row > 0 && at(rowLines, row - 1) === "solid" && "border-top:1px solid",
          borders,
        ].filter(Boolean);
        const styled = style.length > 0 ? { style: style.join(";") } : {};
        return writeElement("mtd", { columnalign, ...styled }, write(element));
      });
      return writeElement("mtr", {}, written.join(""));
    },
  );
  return writeElement("mtable", table, rows.join(""));
}

const line = (direction: string): string =>
  `linear-gradient(to ${direction},transparent 48%,currentColor 48%,currentColor 52%,transparent 52%)`;

/** What each notation of a frame looks like, for browsers that don't draw it. */
const notations: Readonly<Record<string, string>> = {
  box: "border:1px solid;padding:.2em",
  circle: "border:1px solid;border-radius:50%;padding:.2em",
  left: "border-left:1px solid",
  right: "border-right:1px solid",
  top: "border-top:1px solid",
  bottom: "border-bottom:1px solid",
  updiagonalstrike: line("bottom right"),
  downdiagonalstrike: line("bottom left"),
};

function getFrameStyle(notation: string): string {
  const styles = notation.split(" ").flatMap((name) => notations[name] ?? []);
  const strikes = styles.filter((style) => style.startsWith("linear"));
  const borders = styles.filter((style) => !style.startsWith("linear"));
  return [...borders, ...(strikes.length > 0 ? [`background:${strikes.join(",")}`] : [])].join(";");
}

/** A space may say how many blanks it stands for. */
function withWidth(node: AnyNode): AnyNode {
  if (node.type !== "mspace" || node.width) return node;
  return { width: `${Math.round(22 * Number(node.count ?? 0)) / 100}em` };
}

function writeElement(name: string, fields: AnyNode, content: string): string {
  const written = Object.entries(fields).map(([field, value]) => {
    const isUnder = name === "munder" && field === "accent";
    const attribute = isUnder ? "accentunder" : attributes.get(field);
    return attribute && value != null ? ` ${attribute}="${toMarkup(String(value))}"` : "";
  });
  return `<${name}${written.join("")}>${content}</${name}>`;
}

function toMarkup(text: string): string {
  return text
    .replaceAll("&", "&amp;")
    .replaceAll("<", "&lt;")
    .replaceAll(">", "&gt;")
    .replaceAll('"', "&quot;");
}
