/*
 * Converts the HTML of citations and bibliography entries into plain trees of nodes. Both entry
 * points call parse, which lets the browser build a detached document and then walks it with
 * readElement down to the text. On the way, tags, classes and styles are compared with the lists
 * at the top, and in bibliographies addresses in the text can become links. Blank HTML gives no
 * node at all.
 */
import { Options, tokenize } from "linkifyjs";
import { logService } from "../../model/environment/logService.ts";
import type {
  BibItem,
  BibLineStyle,
  CslAttributes,
  CslNode,
  CslStyles,
  CslTag,
  CslTreeNode,
} from "../../model/records/citationRecords.ts";
import { bibDocumentHelper } from "../bibDocumentHelper.ts";
import type { BibliographyHtmlResult, CitationHtmlResult } from "./citationEngine.ts";

const tags: ReadonlySet<string> = new Set<CslTag>([
  ...(["i", "em", "span", "b", "sub", "sup", "div", "a"] as const),
]);

const classes: ReadonlySet<string> = new Set([
  ...["csl-entry", "csl-bib-body", "csl-block"],
  ...["csl-left-margin", "csl-right-inline", "csl-indent"],
]);

/**
 * A value has to match exactly: "font-style: normal" is kept, while "font-style: italic" is
 * dropped.
 */
const styleValues: Readonly<Record<keyof CslStyles, readonly string[]>> = {
  fontStyle: ["normal"],
  fontVariant: ["normal"],
  fontWeight: ["normal"],
  textDecoration: ["none", "underline"],
};

/**
 * Reads what the citation processor wrote into the trees that documents keep. Only what is listed
 * above survives: its text comes from styles and databases of strangers.
 */
export const cslHtmlNodeParser = {
  toCite({ html, isNumericFormat }: CitationHtmlResult): readonly CslNode[] {
    const node = html ? parse(html, false) : undefined;
    if (!node) return [];
    const citationFormat = isNumericFormat ? "numeric" : undefined;
    return [{ node, meta: { type: "cite", citationFormat } }];
  },

  toBibliography(
    [entries, ids]: BibliographyHtmlResult,
    items: readonly BibItem[],
    lineStyle: BibLineStyle | undefined,
  ): readonly CslNode[] {
    // The processor names entries by citation key, but documents refer to items by id; this map
    // leads from one to the other.
    const itemIds = new Map(items.map((item) => [bibDocumentHelper.getCitationKey(item), item.id]));
    const linkHighlight = Boolean(lineStyle?.urlHighlight);
    return entries.flatMap((html, index) => {
      const node = parse(html, Boolean(lineStyle?.detectUrl));
      // The index is that of the unfiltered entries, so ids still match when a blank entry is left
      // out. An unknown key gives an undefined dbItemId.
      const dbItemId = itemIds.get(ids[index] ?? "");
      return node ? [{ node, meta: { type: "bibliography", dbItemId, linkHighlight } }] : [];
    });
  },
};

function parse(html: string, detectLink: boolean): CslTreeNode | undefined {
  const text = html.trim();
  if (!text) return undefined;
  // The added div makes sure that there is one root, even for bare text or several siblings; it
  // stays in the tree as the outermost node.
  const page = new DOMParser().parseFromString(`<div>${text}</div>`, "text/html");
  const root = page.body.firstElementChild;
  return root ? readElement(root, detectLink) : undefined;
}

function readElement(element: Element, detectLink: boolean): CslTreeNode {
  const tag = element.localName;
  // Once false, detection stays off for all descendants, so text anywhere inside an "a" never gets
  // a second link.
  const isLinkFree = !detectLink || tag === "a";
  return {
    type: "html",
    tag: tags.has(tag) ? (tag as CslTag) : "span",
    attributes: readAttributes(element),
    children: Array.from(element.childNodes).flatMap((child) => {
      if (child instanceof Element) return [readElement(child, !isLinkFree)];
      const text = child.textContent ?? "";
      return isLayout(text) ? [] : [readText(text, !isLinkFree)];
    }),
  };
}

/** Between the parts of an entry stand line feeds; a mere space is one of the text. */
const isLayout = (text: string): boolean => !text || (!text.trim() && text.includes("\n"));

function readAttributes(element: Element): CslAttributes {
  // The whole attribute is looked up, so an element with two classes keeps neither, even if both
  // are listed.
  const className = element.className.trim();
  return {
    href: element.getAttribute("href") || undefined,
    className: classes.has(className) ? className : undefined,
    styles: readStyles(element as HTMLElement),
  };
}

function readStyles({ style }: HTMLElement): CslStyles | undefined {
  const kept = Object.entries(styleValues).flatMap(([name, values]) => {
    const value = style[name as keyof CslStyles];
    return values.includes(value) ? [[name, value] as const] : [];
  });
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
}

function readText(text: string, detectLink: boolean): CslTreeNode {
  if (!detectLink) return { type: "text", text };
  try {
    const tokens = tokenize(text);
    // Text without an address stays a simple text node; "linkable" is for a mixture of strings and
    // links.
    if (!tokens.some(({ isLink }) => isLink)) return { type: "text", text };
    const options = new Options();
    const nodes = tokens.map((token) =>
      token.isLink
        ? { text: token.toFormattedString(options), href: token.toFormattedHref(options) }
        : token.toString(),
    );
    return { type: "linkable", nodes };
  } catch (error) {
    // Failed detection costs only the links: the text itself is still returned.
    logService.error(error);
    return { type: "text", text };
  }
}
