/*
 * Checks the pixel arithmetic of `PrintContext`: page and content sizes with the CSS size made of
 * them, the choice of a region for a page, and margins that grow for tall headers. The cases share
 * one-inch margins for the print settings and a document on A5 with margins of one pixel. A result
 * therefore shows whose margins were used.
 */
import { expect, test } from "vitest";
import type { PageSize, PrintedPageSize } from "../model/records/types.ts";
import { PrintContext } from "./PrintContext.ts";
import { printCssWriter } from "./printCssWriter.ts";

const inch = { left: 1, top: 1, right: 1, bottom: 1, unit: "inch" } as const;
/**
 * Without a range it holds for each page.
 */
const region = { header: [], footer: [] };
const documentSize: PageSize = { presetSize: "a5", margin: { ...inch, unit: "px" } };

/**
 * What `size` brings replaces the shared margin and region. The height matters only for
 * "whole-doc", hence the default of 0.
 */
const create = (size: Partial<PrintedPageSize>, height = 0) =>
  new PrintContext({ margin: inch, headerFooterModel: region, ...size }, documentSize, height);

// Columns: settings, page size, content size, CSS size. An inch is 96 pixels, so letter leaves 816
// - 2 * 96 = 624 by 1056 - 2 * 96 = 864. The whole document is 3000 + 1 + 1 + 2 = 3004 tall.
// Margins wider than the paper still leave a content width of 50.
test.each([
  [{ presetSize: "letter" }, [816, 1056], [624, 864], "letter portrait"],
  [{ presetSize: "a4", orientation: "landscape" }, [1122, 794], [930, 602], "A4 landscape"],
  [{ presetSize: "tabloid" }, [1056, 1632], [864, 1440], "ledger portrait"],
  // What the user has typed isn't turned.
  [
    { presetSize: "custom", width: 800, height: 600, orientation: "landscape" },
    [800, 600],
    [608, 408],
    "802px 602px",
  ],
  [{ presetSize: "same-as-doc", orientation: "landscape" }, [794, 560], [792, 558], "A5 landscape"],
  // One page for all of a document is no A5, whatever the document is made for.
  [{ presetSize: "whole-doc", orientation: "landscape" }, [560, 3004], [558, 3002], "562px 3006px"],
  [
    { presetSize: "letter", margin: { ...inch, left: -5, right: 2000, unit: "px" } },
    [816, 1056],
    [50, 1054],
    "letter portrait",
  ],
] as const)("%o", (size, page, content, css) => {
  const context = create(size, 3000);
  expect(Object.values(context.pageSizePixel())).toEqual(page);
  expect(Object.values(context.contentSizePixel())).toEqual(content);
  expect(printCssWriter.pageSizeToPageSizeCSS(context.toCssPrintParams())).toBe(css);
});

test("the later of two regions holds for a page, and the main one for the others", () => {
  const moreHdFtRegions = [
    { ...region, pageStart: 2, pageEnd: 5 },
    { ...region, pageStart: 4, pageEnd: 9 },
  ];
  // Indexes count from 0, so these are pages 1, 2, 4 and 21. Page 4 lies in both further regions
  // and gets key 1.
  const keys = (size: Partial<PrintedPageSize>) =>
    [0, 1, 3, 20].map((page) => create({ moreHdFtRegions, ...size }).findExpectedKey(page));
  expect(keys({})).toEqual(["main", 0, 1, "main"]);
  expect(keys({ headerFooterModel: { ...region, pageStart: 0, pageEnd: 1 } })).toEqual([
    "main",
    0,
    1,
    "none",
  ]);
});

// Columns: settings, header and footer heights, top and bottom margins, content height. In a 96
// pixel margin 86 are usable: a header of 107 needs 85.6 and fits, a footer of 108 needs 86.4, so
// its margin grows to 108 + 20 = 128. Growth ends at a third of the page, except for "whole-doc",
// whose page grows along.
test.each([
  [{ presetSize: "letter" }, { header: 107, footer: 108 }, [96, 128], 832],
  [{ presetSize: "same-as-doc" }, { header: 20, footer: 0 }, [40, 1], 753],
  [{ presetSize: "same-as-doc" }, { header: 900, footer: 0 }, [794 / 3, 1], 794 - 794 / 3 - 1],
  [{ presetSize: "whole-doc" }, { header: 900, footer: 0 }, [920, 1], 3002],
] as const)(
  "margins grow for headers that would be too small to read: %o",
  (size, heights, margins, content) => {
    const context = create(size, 3000).withRoomFor(heights);
    const { bottom, top } = context.marginPixel();
    expect([top, bottom]).toEqual(margins);
    // Compared loosely because a third of 794 is no whole number.
    expect(context.contentSizePixel().height).toBeCloseTo(content);
  },
);
