/*
 * Draws the frames of labels as SVG, sized by the labels' elements on the page. The layer picks
 * the labels that have a frame, measureFrame finds the shape for each, and EditorFrame draws it.
 * Since the sizes come from mounted elements, a label whose element isn't in the refMap yet gets
 * no frame in that render. Measuring also writes its result onto the label.
 */
import type { ReactNode } from "react";
import { diagramEditorKeys } from "../../diagram/diagramEditorKeys.ts";
import { isOwnedEditorId } from "../../diagram/diagramNeighbours.ts";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import { entityStyleInfo } from "../../diagram/entities/entityStyleInfo.ts";
import {
  editorFrameSnapShapes,
  type FrameShape,
} from "../../diagram/snapping/editorFrameSnapShapes.ts";
import type {
  DiagramBlock,
  LabelEditorModel,
  LabelRefMap,
  StyleIdContext,
} from "../../diagram/types.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";

interface EditorFramesLayerProps {
  readonly data: DiagramBlock;
  readonly refMap: LabelRefMap;
  readonly styleContext: StyleIdContext;
  readonly fixedContextHandler: FixedContextHandler;
}

/** The rectangles, ellipses and circles around labels, as large as these are on the page. */
export function EditorFramesLayer({ data, refMap, ...look }: EditorFramesLayerProps): ReactNode {
  // A label needs a frameType and the id of a diagram editor, and isOwnedEditorId must not claim
  // it.
  const framed = diagramEditorKeys
    .getDiagramEditors(data.elements)
    .filter(
      ({ id, shape }) =>
        shape.frameType && idGenerator.isDiagramEditorId(id) && !isOwnedEditorId(data, id),
    );
  return (
    <g className="editor-frames">
      {framed.map((label) => {
        const frame = measureFrame(label, refMap);
        return frame && <EditorFrame key={label.id} label={label} frame={frame} {...look} />;
      })}
    </g>
  );
}

export function measureFrame(label: LabelEditorModel, refMap: LabelRefMap): FrameShape | undefined {
  // The parent of the editor element is looked up, and any missing link on the way ends in
  // undefined instead of an error.
  const container = refMap[label.id]?.editor?.parentElement;
  if (!container) return undefined;
  // A turned label is upright while it is edited; the box beside it stands where it was.
  const shadow = container.previousElementSibling as HTMLElement | null;
  // Whatever element stands right before the container is measured in its place, so nothing else
  // may be put there.
  const text = editorFrameSnapShapes.getTextRectInfo(shadow ?? container, label);
  // A call that finds no container has returned before this, so the label then keeps the
  // ___shapeInfo of its last measuring.
  const frame = editorFrameSnapShapes.getFrameShape(label, text);
  // The LaTeX writer sizes the label's node by it.
  (label as { ___shapeInfo?: FrameShape }).___shapeInfo = frame;
  return frame;
}

interface EditorFrameProps extends Omit<EditorFramesLayerProps, "data" | "refMap"> {
  readonly label: LabelEditorModel;
  readonly frame: FrameShape;
}

function EditorFrame(props: EditorFrameProps): ReactNode {
  const { fixedContextHandler, frame, label, styleContext } = props;
  const { defs, style } = entityStyleInfo.getEntityHtmlStyleInfo(
    label,
    fixedContextHandler.getDefaultBorderColor(),
    styleContext,
  );
  // This counts for rectangles alone. With rx given and ry left out, SVG uses the same radius for
  // both.
  const radius = Number(entitySettings.getTextSetting(label, "cornerRadius"));
  // The shapes are told apart by their keys: rect, or else a center cp with either r for a circle
  // or rx and ry for an ellipse.
  const draw = (shape: FrameShape["shape"]) => {
    if ("rect" in shape) {
      const { height, left, top, width } = shape.rect;
      return <rect x={left} y={top} width={width} height={height} rx={radius} style={style} />;
    }
    const { x, y } = shape.cp;
    return "r" in shape ? (
      <circle cx={x} cy={y} r={shape.r} style={style} />
    ) : (
      <ellipse cx={x} cy={y} rx={shape.rx} ry={shape.ry} style={style} />
    );
  };
  // The outside shape is drawn first, so the inner one lies on top where their fills overlap.
  return (
    <g>
      {defs}
      {frame.outsideShape && draw(frame.outsideShape)}
      {draw(frame.shape)}
    </g>
  );
}
