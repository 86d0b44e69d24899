/*
 * Makes the coil computed by springGeometry a shape that can be placed, stretched and set in a
 * panel. The outline, the snap points and the panel's limits all derive from the box and the same
 * few values in the shape's data, so they agree without any stored path. Values missing from the
 * data fall back to springDefaults, which both the shape definition and the local read function
 * use.
 */
import type { ReactNode } from "react";
import type {
  BreakdownInfo,
  CompositeShapeEntity,
  ShapeCreationInfo,
  ShapeSettingsProps,
} from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box } from "../model/records/types.ts";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { sharedIcons } from "../ui/icons/sharedIcons.tsx";
import { toBox } from "./arcHandles.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import type { Corner } from "./outlinePen.ts";
import { getSides } from "./RectShapeManagement.ts";
import { drawIcon } from "./shapeIcon.tsx";
import { PanelRow, ParameterField } from "./shapePanels.tsx";
import { defineShape } from "./shapeRow.ts";
import { type SpringValues, springDefaults, springGeometry } from "./springGeometry.ts";

/**
 * The definition passed to the constructor describes the look; the overrides change what differs
 * from other outline shapes: new shapes get a setting, crossings use the box, and scaling also
 * changes the lengths of the coil.
 */
export class SpringManagement extends OutlineShapeManagement {
  constructor() {
    super(
      defineShape({
        type: "spring",
        combines: "never",
        styles: ["thickness", "strokeColor", "strokeType", "rotation", "skewX"],
        defaults: springDefaults,
        // The coil is an open line with no inside, hence painted as a stroke, and no fill color is
        // among the styles.
        outline: (box, values) => ({
          lines: springGeometry.getLines(toBox(box), values),
          paint: "stroke",
        }),
        // Without a straight end, the box cuts the coil at any height.
        snaps(box, values) {
          // Computed from the same lines as the outline, so the points sit on the drawn ends even
          // where trimming or the box's edge cut the coil. A box without width gives one line,
          // whose two ends are taken.
          const lines = springGeometry.getLines(toBox(box), values);
          const ends = [lines[0]?.p1, lines.at(-1)?.p2];
          return ends.flatMap((end): readonly Corner[] => (end ? [[end.x, end.y]] : []));
        },
        panel: SpringSettings,
      }),
    );
  }

  override getIcon() {
    // Hides the module's constant of the same name, which the sliders use as their icon.
    const coil =
      "M2.87,9.35 C3.25,6.52 4.5,3.7 7,3.7 C12,3.7 12,15 10,15 C8,15 8,3.7 13,3.7 C18,3.7 18,15 16,15 C14,15 14,3.7 19,3.7";
    return drawIcon("spring", <path d={coil} />, "spring");
  }

  /** Each turn would have its own mark where something crosses it. */
  override createShape(info: ShapeCreationInfo): CompositeShapeEntity {
    // Replaces the settings as a whole: anything the base class put there would be lost.
    return { ...super.createShape(info), settings: { blockIntersection: true } };
  }

  override getBreakdownInfoWhenInvalidCache(shape: CompositeShapeEntity): BreakdownInfo {
    // The coil itself stays in data, while the lines given for the box are its plain sides.
    const { data } = super.getBreakdownInfoWhenInvalidCache(shape);
    return { data, boxLines: getSides(shape.data) };
  }

  /** Stretched with others, it keeps its number of turns. */
  override scale(
    shape: CompositeShapeEntity,
    from: Box,
    to: Box,
    isFlipX?: boolean,
  ): CompositeShapeEntity {
    const scaled = super.scale(shape, from, to, isFlipX);
    // Only the width counts, as the coil runs across the box. From 50 to 100 the growth is 2, so
    // the defaults 20, 6 and 20 become 40, 12 and 40. A former width of 0 counts as 1, which keeps
    // the division finite.
    const growth = geometry.rectWidth(scaled.data) / (geometry.rectWidth(shape.data) || 1);
    const { distance, endLength, smallDistance } = read(shape);
    const lengths = {
      distance: distance * growth,
      smallDistance: smallDistance * growth,
      endLength: endLength * growth,
    };
    // The lengths come last so that they win over those in the scaled data, and they are written
    // even if the shape relied on defaults. The trim is a share of a stroke and needs no scaling.
    return { ...scaled, data: { ...scaled.data, ...lengths } };
  }
}

/**
 * Fields in the data win over the defaults. The result also carries the box's own fields along.
 */
const read = ({ data }: CompositeShapeEntity): SpringValues => ({ ...springDefaults, ...data });

const coil = "M1 12 C1 2 9 2 7 12 C5 12 5 2 9 2 C14 2 13 12 12 12 C10 12 11 2 16 2";
const straightEnds = "M2 3 V13 M2 8 H16 M16 3 V13";

/**
 * The key is what gets stored as ends in the shape's data.
 */
const endNames: readonly { readonly key: SpringValues["ends"]; readonly value: string }[] = [
  { key: "none", value: "None" },
  { key: "start", value: "Start" },
  { key: "end", value: "End" },
  { key: "both", value: "Both" },
];

/**
 * Each control edits one field of the shape's data. The trim is a share from 0 to 1 in the
 * geometry, hence the scale of 100 on its slider; it is disabled with a straight start, where the
 * geometry sets it to 0.
 */
function SpringSettings(props: ShapeSettingsProps): ReactNode {
  const { entity, onEntityPropertyChanged } = props;
  const values = read(entity);
  // Also limits the straight length: in a box 100 wide it goes up to 50 with one end and 33 with
  // both. A larger stored length stays in the data but is cut down when drawn.
  const { ends } = values;
  const pixels = { unit: "px", icon: coil, min: 2 };
  return (
    <PanelRow>
      <ParameterField
        panel={props}
        slider={{
          ...pixels,
          parameter: "distance",
          title: "Spring Option One",
          standard: springDefaults.distance,
          max: 100,
        }}
      />
      <ParameterField
        panel={props}
        slider={{
          ...pixels,
          parameter: "smallDistance",
          title: "Spring Option Two",
          standard: springDefaults.smallDistance,
          max: 50,
        }}
      />
      <ParameterField
        panel={props}
        slider={{
          parameter: "trimPercentage",
          title: "Spring Option Three",
          icon: coil,
          standard: 0,
          min: 0,
          max: 100,
          unit: "%",
          scale: 100,
          disabled: ends === "start" || ends === "both",
        }}
      />
      {sharedIcons.separator1()}
      <SelectBox
        variant="compact"
        title="Spring straight ends"
        ariaLabel="Spring straight ends"
        width={64}
        expansionWidth={90}
        data={endNames}
        value={ends}
        onChange={(key) => onEntityPropertyChanged(entity, "data", "ends", key)}
      />
      {ends !== "none" && (
        <ParameterField
          panel={props}
          slider={{
            parameter: "endLength",
            title: "Straight end length",
            icon: straightEnds,
            standard: springDefaults.endLength,
            min: 0,
            max: Math.floor(springGeometry.getMaxEndLength(entity.data, ends)),
            unit: "px",
          }}
        />
      )}
    </PanelRow>
  );
}
