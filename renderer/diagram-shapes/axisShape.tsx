/*
 * Draws a pair of axes whose crossing `cp` is stored in the record beside the box. Outline,
 * handle, snap point and numbers all get the crossing from `getOrigin`, which supplies one if the
 * record has none. `getTicks` is the common source of tick marks and numbers, so the two stay in
 * step. Since `cp` is an absolute point, `withRect` has to carry it along whenever the box
 * changes.
 */
import type { ReactNode } from "react";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import type {
  CompositeShapeEntity,
  ShapeCreationInfo,
  ShapeSettingsProps,
  ShapeViewProps,
} from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { Point, ShapeRect } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { NumericSlider } from "../ui/controls/NumericSlider.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { sharedIcons } from "../ui/icons/sharedIcons.tsx";
import { TextColorSelect } from "../ui/pickers/TextColorSelect.tsx";
import { toBox } from "./arcHandles.ts";
import { type BoxFrame, toBoxFrame } from "./boxFrame.ts";
import { inkOnDarkPage } from "./inkOnDarkPage.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import { type ShapePart, together, trail } from "./outlinePen.ts";
import { ShapeGroup, ShapeParts } from "./ShapeView.tsx";
import { drawIcon } from "./shapeIcon.tsx";
import { PanelButton, PanelRow } from "./shapePanels.tsx";
import { defineShape } from "./shapeRow.ts";

type Settings = { readonly [key: string]: unknown };

interface AxisData extends ShapeRect {
  /** Where the axes cross, in the box before it is skewed and turned. */
  readonly cp: Point;
}

/**
 * Applied wherever settings are read for ticks or the panel, because a record may hold some of
 * them or none.
 */
const settingDefaults: Settings = {
  separator: false,
  separatorDistance: 20,
  numering: false,
  textColor: "#000",
};

/** Two axes that cross at a point of the box, with ticks and numbers if wanted. */
export class AxisManagement extends OutlineShapeManagement {
  constructor() {
    super(
      defineShape({
        type: "axis2d",
        combines: "never",
        styles: [
          "thickness",
          "strokeColor",
          "intersection",
          "strokeType",
          "textColor",
          "rotation",
          "skewX",
        ],
        defaults: { cp: undefined as Point | undefined },
        // `cp` may be undefined here, as its default is; `getOrigin` deals with that.
        outline: (box, { cp }, settings) => getAxes(box, cp, settings),
        handles: (box, { cp }) => [
          {
            at: getOrigin(box, cp),
            // Keeps the crossing inside the box, so that neither axis leaves it.
            drag: (point) => ({ cp: geometry.clampPoint(point, toBox(box).p1, toBox(box).p2) }),
          },
        ],
        snaps(box, { cp }) {
          const { x, y } = getOrigin(box, cp);
          return [[x, y]];
        },
        panel: AxisSettings,
      }),
    );
  }

  override getSettingDefaultValue(key: string): unknown {
    return settingDefaults[key];
  }

  override getIcon() {
    const arrows = "M5,3 V16 H20 M3,5 L5,3 L7,5 M18,14 L20,16 L18,18";
    return drawIcon("axis2d", <path d={arrows} />, "axis");
  }

  override createShape(info: ShapeCreationInfo): CompositeShapeEntity<AxisData> {
    const { bottom, left, top } = shapePlacement.extractBoundary(info);
    // Aims at 50 below the top, but keeps the box of 100 above the bottom, and never goes below 0.
    // With a top of 0, a bottom of 600 gives 50, a bottom of 120 gives 20 and a bottom of 80 gives
    // 0.
    const y = Math.max(0, Math.min(top + 50, bottom - 100));
    // The crossing is a tenth of the size from the left and from the bottom, the same place that
    // `getOrigin` works out for a record without one.
    return {
      id: idGenerator.nextDiagramCompositeShapeId(),
      type: this.getType(),
      data: {
        p1: { x: left + 50, y },
        p2: { x: left + 150, y: y + 100 },
        cp: { x: left + 60, y: y + 90 },
      },
    };
  }

