/*
 * Lists the arrows of the matrix with controls for their ends, look, visibility and labels. The
 * controls read the arrow from the editor's shape and write through changeShape, giving it a
 * function that makes the edit with xyMatrixEdits. Label texts take another way: they are diagram
 * elements found by editorId, and are changed with changeText. The only state kept here is the
 * position of the label added last, which decides where the caret goes.
 */
import { type ReactNode, useState } from "react";
import { getEditorLatex } from "../../conversion/writing/editorLatex.ts";
import { getArrowLabels } from "../../diagram-shapes/xymatrix/arrowLabels.ts";
import { arrowStyles } from "../../diagram-shapes/xymatrix/arrowStyles.ts";
import type {
  ArrowCurve,
  ArrowLabel,
  ArrowSlide,
  ArrowStyle,
  LabelPosition,
  XyMatrixArrow,
} from "../../diagram-shapes/xymatrix/types.ts";
import { labelPositions, xyMatrixEdits } from "../../diagram-shapes/xymatrix/xyMatrixEdits.ts";
import { PlotModelInput } from "../../fields/PlotModelInput.tsx";
import { SelectBox, type SelectBoxItem } from "../../ui/controls/SelectBox.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { LoopDirectionPicker } from "./LoopDirectionPicker.tsx";
import type { HoveredPart, XyMatrixEditor } from "./xyMatrixEditor.ts";
import { ArrowStyleIcon, CurveIcon, SlideIcon } from "./xyMatrixIcons.tsx";

interface XyMatrixArrowListProps {
  readonly editor: XyMatrixEditor;
  readonly onHover: (part: HoveredPart | undefined) => void;
}

/** One row for each arrow: what it joins, how it looks, and its labels. */
export function XyMatrixArrowList({ editor, onHover }: XyMatrixArrowListProps): ReactNode {
  const { arrows } = editor.shape.data;
  if (arrows.length === 0) return <p className="xymatrix-hint">No arrows yet</p>;
  // Hovering a row reports the arrow's id, and leaving it reports undefined, so that the owner can
  // mark the arrow and clear the mark again.
  return (
    <ul className="xymatrix-arrows">
      {arrows.map((arrow) => (
        <li
          key={arrow.id}
          className={classNames(arrow.hidden && "hidden-arrow")}
          onMouseEnter={() => onHover({ arrowId: arrow.id })}
          onMouseLeave={() => onHover(undefined)}
        >
          <ArrowLook arrow={arrow} editor={editor} />
          <ArrowLabels arrow={arrow} editor={editor} />
          <ArrowActions arrow={arrow} editor={editor} />
        </li>
      ))}
    </ul>
  );
}

interface ArrowProps {
  readonly arrow: XyMatrixArrow;
  readonly editor: XyMatrixEditor;
}

/**
 * Object.entries gives its keys as plain strings; the cast brings back the style type. The order
 * of arrowStyles is the order in the list.
 */
const styleItems = Object.entries(arrowStyles).map(([key, { label }]) => ({
  key: key as ArrowStyle,
  value: label,
}));
const curveItems: readonly SelectBoxItem<ArrowCurve>[] = [
  { key: "none", value: "Straight" },
  { key: "up", value: "Up" },
  { key: "down", value: "Down" },
  { key: "up-1pc", value: "Further up" },
  { key: "down-1pc", value: "Further down" },
  { key: "up-2pc", value: "Far up" },
  { key: "down-2pc", value: "Far down" },
];
const slideItems: readonly SelectBoxItem<ArrowSlide>[] = [
  { key: "none", value: "In the middle" },
  { key: "above", value: "Above" },
  { key: "below", value: "Below" },
];

/**
 * Shared by the select boxes of the rows, which are narrow and so go without a caret.
 */
const common = { variant: "compact", hideCaret: true } as const;

/**
 * The controls stand in reading order: from cell, style, to cell, and then either the bend and
 * slide or the two loop directions.
 */
