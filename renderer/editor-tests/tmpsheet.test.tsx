/*
 * Draws a sheet of arrow diagrams and saves two pictures of it for looking at; no result is
 * compared. It collects one arrow for each known style, adds a square and a set of curves and
 * loops, mounts the three diagrams below one another and photographs the page twice at different
 * offsets. Cells are addressed as row_column, and an arrow is a pair of such addresses with its
 * settings.
 */
import { test } from "vitest";
import { page } from "vitest/browser";
import type { DiagramBlock } from "../diagram/types.ts";
import { arrowStyles } from "../diagram-shapes/xymatrix/arrowStyles.ts";
import { xyMatrixOf } from "../diagram-shapes/xymatrix/xyMatrixFixture.ts";
import { line, mountLines } from "./mountedEditor.tsx";

/**
 * Each diagram gets an id of its own from the digits of a random number: 0.4821 becomes "n0.4821".
 */
const big = (d: DiagramBlock, h = 240): DiagramBlock => ({
  ...d,
  id: "n0." + Math.random().toString().slice(2),
  settings: { grid: false, diagramHeight: h },
});
test("sheet", async () => {
  await page.viewport(1000, 2300);
  const st = document.createElement("style");
  st.textContent = "body{margin:0}";
  document.head.append(st);
  const keys = Object.keys(arrowStyles);
  const rows: string[][] = [];
  const arrows: any[] = [];
  keys.forEach((style, i) => {
    // Three arrows go into a row, each taking two columns. The fifth style, i = 4, gets r = 1 and
    // c = 2, so it runs from 1_2 to 1_3.
    const r = Math.floor(i / 3),
      c = (i % 3) * 2;
    (rows[r] ??= [])[c] = "A";
    rows[r]![c + 1] = "B";
    arrows.push([`${r}_${c} ${r}_${c + 1}`, { style, above: "f" }]);
  });
  const square = xyMatrixOf(
    [
      ["P", "X"],
      ["Y", "Z"],
    ],
    [
      ["0_0 0_1", { above: "p" }],
      ["0_0 1_0", { below: "qqqq" }],
      ["0_1 1_1", { above: "f" }],
      ["1_0 1_1", { below: "g" }],
      ["0_0 1_1", { style: "corner" }],
    ],
    { p1: { x: 10, y: 5 }, p2: { x: 10, y: 5 } } as any,
  );
  // Several arrows share both ends here, so their curves, slides and labels have to keep apart.
  // Equal addresses make a loop.
  const curves = xyMatrixOf(
    [
      ["A", "B", "C", "Hom(A,B)"],
      ["D", "E", "F", "G"],
    ],
    [
      ["0_0 0_1", { curve: "up", above: "a" }],
      ["0_0 0_1", { curve: "down", below: "b" }],
      ["0_1 0_2", { slide: "above", above: "c" }],
      ["0_1 0_2", { slide: "below", below: "d" }],
      ["0_2 0_3", { curve: "up-1pc", above: "e" }],
      ["0_2 0_3", { curve: "down-1pc", below: "f" }],
      ["0_2 0_3", { middle: "mm", style: "implies" }],
      ["1_0 1_0", { above: "loop" }],
      ["1_0 1_0", { loopStartDir: "dr", loopEndDir: "dl", above: "x" }],
      ["1_1 1_1", { loopStartDir: "l", loopEndDir: "r" }],
      ["1_1 1_1", { loopStartDir: "d", loopEndDir: "d" }],
      ["0_3 1_3", { middle: "middle" }],
      ["0_2 1_3", { above: "diag", below: "gaid" }],
      ["1_3 1_2", { style: "implies", curve: "up-2pc" }],
      ["1_1 0_2", { style: "equal", above: "iso" }],
    ],
    { p1: { x: 10, y: 5 }, p2: { x: 10, y: 5 } } as any,
  );
  await mountLines(
    [
      line(big(square)),
      line(big(curves, 300)),
      line(big(xyMatrixOf(rows, arrows, { p1: { x: 10, y: 5 }, p2: { x: 10, y: 5 } } as any), 700)),
    ],
    { style: { width: 1000 } },
  );
  // A fixed pause gives the diagrams time to be drawn before the first picture.
  await new Promise((r) => setTimeout(r, 800));
  await page.viewport(430, 420);
  document.body.style.cssText = "margin:0";
  await page.screenshot({ path: "./tmp-sheet.png" });
  // Moves the page up by 560 pixels, so the second picture shows what lies further down the sheet.
  document.body.style.cssText = "margin:0;position:absolute;top:-560px";
  await page.viewport(500, 600);
  await page.screenshot({ path: "./tmp-sheet2.png" });
});
