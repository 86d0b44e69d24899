/*
 * Shows a row of buttons that edit one line or polygon: add or remove a point, sharpen curve
 * joints, close or open the outline, wrap it in a box. No edit is kept here. Each press computes a
 * replacement from the current `line` and hands it to `onReplace`, and the next render starts from
 * whatever `line` the parent passes back. Lines without a `type` also get a popup that adds
 * several points at once or splits the line.
 */
import { type ReactNode, useState } from "react";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { canToggleClosed, toggleClosed, wrapInBox } from "../diagram/paths/lineConversions.ts";
import { linePointEditing } from "../diagram/paths/linePointEditing.ts";
import type {
  ArrowEntity,
  PolygonEntity,
  PolylineEntity,
  ShapeEntity,
  SubSelection,
} from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { PanelPopup } from "../fields/PanelPopup.tsx";
import { TextInput } from "../ui/controls/formParts.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";

type Line = ArrowEntity | PolygonEntity;

interface LinePointSettingsProps {
  readonly line: Line;
  readonly subSelection: SubSelection | undefined;
  /**
   * Takes a list because splitting can give back more than one entity for the single line.
   */
  readonly onReplace: (next: readonly ShapeEntity[]) => void;
}

/** The points of one line or polygon. */
export function LinePointSettings(props: LinePointSettingsProps): ReactNode {
  const { line, onReplace, subSelection } = props;
  // The index becomes a number, so "2" gives 2. With another kind of selection, or none, it stays
  // undefined, which turns off removal and is passed on as it is when adding.
  const index = subSelection?.type === "line-point" ? Number(subSelection.index) : undefined;
  const isClosed = line.type === "polygon" || line.type === "polygon-curve";
  const isCurve = line.type === "cubic" || line.type === "polygon-curve";
  const isSharp = Boolean(entitySettings.getSettings(line, "isControlPointBreak"));
  // An edit that yields undefined is dropped, so `onReplace` is called only when there is a new
  // entity to put in place.
  const change = (next: ShapeEntity | undefined) => next && onReplace([next]);
  // Names the state that a press leads to, not the present one: a closed polygon shows "Unclosed".
  const closeTitle = isClosed ? "Unclosed" : "Closed";
  return (
    <PanelRow>
      <PanelButton
        title="Add new Point"
        onPress={() =>
          change(linePointEditing.addPoint(line, index, { x: 50, y: isCurve ? 10 : 50 }))
        }
      >
        <PanelIcon d="M2 13L8 5M5 1.5H11V7.5H5ZM13 8V14M10 11H16" />
      </PanelButton>
      {!line.type && <SeveralPoints line={line} index={index} onReplace={onReplace} />}
      <PanelButton
        title="Remove Selected Point"
        disabled={index === undefined || !linePointEditing.canRemovePoint(line)}
        onPress={() => change(linePointEditing.removeControlPoint(line, { index: index ?? 0 }))}
      >
        <PanelIcon d="M2 13L8 5M5 1.5H11V7.5H5ZM10 11H16" />
      </PanelButton>
      {isCurve && (
        <PanelButton
          title="Disable Smooth At Joint Points"
          selected={isSharp}
          onPress={() => change(linePointEditing.setSharpJoints(line, !isSharp))}
        >
          <PanelIcon d="M1 13C3 3 7 3 9 10M9 10C12 2 15 3 17 7M7 8H11V12H7Z" />
        </PanelButton>
      )}
      {canToggleClosed(line) && (
        <PanelButton title={closeTitle} onPress={() => change(toggleClosed(line))}>
          {closeTitle}
        </PanelButton>
      )}
      <PanelButton title="Wrap inside Box" onPress={() => change(wrapInBox(line))}>
        Boxed
      </PanelButton>
    </PanelRow>
  );
}

/**
 * Narrower than `Line`: the `!line.type` check in the row above lets only polylines through to
 * this popup.
 */
type SeveralPointsProps = Pick<LinePointSettingsProps, "onReplace"> & {
  readonly line: PolylineEntity;
  readonly index: number | undefined;
};

function SeveralPoints({ index, line, onReplace }: SeveralPointsProps): ReactNode {
  const [text, setText] = useState("5");
  // Keeps the count between 1 and 30 whatever is typed: "50" gives 30, "-4" gives 1, and "abc" or
  // "0" falls back to 1 through `|| 1`. The field itself keeps the raw text, so it can be emptied
  // while typing.
  const count = Math.max(1, Math.min(30, Number.parseInt(text, 10) || 1));
  // `edit` runs at the press, not at render. The two adding actions wrap their one line in an
  // array, while the split passes its own list straight on.
  const action = (title: string, edit: () => readonly ShapeEntity[]) => (
    <PanelButton title={title} onPress={() => onReplace(edit())}>
      {title}
    </PanelButton>
  );
  return (
    <PanelPopup title="Several Points" trigger={<Icon name="caret-down" size={12} />}>
      <div className="several-points">
        <TextInput
          aria-label="Number of points"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        {action("Add", () => [linePointEditing.addPoints(line, index, count)])}
        {action("Add Inside", () => [linePointEditing.addPointsInside(line, index, count)])}
        {action("Split", () => linePointEditing.splitStraightLineInside(line, index, count))}
      </div>
    </PanelPopup>
  );
}
