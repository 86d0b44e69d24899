// What a document keeps of its bibliographies and citations: plain records inside the two blocks.
import type { CompositeBlock } from "./types.ts";

/** The database lives in its block; citations name it and its items. */
export interface BibliographyBlock extends CompositeBlock {
  readonly cslInfo?: Pick<CslInfo, "nodes"> | undefined;
  /** Older documents have one database in their page settings instead. */
  readonly bibDb?: Partial<BibDb> | undefined;
  readonly bibLineStyle?: BibLineStyle | undefined;
}

export interface CiteBlock extends CompositeBlock {
  readonly cslInfo?: CslInfo | undefined;
}

export interface BibDb {
  /** Empty until the user names it. */
  readonly name: string;
  /** In the user's order. */
  readonly items: readonly BibItem[];
  readonly cslStyle: CslStyleRef;
  readonly cslLocale: string;
  /** The style itself, unless it is built in: the document keeps its look without a catalogue. */
  readonly cslXml?: string | undefined;
}

export interface CslStyleRef {
  readonly key: string;
  readonly display: string;
}

export interface BibItem {
  readonly id: string;
  readonly cslObj: CslObject;
  readonly meta?: BibItemMeta | undefined;
}

/** An item as CSL-JSON. Its `id` is the citation key, which LaTeX uses. */
export interface CslObject {
  readonly id?: string | undefined;
  readonly [field: string]: unknown;
}

/** Somebody who had a part in the work. */
export interface CslName {
  readonly family?: string | undefined;
  readonly given?: string | undefined;
  readonly literal?: string | undefined;
  readonly "non-dropping-particle"?: string | undefined;
}

export type BibInputType =
  "bibtex" | "wiki" | "doi" | "bibjson" | "csl-json" | "isbn" | "pubmed" | "tolvane-json";

/** How an item was entered. */
export interface BibItemMeta {
  readonly type: Exclude<BibInputType, "tolvane-json">;
  readonly dataFormat: string;
  /** Absent when one text gave several items. */
  readonly data?: string | undefined;
}

export interface CslInfo {
  readonly nodes?: readonly CslNode[] | undefined;
  readonly bibIds?: readonly string[] | undefined;
  readonly bibDbName?: string | undefined;
}

/** A citation or a bibliography entry as it was rendered last. */
export interface CslNode {
  readonly node: CslTreeNode;
  readonly meta?: CslNodeMeta | undefined;
}

interface CslNodeMeta {
  readonly type: "cite" | "bibliography";
  readonly citationFormat?: "numeric" | undefined;
  readonly dbItemId?: string | undefined;
  readonly linkHighlight?: boolean | undefined;
}

export type CslTreeNode = CslTextNode | CslLinkableNode | CslHtmlNode;

interface CslTextNode {
  readonly type: "text";
  readonly text: string;
}

interface CslLinkableNode {
  readonly type: "linkable";
  readonly nodes: readonly (string | CslLink)[];
}

export interface CslLink {
  readonly text: string;
  readonly href: string;
}

export interface CslHtmlNode {
  readonly type: "html";
  readonly tag: CslTag;
  readonly attributes?: CslAttributes | undefined;
  readonly children: readonly CslTreeNode[];
}

export type CslTag = "i" | "em" | "span" | "b" | "sub" | "sup" | "div" | "a";

export interface CslAttributes {
  readonly href?: string | undefined;
  readonly className?: string | undefined;
  readonly styles?: CslStyles | undefined;
}

export interface CslStyles {
  readonly fontStyle?: string | undefined;
  readonly fontVariant?: string | undefined;
  readonly fontWeight?: string | undefined;
  readonly textDecoration?: string | undefined;
}

/** Lengths in em of the entries' font. */
export interface BibLineStyle {
  readonly lineHeightEm?: number | undefined;
  readonly pSpacing?: BibSpacing | undefined;
  readonly padLeftEm?: number | undefined;
  readonly detectUrl?: boolean | undefined;
  readonly urlHighlight?: boolean | undefined;
}

export interface BibSpacing {
  readonly before?: number | undefined;
  readonly after?: number | undefined;
}

/** The page settings' `cites`: what belongs to the document and to no single bibliography. */
export interface CiteSettings {
  readonly recentCslStyles?: readonly CslStyleRef[] | undefined;
  readonly bibDatabase?: Partial<BibDb> | undefined;
  readonly lineStyle?: BibLineStyle | undefined;
}
