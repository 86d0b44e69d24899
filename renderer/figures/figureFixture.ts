/*
 * Supplies a small template and figures of it, so that tests work with known numbers.
 * registerSample has to run before a figure's geometry is computed, because figureOf names the
 * template by its key and the registry looks it up. The recipe covers the ways in which labels
 * differ: one beside a line, one inside a circle and a computed text.
 */
import { drawingTemplateRegistry } from "./templates/drawingTemplateRegistry.ts";
import type { DrawingTemplate, FigureShape, ScientificFigureData } from "./types.ts";

// A small template for tests, and figures of it

/** A line of 100 and a circle, with a label above the one and a number beside the other. */
export const sampleTemplate: DrawingTemplate = {
  schemaVersion: 1,
  key: "sample",
  version: 1,
  name: "Sample line",
  field: "Physics",
  keywords: "test rod",
  description: "",
  viewport: { width: 320, height: 220 },
  parameters: [
    { key: "length", label: "Length", min: 50, max: 200, value: 100 },
    { key: "count", label: "Count", min: 1, max: 9, value: 3, step: 1 },
    {
      key: "kind",
      label: "Kind",
      min: 0,
      max: 2,
      value: 0,
      choices: [
        { value: 0, label: "Plain" },
        { value: 2, label: "With circle" },
      ],
    },
  ],
  labels: [
    { key: "rod", name: "Rod", value: "L" },
    {
      key: "ball",
      name: "Ball",
      value: "ball",
      mode: "text",
      showWhen: { parameter: "kind", equals: 2 },
    },
  ],
  values: { end: ["+", 100, "length"] },
  nodes: [
    {
      type: "polyline",
      points: [
        [100, 110],
        ["end", 110],
      ],
    },
    { type: "label", key: "rod", at: [150, 110], offset: [0, -13] },
    { type: "circle", center: [50, 50], radius: 20, when: "kind" },
    { type: "label", key: "ball", at: [50, 50], inside: true },
    { type: "text", value: "length", append: " cm", at: ["end", 110], offset: [13, 0] },
    { type: "snap", points: [[100, 110]] },
  ],
};

/**
 * Looks the key up first, since registering it twice throws; later calls get the same checked
 * copy.
 */
export const registerSample = (): DrawingTemplate =>
  drawingTemplateRegistry.get("sample") ?? drawingTemplateRegistry.register(sampleTemplate);

/**
 * The box is as large as the template's viewport, 320 by 220, so template and diagram units agree.
 * `data` comes last and replaces whole fields: a new `p1` without a matching `p2` also changes the
 * size.
 */
export const figureOf = (data: Partial<ScientificFigureData> = {}): FigureShape => ({
  id: "dp0.1",
  type: "scientific-figure",
  data: { p1: { x: 0, y: 0 }, p2: { x: 320, y: 220 }, figure: "sample", ...data },
});
