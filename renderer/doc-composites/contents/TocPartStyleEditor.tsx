/*
 * Edits the styles in the settings of a table of contents: the one for all entries, or the one for
 * a chosen kind. The component itself only remembers which kind is chosen. The settings come in as
 * props, and each change goes out through onChange as a complete new object, so the parent has to
 * pass it back before the change shows. Reading through getPart and writing through setStyle must
 * pick the same place for a choice.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { BlockStyleSettingsBar } from "../../fields/BlockStyleSettingsBar.tsx";
import type { BlockStyle, PageSettings } from "../../model/records/types.ts";
import { fontSizeResolver } from "../../model/styles/fontSizeResolver.ts";
import { pageSettingsDefaults } from "../../model/styles/pageSettingsDefaults.ts";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import type { TocPartKey, TocPartStyle, TocSettings } from "./tocRecords.ts";
import "./tocSettings.css";

interface TocPartStyleEditorProps {
  readonly settings: TocSettings;
  readonly pageSettings: PageSettings;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onChange: (settings: TocSettings) => void;
}

/**
 * The extra choice is not a key of partStyle; it stands for the style field of the settings.
 */
type PartChoice = TocPartKey | "all";

const partNames: readonly { readonly key: PartChoice; readonly value: string }[] = [
  { key: "all", value: "All" },
  { key: "section-1", value: "Section Level 1" },
  { key: "section-2", value: "Section Level 2" },
  { key: "section-3", value: "Section Level 3" },
  { key: "caption", value: "Caption" },
  { key: "toc-item", value: "Table of Content Item" },
];

/** The look of all entries, or of those of one kind. */
export class TocPartStyleEditor extends Component<
  TocPartStyleEditorProps,
  { readonly partKey: PartChoice }
> {
  override state: { readonly partKey: PartChoice } = { partKey: "all" };

  /**
   * Replaces the chosen style as a whole and keeps the others: with section-2 chosen, section-1
   * and caption stay as they were. Whoever changes a single property has to pass the remaining
   * ones along.
   */
  private readonly setStyle = (style: BlockStyle): void => {
    const { onChange, settings } = this.props;
    const { partKey } = this.state;
    if (partKey === "all") onChange({ ...settings, style });
    else onChange({ ...settings, partStyle: { ...settings.partStyle, [partKey]: style } });
  };

  /** The place of the texts stays, their look goes. */
  private readonly clear = (): void => {
    const { prefixWidthEm, startPaddingEm } = this.getPart();
    // The spacing is not among what is kept, so the line space is cleared together with the look.
    // The style for all entries has no such lengths in this editor and becomes empty.
    const kept: TocPartStyle = { prefixWidthEm, startPaddingEm };
    this.setStyle(this.state.partKey === "all" ? {} : kept);
  };

  /**
   * A kind without a style of its own gives an empty one and not the style for all entries, so the
   * controls show just what was set for that kind.
   */
  private getPart(): TocPartStyle {
    const { partStyle, style } = this.props.settings;
    const { partKey } = this.state;
    return (partKey === "all" ? style : partStyle?.[partKey]) ?? {};
  }

  override render(): ReactNode {
    const { pageSettings, requestPickerSettings } = this.props;
    const { partKey } = this.state;
    // The settings bar has the chosen kind as its key. Another choice mounts a new bar, and
    // nothing that the old one held can end up in the style of another kind.
    return (
      <div className="toc-part-style">
        <div>
          <SelectBox
            data={partNames}
            value={partKey}
            width={150}
            ariaLabel="Entries"
            onChange={(key) => this.setState({ partKey: key })}
          />
          {partKey !== "all" && this.renderLengths(partKey)}
        </div>
        <BlockStyleSettingsBar
          key={partKey}
          blockStyle={this.getPart()}
          onBlockStyleChange={this.setStyle}
          fontBaseSize={pageSettingsDefaults.getOrDefault(pageSettings).fontSize}
          requestFontSizeRatio={fontSizeResolver.handleRequestFontSizeRatioOne}
          requestPickerSettings={requestPickerSettings}
          isFontBgColorHidden
          showClearButton
          onClear={this.clear}
        />
      </div>
    );
  }

  private renderLengths(partKey: TocPartKey): ReactNode {
    const part = this.getPart();
    const { prefixWidthEm, spacing = { before: 0, after: 0 }, startPaddingEm } = part;
    // Merged over the whole part because setStyle replaces it: a new startPaddingEm of 1.5 leaves
    // prefixWidthEm and the look in place. Spacing is an object of its own, so its two inputs
    // spread it themselves to keep the other side.
    const change = (changed: TocPartStyle) => this.setStyle({ ...part, ...changed });
    return (
      <>
        <span>Pad Start:</span>
        <LengthInput
          title="Pad Start"
          value={startPaddingEm}
          onChange={(value) => change({ startPaddingEm: value })}
        />
        {partKey !== "toc-item" && (
          <>
            <span>Prefix Width:</span>
            <LengthInput
              title="Prefix Width"
              value={prefixWidthEm}
              onChange={(value) => change({ prefixWidthEm: value })}
            />
          </>
        )}
        <span>Line Space:</span>
        <LengthInput
          title="Line Space before"
          value={spacing.before}
          onChange={(before = 0) => change({ spacing: { ...spacing, before } })}
        />
        <LengthInput
          title="Line Space after"
          value={spacing.after}
          onChange={(after = 0) => change({ spacing: { ...spacing, after } })}
        />
      </>
    );
  }
}

interface LengthInputProps {
  readonly title: string;
  readonly value: number | undefined;
  readonly onChange: (value: number | undefined) => void;
}

/**
 * A length that was not set shows as 0, but stays unset in the settings until the user changes it.
 */
function LengthInput({ onChange, title, value = 0 }: LengthInputProps): ReactNode {
  return (
    <NumericSlider
      title={title}
      value={value}
      min={0}
      max={50}
      step={0.1}
      decimals={2}
      disableSlider
      style={{ width: 30 }}
      onValueChanged={onChange}
    />
  );
}
