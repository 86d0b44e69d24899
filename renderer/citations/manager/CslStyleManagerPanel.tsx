/*
 * Shows the style, locale and line spacing of a bibliography as rows of controls above a preview.
 * It stores no style setting itself: the values come in as props, and a change goes out through
 * `editing.onChange` for the owner to keep and hand back. Without `editing` the two selects are
 * disabled and the line style row and the XML button are left out, while the preview is still
 * rendered. Its own state is merely whether the dialog with the XML is open.
 */
import { Component, type ReactNode } from "react";
import type { BibLineStyle, CslStyleRef } from "../../model/records/citationRecords.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { bibLineStyleDefaults } from "../bibDocumentHelper.ts";
import { AddCustomCslDialog } from "./AddCustomCslDialog.tsx";
import { BibPreview, type BibPreviewProps } from "./BibPreview.tsx";
import { CslStyleSelect } from "./CslStyleSelect.tsx";
import { cslLocales } from "./citationEngine.ts";

interface CslStyleManagerPanelProps extends Omit<BibPreviewProps, "onLoadStateChange"> {
  readonly previewHeight: number;
  /** Without it the panel only shows what the bibliography has. */
  readonly editing?: CslStyleEditing | undefined;
}

interface CslStyleEditing {
  readonly recentCslStyles: readonly CslStyleRef[];
  readonly onRecentCslStyleAdded: (style: CslStyleRef) => void;
  readonly onChange: (change: CslStyleChange) => void;
}

/**
 * The panel sends one field per call, so the receiver has to merge it into what it has. A
 * `lineStyle` comes whole, with the untouched settings already merged in, and can replace the old
 * one.
 */
export interface CslStyleChange {
  readonly cslStyle?: CslStyleRef;
  readonly cslLocale?: string;
  readonly lineStyle?: BibLineStyle;
}

const locales = cslLocales.map((key) => ({ key, value: key }));

/** The style of a bibliography, with a preview of what it does. */
export class CslStyleManagerPanel extends Component<
  CslStyleManagerPanelProps,
  { readonly showsXml: boolean }
> {
  override state = { showsXml: false };

  override render(): ReactNode {
    // What remains goes to BibPreview as it is, so a prop added to BibPreviewProps gets there
    // without a change here.
    const { editing, previewHeight, ...preview } = this.props;
    const { cslLocale, cslStyle } = preview;
    return (
      <>
        <div className="bib-row">
          <span>Format:</span>
          <CslStyleSelect
            cslStyle={cslStyle}
            recentCslStyles={editing?.recentCslStyles ?? []}
            disabled={!editing}
            onCslStyleChange={(style) => editing?.onChange({ cslStyle: style })}
            onRecentCslStyleAdded={(style) => editing?.onRecentCslStyleAdded(style)}
          />
          <span>Locale:</span>
          <SelectBox
            width={100}
            ariaLabel="Locale"
            data={locales}
            value={cslLocale}
            disabled={!editing}
            onChange={(locale) => editing?.onChange({ cslLocale: locale })}
          />
          {editing && <Button onClick={() => this.setState({ showsXml: true })}>Show XML</Button>}
        </div>
        {editing && this.renderLineStyle((lineStyle) => editing.onChange({ lineStyle }))}
        <div className="bib-preview" style={{ height: previewHeight }}>
          <BibPreview {...preview} />
        </div>
        {this.state.showsXml && (
          <AddCustomCslDialog
            shownStyle={cslStyle}
            onClose={() => this.setState({ showsXml: false })}
          />
        )}
      </>
    );
  }

  private renderLineStyle(onChange: (lineStyle: BibLineStyle) => void): ReactNode {
    const { defaultSpacing, defulatLineHeight } = bibLineStyleDefaults;
    const lineStyle = this.props.lineStyle ?? {};
    const {
      detectUrl,
      lineHeightEm,
      padLeftEm,
      pSpacing = defaultSpacing,
      urlHighlight,
    } = lineStyle;
    // Spreads the stored line style, not the values shown, so a default isn't saved by editing
    // something else. With `{ padLeftEm: 2 }` stored, ticking the link detection gives `{
    // padLeftEm: 2, detectUrl: true }`, and an absent line height stays absent.
    const set = (change: BibLineStyle) => onChange({ ...lineStyle, ...change });
    // Both distances are saved as one object. If none is stored, `pSpacing` stands for the
    // defaults here, so setting the space before to 1 also saves the default space after.
    const setSpacing = (change: BibLineStyle["pSpacing"]) =>
      set({ pSpacing: { ...pSpacing, ...change } });
    return (
      <div className="bib-row">
        <span>Line Height:</span>
        {renderLength("Line height", lineHeightEm ?? defulatLineHeight, (value) =>
          set({ lineHeightEm: value }),
        )}
        <span>Spacing:</span>
        {renderLength("Space before", pSpacing.before, (before) => setSpacing({ before }))}
        {renderLength("Space after", pSpacing.after, (after) => setSpacing({ after }))}
        <span>Pad Left:</span>
        {renderLength("Left padding", padLeftEm, (value) => set({ padLeftEm: value }))}
        <CheckBox
          name="Detect Link"
          checked={Boolean(detectUrl)}
          onValueChanged={(checked) => set({ detectUrl: checked })}
        />
        <CheckBox
          name="Link Highlight"
          checked={Boolean(urlHighlight)}
          onValueChanged={(checked) => set({ urlHighlight: checked })}
        />
      </div>
    );
  }
}

/**
 * A length that isn't set is shown as 0. The check is for undefined and not for a falsy value, so
 * an entered 0 is passed on while an input without a number changes nothing.
 */
const renderLength = (
  title: string,
  value: number | undefined,
  onChange: (value: number) => void,
): ReactNode => (
  <NumericSlider
    title={title}
    value={value ?? 0}
    min={0}
    max={50}
    step={0.1}
    decimals={2}
    disableSlider
    style={{ width: 26 }}
    onValueChanged={(changed) => changed !== undefined && onChange(changed)}
  />
);
