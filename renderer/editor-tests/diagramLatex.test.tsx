/*
 * Checks the LaTeX that a selection containing a drawing is turned into. One document with text, a
 * box, three labels and an arrow is mounted, its whole range is selected, and the result is
 * compared with a stored snapshot. The same drawing selected alone must then give the same picture
 * code.
 */
import { afterEach, expect, test } from "vitest";
import { at, box, connection, diagramOf, label } from "../diagram/diagramFixture.ts";
import type { LabelEditorModel, LabelShape } from "../diagram/types.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import { conversionHandlers } from "../equation-image/conversionHandlers.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CursorRoute } from "../model/records/types.ts";
import { line, mountLines, unmountEditor } from "./mountedEditor.tsx";

registerEditorHandlers(conversionHandlers);
afterEach(() => unmountEditor());

const size = { width: 80, height: 30 };
/**
 * The lines are set again last because label is spread over the editor model and may bring lines
 * of its own; the given text has to win.
 */
const textBox = (id: string, text: string, shape: LabelShape): LabelEditorModel => ({
  ...modelFactory.createEditorWith(text),
  ...label(id, shape.data.p, shape),
  lines: modelFactory.createEditorWith(text).lines,
  isTextMode: true,
});

test("a document with a drawing leaves as LaTeX that draws it", async () => {
  // A label with a size is centred on its point: 80 by 30 at (60,40) gives the rectangle (20,25)
  // to (100,55). The ellipse goes round the same box, so its radii are 40 and 15 times the square
  // root of 2, 56.57 and 21.21. The third label has a backslash and braces that must come out as
  // escaped text, not as a command.
  const labels = [
    textBox("de0.1", "50% α", { data: { p: at(60, 40), size }, frameType: "rectangle" }),
    textBox("de0.2", "there", { data: { p: at(260, 40), size }, frameType: "ellipse" }),
    textBox("de0.3", "x_1 \\input{a}", { data: { p: at(150, 120), rotation: 30 }, anchor: "left" }),
  ];
  // The arrow runs from the rectangle's edge at x 100 to the ellipse's edge at 260 - 56.57 =
  // 203.43. Its shaft ends 7 earlier, at 196.43, under the tip.
  const arrow = connection("dc0.1", "de0.1", "de0.2", { head: "f>" });
  const drawing = diagramOf(
    { shapes: [box("dp0.1", at(10, 100), at(90, 140))], connections: [arrow] },
    ...labels,
  );
  const editor = await mountLines([line("Before"), line(drawing), line("after")], {
    style: { width: 600 },
  });
  const { latexIoHandler, selectionHandler } = editor.handlers;
  // Without a second argument the selection is given as a caret alone.
  const select = async (caret: CursorRoute, from?: CursorRoute) => {
    selectionHandler?.setSelection(from, caret);
    await editor.rootBatchUpdater.waitFree();
  };

  await select({ lineIndex: 2, charIndex: 5 }, { lineIndex: 0, charIndex: 0 });
  const latex = latexIoHandler?.getSelectedLatex("latex-latex", false);
  expect(latex).toMatchInlineSnapshot(`
    "Before
    \\begin{center}
    \\begin{adjustbox}{max width=\\linewidth}
    \\begin{tikzpicture}[x=0.75pt,y=0.75pt,yscale=-1,line width=0.75pt,miter limit=4]
    % Shape: Rectangle
    \\draw (10,100) -- (90,100) -- (90,140) -- (10,140) -- cycle;
    % Connection
    \\draw (100,40) -- (196.43,40);
    \\draw[draw opacity=0][line join=round][line cap=round][fill={rgb, 255:red, 0; green, 0; blue, 0}] [shift={(203.43,40)},rotate=180] (0,0) -- (10,4) -- (10,-4) -- cycle;
    % Text Node
    \\draw (20,25) rectangle (100,55);
    \\draw (60,40) node[anchor=center,inner sep=3pt,align=left,font=\\fontsize{11.25}{15.75}\\selectfont] {\\begin{minipage}[c][18pt][t]{55.5pt}\\raggedright\\strut 50\\% \\ensuremath{\\upalpha}\\end{minipage}};
    % Text Node
    \\draw (260,40) ellipse [x radius=56.57,y radius=21.21];
    \\draw (260,40) node[anchor=center,inner sep=3pt,align=left,font=\\fontsize{11.25}{15.75}\\selectfont] {\\begin{minipage}[c][18pt][t]{55.5pt}\\raggedright\\strut there\\end{minipage}};
    % Text Node
    \\draw (150,120) node[anchor=west,inner sep=0.75pt,align=left,font=\\fontsize{11.25}{15.75}\\selectfont,rotate=-30] {\\strut x\\_1 \\textbackslash input\\{a\\}\\strut};
    \\end{tikzpicture}
    \\end{adjustbox}
    \\end{center}
    after"
  `);
  // The plain "latex" form leaves the drawing out and keeps the words around it.
  expect(latexIoHandler?.getSelectedLatex("latex", false)).toBe("Before\n\nafter");

  await select({ lineIndex: 1, charIndex: 0, controlled: true });
  const picture = latexIoHandler?.getSelectedLatex("latex-latex", false);
  expect(`Before\n${picture?.trim()}\nafter`).toBe(latex);
});