  /** The axes go on crossing at the same fraction of the box. */
  protected override withRect(shape: CompositeShapeEntity, rect: ShapeRect): CompositeShapeEntity {
    // These are the old box and crossing, from which the fraction is taken. In a box of 100 by 100
    // at (0, 0), a crossing at (10, 90) has the share (0.1, 0.9); widened to 200 by 100, it moves
    // to (20, 90).
    const { cp, p1, p2 } = shape.data as AxisData;
    const moved = super.withRect(shape, rect);
    // Nothing to carry along: `getOrigin` will place the crossing by the new box.
    if (!cp) return moved;
    const share = geometry.absoluteToRelativePoint(p1, cp, p2.x - p1.x, p2.y - p1.y);
    const { height, width } = geometry.rectWidthHeight(rect);
    const origin = geometry.relativeToAbsolutePoint(rect.p1, share, width, height);
    // `super.withRect` has kept the old `cp` as a parameter of the type, so it is replaced here.
    // Clamping holds it in the box.
    return this.changeShapeData(moved, "cp", geometry.clampPoint(origin, rect.p1, rect.p2));
  }

  protected override render(props: ShapeViewProps): ReactNode {
    const { fixedContextHandler, shape } = props;
    // The axes are open lines, so a fill must not be painted between them.
    const style = { ...props.styleInfo.style, fill: "none" };
    const textColor = entityStyles.getEntityStyle(shape, "textColor") ?? "#000";
    const { color, opacity } = colorUtils.getHtmlColorWithOpacity(
      inkOnDarkPage(fixedContextHandler, textColor) ?? textColor,
    );
    return (
      <ShapeGroup view={{ ...props, className: `${props.className} axis2d` }}>
        <ShapeParts
          view={{ ...props, styleInfo: { ...props.styleInfo, style } }}
          parts={this.getParts(shape)}
        />
        <g
          fill={color}
          fillOpacity={opacity}
          stroke="none"
          fontSize={11}
          fontWeight="normal"
          fontFamily="Times New Roman, Times"
          textAnchor="end"
        >
          {getAxisNumbers(shape).map(({ p, text }) => (
            <text key={`${p.x} ${p.y}`} x={p.x} y={p.y}>
              {text}
            </text>
          ))}
        </g>
      </ShapeGroup>
    );
  }
}

/** A record without a crossing has it where a new one does. */
const getOrigin = ({ h, w, x0, y1 }: BoxFrame, cp: Point | undefined): Point =>
  cp ?? { x: x0 + w / 10, y: y1 - h / 10 };

function getAxes(box: BoxFrame, cp: Point | undefined, settings: Settings): readonly ShapePart[] {
  const { x0, x1, y0, y1 } = box;
  const { x, y } = getOrigin(box, cp);
  // Marks cross their axis at right angles, 5 to each side. They sit in the part with the arrow
  // heads, apart from the axes themselves.
  const marks = getTicks(box, cp, settings).map((tick) =>
    tick.axis === "x"
      ? trail([tick.at, y - 5], [tick.at, y + 5])
      : trail([x - 5, tick.at], [x + 5, tick.at]),
  );
  return [
    { ...together(trail([x0, y], [x1, y]), trail([x, y0], [x, y1])), paint: "stroke" },
    {
      ...together(
        trail([x1 - 7, y - 5], [x1, y], [x1 - 7, y + 5]),
        trail([x - 5, y0 + 7], [x, y0], [x + 5, y0 + 7]),
        ...marks,
      ),
      paint: "detail",
    },
  ];
}

/**
 * `at` is a coordinate along the axis in the unturned box. `value` counts steps from the crossing,
 * not pixels, and is negative to the left and below.
 */
interface Tick {
  readonly axis: "x" | "y";
  readonly at: number;
  readonly value: number;
}

/** Each direction ends before the axis does; the arrow heads need more room. */
const roomForHead = 15;
const roomForTail = 5;
/**
 * Limits each of the four directions separately, so a tiny step in a large box cannot create an
 * unbounded number of marks.
 */
const mostTicks = 1000;