function ArrowLook({ arrow, editor }: ArrowProps): ReactNode {
  // changeShape is taken off the editor and called on its own, here and in the components below,
  // so it must work without "this".
  const { changeShape } = editor;
  // An arrow may lack these entries. The defaults only choose what the boxes show; they are not
  // written to the arrow until something is picked.
  const { curve = "none", id, slide = "none", style = "normal" } = arrow;
  // Passes on just the entry that changed. The edit works on the shape handed to the function, not
  // on the one this row was drawn from.
  const change = (part: Partial<XyMatrixArrow>) =>
    changeShape((shape) => xyMatrixEdits.changeArrow(shape, id, part));
  // Both ends in one cell make a loop. Picking the same cell twice thus swaps the bend and slide
  // boxes for the direction pickers, which show "ul" and "ur" until directions are set; picking
  // different cells swaps them back.
  const isLoop = arrow.fromCellKey === arrow.toCellKey;
  return (
    <div className="xymatrix-arrow-look">
      <CellSelect
        title="From cell"
        value={arrow.fromCellKey}
        editor={editor}
        onChange={(fromCellKey) => change({ fromCellKey })}
      />
      <SelectBox<ArrowStyle>
        {...common}
        title="Arrow style"
        ariaLabel="Arrow style"
        width={60}
        expansionWidth={240}
        data={styleItems}
        value={style}
        onRenderValue={(item) => <ArrowStyleIcon style={item.key} />}
        onRenderItem={(item) => (
          <span className="xymatrix-frame-item">
            <ArrowStyleIcon style={item.key} /> {item.value}
          </span>
        )}
        onChange={(next) => change({ style: next })}
      />
      <CellSelect
        title="To cell"
        value={arrow.toCellKey}
        editor={editor}
        onChange={(toCellKey) => change({ toCellKey })}
      />
      {isLoop ? (
        <>
          <LoopDirectionPicker
            end="start"
            direction={arrow.loopStartDir ?? "ul"}
            onItemSelect={(loopStartDir) => change({ loopStartDir })}
          />
          <LoopDirectionPicker
            end="end"
            direction={arrow.loopEndDir ?? "ur"}
            onItemSelect={(loopEndDir) => change({ loopEndDir })}
          />
        </>
      ) : (
        <>
          <SelectBox<ArrowCurve>
            {...common}
            title="Bend"
            ariaLabel="Bend"
            width={62}
            data={curveItems}
            value={curve}
            onRenderValue={(item) => <CurveIcon curve={item.key} />}
            onRenderItem={(item) => <CurveIcon curve={item.key} />}
            onChange={(next) => change({ curve: next })}
          />
          <SelectBox<ArrowSlide>
            {...common}
            title="Slide"
            ariaLabel="Slide"
            width={56}
            data={slideItems}
            value={slide}
            onRenderValue={(item) => <SlideIcon slide={item.key} />}
            onRenderItem={(item) => <SlideIcon slide={item.key} />}
            onChange={(next) => change({ slide: next })}
          />
        </>
      )}
    </div>
  );
}

/**
 * Hiding keeps the arrow and its row, so it can be shown again from here; removing goes through an
 * edit of its own.
 */
function ArrowActions({ arrow: { hidden, id }, editor: { changeShape } }: ArrowProps): ReactNode {
  // A missing hidden counts as visible, so the first press sets it to true.
  const hide = () =>
    changeShape((shape) => xyMatrixEdits.changeArrow(shape, id, { hidden: !hidden }));
  // Title, label and icon tell what a press will do or what the state is: a hidden arrow offers
  // "Show arrow" and has its eye crossed out.
  return (
    <span className="xymatrix-arrow-actions">
      <button
        type="button"
        className="xymatrix-plain-button"
        title={hidden ? "Show arrow" : "Hide arrow"}
        aria-label={hidden ? "Show arrow" : "Hide arrow"}
        onClick={hide}
      >
        <svg
          width={16}
          height={16}
          viewBox="0 0 16 16"
          fill="none"
          stroke="currentColor"
          aria-hidden="true"
        >
          <path d="M1.5 8C4 4 12 4 14.5 8 12 12 4 12 1.5 8Z" />
          {hidden ? <path d="M3 13L13 3" /> : <circle cx={8} cy={8} r={2} />}
        </svg>
      </button>
      <button
        type="button"
        className="xymatrix-plain-button"
        title="Remove arrow"
        aria-label="Remove arrow"
        onClick={() => changeShape((shape) => xyMatrixEdits.removeArrow(shape, id))}
      >
        <Icon name="delete" size={14} />
      </button>
    </span>
  );
}

interface CellSelectProps {
  readonly title: string;
  readonly value: string;
  readonly editor: XyMatrixEditor;
  readonly onChange: (key: string) => void;
}

/** Cells by row and column, as the headings number them, and by their text. */
function CellSelect({ editor, onChange, title, value }: CellSelectProps): ReactNode {
  const { diagram, shape } = editor;
  // Flattens the rows into one list. Places count from 1, so the cell at y = 0 and x = 1 reads "1,
  // 2". The key is what the arrow stores, so a choice does not depend on the numbering.
  const items = shape.data.cells.flatMap((row, y) =>
    row.map(({ editorId, key }, x) => {
      // The text is read from the diagram at each render, so the list follows what is typed into
      // the cells.
      const text = getEditorLatex(diagram.elements[editorId]);
      return { key, value: `${y + 1}, ${x + 1}`, text };
    }),
  );
  // The closed box is too narrow for more than the place; the cell's text appears only in the
  // wider list, where it is looked up by key.
  return (
    <SelectBox<string>
      {...common}
      title={title}
      ariaLabel={title}
      width={46}
      expansionWidth={150}
      data={items}
      value={value}
      onRenderItem={(item) => (
        <span className="xymatrix-cell-item">
          {item.value}
          <span>{items.find(({ key }) => key === item.key)?.text}</span>
        </span>
      )}
      onChange={onChange}
    />
  );
}

