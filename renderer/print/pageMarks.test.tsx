// What pages get once they are made: headers, footers, page numbers and links.
import { expect, test } from "vitest";
import type { BatchUpdater } from "../editor-view/types.ts";
import type { PrintedPageSize } from "../model/records/types.ts";
import { fitToMargins } from "./fitToColumn.ts";
import { headerFooterAssigner } from "./headerFooterAssigner.ts";
import { PrintContext } from "./PrintContext.ts";
import { printCrossRefResolver } from "./printCrossRefResolver.ts";
import { assignPageNumbersToContents } from "./printTableOfContents.ts";

function parse(html: string): HTMLElement {
  const element = document.createElement("div");
  element.innerHTML = html;
  return element;
}

/**
 * Waiting ends at once here, and the callback runs straight away with a step that renders nothing,
 * so the assigner needs no editor.
 */
const updater = {
  waitFree: async () => {},
  requestBusyOfDelayRender: (run: (process: () => Promise<void>) => Promise<unknown>) =>
    run(async () => {}),
} as unknown as BatchUpdater;

const side = (content: string) =>
  parse(`<math-type><math-edit-container>${content}</math-edit-container></math-type>`)
    .firstElementChild as HTMLElement;

/**
 * The type picks the style of the digits: 3 is "3" with type 1 and "iii" with type i.
 */
const number = (role: string, type = "1") =>
  `<span class="role-page-${role}-value" data-display-type="${type}">?</span>`;

async function fillPages(pages: readonly string[], size: Partial<PrintedPageSize> = {}) {
  // The regions of a test, such as pageEnd, are laid over two empty lists. The merged model has to
  // come after size below, or size's own one would replace it.
  const headerFooterModel = { header: [], footer: [], ...size.headerFooterModel };
  const context = new PrintContext({ presetSize: "a4", ...size, headerFooterModel }, {}, 0);
  const areaContainers = pages.map((html) => parse(html));
  const title = '<span class="role-page-section-level-1 isolate-style">?</span>';
  const main = {
    header: side(`${title}/<span class="role-page-section-level-2">?</span>`),
    footer: side(`${number("number")} ${number("number", "i")} ${number("count", "I")}`),
  };
  const paged = { mathType: parse(""), areaContainers };
  await headerFooterAssigner.assignHeaderFooter(paged, { main, others: [] }, context, updater);
  // A page without a container gives undefined, which differs from a header whose titles were
  // filled with blanks.
  return areaContainers.map((page) =>
    [".role-header-container", ".role-footer-container"].map(
      (selector) => page.querySelector(selector)?.textContent,
    ),
  );
}

/**
 * The prefix repeats the level and is no running number, so A and B both begin with "1 ".
 */
const heading = (level: number, title: string) =>
  `<line class="root section sindent-${level - 1}"><prefix>${level} </prefix><blocks><block>${title}</block></blocks></line>`;

test("headers name the sections of their page, and pages count from the shift on", async () => {
  const pages = [
    "",
    heading(1, "A") + heading(2, "a") + heading(1, "B"),
    heading(2, "b") + heading(2, "c"),
    "",
    heading(1, "C") + heading(1, "D") + heading(2, "d"),
  ];
  // For each level a page names its first heading, so the second page shows A and not B. A page
  // without one takes over the last heading before it: B goes on beside b, and c on the blank
  // page. C begins a new section, which ends c, and d stands below D, so level two stays blank
  // beside C. With a shift of 1 the first page has no number, and the count is 5 - 1 = 4.
  expect(await fillPages(pages, { pageCountingShift: 1 })).toEqual([
    [" / ", "  IV"],
    ["1 A/2 a", "1 i IV"],
    ["1 B/2 b", "2 ii IV"],
    ["1 B/2 c", "3 iii IV"],
    ["1 C/ ", "4 iv IV"],
  ]);
  // A shift beyond the last page leaves the count at 0 and not at 2 - 5 = -3.
  expect((await fillPages(["", ""], { pageCountingShift: 5 }))[0]).toEqual([" / ", "  0"]);
});

test("pages outside of all regions have neither header nor footer", async () => {
  const headerFooterModel = { header: [], footer: [], pageEnd: 1 };
  const pages = await fillPages(["", ""], { headerFooterModel });
  // The region ends with the first page, yet the count still takes in both.
  expect(pages).toEqual([
    [" / ", "1 i II"],
    [undefined, undefined],
  ]);
});

