/*
 * Shows the controls for the selected arrows and connections: tips, shaft, middle tip, scale, and
 * either the separators of a ruler or the gap in a shaft. Values are read from the first line
 * alone, while the question of which controls appear is mostly put to all lines. Nothing is stored
 * here: each control hands its new value to `change`, and the panel shows it once it comes back in
 * `lines`.
 */
import type { ReactNode } from "react";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import type { ArrowEntity, ConnectionEntity, DiagramEntity } from "../diagram/types.ts";
import { ArrowScalePicker, HeadAngleDistancePicker } from "../diagram-shapes/arrowPickers.tsx";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { NumberField } from "../fields/NumberField.tsx";
import { ShaftTypePicker } from "../fields/ShaftTypePickers.tsx";
import type { ExpandableState } from "../ui/controls/ExpandableComponent.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import type { ArrowPartPickerProps } from "../ui/pickers/ArrowPartPicker.tsx";
import { ArrowHeadPicker, ArrowTailPicker } from "../ui/pickers/ArrowTipPickers.tsx";
import type { ChangeProperties } from "./settingsHost.ts";

export type LineEntity = ArrowEntity | ConnectionEntity;

/**
 * Other code can rely on this check to narrow an entity to `LineEntity`, so both must name the
 * same two kinds.
 */
export const isLine = (entity: DiagramEntity): entity is LineEntity =>
  entityClassifier.isShapeArrow(entity) || entityClassifier.isConnection(entity);

interface ArrowSettingsProps {
  /** The selected lines; the first one's values are shown. */
  readonly lines: readonly LineEntity[];
  /**
   * The first argument tells where the values belong: undefined for fields of the line itself,
   * such as `head`, and "settings" for those in its nested `settings`, such as `breakWidth`.
   * Number fields also pass on the mode they are given.
   */
  readonly change: ChangeProperties;
}

/** The tips and the shaft of lines, from their start to their end. */
export function ArrowSettings({ change, lines }: ArrowSettingsProps): ReactNode {
  const [line] = lines;
  // An empty selection has to leave here, because `every` is true for an empty list and would show
  // controls for no line.
  if (!line) return null;
  const { angleBy, bpHead, head, headScale, mAngleBy, middle, shaft, tail } = line;
  // A straight line has no `type`. One such line in the selection hides the angle pickers for all.
  const isCurve = lines.every(({ type }) => type);
  // Only the first choice sets `mVer`. With it undefined in all lines, a tip gives { middle: tip,
  // mVer: 1 }; the next tip changes `middle` alone, so a place chosen by hand survives, even 0. If
  // just one line has a place already, none is set for the others. Removing the tip with "no"
  // leaves `mVer` as it is.
  const chooseMiddle = (tip: string) => {
    // A first tip in the middle is centred there.
    const isFirst = tip !== "no" && lines.every(({ mVer }) => mVer === undefined);
    change(undefined, isFirst ? { middle: tip, mVer: 1 } : { middle: tip });
  };
  // Rulers get the separators and other lines the break. A selection that mixes them fails both
  // conditions and gets neither. The break is disabled unless all lines have a single shaft: one
  // entry in `data` for a line with a `type`, two for a straight one. Constants and the class used
  // here are declared further down, which works because rendering starts after the module has
  // loaded.
  return (
    <>
      <PanelRow>
        <ArrowTailPicker
          part={tail ?? "no"}
          onItemSelect={(value) => change(undefined, { tail: value })}
        />
        <ShaftTypePicker
          part={shaft ?? "-"}
          onItemSelect={(value) => change(undefined, { shaft: value })}
        />
        <ArrowHeadPicker
          part={head ?? "no"}
          onItemSelect={(value) => change(undefined, { head: value })}
        />
        {isCurve && (
          <HeadAngleDistancePicker
            headerName="Head Angle from Start:"
            angleByDistance={angleBy}
            onHAngleAtDistanceChange={(value) => change(undefined, { angleBy: value })}
          />
        )}
      </PanelRow>
      <PanelRow>
        <span className="line-piece" />
        <MiddleArrowTypePicker
          part={middle ?? "no"}
          mVer={line.mVer ?? 0}
          onItemSelect={chooseMiddle}
          onMVerChange={(value) => change(undefined, { mVer: value })}
        />
        <span className="line-piece" />
        {isCurve && middle && middle !== "no" && (
          <HeadAngleDistancePicker
            headerName="Head Angle from Middle:"
            angleByDistance={mAngleBy ?? 6}
            onHAngleAtDistanceChange={(value) => change(undefined, { mAngleBy: value })}
          />
        )}
        {lines.every(entityClassifier.isShapeArrow) && (
          <ArrowHeadPicker
            title="Arrow at Each Point"
            part={bpHead ?? "no"}
            onItemSelect={(value) => change(undefined, { bpHead: value })}
          />
        )}
        <ArrowScalePicker
          headScale={headScale}
          onHeadScaleChange={(value) => change(undefined, { headScale: value })}
        />
      </PanelRow>
      <PanelRow>
        {lines.every(entityClassifier.isRullerArrow) && (
          <SeparatorSettings line={line} change={change} />
        )}
        {!lines.some(entityClassifier.isRullerArrow) && (
          <BreakSettings line={line} change={change} isDisabled={!lines.every(hasOneShaft)} />
        )}
      </PanelRow>
    </>
  );
}

