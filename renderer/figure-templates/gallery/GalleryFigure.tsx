/*
 * Wraps one wanted figure in a diagram block, puts that block into a read-only editor model and
 * renders it. The symbol registry must be filled first, since the block starts as a copy of its
 * `\inline-diagram` model.
 */
import type { ReactNode } from "react";
import type { DiagramBlock } from "../../diagram/types.ts";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { FigureShape } from "../../figures/types.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { WantedFigure } from "./wantedFigures.ts";

/** Room for labels that stand beside their figure. */
const margin = 30;

/** A document that holds the figure in a diagram, as users see it. */
export function GalleryFigure({
  isDark,
  parameters,
  scale,
  template,
}: WantedFigure & { readonly isDark: boolean }): ReactNode {
  const { height, width } = template.viewport;
  // The scale reaches the shape only through these corners. At 320 by 220 and scale 0.5 they are
  // (30, 30) and (190, 140), which makes the diagram 220 by 170 and the editor 230 wide.
  const [p1, p2] = [
    { x: margin, y: margin },
    { x: margin + width * scale, y: margin + height * scale },
  ];
  const shape: FigureShape = {
    id: "dp-1",
    type: "scientific-figure",
    data: { figure: template.key, parameters, autoLabelLayout: true, p1, p2 },
    settings: {},
    style: {},
  };
  const diagram = {
    ...(symbolRegistry.getModelByName("\\inline-diagram") as DiagramBlock),
    shapes: [shape],
    settings: { grid: false, diagramWidth: p2.x + margin, diagramHeight: p2.y + margin },
  };
  const model = modelFactory.createEditorWith([modelFactory.createLineFromBlocks([diagram])]);
  return (
    <MathEditor model={model} readOnly darkMode={isDark} style={{ width: p2.x + margin + 10 }} />
  );
}
