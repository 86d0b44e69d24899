/*
 * Wraps a figure in an editor model of one line with one diagram and gives it to a read-only
 * MathEditor. The layout sets the diagram's size and the offset by which the figure is moved into
 * it, and the caller reaches the editor through `ref`.
 */
import { type ReactNode, type Ref, useMemo } from "react";
import type { DiagramBlock } from "../../diagram/types.ts";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { EditorModel, PageSettings } from "../../model/records/types.ts";
import type { FigureShape } from "../types.ts";
import { moveFigure, type PreviewLayout } from "./previewLayout.ts";

interface PreviewPaperProps {
  readonly shape: FigureShape;
  readonly pageSettings: PageSettings | undefined;
  readonly layout: PreviewLayout;
  /**
   * A factor, not a percentage: 1.5 reaches the editor as 150.
   */
  readonly zoom: number;
  readonly ref: Ref<MathEditor>;
}

/** The figure as a document shows it: the only shape of a diagram of its size. */
export function PreviewPaper(props: PreviewPaperProps): ReactNode {
  const { layout, pageSettings, ref, shape, zoom } = props;
  const { height, offset, width } = layout;
  const { x, y } = offset;
  const { data, id, style } = shape;
  // Depends on the parts of `shape` and `layout`, not on the objects, so a new wrapper around the
  // same data keeps the model. Zoom is left out, so zooming does not rebuild it.
  const model = useMemo((): EditorModel => {
    const figure = { id, type: "scientific-figure", data, style };
    const diagram: DiagramBlock = {
      id: "scientific-dialog-diagram",
      type: "composite",
      text: "\\diagram",
      elements: {},
      shapes: [moveFigure(figure, { x, y })],
      settings: { diagramWidth: width, diagramHeight: height, grid: false },
    };
    return {
      id: "scientific-dialog-preview-root",
      lines: [{ id: "scientific-dialog-preview-line", blocks: [diagram] }],
      pageSettings,
    };
  }, [id, data, style, width, height, x, y, pageSettings]);
  return (
    <MathEditor
      ref={ref}
      className="scientific-figure-document"
      model={model}
      readOnly
      preventFocusOnCreated
      darkMode={false}
      docZoomPercentage={100 * zoom}
    />
  );
}
