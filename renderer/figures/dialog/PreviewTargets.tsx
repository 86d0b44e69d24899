/*
 * Lays a button over each label's box so that the label can be taken by mouse or keyboard. It
 * keeps no state and moves nothing itself: events are reported with the label's identity, and
 * selection and highlighting come back as props.
 */
import type { KeyboardEvent, MouseEvent, ReactNode } from "react";
import type { Point } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { growBox, moveBox } from "../labels/labelBoxes.ts";
import type { PreviewTarget } from "./measurePreview.ts";

interface PreviewTargetsProps {
  readonly targets: readonly PreviewTarget[];
  readonly offset: Point;
  readonly selected: string | undefined;
  readonly highlighted: readonly string[];
  readonly onPress: (event: MouseEvent<HTMLElement>, identity: string) => void;
  readonly onKeyDown: (event: KeyboardEvent, identity: string) => void;
  readonly onFocus: (identity: string) => void;
  readonly onBlur: () => void;
  /**
   * Gets undefined when the pointer leaves a label.
   */
  readonly onHover: (identity: string | undefined) => void;
}

/** What lies over the labels of a preview and is taken hold of in their place. */
export function PreviewTargets(props: PreviewTargetsProps): ReactNode {
  const { highlighted, offset, selected, targets } = props;
  // The selected label's button is the Tab stop, or the first one's when nothing is selected: for
  // a, b and c without a selection, a gets tabIndex 0 and the others -1.
  const inTabOrder = selected ?? targets[0]?.identity;
  return targets.map(({ box, identity, name }) => {
    // The box is first moved by the offset and then grown by 3, which leaves a margin for taking
    // hold of small labels.
    const { height, width, x, y } = growBox(moveBox(box, offset), 3);
    const isHighlighted = highlighted.includes(identity);
    return (
      <Button
        key={identity}
        variant="toolbar"
        className={classNames("scientific-preview-label-hit", isHighlighted && "highlighted")}
        style={{ left: x, top: y, width, height }}
        aria-label={`Move label ${name}`}
        aria-pressed={identity === selected}
        title="Drag to move; arrow keys nudge, Shift moves 10 px; Escape cancels"
        tabIndex={identity === inTabOrder ? 0 : -1}
        onMouseDown={(event) => props.onPress(event, identity)}
        onKeyDown={(event) => props.onKeyDown(event, identity)}
        onFocus={() => props.onFocus(identity)}
        onBlur={props.onBlur}
        onMouseEnter={() => props.onHover(identity)}
        onMouseLeave={() => props.onHover(undefined)}
      />
    );
  });
}
