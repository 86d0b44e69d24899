// The sources that a text lists itself. They come in as a bibliography, whose entries say what the
// text says of them, and the citations of them show their marks.
import type {
  BibItem,
  BibliographyBlock,
  CiteBlock,
  CslNode,
  CslObject,
  CslTag,
  CslTreeNode,
} from "../../model/records/citationRecords.ts";
import { cslNodeTextRenderer } from "../../model/records/cslNodeTextRenderer.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, CompositeBlock } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { bracketStyle } from "./bracketStyle.ts";
import { findGroupEnd } from "./latexGroups.ts";

interface Entry {
  readonly item: BibItem;
  readonly node: CslNode;
  /** What citations show in brackets. */
  readonly mark: string;
}

/** In an exported document, whose page has no heading but those of its text. */
export const withoutHeading = "\\RenewDocumentCommand{\\section}{sm}{}";
/** Others take the heading away in the same manner. */
const hasNoHeading =
  /\\(?:renewcommand|RenewDocumentCommand)\*?\s*\{?\s*\\(?:section|chapter)\s*\}?\s*(?:\[2\]|\{sm\})\s*\{\}/;

/** Behind it stands the longest mark, which may have groups in it. */
const listStart = /\\begin\s*\{thebibliography\}\s*\{/;
const listEnd = "\\end{thebibliography}";
const entryStart = /\\bibitem\s*(?:\[([^\]]{0,200})\]\s*)?\{([^{}]*)\}/g;
const mostEntries = 2000;

export class TextSources {
  /** None when one of them holds more than a bibliography can. */
  private readonly entries: ReadonlyMap<string, Entry>;
  private readonly heading: string;
  private readonly name: string;
  /** A document has one bibliography of each name. */
  private isPlaced = false;

  /**
   * @param text without program code
   * @param heading what LaTeX prints above the list
   * @param takenNames of the bibliographies that the document has
   */
  constructor(
    text: string,
    heading: string,
    takenNames: readonly string[],
    read: (latex: string) => readonly Block[] | undefined,
  ) {
    this.heading = hasNoHeading.test(text) ? "" : heading;
    let name = "references";
    for (let count = 2; takenNames.includes(name); count += 1) name = `references-${count}`;
    this.name = name;
    this.entries = findEntries(text, read);
  }

  /** Nothing unless the text lists them all. */
  findCitation(keys: readonly string[]): CiteBlock | undefined {
    const entries = keys.flatMap((key) => this.entries.get(key) ?? []);
    if (entries.length === 0 || entries.length < keys.length) return undefined;
    const text = `[${entries.map(({ mark }) => mark).join(", ")}]`;
    const bibIds = entries.map(({ item }) => item.id);
    const meta = { type: "cite", citationFormat: "numeric" } as const;
    const node: CslNode = { node: { type: "text", text }, meta };
    return {
      ...modelFactory.createComposite("\\cite"),
      cslInfo: { bibDbName: this.name, bibIds, nodes: [node] },
    };
  }

  /**
   * The list itself, in the place where it stands or where BibTeX would make it of a file. Above it
   * stands its heading as text. Nothing where it has to stay LaTeX.
   */
  create(written?: string): readonly Block[] | undefined {
    const file = written?.replace(/\.bib(?=\s*(?:,|$))/g, "");
    const entries = [...this.entries.values()];
    const block = symbolRegistry.getModelByName("\\bibliography") as BibliographyBlock;
    if (file === "") return [block];
    if (this.isPlaced || (file === undefined && entries.length === 0)) return undefined;
    this.isPlaced = true;
    const style = { isBold: true };
    const heading = this.heading ? [modelFactory.createTextBlock(this.heading, { style })] : [];
    const items = entries.map(({ item }) => item);
    const [bibDb, nodes] =
      entries.length > 0
        ? [{ name: this.name, items, ...bracketStyle }, entries.map(({ node }) => node)]
        : [{ name: file }, [toNode({ type: "text", text: `${file}.bib` })]];
    return [...heading, { ...block, bibDb, cslInfo: { nodes } } as BibliographyBlock];
  }
}

