/*
 * Shows the edited diagram in a read-only editor, with numbered rows and columns and a mark for
 * the hovered part. The layout is computed from the shape and its elements on each render, and
 * gives the size of the area, the places of the numbers and the geometry of the marks. The editor
 * sits behind `memo`, so moving the pointer to another part renders the marks again but leaves the
 * editor alone.
 */
import { type ComponentClass, memo, type ReactNode } from "react";
import { svgPathData } from "../../diagram/paths/svgPathData.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import { getArrowPath } from "../../diagram-shapes/xymatrix/arrowGeometry.ts";
import type { XyMatrixLayout } from "../../diagram-shapes/xymatrix/types.ts";
import { getCellCenter, getLayout } from "../../diagram-shapes/xymatrix/xyMatrixLayout.ts";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { HoveredPart, XyMatrixEditor } from "./xyMatrixEditor.ts";

/** Around the grid, with room for the numbers of rows and columns. */
export const previewMargin = 24;

interface XyMatrixPreviewProps {
  readonly editor: XyMatrixEditor;
  readonly hovered: HoveredPart | undefined;
}

/** The diagram as it will be, under the numbers of its rows and columns. */
export function XyMatrixPreview({ editor, hovered }: XyMatrixPreviewProps): ReactNode {
  const { diagram, MathTypeClss, shape } = editor;
  const layout = getLayout(shape, diagram.elements);
  // The margin counts on both sides: a layout of 200 by 120 makes an area of 248 by 168.
  const size = {
    width: layout.width + 2 * previewMargin,
    height: layout.height + 2 * previewMargin,
  };
  return (
    <div className="xymatrix-preview">
      <div className="xymatrix-preview-area" style={size}>
        <Drawing diagram={diagram} height={size.height} MathTypeClss={MathTypeClss} />
        <svg {...size} aria-hidden="true">
          {hovered?.cellKey && <CellMark editor={editor} layout={layout} id={hovered.cellKey} />}
          {hovered?.arrowId && <ArrowMark editor={editor} layout={layout} id={hovered.arrowId} />}
        </svg>
        {layout.x.map((left, column) => (
          <span
            key={left}
            className="xymatrix-badge"
            title={`Column ${column + 1}`}
            style={{ left, top: 18 }}
          >
            {column + 1}
          </span>
        ))}
        {layout.y.map((top, row) => (
          <span
            key={top}
            className="xymatrix-badge"
            title={`Row ${row + 1}`}
            style={{ left: 18, top }}
          >
            {row + 1}
          </span>
        ))}
      </div>
    </div>
  );
}

interface DrawingProps {
  readonly diagram: DiagramBlock;
  /**
   * A plain number, since `memo` compares props shallowly; the `size` object is new on each render
   * and would defeat it.
   */
  readonly height: number;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
}

/** In an editor, as any diagram; only a changed one is drawn anew. */
const Drawing = memo(({ diagram, height, MathTypeClss }: DrawingProps) => (
  <MathTypeClss
    className="xymatrix-preview-editor"
    model={modelFactory.createEditorWith({
      ...diagram,
      settings: { ...diagram.settings, diagramHeight: height },
    } as DiagramBlock)}
    readOnly
    preventFocusOnCreated
    shouldFocusOnCreated={false}
    toolbarEnabled={false}
    itemsBarEnabled={false}
    darkMode={false}
  />
));

interface MarkProps {
  readonly editor: XyMatrixEditor;
  readonly layout: XyMatrixLayout;
  readonly id: string;
}

function CellMark({ editor: { shape }, id, layout }: MarkProps): ReactNode {
  // The key is row and column counted from zero, so "1_2" is the second row and third column.
  const [row = 0, column = 0] = id.split("_").map(Number);
  const { x, y } = getCellCenter(layout, row, column);
  // A cell without a size in the layout counts as 24 by 22, which the padding below turns into a
  // mark of 36 by 32 around the same center.
  const { height, width } = layout.cellSizes[row]?.[column] ?? { width: 24, height: 22 };
  // `hovered` is kept apart from the shape, so its key may name a cell that an edit has removed;
  // then nothing is marked.
  if (!shape.data.cells[row]?.[column]) return null;
  return (
    <rect
      className="xymatrix-cell-mark"
      x={x - width / 2 - 6}
      y={y - height / 2 - 5}
      width={width + 12}
      height={height + 10}
    />
  );
}

function ArrowMark({ editor: { shape }, id, layout }: MarkProps): ReactNode {
  // A hidden arrow, or an id that the shape no longer has, gets no mark.
  const arrow = shape.data.arrows.find((known) => known.id === id && !known.hidden);
  const path = arrow && getArrowPath(shape.data, arrow, layout);
  return path && <path className="xymatrix-arrow-mark" d={svgPathData.pathsD([path])} />;
}
