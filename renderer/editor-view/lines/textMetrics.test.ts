/*
 * Checks which characters reach above or below the plain small letters, and how a line's record
 * collects this from its blocks. The table covers Latin letters, mathematical letters and signs;
 * the second test passes one record through several calls.
 */
import { expect, test } from "vitest";
import { lineMetricInfo } from "./lineMetricInfo.ts";
import { textMetrics } from "./textMetrics.ts";

test.each([
  ["", false, false],
  ["axe", false, false],
  ["age", false, true],
  ["ado", true, false],
  ["Q", true, true],
  ["é", true, false],
  ["∈", false, false],
  ["𝑥", false, false],
  ["𝐛", true, false],
  ["𝜃", true, false],
  ["𝛽", true, true],
  ["𝜙", true, true],
  ["𝜑", false, true],
  ["𝛼", false, false],
  ["∫", true, true],
])("%j rises: %s, descends: %s", (text, rises, descends) => {
  expect([textMetrics.isAnyUpperBig(text), textMetrics.isAnyLowerBig(text)]).toEqual([
    rises,
    descends,
  ]);
});

test("the metrics of a line gather its blocks", () => {
  const metrics = lineMetricInfo.fillMetricsForTextBlock("x");
  // The call changes the record it is given; a bracket leaves haveComposite false, while the
  // fraction below sets it.
  lineMetricInfo.fillMetricsForNonTextBlock(
    { id: "n1", type: "single", text: "\\right)" },
    metrics,
  );
  expect(metrics).toMatchObject({ haveComposite: false, hasTextBlock: true, haveUpperChar: false });
  lineMetricInfo.fillMetricsForNonTextBlock(
    { id: "n2", type: "composite", text: "\\frac", elements: {} },
    metrics,
  );
  expect(metrics.haveComposite).toBe(true);
});
