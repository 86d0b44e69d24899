/*
 * Draws the matrix as a table in which texts and frames are edited and rows and columns are moved
 * or removed. A drag starts in a heading, is kept as state here, follows the pointer over headings
 * and cells, and becomes one move edit on the drop. Edits of the grid go through changeShape,
 * texts through changeText. Hovering is tracked twice: here for the remove buttons, and through
 * onHover for the owner.
 */
import { type DragEvent, type KeyboardEvent, type ReactNode, useRef, useState } from "react";
import type { CellFrame, XyMatrixCell } from "../../diagram-shapes/xymatrix/types.ts";
import { countColumns, xyMatrixEdits } from "../../diagram-shapes/xymatrix/xyMatrixEdits.ts";
import { PlotModelInput } from "../../fields/PlotModelInput.tsx";
import { SelectBox, type SelectBoxItem } from "../../ui/controls/SelectBox.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { type GridDrag, XyMatrixDragHighlight } from "./XyMatrixDragHighlight.tsx";
import type { HoveredPart, XyMatrixEditor } from "./xyMatrixEditor.ts";
import { FrameIcon } from "./xyMatrixIcons.tsx";

interface XyMatrixCellTableProps {
  readonly editor: XyMatrixEditor;
  readonly onHover: (part: HoveredPart | undefined) => void;
}