const picture = (height: number) =>
  `<div class="image-content" style="width: ${height}px; aspect-ratio: 1"></div>`;

test.each([
  ["smaller", '<div style="height: 160px">six lines</div>', "0.5"],
  ["with smaller pictures", `<div style="height: 20px">Us</div>${picture(100)}`, ""],
])("a header that is taller than the margin is shown whole, %s", (_how, content, zoom) => {
  // Heights are laid out only for elements in the document. Text of 160 pixels needs a zoom of 80
  // / 160 = 0.5; text of 20 and a picture of 100 fit without zoom once the picture is down to 60.
  const element = document.body.appendChild(
    parse(`<div class="role-header-container" style="overflow: hidden; height: 80px">
      <math-type style="display: block; width: 50px">${content}</math-type></div>`),
  );
  const header = element.firstElementChild as HTMLElement;
  expect(header.scrollHeight).toBeGreaterThan(80);
  fitToMargins(element);
  // scrollHeight never falls below the height of the box, so 80 means that nothing is cut off.
  expect(header.scrollHeight).toBe(80);
  expect((header.firstElementChild as HTMLElement).style.zoom).toBe(zoom);
});

const entry = (attribute: string, id: string, className = "") =>
  `<line><blocks><compositeblock class="prefix-block"><span ${attribute}="${id}"></span></compositeblock>
    <compositeblock class="toc-page-number-symbol ${className}"><span>old</span></compositeblock></blocks></line>`;

test("a table of contents shows the printed pages", () => {
  const page = (pageNumber: number, content: string) =>
    `<area-container class="print-page-level" page-number="${pageNumber}">${content}</area-container>`;
  const element = parse(
    page(0, '<line class="root section" data-line-id="s0"></line>') +
      page(
        1,
        entry("data-line-id", "s0") +
          entry("data-line-id", "s1") +
          entry("data-caption-block-id", "c") +
          entry("data-line-id", "s1", "disabled") +
          entry("data-line-id", "gone"),
      ) +
      page(2, '<line class="root section" data-line-id="s1"></line>') +
      page(
        3,
        '<table><tr><td><area-container><div class="role-caption-container" data-caption-block-id="c"></div></area-container></td></tr></table>',
      ),
  );
  // Entries carry the same attributes as their targets, so s1 has to be found on page 2 and not on
  // page 1, where its entries stand. The caption lies in an inner area-container without a number,
  // and its 3 comes from the page around that. The old text stays for s0 on page 0, for the
  // disabled entry and for an id without target.
  assignPageNumbersToContents(element);
  const numbers = [...element.querySelectorAll(".toc-page-number-symbol")];
  expect(numbers.map(({ textContent }) => textContent)).toEqual(["old", "2", "3", "old", "old"]);
});

test("references become links to what they name, and addresses of strangers stay harmless", () => {
  const element = parse(`
    <block class="role-hyper-link" data-hyper-link-url="example.org">site</block>
    <block class="role-hyper-link" data-hyper-link-url="javascript:alert(1)">bad</block>
    <tag-ref-name class="tag-ref-name" ref-tag-id="t"><b>(1)</b></tag-ref-name>
    <compositeblock class="footnote-symbol"><span data-footnote-id="f">1</span></compositeblock>
    <compositeblock class="anchor-tag-ref"><div>lost</div></compositeblock>
    <compositeblock class="bib-cite"><div data-cite-to="b">[<i>1</i>]</div></compositeblock>
    <ref-tag data-tag-id="t"></ref-tag><div class="footnote-mt-container" data-footnote-id="f"></div>
    <compositeblock class="bib-bibliography"><div class="csl-context"><div data-id="b"></div></div></compositeblock>`);
  printCrossRefResolver.handleAll(element);
  const links = [...element.querySelectorAll("a")].map((link) => [
    link.getAttribute("href"),
    link.innerHTML,
    link.target,
  ]);
  // An address without a scheme gets https, while the script address and the reference that names
  // no target get no link. Only the link that leads out of the document opens a new window.
  expect(links).toEqual([
    ["https://example.org/", "site", "_blank"],
    ["#t", "(1)", ""],
    ["#fn-f", "1", ""],
    ["#b", "[<i>1</i>]", ""],
  ]);
  // These have to match the hrefs above: the footnote has the prefix fn-, the tag and the
  // bibliography entry keep their plain ids.
  expect([...element.querySelectorAll("[id]")].map(({ id }) => id)).toEqual(["t", "fn-f", "b"]);
});
