/*
 * Runs small diagrams through the exporter and compares the LaTeX and the counters of the summary.
 * Most of it is about editable output, with its named points, shared styles and attached
 * connections; the rest covers the frame for a plot in a document, the rules for node names and
 * the names of files. The shape library is registered once, ahead of the tests.
 */
import { beforeAll, expect, test } from "vitest";
import { fullLatexConverter } from "../conversion/writing/FullLatexConverter.ts";
import { at, box, connection, diagramOf, label, line } from "../diagram/diagramFixture.ts";
import type { DiagramBlock, LabelEditorModel } from "../diagram/types.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import { buildTexFileName } from "../latex-dialogs/tikzDocument.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { diagramTikzWriter } from "./diagramTikzWriter.ts";
import { tikzExportSummary } from "./tikzExportSummary.ts";
import { tikzNodeNames } from "./tikzNodeNames.ts";

beforeAll(() => registerShapeLibrary());

/**
 * Without `nodeNames` the nodes get their automatic names.
 */
const write = (diagram: DiagramBlock, nodeNames?: { readonly [id: string]: string }) =>
  diagramTikzWriter.exportPicture(diagram, { textType: "latex-latex" }, fullLatexConverter, {
    outputMode: "editable",
    nodeNames,
  });
const red = { strokeColor: "#f00" };
const rectangle = { ...box("dp2", at(0, 0), at(100, 50)), type: "rectangle", style: red };

test("points, equal looks and texts have names, and connections follow their texts", () => {
  const framed: LabelEditorModel = {
    ...label("de1", at(0, 100), { frameType: "circle" }),
    ...{ ___shapeInfo: { type: "circle", shape: { cp: at(0, 100), r: 20 } } },
  };
  // Covers each way a shape can go: the rectangle and the line become native, the gradient fill of
  // dp3 keeps its paths, and dp4 is a plot.
  const { latex, summary } = write(
    diagramOf(
      {
        shapes: [
          rectangle,
          // They share a corner, which is named after the first id.
          { ...line("da1", at(0, 0), at(50, 0)), head: ">", tail: "<", style: red },
          { ...rectangle, id: "dp3", style: { fillColor: { stops: [] } } },
          { ...rectangle, id: "dp4", type: "plot" },
        ],
        connections: [
          { ...connection("dc1", "de1", "de2"), ___path: { p1: at(0, 0), p2: at(9, 9) } },
        ],
      },
      framed,
      label("de2", at(100, 100)),
    ),
    { de1: " input ", de2: "2output" },
  );
  // The rectangle stands first in the list, but da1 sorts before dp2 and so names the common
  // corner. Both shapes are red and share one style.
  expect(latex).toContain(
    "\\tikzset{\n  tolvaneStyle1/.style={draw={rgb, 255:red, 255; green, 0; blue, 0}}\n}\n" +
      "\\coordinate (point-arrow-da1-start) at (0cm,0cm);",
  );
  expect(latex).toContain(
    "\\draw [tolvaneStyle1] (point-arrow-da1-start) rectangle (point-rectangle-dp2-bottom-right);",
  );
  expect(latex).toContain("\\draw [tolvaneStyle1][To-To] (point-arrow-da1-start)");
  // The name is trimmed. A radius of 20 pixels makes a diameter of 40, and at 0.75pt each that is
  // 30pt.
  expect(latex).toMatch(/node\[name=input,.*circle,minimum size=30pt/);
  // "2output" starts with a digit and isn't a valid name, so the text keeps its automatic one.
  expect(latex).toContain("\\draw  (input) -- (node-de2);");
  const counted = { nativeShapes: 2, pathShapes: 1, attachedConnections: 1, plots: 1, omitted: 0 };
  expect(summary).toMatchObject(counted);
  // Neither the plot nor the tips of da1 are mentioned: this description leaves plots out, and
  // `nativeArrows` counts connections only.
  expect(tikzExportSummary.describeEditableOutput(summary)).toBe(
    "Uses named points and reusable styles. 1 connection follows its text nodes. 1 shape keeps canvas paths.",
  );
});

// The two lines differ in `breakWidth` alone, so the gap must be what moves da2 from the native
// count to the paths.
test("a line with a gap keeps the path of the page", () => {
  const whole = line("da1", at(0, 0), at(100, 0));
  const shapes = [whole, { ...whole, id: "da2", settings: { breakWidth: 20 } }];
  expect(write(diagramOf({ shapes })).summary).toMatchObject({ nativeShapes: 1, pathShapes: 1 });
});

// The picture itself is empty here. The frame has to stand in for it, or there would be no figure
// to hold the caption.
test("a document says where a plot is left out, and keeps its caption", () => {
  const plot = { ...diagramOf({ shapes: [{ ...rectangle, type: "plot" }] }) };
  const caption = {
    id: "ca",
    lines: [{ id: "l", blocks: [modelFactory.createTextBlock("Decay")] }],
  };
  const diagram = { ...plot, elements: { ...plot.elements, caption } };
  const latex = diagramTikzWriter.convertModel(
    diagram,
    { textType: "latex-latex" },
    fullLatexConverter,
  );
  expect(latex).toContain("\\fbox{1 plot is omitted from this export.}");
  expect(latex).toContain("\\caption{Decay}");
});

// Names without an entry in the result are accepted: "Node-a", since the reserved prefixes depend
// on case, and the blank one, which counts as not given. A name used twice is reported at both
// nodes.
test("names that the user may give", () => {
  const names = { a: "Input-2", b: "2input", c: "node-a", d: "Node-a", e: "in", f: "in", g: " " };
  const nodes = Object.keys(names).map((id) => ({ id }));
  expect([...tikzNodeNames.validateNodeNames(nodes, names)]).toEqual([
    ["b", "Use up to 64 letters, digits or hyphens, starting with a letter."],
    ["c", "The node- and point- prefixes are reserved for automatic names."],
    ["e", "Each node needs a different name."],
    ["f", "Each node needs a different name."],
  ]);
  // Characters other than letters and digits become their hexadecimal code between two Z, here 2e
  // for the full stop. Z itself is written as 5a, so that different ids can't end in the same
  // name.
  expect(tikzNodeNames.autoNodeName("de12.5Z")).toBe("node-de12Z2eZ5Z5aZ");
});

// The ending .tex is taken off before the new one is added, and a title of which nothing usable
// remains becomes "drawing".
test.each([
  ["A: B.tex", true, "A- B-standalone.tex"],
  [" ... ", false, "drawing.tex"],
])("the file of %j", (title, complete, name) => {
  expect(buildTexFileName(title, complete)).toBe(name);
});