/** The cells with their texts and frames. Rows and columns are dragged by their headings. */
export function XyMatrixCellTable({ editor, onHover }: XyMatrixCellTableProps): ReactNode {
  const { changeShape, shape } = editor;
  const { cells } = shape.data;
  // Handed to the drag highlight, which gets the table itself along with the state of the drag.
  const table = useRef<HTMLTableElement>(null);
  // Undefined when nothing is dragged. Its over part is missing until the pointer has passed a row
  // or column of the same kind.
  const [drag, setDrag] = useState<GridDrag>();
  // A cell sets both row and column, the foot of the table only the column. Each remove button
  // compares its own index with this.
  const [hovered, setHovered] = useState<{ readonly row?: number; readonly column?: number }>({});

  // Cells report columns, and their table row reports rows as the same event bubbles up. Both
  // handlers run, and the kind decides which of them counts.
  const dragOver = (event: DragEvent, kind: GridDrag["kind"], over: number) => {
    if (drag?.kind !== kind) return;
    // A browser refuses a drop unless dragover is cancelled. Leaving other kinds uncancelled keeps
    // foreign drags from being accepted.
    event.preventDefault();
    event.dataTransfer.dropEffect = "move";
    // The event repeats while the pointer rests, so state is set only when the target changes.
    if (drag.over !== over) setDrag({ ...drag, over });
  };
  const drop = (event: DragEvent) => {
    // Keeps the browser from doing something of its own with the dropped text.
    event.preventDefault();
    // Index 0 is a valid target, hence the test against undefined. Dragging the first column onto
    // the third gives from 0 and over 2, and moveColumn gets both as they are.
    if (drag?.over !== undefined) {
      const { from, kind, over } = drag;
      const move = kind === "row" ? xyMatrixEdits.moveRow : xyMatrixEdits.moveColumn;
      changeShape((current) => move(current, from, over));
    }
    setDrag(undefined);
  };
  const handle = (kind: GridDrag["kind"], index: number) => (
    <Heading
      kind={kind}
      index={index}
      isDragged={drag?.kind === kind && drag.from === index}
      onDrag={setDrag}
    />
  );
  // The column count is taken over all cells, so the head, the body and the foot have the same
  // number of places even if a row is shorter.
  const columns = Array.from({ length: countColumns(cells) }, (_, column) => column);
  return (
    <div className={classNames("xymatrix-cells", drag && "dragging")}>
      <table
        ref={table}
        onDrop={drop}
        onKeyDown={moveToNextText}
        onMouseLeave={() => setHovered({})}
      >
        <colgroup>
          <col style={{ width: 58 }} />
          {columns.map((column) => (
            <col key={column} />
          ))}
          <col style={{ width: 36 }} />
        </colgroup>
        <thead>
          <tr>
            <td />
            {columns.map((column) => (
              <th key={column} onDragOver={(event) => dragOver(event, "column", column)}>
                {handle("column", column)}
              </th>
            ))}
            <td />
          </tr>
        </thead>
        <tbody>
          {cells.map((row, y) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place; its fields have keys
            <tr key={y} onDragOver={(event) => dragOver(event, "row", y)}>
              <th>{handle("row", y)}</th>
              {columns.map((x) => {
                // Undefined where a row is shorter than the table. The place is still drawn and
                // can be hovered, but holds no fields.
                const cell = row[x];
                return (
                  <td
                    key={cell?.editorId ?? x}
                    className="xymatrix-cell"
                    onDragOver={(event) => dragOver(event, "column", x)}
                    onMouseEnter={() => {
                      setHovered({ row: y, column: x });
                      // Without a cell this passes undefined, which also clears a mark left from
                      // the cell before.
                      onHover(cell && { cellKey: cell.key });
                    }}
                    onMouseLeave={() => onHover(undefined)}
                  >
                    {cell && (
                      <Cell name={`Row ${y + 1}, column ${x + 1}`} cell={cell} editor={editor} />
                    )}
                  </td>
                );
              })}
              <td>
                <RemoveButton
                  title="Remove row"
                  isShown={hovered.row === y && cells.length > 1}
                  onRemove={() => changeShape((current) => xyMatrixEdits.removeRow(current, y))}
                />
              </td>
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr>
            <td />
            {columns.map((x) => (
              <td key={x} onMouseEnter={() => setHovered({ column: x })}>
                <RemoveButton
                  title="Remove column"
                  isShown={hovered.column === x && columns.length > 1}
                  onRemove={() => changeShape((current) => xyMatrixEdits.removeColumn(current, x))}
                />
              </td>
            ))}
            <td />
          </tr>
        </tfoot>
      </table>
      <XyMatrixDragHighlight drag={drag} table={table} />
    </div>
  );
}

/** Whoever types a diagram goes on in the next cell. The frames between the texts are reached when Tab
 * has led into a text, too. */
function moveToNextText(event: KeyboardEvent<HTMLTableElement>): void {
  // A field inside the table may have used the Tab key already; its cancelled event is left alone.
  if (event.key !== "Tab" || event.defaultPrevented) return;
  // Read anew at each press and in document order, so the way goes along a row and then into the
  // next, whatever was moved or removed before.
  const texts = [...event.currentTarget.querySelectorAll("textarea")];
  const index = texts.indexOf(event.target as HTMLTextAreaElement);
  // Tab pressed outside a text, such as on a frame box, gives index -1 and keeps its usual effect.
  // Past the last text, or before the first with Shift, there is no entry either, so the focus can
  // leave the table instead of being caught in it.
  const next = index < 0 ? undefined : texts[index + (event.shiftKey ? -1 : 1)];
  if (!next) return;
  // Cancelled only once a target is known; otherwise the browser would move the focus on from the
  // text just reached.
  event.preventDefault();
  next.focus();
}

interface HeadingProps {
  readonly kind: GridDrag["kind"];
  readonly index: number;
  readonly isDragged: boolean;
  readonly onDrag: (drag: GridDrag | undefined) => void;
}

/**
 * The number of a row or column with its handle. Only the handle can be dragged, not the number
 * beside it.
 */
function Heading({ index, isDragged, kind, onDrag }: HeadingProps): ReactNode {
  const start = (event: DragEvent) => {
    // Some browsers start no drag without data. The drop does not read this text; it goes by the
    // state set below.
    event.dataTransfer.setData("text/plain", `${kind}:${index}`);
    event.dataTransfer.effectAllowed = "move";
    // Begins without a target, so a drop before any row or column was passed moves nothing.
    onDrag({ kind, from: index });
  };
  // The end of a drag is reported even when it was given up outside the table, which clears the
  // state that no drop has cleared.
  return (
    <div className="xymatrix-heading">
      <span className="xymatrix-badge" title={`${kind === "row" ? "Row" : "Column"} ${index + 1}`}>
        {index + 1}
      </span>
      <span
        className="xymatrix-drag-handle"
        title={`Drag ${kind}`}
        style={{ opacity: isDragged ? 0.45 : undefined }}
        draggable
        onDragStart={start}
        onDragEnd={() => onDrag(undefined)}
      >
        <svg width={12} height={12} viewBox="0 0 12 12" stroke="currentColor" aria-hidden="true">
          <path d="M1.5 3h9M1.5 6h9M1.5 9h9" />
        </svg>
      </span>
    </div>
  );
}

interface RemoveButtonProps {
  readonly title: string;
  readonly isShown: boolean;
  readonly onRemove: () => void;
}

/**
 * Hidden by visibility rather than left out, so the button keeps its room and the table does not
 * jump on hover; while hidden it cannot be clicked or focused. The table hides it for the last row
 * or column, so one always remains.
 */
const RemoveButton = ({ isShown, onRemove, title }: RemoveButtonProps): ReactNode => (
  <button
    type="button"
    className="xymatrix-plain-button"
    title={title}
    aria-label={title}
    style={{ visibility: isShown ? undefined : "hidden" }}
    onClick={onRemove}
  >
    <Icon name="delete" size={14} />
  </button>
);

const frames: readonly SelectBoxItem<CellFrame>[] = [
  { key: "none", value: "No frame" },
  { key: "rectangle", value: "Rectangle" },
  { key: "double-rectangle", value: "Double frame" },
  { key: "oval", value: "Oval" },
  { key: "dotted", value: "Dotted" },
];

/**
 * The frame box and the text of one cell. A frame that is not set counts as "none", and only
 * another value gives the box its "shown" class.
 */
function Cell({
  cell: { editorId, frame = "none", key },
  editor: { changeShape, changeText, diagram, MathTypeClss },
  name,
}: {
  readonly name: string;
  readonly cell: XyMatrixCell;
  readonly editor: XyMatrixEditor;
}): ReactNode {
  // The cell holds only an id; the text itself is an element of the diagram. Frame changes
  // therefore find the cell by key, text changes the element by editorId, and without an element
  // no text field is drawn.
  const model = diagram.elements[editorId];
  return (
    <>
      <div className={classNames("xymatrix-frame-select", frame !== "none" && "shown")}>
        <SelectBox<CellFrame>
          variant="compact"
          title="Cell frame"
          ariaLabel="Cell frame"
          width={24}
          expansionWidth={132}
          hideCaret
          standoutOnHover
          data={frames}
          value={frame}
          onRenderValue={(item) => <FrameIcon frame={item.key} />}
          onRenderItem={(item) => (
            <span className="xymatrix-frame-item">
              <FrameIcon frame={item.key} /> {item.value}
            </span>
          )}
          onChange={(next) =>
            changeShape((shape) => xyMatrixEdits.changeCell(shape, key, { frame: next }))
          }
        />
      </div>
      {model && (
        <PlotModelInput
          label={name}
          model={model}
          MathTypeClss={MathTypeClss}
          insidePlotFunction={false}
          onModelChange={(next) => changeText(editorId, next)}
        />
      )}
    </>
  );
}
