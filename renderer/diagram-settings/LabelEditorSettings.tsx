/*
 * Sets the frame, anchor, text colour, font size and fraction style of the selected labels. The
 * first label supplies the values shown, while a change goes to the whole selection through the
 * given updaters. Controls that would be ambiguous for the selection are left out: the anchor if a
 * label has a fixed size, the font size if text and math labels are mixed, and the fraction style
 * unless all are math.
 */
import type { ReactNode } from "react";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import type { LabelEditorModel, LabelShape } from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import type { MathTypeFuncs } from "../editor-view/types.ts";
import { DraggedColor } from "../fields/DraggedColor.tsx";
import { FontSizeSelect } from "../fields/FontSizeSelect.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import { TextColorSelect } from "../ui/pickers/TextColorSelect.tsx";
import type { ChangeProperties } from "./settingsHost.ts";
import { TextAnchorPicker } from "./TextAnchorPicker.tsx";

/**
 * Fraction style has its own callback because it is no part of the property groups that change
 * writes to.
 */
interface LabelEditorSettingsProps {
  /** The selected labels; the first one's values are shown. */
  readonly labels: readonly LabelEditorModel[];
  readonly change: ChangeProperties;
  readonly editor: MathTypeFuncs;
  readonly onDisplayStyleChange: (isDisplay: boolean) => void;
}

/**
 * Each entry holds the stored frame type, the button title and the icon path. Having no frame is
 * not listed: pressing the active frame again writes undefined, so from "circle" a second press on
 * the circle removes it.
 */
const frames: readonly (readonly [NonNullable<LabelShape["frameType"]>, string, string])[] = [
  ["rectangle", "Rectangle Frame", "M2 3H16V13H2Z"],
  ["ellipse", "Ellipse Frame", "M2 8A7 5 0 0 1 16 8A7 5 0 0 1 2 8Z"],
  ["circle", "Circle Frame", "M3 8A6 6 0 0 1 15 8A6 6 0 0 1 3 8Z"],
];

export function LabelEditorSettings(props: LabelEditorSettingsProps): ReactNode {
  const { change, editor, labels, onDisplayStyleChange } = props;
  const [label] = labels;
  // The caller's check for labels also passes if the selection resolves to no members, so an empty
  // list must be handled here.
  if (!label) return null;
  // Frame type and anchor are changed below without a group, unlike colour and font size, which
  // name "style" and "settings". A label with no anchor is shown as centred, and nothing is
  // written for that.
  const { anchor = "center", frameType, style } = label.shape;
  const isText = Boolean(label.isTextMode);
  // Text mode may be missing, so both sides are turned into booleans: undefined and false both
  // mean math and must not count as different.
  const isSameMode = labels.every(({ isTextMode }) => Boolean(isTextMode) === isText);
  // Text and math labels start from different base sizes, which is why a mixed selection gets no
  // font size field: one base could not be right for both.
  const textSize = editor.getBaseTextModeFontSize();
  // Without a math font size in the page settings the text size is used, so with a text size of 16
  // math labels are based on 16 as well.
  const { mathFontSize = textSize } = editor.getPageSettings();
  return (
    <PanelRow>
      {frames.map(([type, title, icon]) => (
        <PanelButton
          key={type}
          title={title}
          selected={frameType === type}
          onPress={() => change(undefined, { frameType: frameType === type ? undefined : type })}
        >
          <PanelIcon d={icon} />
        </PanelButton>
      ))}
      {labels.every(({ shape }) => !shape.data.size) && (
        <TextAnchorPicker
          anchor={anchor}
          onItemSelect={(value) => change(undefined, { anchor: value })}
        />
      )}
      <DraggedColor onChange={(textColor, mode) => change("style", { textColor }, mode)}>
        {(report) => (
          <TextColorSelect
            value={style?.textColor}
            requestPickerSettings={editor.requestColorPickerSettings}
            onItemSelect={report}
          />
        )}
      </DraggedColor>
      {isSameMode && (
        <FontSizeSelect
          ariaLabel="Font size"
          value={entitySettings.getTextSetting(label, "fontSize")}
          fontBaseSize={isText ? textSize : mathFontSize}
          requestFontSizeRatio={() => 1}
          onChange={(value) => change("settings", { fontSize: value })}
        />
      )}
      {isSameMode && !isText && (
        <MenuButton<boolean>
          variant="toolbar"
          label="..."
          ariaLabel="Size of fractions"
          caret={false}
          items={[
            { value: true, display: "Display Style (\\frac has normal size)" },
            { value: false, display: "Small Style (\\frac has smaller size)" },
          ]}
          onItemSelect={onDisplayStyleChange}
        />
      )}
    </PanelRow>
  );
}
