/*
 * Places three handles around the frame of a label and reports a press on one of them together
 * with that label. Their sizes and distances are divided by the zoom ratio, so they look the same
 * on the screen at any zoom.
 */
import type { MouseEvent, ReactNode, TouchEvent } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { Box } from "../../model/records/types.ts";
import "./connections.css";
import { getExtremes } from "../snapping/editorFrameSnapShapes.ts";
import type { LabelEditorModel, ZoomInfo } from "../types.ts";

export interface ConnectionPointsProps {
  readonly model: LabelEditorModel;
  /** Around the label's frame (`getFrameBox`). */
  readonly frameBox: Box;
  onConnectionPointMouseDown(label: LabelEditorModel, event: MouseEvent | TouchEvent): void;
  getDZContainer(): ZoomInfo;
}

/**
 * This and the distance are in screen pixels. At a zoom ratio of 2 a pixel is 0.5 units, so the
 * square is 5 units wide and stands 7.5 units from the frame.
 */
const hitSize = 10;
const distance = 15;
const touchScale = 1.4;

/** Arrows beside a selected label, from which a new connection is dragged out. None is on top,
 * where the rotation handle stands. */
export function ConnectionPoints(props: ConnectionPointsProps): ReactNode {
  const { model, frameBox, onConnectionPointMouseDown } = props;
  const pixel = 1 / props.getDZContainer().zoomRatio;
  const size = hitSize * pixel;
  const [, right, bottom, left] = getExtremes(frameBox);
  const places = [
    { side: "left", x: left.x - distance * pixel, y: left.y, angle: 180 },
    { side: "right", x: right.x + distance * pixel, y: right.y, angle: 0 },
    { side: "bottom", x: bottom.x, y: bottom.y + distance * pixel, angle: 90 },
  ];
  // Applied after the translation, so a handle grows around its own centre and its distance from
  // the frame stays the same.
  const scale = appEnvironment.isMobileOrTablet() ? touchScale : 1;
  const onPress = (event: MouseEvent | TouchEvent) => onConnectionPointMouseDown(model, event);
  return places.map(({ side, x, y, angle }) => (
    <g
      key={side}
      className="connection-point no-print"
      transform={`translate(${x},${y}) scale(${scale})`}
      onMouseDown={onPress}
      onTouchStart={onPress}
    >
      <rect className="frame-rect" x={-size / 2} y={-size / 2} width={size} height={size} />
      <path
        d="M-4,-1.5 H0 V-4 L5,0 L0,4 V1.5 H-4 Z"
        transform={`rotate(${angle}) scale(${pixel})`}
      />
    </g>
  ));
}
