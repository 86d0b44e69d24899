/*
 * Turns stored citation trees into React elements, for a whole bibliography or for one node. The
 * list works out its spacing and the width of its number column, then each node gets a div of its
 * own and its tree is walked recursively. A context goes down unchanged with the walk, as link
 * style and column width are settled at the top but needed deep inside. An entry with a separate
 * number becomes a flex row, and other elements keep their nesting.
 */
import type { CSSProperties, ReactNode } from "react";
import type {
  BibLineStyle,
  CslHtmlNode,
  CslLink,
  CslNode,
  CslTreeNode,
} from "../model/records/citationRecords.ts";
import { safeLinkAddress } from "../model/records/safeLinkAddress.ts";
import { paragraphSpacing } from "../model/styles/paragraphSpacing.ts";
import { bibDocumentHelper, bibLineStyleDefaults } from "./bibDocumentHelper.ts";

/** How an entry is drawn, beside what is stored of it. */
interface LineOptions {
  readonly idPrefix: string;
  readonly hasSpacing?: boolean | undefined;
  /** Of the column for the numbers, in em. */
  readonly listItemWidthEm?: number | undefined;
}

interface TreeContext {
  /**
   * Undefined outside bibliography entries, whose links alone get an inline style.
   */
  readonly linkStyle: CSSProperties | undefined;
  readonly listItemWidthEm: number | undefined;
}

/** Draws stored citations and entries. Print and export find entries by the attributes set here. */
export const cslNodeRenderer = {
  toBibliography(
    nodes: readonly CslNode[],
    lineStyle: BibLineStyle | undefined,
    idPrefix: string,
  ): ReactNode {
    const { lineHeightEm, padLeftEm = 0, pSpacing } = lineStyle ?? {};
    // Stored spacing replaces the default as a whole, and a side that it lacks counts as 0: `{
    // after: 0.5 }` gives 0 before and 0.5 after.
    const spacing = toParagraphSpacing(pSpacing ?? bibLineStyleDefaults.defaultSpacing);
    const listItemWidthEm = getNumberColumnWidth(nodes);
    return (
      <div className="csl-context">
        {nodes.map((node, index) => {
          // The first entry passes no spacing for a predecessor and the last passes false, so both
          // ends of the list can be told from its middle.
          const { resolvedSpacing } = paragraphSpacing.runSpacing(
            index > 0 ? spacing : undefined,
            spacing,
            spacing,
            index < nodes.length - 1,
          );
          // A `lineHeightEm` of 0 falls back to the default, while a `padLeftEm` of 0 is kept.
          const style: CSSProperties = {
            marginTop: `${resolvedSpacing.beforeSpacingSet}em`,
            marginBottom: `${resolvedSpacing.afterSpacingSet}em`,
            lineHeight: lineHeightEm || bibLineStyleDefaults.defulatLineHeight,
            paddingLeft: `${padLeftEm}em`,
          };
          const hasSpacing = paragraphSpacing.anySpacingResolvedSet(resolvedSpacing);
          return renderEntry(node, index, style, { idPrefix, hasSpacing, listItemWidthEm });
        })}
      </div>
    );
  },

  // Passes no column width, so a number row drawn this way is as wide as its number needs.
  toView: (node: CslNode, key: string | number): ReactNode =>
    renderEntry(node, key, undefined, { idPrefix: "ignore-" }),
};

const toParagraphSpacing = ({ before = 0, after = 0 }: NonNullable<BibLineStyle["pSpacing"]>) => ({
  before,
  after,
});

function renderEntry(
  { meta, node }: CslNode,
  key: string | number,
  style: CSSProperties | undefined,
  { hasSpacing, idPrefix, listItemWidthEm }: LineOptions,
): ReactNode {
  const isEntry = meta?.type === "bibliography";
  const context: TreeContext = {
    linkStyle: isEntry ? getLinkStyle(meta.linkHighlight) : undefined,
    listItemWidthEm,
  };
  // React leaves out attributes that are undefined, so `data-psc` is there only with spacing and
  // `data-id` only on bibliography entries. The nowrap is inherited by the whole tree below, which
  // keeps a numeric citation on one line.
  return (
    <div
      key={key}
      data-id={isEntry ? bibDocumentHelper.constructLinkId(meta.dbItemId, idPrefix) : undefined}
      data-psc={hasSpacing ? 1 : undefined}
      style={meta?.citationFormat === "numeric" ? { ...style, whiteSpace: "nowrap" } : style}
    >
      {renderTree(node, context)}
    </div>
  );
}

/**
 * Addresses have few places to wrap, so they may break at any character instead of running out of
 * the line.
 */
const getLinkStyle = (isHighlighted: boolean | undefined): CSSProperties => ({
  ...(isHighlighted
    ? { textDecoration: "underline", color: "var(--csl-link, rgb(17, 85, 204))" }
    : { textDecoration: "none", color: "inherit" }),
  wordBreak: "break-all",
});

/**
 * `addedStyle` has an effect on html nodes alone. That is enough for the two parts of a number
 * row, which findNumberRow has checked to be html.
 */