/** Only a shaft of one piece has a gap. */
const hasOneShaft = (line: LineEntity): boolean =>
  entityClassifier.isConnection(line) || line.data.length === (line.type ? 1 : 2);

interface MiddleArrowTypePickerProps extends ArrowPartPickerProps {
  /**
   * One of the keys in the select box below, 0 or 1. The caller turns a missing value into 0, so
   * there is always one to show.
   */
  readonly mVer: number;
  readonly onMVerChange: (mVer: number) => void;
}

/**
 * The picker for arrow heads with a select box added, which says where on the line the middle tip
 * sits.
 */
class MiddleArrowTypePicker extends ArrowHeadPicker<MiddleArrowTypePickerProps> {
  override title = "Middle Arrow Type";

  override shouldComponentUpdate(
    props: Readonly<MiddleArrowTypePickerProps>,
    state: Readonly<ExpandableState>,
  ): boolean {
    // A change of place leaves `part` as it was, so the inherited check alone may refuse to
    // render, and the select box would go on showing the old place.
    return super.shouldComponentUpdate(props, state) || props.mVer !== this.props.mVer;
  }

  override abovePlaceHolder(): ReactNode {
    const { mVer, onMVerChange, part } = this.props;
    // Without a tip there is nothing to place.
    if (part === "no") return null;
    return (
      <SelectBox<number>
        variant="compact"
        ariaLabel="Place of the middle arrow"
        width={140}
        data={[
          { key: 0, value: "Arrow Tip Middle" },
          { key: 1, value: "Middle Middle" },
        ]}
        value={mVer}
        onChange={onMVerChange}
      />
    );
  }
}

interface LineFieldsProps {
  readonly line: LineEntity;
  readonly change: ChangeProperties;
}

/**
 * The distance sets how far apart the separators are, the size how long each one is. Both are read
 * through `entitySettings` rather than from `settings` directly, as a line may have no settings of
 * its own.
 */
const SeparatorSettings = ({ change, line: { settings } }: LineFieldsProps): ReactNode => (
  <>
    <NumberField
      title="Separator Unit Distance"
      icon="M1 8H17M4.5 4V12M13.5 4V12"
      unit="px"
      min={2}
      max={10000}
      value={entitySettings.getArrowOrConnectionSettings(settings, "separatorDistance")}
      onChange={(value, mode) => change("settings", { separatorDistance: value }, mode)}
    />
    <NumberField
      title="Separator Size"
      icon="M1 8H17M9 2V14"
      unit="px"
      min={2}
      max={50}
      value={entitySettings.getArrowOrConnectionSettings(settings, "separatorLength")}
      onChange={(value, mode) => change("settings", { separatorLength: value }, mode)}
    />
  </>
);

interface BreakSettingsProps extends LineFieldsProps {
  /** The button stays, so that "Add new Point" behind it doesn't move from under the mouse. */
  readonly isDisabled: boolean;
}

/**
 * The button switches the gap on with a width of 20 and off by setting the width to undefined; the
 * two number fields exist only while there is a width.
 */
function BreakSettings({ change, isDisabled, line }: BreakSettingsProps): ReactNode {
  const { settings } = line;
  // A disabled break looks like none: the button isn't marked and the fields are gone. The stored
  // width isn't touched, so it shows again when the selection allows a break.
  const width = isDisabled ? undefined : settings?.breakWidth;
  // Despite its name this is a fraction from 0 to 1. The field shows it times 100 and divides what
  // is entered: 0.25 appears as 25, and 30 is stored as 0.3. Rounding affects only what is shown,
  // so 0.333 stays stored until somebody edits the field.
  const position = entitySettings.getArrowOrConnectionSettings(settings, "breakPositionPercentage");
  return (
    <>
      <PanelButton
        title="Adding Break In Middle Of Arrow"
        disabled={isDisabled}
        selected={Boolean(width)}
        onPress={() => change("settings", { breakWidth: width ? undefined : 20 })}
      >
        <PanelIcon d="M1 8H6M12 8H17" />
      </PanelButton>
      {width && (
        <>
          <NumberField
            title="Break Size"
            icon="M1 8H4M14 8H17M4 4V12M14 4V12"
            unit="px"
            min={4}
            max={200}
            value={width}
            onChange={(value, mode) => change("settings", { breakWidth: value }, mode)}
          />
          <NumberField
            title="Break Position"
            icon="M1 8H6M12 8H17M9 3V13"
            unit="%"
            min={0}
            max={100}
            value={Math.round(100 * position)}
            onChange={(value, mode) =>
              change("settings", { breakPositionPercentage: value / 100 }, mode)
            }
          />
        </>
      )}
    </>
  );
}