function getTicks(box: BoxFrame, cp: Point | undefined, settings: Settings): readonly Tick[] {
  const { separator, separatorDistance } = { ...settingDefaults, ...settings };
  const step = Number(separatorDistance);
  // Written as a negated comparison so that NaN, from a distance that is not a number, is turned
  // away along with zero and negative steps.
  if (!separator || !(step > 0)) return [];
  const { x, y } = getOrigin(box, cp);
  const count = (length: number) => {
    // Counts the multiples of the step that lie strictly within the length: 75 with a step of 20
    // gives 3, and 60 gives 2, as the one at the very end is left out. A length below zero, with
    // the crossing close to an edge, gives 0.
    const whole = Math.max(0, Math.ceil(length / step) - 1);
    return Array.from({ length: Math.min(whole, mostTicks) }, (_, index) => index + 1);
  };
  // The count starts at 1, so the crossing itself has no tick. Screen coordinates grow downwards,
  // hence the subtraction for the positive half of the vertical axis.
  return [
    ...count(box.x1 - x - roomForHead).map(
      (n): Tick => ({ axis: "x", at: x + n * step, value: n }),
    ),
    ...count(x - box.x0 - roomForTail).map(
      (n): Tick => ({ axis: "x", at: x - n * step, value: -n }),
    ),
    ...count(y - box.y0 - roomForHead).map(
      (n): Tick => ({ axis: "y", at: y - n * step, value: n }),
    ),
    ...count(box.y1 - y - roomForTail).map(
      (n): Tick => ({ axis: "y", at: y + n * step, value: -n }),
    ),
  ];
}

/** Numbers stand upright whatever the axes do. */
export function getAxisNumbers({ data, settings = {} }: CompositeShapeEntity) {
  // Numbers also need `separator`, because they are made from the ticks and `getTicks` returns
  // none without it.
  if (!settings.numering) return [];
  const { cp } = data as AxisData;
  const box = toBoxFrame(data);
  const origin = getOrigin(box, cp);
  // The anchor of a number is skewed and turned with the shape, but the text is not. It lies 15
  // below the horizontal axis or 7 to the left of the vertical one, and the text ends there.
  return getTicks(box, cp, settings).map(({ at, axis, value }) => ({
    p: shapeTransforms.pointTransformed(
      data,
      axis === "x" ? { x: at + 3, y: origin.y + 15 } : { x: origin.x - 7, y: at + 3 },
    ),
    text: String(value),
  }));
}

function AxisSettings(props: ShapeSettingsProps): ReactNode {
  const { entity, onEntityPropertyChanged, onEntityPropertyChanging } = props;
  const { numering, separator, separatorDistance } = { ...settingDefaults, ...entity.settings };
  // Takes the current state and stores its opposite.
  const toggle = (key: string, isOn: unknown) =>
    onEntityPropertyChanged(entity, "settings", key, !isOn);
  // The distance, numbers and text colour have an effect with ticks alone, so their controls
  // appear once the separator is on. While the slider moves, values go to the changing callback;
  // the final one goes to the changed callback, unless it is undefined.
  return (
    <PanelRow>
      <PanelButton
        title="Enable Separator"
        selected={Boolean(separator)}
        onPress={() => toggle("separator", separator)}
      >
        {sharedIcons.svgAxisIcon()}
      </PanelButton>
      {Boolean(separator) && (
        <>
          {sharedIcons.separator1()}
          <NumericSlider
            title="Separator distance"
            icon={<PanelIcon d="M3 8 H15 M3 4 V12 M15 4 V12" />}
            unit="px"
            min={5}
            max={200}
            step={1}
            style={{ width: 32 }}
            value={Number(separatorDistance)}
            onValueChanging={(value) =>
              onEntityPropertyChanging(entity, "settings", "separatorDistance", value)
            }
            onValueChanged={(value, typed) =>
              value !== undefined &&
              onEntityPropertyChanged(entity, "settings", "separatorDistance", value, typed)
            }
          />
          <PanelButton
            title="Show Number"
            selected={Boolean(numering)}
            onPress={() => toggle("numering", numering)}
          >
            {sharedIcons.svgNumberIcon()}
          </PanelButton>
          <TextColorSelect
            value={entity.style?.textColor ?? "#000"}
            onItemSelect={(color) => onEntityPropertyChanged(entity, "style", "textColor", color)}
          />
        </>
      )}
    </PanelRow>
  );
}