function renderTree(
  node: CslTreeNode,
  context: TreeContext,
  key?: number,
  addedStyle?: CSSProperties,
): ReactNode {
  switch (node.type) {
    case "text":
      return <span key={key}>{node.text}</span>;
    case "linkable":
      return (
        <span key={key}>
          {node.nodes.map((part, index) => renderLinkPart(part, index, context.linkStyle))}
        </span>
      );
    case "html":
      return renderHtml(node, context, key, addedStyle);
  }
}

function renderLinkPart(
  part: string | CslLink,
  index: number,
  linkStyle: CSSProperties | undefined,
): ReactNode {
  const address = typeof part === "string" ? undefined : safeLinkAddress(part.href);
  // The parts never change places: they are one text.
  const key = index;
  // A link whose address is turned down still shows its text, only without the anchor.
  if (!address) return <span key={key}>{typeof part === "string" ? part : part.text}</span>;
  return (
    <a key={key} href={address} target="_blank" rel="noopener noreferrer" style={linkStyle}>
      {(part as CslLink).text}
    </a>
  );
}

function renderHtml(
  node: CslHtmlNode,
  context: TreeContext,
  key: number | undefined,
  addedStyle: CSSProperties | undefined,
): ReactNode {
  const { attributes, children } = node;
  // A node without children loses its tag, class and styles.
  if (children.length === 0) return <span key={key} />;
  const Tag = tags.has(node.tag) ? node.tag : "span";
  // Must come before the general case below, which would draw number and text without the column.
  // A row takes `rowStyle` in place of its stored styles.
  const row = findNumberRow(node);
  if (row) {
    const width = context.listItemWidthEm;
    // The column may not shrink beside a long text, or the texts of the entries would no longer
    // line up. With border-box the padding is part of the width: 1.4em leaves 1.1em for the
    // number.
    const numberStyle: CSSProperties = {
      flexShrink: 0,
      textAlign: "left",
      width: width && `${width}em`,
      // "[100]" and marks such as "[Lee84]" are wider
      minWidth: "max-content",
      paddingRight: "0.3em",
      boxSizing: "border-box",
      whiteSpace: "nowrap",
    };
    // Spread after the stored styles of the node, so the zero margin wins over one that came with
    // the tree.
    const textStyle: CSSProperties = { display: "inline-block", textAlign: "left", marginLeft: 0 };
    return (
      <Tag key={key} className={attributes?.className} style={rowStyle}>
        {renderTree(row[0], context, 0, numberStyle)}
        {renderTree(row[1], context, 1, textStyle)}
      </Tag>
    );
  }
  const [only] = children;
  // A single text goes straight into the element, without the span that renderTree would put
  // around it.
  return (
    <Tag
      key={key}
      className={attributes?.className}
      style={{ ...attributes?.styles, ...addedStyle } as CSSProperties}
    >
      {children.length === 1 && only?.type === "text"
        ? only.text
        : children.map((child, index) => renderTree(child, context, index))}
    </Tag>
  );
}

/** Stored trees come with documents of strangers: no other element is ever made of them. */
const tags: ReadonlySet<string> = new Set(["i", "em", "span", "b", "sub", "sup", "div", "a"]);

const rowStyle: CSSProperties = {
  display: "flex",
  flexDirection: "row",
  alignItems: "baseline",
};

/** An entry of a style that puts the number into a column of its own. */
function findNumberRow(node: CslTreeNode | undefined) {
  // The class must match exactly; an entry with a second class name is drawn as an ordinary
  // element.
  if (node?.type !== "html" || node.attributes?.className !== "csl-entry") return undefined;
  const [left, right, ...others] = node.children;
  const hasClass = (part: CslTreeNode | undefined, className: string): part is CslHtmlNode =>
    part?.type === "html" && part.attributes?.className === className;
  return others.length === 0 &&
    hasClass(left, "csl-left-margin") &&
    hasClass(right, "csl-right-inline")
    ? ([left, right] as const)
    : undefined;
}

/** By the first number: "1." needs less than "[1]", and ten entries need a second digit. */
function getNumberColumnWidth(nodes: readonly CslNode[]): number {
  // Looks one level below the stored root, where the entry is expected; renderHtml finds rows at
  // any depth as it walks.
  const rows = nodes.map(({ node }) =>
    findNumberRow(node.type === "html" ? node.children[0] : undefined),
  );
  const row = rows.find(Boolean);
  const length = row ? findFirstText(row[0]).trim().length : 0;
  // "[1]" has three signs and gives 1.8em, or 2.2em in a list of ten or more. A list without such
  // a row gets the smallest width.
  const width = length === 2 ? 1.4 : length > 2 ? 1.8 : 1;
  return nodes.length >= 10 ? width + 0.4 : width;
}

/**
 * Depth first, up to the first text that is not empty. Linkable nodes count as empty, so a number
 * stored in one is not measured.
 */
function findFirstText(node: CslTreeNode): string {
  if (node.type === "text") return node.text;
  if (node.type !== "html") return "";
  for (const child of node.children) {
    const text = findFirstText(child);
    if (text) return text;
  }
  return "";
}