// Labels

const capitalize = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/**
 * Shows the labels an arrow has and, while positions are left, a box for adding one.
 */
function ArrowLabels({ arrow, editor }: ArrowProps): ReactNode {
  const labels = getArrowLabels(arrow);
  // Positions no label has taken. The menus offer only these, which keeps two labels of an arrow
  // from being put in one place; when none is left, the "+" box goes away.
  const free = labelPositions.filter((position) => !labels.some((l) => l.position === position));
  // Undefined until a label is added here, so labels that were there before do not take the caret
  // when the list opens.
  const [added, setAdded] = useState<LabelPosition>();
  // Remembers the position rather than an id, as the new label's editorId is not known here. The
  // label that then turns up at that position starts with its text selected.
  const add = (position: LabelPosition) => {
    editor.changeShape((shape) => xyMatrixEdits.addArrowLabel(shape, arrow, position));
    setAdded(position);
  };
  // Rows are keyed by editorId, so a text field belongs to its text and not to a position. The "+"
  // box keeps the value "current:new" whatever is picked, and so works as a menu of commands: its
  // hidden entry only supplies the sign.
  return (
    <div className="xymatrix-labels">
      {labels.map((label) => (
        <Label
          key={label.editorId}
          arrow={arrow}
          editor={editor}
          label={label}
          free={free}
          isAdded={label.position === added}
          onAdd={add}
        />
      ))}
      {free.length > 0 && (
        <SelectBox<string>
          {...common}
          title="Add label"
          ariaLabel="Add label"
          width={28}
          expansionWidth={190}
          value="current:new"
          data={[
            { key: "current:new", value: "+", hidden: true },
            ...free.map((position) => ({
              key: position,
              value: `Add new ${capitalize(position)} Position`,
            })),
          ]}
          onChange={(position) => add(position as LabelPosition)}
        />
      )}
    </div>
  );
}

interface LabelProps extends ArrowProps {
  /**
   * Its position is the one shown in the menu, and its editorId leads to the text.
   */
  readonly label: ArrowLabel;
  readonly free: readonly LabelPosition[];
  /** It gets the caret. */
  readonly isAdded: boolean;
  /**
   * Adding goes up to the list of labels, which has to remember the position for the caret.
   */
  readonly onAdd: (position: LabelPosition) => void;
}

function Label({ arrow, editor, free, isAdded, label, onAdd }: LabelProps): ReactNode {
  const { changeShape, changeText, diagram, MathTypeClss } = editor;
  const { editorId, position } = label;
  // May be undefined when the diagram has no element with this id; the menu is then shown without
  // a text field.
  const model = diagram.elements[editorId];
  // What each menu entry does, by its key. The keys must match those in the data of the box below.
  // The prefixes keep moving and adding apart, since both offer the same positions: one free
  // position p gives "change:p", "add:p" and "delete".
  const actions = new Map<string, () => void>([
    ...free.map((to) => {
      // Moves this label instead of adding another; the arrow and label it was drawn with tell the
      // edit which one is meant.
      const move = () =>
        changeShape((shape) => xyMatrixEdits.updateArrowLabelPosition(shape, arrow, label, to));
      // Without "as const" this would be an array of mixed values rather than the pair of key and
      // action that the Map takes.
      return [`change:${to}`, move] as const;
    }),
    ...free.map((to) => [`add:${to}`, () => onAdd(to)] as const),
    [
      "delete",
      () => changeShape((shape) => xyMatrixEdits.removeArrowLabel(shape, arrow, position)),
    ],
  ]);
  // The box always has the value "current", whose hidden entry shows the position. That key has no
  // action, so the lookup finds nothing and does nothing for it.
  return (
    <div className="xymatrix-label">
      <SelectBox<string>
        {...common}
        title="Label position"
        ariaLabel="Label position"
        width={58}
        expansionWidth={190}
        value="current"
        data={[
          { key: "current", value: position, hidden: true },
          ...free.map((to) => ({
            key: `change:${to}`,
            value: `Change to ${capitalize(to)} Position`,
          })),
          ...free.map((to) => ({ key: `add:${to}`, value: `Add new ${capitalize(to)} Position` })),
          { key: "delete", value: "Delete this label" },
        ]}
        onChange={(action) => actions.get(action)?.()}
      />
      {model && (
        <PlotModelInput
          label={`Label ${position}`}
          model={model}
          MathTypeClss={MathTypeClss}
          insidePlotFunction={false}
          startsSelected={isAdded}
          onModelChange={(next) => changeText(editorId, next)}
        />
      )}
    </div>
  );
}
