/*
 * Defines two shapes cut out of an ellipse by a pair of angles, with the same defaults, handles
 * and snaps. Each is described as a filled sector followed by a stroked line. The second one takes
 * over its own rendering as soon as either end has a tip, and then builds the visible line and the
 * tips from the curve of that stroked part.
 */
import type { ReactNode } from "react";
import { ArrowTip } from "../diagram/arrows/ArrowPath.tsx";
import { buildBezierArrowInfo } from "../diagram/arrows/arrowInfo.ts";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type {
  ArrowTipName,
  CompositeShapeEntity,
  ShapeSettingsProps,
  ShapeViewProps,
} from "../diagram/types.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import type { ShapeRect } from "../model/records/types.ts";
import { ArrowHeadPicker, ArrowTailPicker } from "../ui/pickers/ArrowTipPickers.tsx";
import { type AngleRange, getAngleHandles, getArc, getArcSnaps } from "./arcHandles.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import { loop, type ShapePart, trail } from "./outlinePen.ts";
import { HitOutline, ShapeGroup, ShapeParts } from "./ShapeView.tsx";
import { ArcSettings, PanelRow } from "./shapePanels.tsx";
import { defineShape, type ShapeRow } from "./shapeRow.ts";

type Settings = { readonly [key: string]: unknown };

const cut = {
  defaults: { angle1: 70, angle2: 290 },
  offers: "corners",
  snaps: getArcSnaps,
  // Gives the handles fixed keys by their order: `ap1` moves the start, `ap2` the end.
  handles: (box: BoxFrame, range: AngleRange) =>
    getAngleHandles(box, range).map((handle, index) => ({ ...handle, key: `ap${index + 1}` })),
} as const;

/**
 * The centre as last point of the loop adds the two straight sides.
 */
const getSector = (box: BoxFrame, range: AngleRange): ShapePart =>
  loop(...getArc(box, range), [box.cx, box.cy]);

/**
 * With `centerConnectLine` the straight sides belong to the line; without it the line is the open
 * curve. `combines` uses the same function, so it agrees with what is stroked.
 */
const getLine = (box: BoxFrame, range: AngleRange, { centerConnectLine }: Settings): ShapePart =>
  centerConnectLine ? getSector(box, range) : trail(...getArc(box, range));

/** A fill always covers the sector, whether or not its straight sides are drawn. */
export const arcShape: ShapeRow = defineShape({
  ...cut,
  type: "arc",
  // The fill comes first so that the stroke is painted over it.
  outline: (box, range, settings) => [
    { ...getSector(box, range), paint: "fill" },
    { ...getLine(box, range, settings), paint: "stroke" },
  ],
  combines: getLine,
  panel: ArcSettings,
});

interface DocArcData extends ShapeRect {
  readonly head?: ArrowTipName;
  readonly tail?: ArrowTipName;
  readonly headScale?: number;
  readonly angleBy?: number;
}

/** An arc that can be an arrow. */
export class DocArcManagement extends OutlineShapeManagement {
  constructor() {
    super(
      defineShape({
        ...cut,
        type: "doc-arc",
        size: [60, 70],
        // `render` takes these two parts by position, so their order and number must stay.
        outline: (box, range) => [
          { ...getSector(box, range), paint: "fill" },
          { ...trail(...getArc(box, range)), paint: "stroke" },
        ],
        combines: (box, range) => trail(...getArc(box, range)),
        panel: ArrowTipSettings,
      }),
    );
  }

  protected override render(props: ShapeViewProps): ReactNode {
    const { angleBy = 6, head, headScale, tail } = props.shape.data as DocArcData;
    // Without a tip the two parts need nothing special.
    if (!hasTip(head) && !hasTip(tail)) return super.render(props);
    const { style } = props.styleInfo;
    // Relies on the order in `outline`: the sector, then the curve.
    const [sector, line] = this.getParts(props.shape) as readonly [ShapePart, ShapePart];
    const { headInfo, pathsInfo, tailInfo } = buildBezierArrowInfo(
      line.lines as readonly CubicBezierData[],
      { head, tail, headScale, angleBy, thickness: props.shape.style?.thickness },
    );
    // `ShapeParts` makes no hit line for a part painted as fill, so the curve gets its own
    // `HitOutline`. That one uses the whole arc, while the visible path is the one computed
    // together with the tips.
    return (
      <ShapeGroup view={props}>
        <ShapeParts view={props} parts={[sector]} />
        <HitOutline view={props} d={svgPathData.pathsD(line.lines)} />
        <path
          className="real"
          d={svgPathData.pathsInfoD(pathsInfo)}
          style={{ ...style, fill: "none" }}
        />
        {tailInfo && <ArrowTip tip={tailInfo} style={style} />}
        {headInfo && <ArrowTip tip={headInfo} style={style} />}
      </ShapeGroup>
    );
  }
}

/**
 * No tip is either a missing value or the name "no", which the pickers show for a missing one.
 */
const hasTip = (tip: ArrowTipName | undefined): boolean => Boolean(tip) && tip !== "no";

function ArrowTipSettings({ entity, onEntityPropertyChanged }: ShapeSettingsProps) {
  const { head = "no", tail = "no" } = entity.data as DocArcData;
  // Curried, so that each picker gets a handler bound to its own field of `data`.
  const change = (key: "head" | "tail") => (tip: string) =>
    onEntityPropertyChanged(entity as CompositeShapeEntity, "data", key, tip);
  return (
    <PanelRow>
      <ArrowTailPicker part={tail} onItemSelect={change("tail")} />
      <ArrowHeadPicker part={head} onItemSelect={change("head")} />
    </PanelRow>
  );
}