function findEntries(
  text: string,
  read: (latex: string) => readonly Block[] | undefined,
): ReadonlyMap<string, Entry> {
  const beginning = listStart.exec(text);
  const markStart = beginning ? beginning.index + beginning[0].length : text.length;
  const from = (findGroupEnd(text, markStart) ?? text.length) + 1;
  const content = text.slice(from, Math.max(from, text.indexOf(listEnd, from)));
  const starts = [...content.matchAll(entryStart)];
  const entries = new Map<string, Entry>();
  if (starts.length > mostEntries) return entries;
  for (const [index, { 0: start, 1: label, 2: written = "", index: at }] of starts.entries()) {
    const blocks = read(content.slice(at + start.length, starts[index + 1]?.index).trim());
    const nodes = blocks && toNodes(blocks);
    if (!nodes) return new Map();
    const number = String(index + 1);
    const mark = (label && toMark(label, read)) || number;
    const key = written.trim();
    const cslObj = { ...toFields(nodes), ...(mark !== number && { "citation-label": mark }) };
    // With a way to enter it, it can be edited
    const meta = { type: "bibtex", dataFormat: "@bibtex/text" } as const;
    const item = { id: idGenerator.nextWorkId(), cslObj: { ...cslObj, id: key }, meta };
    const columns = [
      toPart("csl-left-margin", [{ type: "text", text: `[${mark}]` }]),
      toPart("csl-right-inline", nodes),
    ];
    // As the processor of citation styles writes them
    const node = toNode(
      { type: "html", tag: "div", children: [toPart("csl-entry", columns)] },
      item.id,
    );
    entries.set(key, { item, mark, node });
  }
  return entries;
}

const toPart = (className: string, children: readonly CslTreeNode[]): CslTreeNode => ({
  type: "html",
  tag: "div",
  attributes: { className },
  children,
});

const toNode = (node: CslTreeNode, dbItemId?: string): CslNode => ({
  node,
  meta: { type: "bibliography", dbItemId, linkHighlight: true },
});

/** BibTeX raises the sign for further authors. */
const furtherAuthors = /\\etalchar\s*\{([^{}]*)\}|\$\^\{?([^{}$]*)\}?\$/g;

/** Marks that are words of their own; long ones are for other styles of citing. */
function toMark(
  label: string,
  read: (latex: string) => readonly Block[] | undefined,
): string | undefined {
  const [mark, ...others] = read(label.replace(furtherAuthors, "$1$2").trim()) ?? [];
  const isWord =
    mark && !mark.type && others.length === 0 && /^[\p{L}\w+.-]{1,12}$/u.test(mark.text);
  return isWord ? mark.text : undefined;
}

/** Text with its styles and links, and formulas that stand in one line. */
function toNodes(blocks: readonly Block[], isFormula = false): readonly CslTreeNode[] | undefined {
  const nodes: CslTreeNode[] = [];
  for (const block of blocks) {
    const node = block.type ? toFormula(block, isFormula) : toStyled(block, isFormula);
    if (!node) return undefined;
    nodes.push(node);
  }
  return nodes;
}

function toStyled({ style, text }: Block, isFormula: boolean): CslTreeNode {
  const { hyperLink, isBold, isItalic, mathType } = style ?? {};
  let node: CslTreeNode = hyperLink
    ? { type: "linkable", nodes: [{ text, href: hyperLink }] }
    : { type: "text", text };
  const isVariable = isFormula && !mathType && /^[a-z]/i.test(text);
  if (isItalic || isVariable) node = { type: "html", tag: "i", children: [node] };
  const isStrong = isBold || mathType === "\\mathbf";
  return isStrong ? { type: "html", tag: "b", children: [node] } : node;
}

/** What the elements of a simple formula, and of raised and lowered text, are in a bibliography. */
const scripts = { indexValue: "sub", powerValue: "sup" } as const;
const formulaTags: Readonly<Record<string, Readonly<Record<string, CslTag>>>> = {
  "\\math-container": { mathValue: "span" },
  "\\text": { textValue: "span" },
  "\\operatorname": { value: "span" },
  "\\sqrt": { value: "span" },
  "\\frac": { value: "sup", sub1: "sub" },
  "\\index": scripts,
  "\\power": scripts,
  "\\power-index": scripts,
  "\\super-script": { tsuperValue: "sup" },
  "\\sub-script": { tsubValue: "sub" },
};

/** What stands before, between and behind them. */
const formulaSigns: Readonly<Record<string, readonly string[]>> = {
  "\\operatorname": ["", "\u2009"],
  "\\sqrt": ["√(", ")"],
  "\\frac": ["", "/", ""],
};

/** Behind each letter below them. */
const accents: Readonly<Record<string, string>> = {
  ...{ "\\overline": "\u0304", "\\widehat": "\u0302", "\\hat": "\u0302" },
  ...{ "\\widetilde": "\u0303", "\\tilde": "\u0303", "\\dot": "\u0307", "\\ddot": "\u0308" },
  ...{ "\\check": "\u030c" },
};

