/*
 * Checks the margin, width and padding computed for the degree of a root, with growth of the kern,
 * its cap and the width limit.
 */
import { expect, test } from "vitest";
import { radicalGeometry } from "./radicalGeometry.ts";

const settings = {
  hookTopEm: 0.85,
  clearanceEm: 0.1,
  kernAfterEm: -0.7,
  kernGrowthPerEm: 0.125,
  kernGrowthMaxEm: 0.25,
};

// Height 2 gives -0.7 + 0.125 = -0.575; at 6 the growth of 0.625 stops at 0.25.
test.each([
  [1, undefined, "-0.7em", "0.7em"],
  [2, undefined, "-0.575em", "0.575em"],
  [6, undefined, "-0.45em", "0.45em"],
  [1, 0.3, "-0.3em", "0.3em"],
])("a root %d em high with a degree %s em wide", (height, width, marginRight, minWidth) => {
  const limited = { ...settings, limitOverlapToDegreeWidth: width !== undefined };
  expect(radicalGeometry.radicalDegreeBoxStyle(height, limited, width)).toEqual({
    marginRight,
    minWidth,
    paddingBottom: "0.95em",
  });
});
