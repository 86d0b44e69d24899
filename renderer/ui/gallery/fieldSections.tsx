/*
 * Builds the gallery's samples of number fields, colour and line pickers, and menu buttons. A
 * sample inside `Try` is live: its handler is the `change` function it receives, which stores the
 * new value and renders the sample again with it. The samples outside `Try` get fixed props or
 * none, to show a state such as empty or disabled. The section elements are created once, when the
 * module loads, and the page only places them.
 */
import type { ColorValue } from "../../model/records/types.ts";
import { NumericInput } from "../controls/NumericInput.tsx";
import { NumericSlider } from "../controls/NumericSlider.tsx";
import { Icon } from "../icons/icons.tsx";
import { sharedIcons } from "../icons/sharedIcons.tsx";
import { toolbarIcons } from "../icons/toolbarIcons.tsx";
import { MenuButton } from "../menus/MenuButton.tsx";
import { ArrowHeadPicker, ArrowTailPicker } from "../pickers/ArrowTipPickers.tsx";
import { ColorSelect } from "../pickers/ColorSelect.tsx";
import { StrokeThicknessPicker } from "../pickers/StrokeThicknessPicker.tsx";
import { TextColorSelect } from "../pickers/TextColorSelect.tsx";
import { type GallerySection, Try } from "./Try.tsx";

/**
 * Passed as a function, so the colour picker gets the settings by calling it. Only the first
 * colour sample uses it.
 */
const pickerSettings = () => ({
  // Grants the change for whatever preset is asked about.
  allowChangePresetColor: () => true,
  // Does nothing, so a changed preset colour isn't recorded by the gallery.
  onChangePresetColor: () => {},
});

/**
 * One list for all five menu buttons, with a sample of each kind of entry: plain with an icon,
 * separator, caption that can't be selected, check box and disabled. The separator and the caption
 * carry no `value`, as there is nothing to choose. The `checked` flag is a constant here, and no
 * button below passes a handler that would change the list.
 */
const exports = [
  { value: "png", display: "PNG image", icon: <Icon name="settings" /> },
  { value: "svg", display: "SVG image", icon: <Icon name="settings" /> },
  { isSeperator: true },
  { display: "Options", noSelect: true },
  { value: "background", display: "White background", isCheckBox: true, checked: true },
  { value: "fonts", display: "Embed fonts", isCheckBox: true },
  { value: "pdf", display: "PDF", disabled: true },
];

/**
 * The titles become React keys on the page, so they must differ from those of the other section
 * files too. The explicit type arguments of `Try` widen what `change` accepts: inferred from 12
 * alone, it would refuse undefined. "Width" and "Line height" pass `change` for both the running
 * and the final value, so their state follows during an adjustment, while "Angle" stores only the
 * final one. The row of toolbar icons is read from the `toolbarIcons` object, so an icon added
 * there appears here with its name as tooltip.
 */
export const fieldSections: GallerySection[] = [
  {
    title: "Numbers",
    content: (
      <>
        <div className="gallery-row">
          <Try<number | undefined> initial={12}>
            {(value, change) => (
              <NumericSlider
                title="Width"
                icon={sharedIcons.svgNumberIcon()}
                unit="px"
                value={value}
                min={0}
                max={400}
                onValueChanged={change}
                onValueChanging={change}
              />
            )}
          </Try>
          <Try<number | undefined> initial={30}>
            {(value, change) => (
              <NumericSlider title="Angle" unit="°" value={value} onValueChanged={change} />
            )}
          </Try>
          <NumericSlider title="Spacing" unit="em" showEmpty />
          <NumericSlider title="Fixed" unit="pt" value={11} disabled />
        </div>
        <Try<number | undefined> initial={1.25}>
          {(value, change) => (
            <NumericInput
              ariaLabel="Line height"
              style={{ width: 80 }}
              textAlign="right"
              value={value}
              step={0.05}
              onValueChanged={change}
              onValueChanging={change}
            />
          )}
        </Try>
      </>
    ),
  },
  {
    title: "Colours and lines",
    content: (
      <>
        <div className="gallery-row">
          <Try<ColorValue | null> initial="#4A90E2">
            {(value, change) => (
              <ColorSelect
                value={value}
                onItemSelect={change}
                requestPickerSettings={pickerSettings}
                showChangingPresetColorBtn
                enableMoving
              />
            )}
          </Try>
          <ColorSelect shape="circle" value={[126, 211, 33, 0.5]} />
          <ColorSelect showEmpty />
          <Try<ColorValue | null> initial="#D0021B">
            {(value, change) => <TextColorSelect value={value} onItemSelect={change} />}
          </Try>
          <TextColorSelect value="#000" />
          {sharedIcons.separator()}
          <Try initial={3}>
            {(value, change) => (
              <StrokeThicknessPicker value={value} onItemSelect={change} supportHalfPixel />
            )}
          </Try>
          <StrokeThicknessPicker showEmpty />
          {sharedIcons.separator()}
          <Try initial="<">
            {(part, change) => <ArrowTailPicker part={part} onItemSelect={change} />}
          </Try>
          <Try initial="f>">
            {(part, change) => <ArrowHeadPicker part={part} onItemSelect={change} />}
          </Try>
          <ArrowHeadPicker part="no" />
        </div>
        <div className="gallery-row">
          {Object.entries(toolbarIcons).map(([name, draw]) => (
            <span key={name} title={name}>
              {draw()}
            </span>
          ))}
        </div>
      </>
    ),
  },
  {
    title: "Menu buttons",
    content: (
      <div className="gallery-row">
        <MenuButton label="Export" items={exports} variant="normal" />
        <MenuButton icon={<Icon name="settings" />} ariaLabel="Settings" items={exports} />
        <MenuButton label="Disabled" items={exports} disabled />
        <MenuButton
          label="Save"
          items={exports}
          buttonWithMoreOptionsStyle
          onMainButtonClick={() => {}}
        />
        <MenuButton
          label="Copy"
          items={exports}
          buttonWithMoreOptionsStyle
          buttonWithMoreOptionsStyleClass="btn-normal"
        />
      </div>
    ),
  },
];
