/*
 * Lets the user try out settings for a table of contents and see the list they give before
 * accepting them. The state holds a draft of the settings together with the preview made from it.
 * The controls go through change or setSettings, and both have createState make the pair anew, so
 * that draft and preview fit each other. The preview is a small editor model whose only line holds
 * the list, shown by a read-only MathEditor. The draft leaves the dialog only with OK; cancelling
 * calls onClose without it.
 */
import { Component, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, PageSettings } from "../../model/records/types.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { TocPartStyleEditor } from "./TocPartStyleEditor.tsx";
import {
  emptyListHint,
  type TableOfContentBlock,
  type TocSettings,
  tocDefaults,
} from "./tocRecords.ts";
import "./tocSettings.css";

interface TocSettingsDialogProps {
  readonly settings: TocSettings;
  readonly pageSettings: PageSettings;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly isDarkMode: boolean;
  /** The document's list as it would be with the settings. */
  readonly buildPreview: (settings: TocSettings) => TableOfContentBlock;
  /** Without settings the user has cancelled. */
  readonly onClose: (settings?: TocSettings) => void;
}

interface TocSettingsDialogState {
  readonly settings: TocSettings;
  /** Nothing where no entry would show. */
  readonly preview: EditorModel | undefined;
}

/**
 * Names the settings that are on or off, found by their types. Keys with another type of value
 * turn into never, which vanishes from the union, so a flag list that names lineHeight doesn't
 * compile. The -? is needed because optional keys would otherwise add undefined to the union.
 */
type Flag = {
  [K in keyof TocSettings]-?: TocSettings[K] extends boolean | undefined ? K : never;
}[keyof TocSettings];
type Flags = readonly (readonly [flag: Flag, name: string])[];

const generalFlags: Flags = [
  ["pageNumberConnectLine", "Show Dotted Line"],
  ["showPageNumberOnPrint", "Show Page Number on Print"],
  ["showSection", "Show Section"],
];
const otherEntries: Flags = [
  ["drawingCaption", "Show Drawing Caption"],
  ["imageCaption", "Show Image Caption"],
  ["tableCaption", "Show Table Caption"],
  ["showTocItem", "Show Table Of Content Item"],
];
const levels = [1, 2, 3].map((level) => ({ key: level, value: String(level) }));

/**
 * Fetched once outside of render: React mounts the whole content anew when the type of a component
 * changes between two renders.
 */
const DialogLayer = modalService.getModalDialog();

/** What a table of contents lists and how it looks, with the list as it will be. */
export class TocSettingsDialog extends Component<TocSettingsDialogProps, TocSettingsDialogState> {
  /**
   * Runs while the instance is being constructed. The props are already set by the base class, and
   * createState is there because it is a method; the arrow functions further down are fields and
   * don't exist yet.
   */
  override state: TocSettingsDialogState = this.createState(this.props.settings);

  private createState(settings: TocSettings): TocSettingsDialogState {
    const { buildPreview, pageSettings } = this.props;
    // Builds the list from the whole document, and does so for each change of a control.
    const block = buildPreview(settings);
    const { id = block.id, lines = [] } = block.tableOfContent ?? {};
    // The draft is kept although there is nothing to preview, so that turning on another kind of
    // entry can bring the preview back.
    if (lines.length === 0) return { settings, preview: undefined };
    // The isPreview mark makes the list number its entries by position. It stays in this copy,
    // since OK returns the settings alone.
    const preview = { ...block, tableOfContent: { id, lines, isPreview: true } };
    const model = modelFactory.createEditorWith([modelFactory.createLineFromBlock(preview)]);
    // The document's page settings go into the model, so the preview doesn't depend on those that
    // a new model would come with.
    return { settings, preview: { ...model, pageSettings } };
  }

  /**
   * Expects complete settings, as TocPartStyleEditor delivers them. For a few changed keys there
   * is change, which merges them over the draft.
   */
  private readonly setSettings = (settings: TocSettings): void =>
    this.setState(this.createState(settings));
  private readonly change = (changed: TocSettings): void =>
    this.setSettings({ ...this.state.settings, ...changed });

  override render(): ReactNode {
    const { isDarkMode, onClose, pageSettings, requestPickerSettings } = this.props;
    const { preview, settings } = this.state;
    // The defaults fill in for display only and don't get into the draft. A key that is present
    // but undefined overrides its default in this spread, so the level box falls back once more,
    // which also covers 0.
    const { lineHeight, sectionLevel, showSection } = { ...tocDefaults, ...settings };
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Table of contents"
          size="medium"
          scroll="dialog"
          style={{ ...modalService.getCenterStyle(), width: 550, maxWidth: "95vw" }}
          okLabel="OK"
          onOk={() => onClose(settings)}
          onCancel={() => onClose()}
        >
          <div className="toc-settings">
            <TocPartStyleEditor
              settings={settings}
              pageSettings={pageSettings}
              requestPickerSettings={requestPickerSettings}
              onChange={this.setSettings}
            />
            <div className="toc-settings-columns">
              <div>
                {this.renderFlags(generalFlags)}
                <div className="labelled">
                  <span>Section Level</span>
                  <SelectBox
                    data={levels}
                    value={sectionLevel || tocDefaults.sectionLevel}
                    width={100}
                    disabled={!showSection}
                    ariaLabel="Section Level"
                    onChange={(level) => this.change({ sectionLevel: level })}
                  />
                </div>
              </div>
              <div>
                {this.renderFlags(otherEntries)}
                <div className="labelled">
                  <span>Line Height</span>
                  <NumericSlider
                    title="Line Height"
                    unit="(ratio to font size)"
                    value={lineHeight}
                    min={1}
                    max={50}
                    step={0.1}
                    decimals={2}
                    disableSlider
                    style={{ width: 40 }}
                    onValueChanged={(value) => this.change({ lineHeight: value })}
                  />
                </div>
              </div>
            </div>
            <span>Preview</span>
            <div className="toc-preview">
              {preview ? (
                <MathEditor readOnly model={preview} darkMode={isDarkMode} />
              ) : (
                <div className="toc-preview-hint">{emptyListHint}</div>
              )}
            </div>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }

  private renderFlags(flags: Flags): ReactNode {
    // A flag that was never set shows its default. Changing its box stores an explicit true or
    // false in the draft, which from then on wins over the default.
    const shown: TocSettings = { ...tocDefaults, ...this.state.settings };
    return flags.map(([flag, name]) => (
      <CheckBox
        key={flag}
        bigger
        name={name}
        checked={Boolean(shown[flag])}
        onValueChanged={(isOn) => this.change({ [flag]: isOn })}
      />
    ));
  }
}
