/*
 * Places arrows to the left, to the right and below a label's measured frame, and reports a mouse
 * or touch press on one of them together with the label. Each stands at an extreme point of the
 * frame box, pushed outwards. Offset and scale are divided by the zoom ratio, so the arrows keep
 * their size on the screen. Nothing is drawn while the frame can't be measured.
 */
import type { MouseEvent, ReactNode, TouchEvent } from "react";
import { appEnvironment } from "../../model/appEnvironment.ts";
import { geometry } from "../../model/geometry.ts";
import { getExtremes, getFrameBox } from "../editorFrameSnapShapes.ts";
import type { LabelEditorModel, LabelRefMap } from "../types.ts";
import { measureFrame } from "./EditorFramesLayer.tsx";

interface ConnectionPointsProps {
  readonly label: LabelEditorModel;
  readonly refMap: LabelRefMap;
  readonly zoomRatio: number;
  readonly onConnectionPointMouseDown: (
    label: LabelEditorModel,
    event: MouseEvent | TouchEvent,
  ) => void;
}

const distance = 15;
const size = 10;
// Above the label is the handle that turns it.
const sides = [
  { name: "left", index: 3, angle: 180 },
  { name: "right", index: 1, angle: 0 },
  { name: "bottom", index: 2, angle: 90 },
] as const;

/** Arrows beside the selected label, from which connections are drawn out. */
export function ConnectionPoints(props: ConnectionPointsProps): ReactNode {
  const { label, onConnectionPointMouseDown, refMap, zoomRatio } = props;
  const frame = measureFrame(label, refMap);
  if (!frame) return null;
  const extremes = getExtremes(getFrameBox(frame));
  // At a zoom ratio of 2 the scale is 0.5 and the offset below is 7.5, so on the screen the handle
  // is again 10 wide and 15 away.
  const scale = (appEnvironment.isMobileOrTablet() ? 1.4 : 1) / zoomRatio;
  return sides.map(({ angle, index, name }) => {
    // The offset first points right and is then turned to its side: at zoom 1 the left handle gets
    // (-15, 0).
    const away = geometry.pointRotate({ x: distance / zoomRatio, y: 0 }, { x: 0, y: 0 }, angle);
    const { x, y } = geometry.addPoint(extremes[index], away);
    const press = (event: MouseEvent | TouchEvent) => onConnectionPointMouseDown(label, event);
    return (
      <g
        key={name}
        className={`connection-point ${name}`}
        transform={`translate(${x} ${y}) rotate(${angle}) scale(${scale})`}
      >
        <path d="M-5-1.5H0V-5L5.5 0L0 5V1.5H-5Z" />
        <rect
          className="frame-rect"
          x={-size / 2}
          y={-size / 2}
          width={size}
          height={size}
          onMouseDown={press}
          onTouchStart={press}
        />
      </g>
    );
  });
}
