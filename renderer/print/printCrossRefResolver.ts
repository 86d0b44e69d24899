/*
 * Makes the cross-references of a document copy work without the editor, by changing the given
 * element in place. Targets get an id made from one of their data attributes, and references get
 * an anchor whose fragment is built the same way, so the prefixes in both tables have to agree. A
 * footnote with the id 7 becomes "fn-7" and its mark links to "#fn-7". Typed links, citations and
 * entries of the contents go through the same helpers for finding and linking.
 */
import { safeLinkAddress } from "../model/records/safeLinkAddress.ts";

/** What others refer to, and what its id is made of. */
const targets: readonly (readonly [selector: string, attribute: string, start?: string])[] = [
  ["ref-tag", "data-tag-id"],
  ["compositeblock.anchor-tag > div", "data-id"],
  ["line.root.section", "data-line-id"],
  [".role-caption-container", "data-caption-block-id"],
  [".toc-item-symbol > span", "data-toc-block-id"],
  ["compositeblock.bib-bibliography .csl-context > div", "data-id"],
  [".footnote-mt-container", "data-footnote-id", "fn-"],
  ["compositeblock.theorem > theorem-name", "data-theorem-id", "theorem-"],
  [".exercise-number", "data-exercise-id", "theorem-"],
];

/** What becomes a link within the document; its text stays, without the elements around it. */
const references: readonly (readonly [selector: string, attribute: string, start?: string])[] = [
  ["tag-ref-name.tag-ref-name", "ref-tag-id"],
  ["compositeblock.anchor-tag-ref > div", "data-anchor-tag-ref-id"],
  ["compositeblock.footnote-symbol > span", "data-footnote-id", "fn-"],
  [".diagram-caption-ref, .image-caption-ref, .table-caption-ref", "data-caption-ref-id"],
  ["compositeblock.theorem-ref > .theorem-ref-resolved-span", "data-theorem-ref-id", "theorem-"],
  [".section-ref .section-ref-border", "data-section-line-id"],
];

const contentsEntries = "compositeblock.table-of-content > toc-wrapper > editarea > line";
/**
 * The first of these with a value wins, so their order decides where an entry carries several.
 */
const entryTargets = ["data-line-id", "data-caption-block-id", "data-toc-block-id"] as const;

/** References act on clicks in the editor; in a copy of the document they become plain links. */
export const printCrossRefResolver = {
  handleAll(element: HTMLElement): void {
    handleLinks(element);
    for (const [selector, attribute, start = ""] of targets) {
      // Theorems and exercises share one prefix, so a theorem reference reaches either.
      for (const [target, id] of findWith(element, selector, attribute)) target.id = start + id;
    }
    for (const [selector, attribute, start = ""] of references) {
      for (const [reference, id] of findWith(element, selector, attribute)) {
        const link = makeAnchor(`#${start}${id}`);
        // Read before the children are replaced, since the text is gone from the reference
        // afterwards.
        link.textContent = reference.textContent;
        reference.replaceChildren(link);
      }
    }
    for (const [citation, id] of findWith(
      element,
      "compositeblock.bib-cite > div",
      "data-cite-to",
    )) {
      // Unlike the references above, citations keep their inner elements, which move into the
      // link.
      wrapContent(citation, id);
    }
    for (const line of element.querySelectorAll<HTMLElement>(contentsEntries)) {
      const entry = line.querySelector(":scope > blocks > .prefix-block > span");
      const id = entryTargets.map((name) => entry?.getAttribute(name)).find(Boolean);
      if (id) wrapContent(line, id);
    }
  },
};

function findWith(
  element: HTMLElement,
  selector: string,
  attribute: string,
): readonly (readonly [HTMLElement, string])[] {
  return [...element.querySelectorAll<HTMLElement>(selector)].flatMap((found) => {
    const value = found.getAttribute(attribute);
    // A missing or empty attribute drops the element, so no bare prefix becomes an id and no link
    // points to "#" alone.
    return value ? [[found, value] as const] : [];
  });
}

/** An address that no browser should open stays text. */
function handleLinks(element: HTMLElement): void {
  for (const [run, typed] of findWith(element, "block.role-hyper-link", "data-hyper-link-url")) {
    const address = safeLinkAddress(typed);
    // The run keeps its content unchanged here.
    if (!address) continue;
    const link = makeAnchor(address);
    link.target = "_blank";
    link.textContent = run.textContent;
    run.replaceChildren(link);
  }
}

function wrapContent(element: HTMLElement, id: string): void {
  const link = makeAnchor(`#${id}`);
  // Moves the children before the link itself is appended; the other way round the link would be
  // among its own children and the DOM would throw.
  link.append(...element.childNodes);
  element.append(link);
}

/** A link that looks like the text around it. */
function makeAnchor(address: string): HTMLAnchorElement {
  const link = document.createElement("a");
  link.href = address;
  // Inline styles override the colour and underline that browsers give links.
  link.style.color = "inherit";
  link.style.textDecoration = "inherit";
  return link;
}