function toFormula(block: Block, isInside: boolean): CslTreeNode | undefined {
  const { elements = {}, text } = block as CompositeBlock;
  if (isInside && Object.keys(elements).length === 0) return toSign(text);
  const accent = accents[text];
  if (accent) {
    const [{ text: letters = "" } = {}, ...others] = elements.value?.lines[0]?.blocks ?? [];
    const accented = letters.replace(/[^\s\p{M}]/gu, `$&${accent}`).normalize();
    return others.length === 0 && accented !== letters
      ? { type: "text", text: accented }
      : undefined;
  }
  const tags = Object.entries(formulaTags[text] ?? {}).filter(([key]) => elements[key]);
  const parts = tags.map(([key, tag]): CslTreeNode | undefined => {
    const [line, ...others] = elements[key]?.lines ?? [];
    const isFormula = !/^\\(?:operatorname|su[bp]|text)/.test(text);
    const children = line && others.length === 0 ? toNodes(line.blocks, isFormula) : undefined;
    return children && { type: "html", tag, children };
  });
  const isWhole = parts.length > 0 && parts.length === Object.keys(elements).length;
  const children = parts.filter((part) => part !== undefined);
  if (!isWhole || children.length < parts.length) return undefined;
  const [first, ...signs] = (formulaSigns[text] ?? []).map((sign): CslTreeNode[] =>
    sign ? [{ type: "text", text: sign }] : [],
  );
  const joined = children.flatMap((child, index) => [child, ...(signs[index] ?? [])]);
  return { type: "html", tag: "span", children: [...(first ?? []), ...joined] };
}

/** A bracket, an arrow or the name of a function. */
function toSign(name: string): CslTreeNode | undefined {
  const sign = name.replace(/^\\(?:left|right|middle)(?![a-z])/, "");
  const text = sign.startsWith("\\") ? symbolRegistry.getByName(sign)?.symbol : sign;
  if (!text) return undefined;
  return { type: "text", text: /^[a-z]{2}/.test(text) ? `\u2009${text}\u2009` : text };
}

/**
 * The whole text is the title, so every style prints it. What is sure is told apart: the year, and the
 * names at its beginning, by which other styles cite it.
 */
function toFields(nodes: readonly CslTreeNode[]): CslObject {
  const plain = cslNodeTextRenderer.render(nodes.map((node) => ({ node }))).replaceAll("\n", "");
  const year = findYear(plain);
  const names = findNames(plain);
  const address = nodes.map(findAddress).find(Boolean);
  const issued = { "date-parts": [[Number(year)]] };
  return {
    type: "document",
    title: nodes.map((node) => toTitle(node)).join(""),
    // The second one tells the list that the text has its year itself, and is printed as it stands
    ...(year && { issued, "available-date": issued }),
    ...(names && { "title-short": names }),
    ...(address && { URL: address }),
  };
}

/** Behind a volume, "9 (1957), 119–221.", or at the end. */
function findYear(text: string): string | undefined {
  const ofVolumes = text.matchAll(/[\d)]\s*\(((?:1[5-9]|20)\d\d)\)/g);
  const [year, ...others] = new Set(Array.from(ofVolumes, ([, found]) => found));
  if (others.length > 0) return undefined;
  return year ?? /(?:, |\()((?:1[5-9]|20)\d\d)\)?\.?$/.exec(text)?.[1];
}

const person = /(?:\p{Lu}\p{Ll}?\.[\s-]*)+[^,.:;()]{1,40}/u.source;
const manyPeople = new RegExp(`^${person}(?:, ${person})+,? (?:and|&) ${person}`, "u");
/** "Yu." may also be a whole name. It is none where a name begins, and before the rest of one. */
const initial =
  /(?<!\p{L})\p{Lu}\.[\s-]*|(?<=^|, |and |& )\p{Lu}\p{Ll}\.[\s-]*|(?<!\p{L})\p{Lu}\p{Ll}\.\s*(?=\p{Lu}(?:\.|[\p{L}'’-]+(?:,| and | & )))/gu;
const unsureName = /^[^,]{0,60}\p{Lu}\.[\s-]*\p{Lu}\p{Ll}\.\s*[\p{L}'’-]+\./u;

function findNames(text: string): string | undefined {
  if (unsureName.test(text)) return undefined;
  const names = /^[^,.:;()]{1,60}/.exec(text.replace(initial, ""))?.[0].trim();
  return names && manyPeople.test(text) ? `${names} et al.` : names;
}

/** In the markup of citation styles. Italics within italics would be upright. */
function toTitle(node: CslTreeNode, isItalic = false): string {
  if (node.type !== "html") return cslNodeTextRenderer.render([{ node }]);
  const { children, tag } = node;
  const text = children.map((child) => toTitle(child, isItalic || tag === "i")).join("");
  return tag === "span" || (tag === "i" && isItalic) ? text : `<${tag}>${text}</${tag}>`;
}

/** Behind words: one that is printed is found in the text. */
function findAddress(node: CslTreeNode): string | undefined {
  if (node.type === "html") return node.children.map(findAddress).find(Boolean);
  const [link] = node.type === "linkable" ? node.nodes : [];
  return typeof link === "object" && link.text !== link.href ? link.href : undefined;
}
