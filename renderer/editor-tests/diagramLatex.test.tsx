import { afterEach, expect, test } from "vitest";
import { fullLatexConverter } from "../conversion/FullLatexConverter.ts";
import { plainTextLatexConverter } from "../conversion/PlainTextLatexConverter.ts";
import { at, box, connection, diagramOf, label } from "../diagram/diagramFixture.ts";
import type { LabelEditorModel, LabelShape } from "../diagram/types.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { line, mountLines, unmountEditor } from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const size = { width: 80, height: 30 };
const textBox = (id: string, text: string, shape: LabelShape): LabelEditorModel => ({
  ...modelFactory.createEditorWith(text),
  ...label(id, shape.data.p, shape),
  lines: modelFactory.createEditorWith(text).lines,
  isTextMode: true,
});

test("a document with a drawing leaves as LaTeX that draws it", async () => {
  const labels = [
    textBox("de0.1", "50% α", { data: { p: at(60, 40), size }, frameType: "rectangle" }),
    textBox("de0.2", "x_1 \\input{a}", { data: { p: at(260, 40) }, frameType: "ellipse" }),
  ];
  const arrow = connection("dc0.1", "de0.1", "de0.2", { head: "f>" });
  const drawing = diagramOf(
    { shapes: [box("dp0.1", at(10, 100), at(90, 140))], connections: [arrow] },
    ...labels,
  );
  const editor = await mountLines([line("Before"), line(drawing), line("after")], {
    style: { width: 600 },
  });
  const { lines } = editor.getModel();
  const mathTypeHtml = editor.getMathTypeHtmlElement() ?? undefined;
  const options = { mathTypeHtml, pageSettings: editor.getPageSettings() };

  expect(fullLatexConverter.toLatex(lines, options)).toMatchInlineSnapshot(`
    "Before
    \\begin{center}
    \\begin{tikzpicture}[x=0.75pt,y=0.75pt,yscale=-1,line width=0.75pt,miter limit=4]
    % Shape: Rectangle
    \\draw (10,100) -- (90,100) -- (90,140) -- (10,140) -- cycle;
    % Connection
    \\draw (101,40) -- (171.68,40);
    \\draw[draw opacity=0][line join=round][line cap=round][fill={rgb, 255:red, 0; green, 0; blue, 0}] [shift={(178.68,40)},rotate=180] (0,0) -- (10,4) -- (10,-4) -- cycle;
    % Text Node
    \\draw (19,24) rectangle (101,56);
    \\draw (60,40) node[anchor=center,inner sep=3pt,align=left,font=\\fontsize{11.25}{15.75}\\selectfont] {\\begin{minipage}[c][18pt][t]{55.5pt}\\raggedright\\strut 50\\% \\ensuremath{\\alpha{}}\\end{minipage}};
    % Text Node
    \\draw (260,40) ellipse [x radius=81.32,y radius=13.44];
    \\draw (260,40) node[anchor=center,inner sep=0.75pt,align=left,font=\\fontsize{11.25}{15.75}\\selectfont] {\\strut x\\_1 \\textbackslash input\\{a\\}\\strut};
    \\end{tikzpicture}
    \\end{center}
    after"
  `);
  expect(plainTextLatexConverter.toLatex(lines, options)).toBe("Before\n\nafter");
});
