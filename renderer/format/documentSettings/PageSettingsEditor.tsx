/*
 * Keeps a draft of the page settings in its state, which the surrounding dialog reads through
 * getData. The controls write to the draft through change, changeSpellCheck or changeSize, so
 * nothing reaches the document from here. Larger settings have dialogs of their own, which share
 * one modal layer; state.open says which of them it shows. Those dialogs start from the draft and
 * hand their result back to it, so opening one again shows what was chosen before.
 */
import { Component, type ReactNode } from "react";
import { FontNameSelect } from "../../fields/FontNameSelect.tsx";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import { clamp } from "../../model/geometry/clamp.ts";
import type { UserSpellCheckInfo } from "../../model/records/storeTypes.ts";
import type { PageSpellCheck } from "../../model/records/types.ts";
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";
import { spellCheckWorkers } from "../../spellcheck/spellCheckWorkers.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { Tooltip } from "../../ui/controls/Tooltip.tsx";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { LocalFontsDialog } from "../LocalFontsDialog.tsx";
import { MathFontSelect } from "../MathFontSelect.tsx";
import { ParagraphSpacingDialog } from "../ParagraphSpacingDialog.tsx";
import { BracketSettingsDialog } from "./BracketSettingsDialog.tsx";
import { CompatibilitySettingsDialog } from "./CompatibilitySettingsDialog.tsx";
import { DocumentSizeDialog } from "./DocumentSizeDialog.tsx";
import "./documentSettings.css";
import {
  fontSizePixelOptions,
  largestFontSize,
  smallestFontSize,
} from "../../fields/fontSizePixelOptions.ts";
import { LazyMathSettingsDialog } from "./LazyMathSettingsDialog.tsx";
import { MathFontFamilySelect } from "./MathFontFamilySelect.tsx";
import { SpellCheckLanguageSelect } from "./SpellCheckLanguageSelect.tsx";
import { WorksheetLabelsDialog } from "./WorksheetLabelsDialog.tsx";

/**
 * What the editor needs from its surroundings besides the settings themselves. It is a type of its
 * own so that an enclosing component can take the same props and pass them on.
 */
export interface PageSettingsServices {
  /** What the page measures in pixels while the settings name no width. */
  readonly unsetWidth: number;
  /**
   * May be undefined, and is handed on like that to the language select, which copes with it.
   */
  readonly spellCheckInfo: UserSpellCheckInfo | undefined;
  /** Opens the dictionary manager; without it there is no such choice. */
  readonly onRequestDicManager?: (() => void) | undefined;
  /**
   * Words ignored in general don't belong to the draft: they are passed on when they are saved,
   * whether or not the page settings are accepted later.
   */
  readonly onGlobalIgnoreSaved: (words: string) => unknown;
  /**
   * Without it the font select gets no callback for local fonts, and the dialog for them renders
   * nothing.
   */
  readonly requestLocalFonts?: (() => Promise<readonly string[]>) | undefined;
  /** Measures the document's mathematics anew; the dialog has closed before. */
  readonly onRequestRefreshLazy: () => void;
}

interface PageSettingsEditorProps extends PageSettingsServices {
  /**
   * Read once to start the draft. Later values don't replace the draft, except for the spelling
   * language.
   */
  readonly data: MergedPageSettings;
}

/**
 * A single name rather than a flag for each dialog, so two of them can't be open together.
 */
type SmallDialog =
  | "local-fonts"
  | "paragraph"
  | "brackets"
  | "compatibility"
  | "worksheet-labels"
  | "lazy-math"
  | "refresh";

interface PageSettingsEditorState {
  /**
   * The draft. Members that nobody touched are still the same objects as in the props, which lets
   * a comparison by identity find the changed ones.
   */
  readonly data: MergedPageSettings;
  /** With the sizes of text and formulas that were chosen for each other. */
  readonly sized: MergedPageSettings;
  /**
   * The layer is hidden while this is undefined.
   */
  readonly open?: SmallDialog | undefined;
}

/**
 * The sizes that go through changeSize instead of change, because text and formulas depend on each
 * other.
 */
type SizeMember = "fontSize" | "mathFontSize" | "codeSectionFontSize";

/**
 * Created once for the module. A component created during render would be a new type each time,
 * and React would then mount the open dialog afresh and lose what was typed in it.
 */
const SmallDialogLayer = modalService.getModalDialog();

/** One row for each setting. Every control changes a copy, which the dialog takes on OK. */
export class PageSettingsEditor extends Component<
  PageSettingsEditorProps,
  PageSettingsEditorState
> {
  /**
   * Both start as the same object: the sizes that the document came with count as chosen for each
   * other.
   */
  override state: PageSettingsEditorState = { data: this.props.data, sized: this.props.data };

  /**
   * Public, for an owner that holds a ref to this component and fetches the draft when it needs
   * it.
   */
  getData = (): MergedPageSettings => this.state.data;

  /**
   * Runs after changes of state too. Then the previous props are the current ones, the languages
   * are equal and nothing happens.
   */
  override componentDidUpdate({ data: previous }: PageSettingsEditorProps) {
    // The dictionary manager may have removed the language meanwhile.
    const { language } = this.props.data.spellCheck;
    // The comparison keeps this from setting state after every update, which would never end. Only
    // the language is taken over, so ignored words and other unsaved choices in the draft stay.
    if (language !== previous.spellCheck.language) this.changeSpellCheck({ language });
  }

  /**
   * Merges one level deep: a nested record such as paragraph has to be given whole. The updater
   * form lets several changes made before the next render add up instead of overwriting each
   * other.
   */
  private readonly change = (change: Partial<MergedPageSettings>) =>
    this.setState(({ data }) => ({ data: { ...data, ...change } }));

  /**
   * Merges one level deeper than change, so that choosing a language keeps the ignored words in
   * the draft, and the other way round.
   */
  private readonly changeSpellCheck = (change: PageSpellCheck) =>
    this.setState(({ data }) => ({
      data: { ...data, spellCheck: { ...data.spellCheck, ...change } },
    }));

  /**
   * Leaves the draft alone, so it serves as cancel as well as the last step of closeWith.
   */
  private readonly close = () => this.setState({ open: undefined });

  /**
   * Takes over the result of a small dialog and hides it. An empty change closes the dialog and
   * leaves each setting as it was.
   */
  private closeWith(change: Partial<MergedPageSettings>) {
    this.change(change);
    this.close();
  }

  /**
   * Shows the draft from the state and not the props, which still hold the settings as they were
   * on opening.
   */
  override render(): ReactNode {
    const { data } = this.state;
    const { requestLocalFonts } = this.props;
    return (
      <div className="settings-rows">
        <Row label="Document Size">
          <DocumentSizeDialog
            pageSizeSettings={data.pageSize}
            unsetWidth={this.props.unsetWidth}
            onPageSizeChange={(pageSize) => this.change({ pageSize })}
          />
        </Row>
        <Row label="Default Font">
          <FontNameSelect
            width={160}
            expansionWidth={200}
            fontName={data.fontName}
            onFontNameChange={(fontName) => this.change({ fontName })}
            onRequestLocalFont={requestLocalFonts && (() => this.setState({ open: "local-fonts" }))}
          />
          {this.renderSize("fontSize", "Default Font Size", 76)}
        </Row>
        <Row label="Line Height">{this.renderLineHeight("textLineHeight", "Line Height")}</Row>
        <Row label="Paragraph Space">{this.renderConfigure("paragraph", "Paragraph Space")}</Row>
        <Row label="Base Math Font">
          <MathFontFamilySelect
            width={160}
            expansionWidth={240}
            fontName={data.mathFontName}
            onFontNameChange={(mathFontName) => this.change({ mathFontName })}
          />
          {this.renderSize("mathFontSize", "Math Font Size", 76)}
        </Row>
        <Row label="Sub Math Font">
          <MathFontSelect
            noDefault
            width={160}
            value={data.subMathFontName}
            baseMathModeFontFamily={data.mathFontName}
            onChange={(subMathFontName) => this.change({ subMathFontName })}
          />
        </Row>
        <Row label="Math Line Height">
          {this.renderLineHeight("mathLineHeight", "Math Line Height")}
        </Row>
        <Row label="Code Section Font Size">
          {this.renderSize("codeSectionFontSize", "Code Section Font Size", 160)}
        </Row>
        <Row label="Spell check language">
          <SpellCheckLanguageSelect
            language={data.spellCheck.language ?? "none"}
            ignoreWords={spellLanguages.getIgnoreWordsOrDefault(data.spellCheck)}
            spellCheckInfo={this.props.spellCheckInfo}
            onLanguageChange={(language) => {
              // Called at the choice and not at OK, so that preloading can start while the user is
              // still in the dialog.
              spellCheckWorkers.preload(language);
              this.changeSpellCheck({ language });
            }}
            onIgnoreWordsChange={(ignoreWords) => this.changeSpellCheck({ ignoreWords })}
            onRequestDicManager={this.props.onRequestDicManager}
            onGlobalIgnoreSaved={this.props.onGlobalIgnoreSaved}
          />
        </Row>
        <Row label="Brackets">{this.renderConfigure("brackets", "Brackets")}</Row>
        <Row label="Compatibility">{this.renderConfigure("compatibility", "Compatibility")}</Row>
        <Row label="Worksheet Labels">
          {this.renderConfigure("worksheet-labels", "Worksheet Labels")}
        </Row>
        <Row
          label={
            <>
              Document Dark Mode
              <Tooltip
                label="Experimental"
                content="Experiment Feature: may be unstable or changed in future"
              >
                <Icon name="warning" size={13} />
              </Tooltip>
            </>
          }
        >
          <CheckBox
            ariaLabel="Document Dark Mode"
            checked={data.isDarkMode}
            onValueChanged={(isDarkMode) => this.change({ isDarkMode })}
          />
        </Row>
        <Row label="Lazy Math">
          {this.renderConfigure("lazy-math", "Lazy Math")}
          <Button onClick={() => this.setState({ open: "refresh" })}>Refresh</Button>
        </Row>
        <SmallDialogLayer show={this.state.open !== undefined}>
          {this.renderSmallDialog()}
        </SmallDialogLayer>
      </div>
    );
  }

  /**
   * The value comes from the draft, so the select for formulas also shows a size that changeSize
   * worked out from the text size.
   */
  private renderSize(member: SizeMember, ariaLabel: string, width: number): ReactNode {
    return (
      <SelectBox
        variant="compact"
        width={width}
        itemsStyle={{ maxHeight: 200 }}
        ariaLabel={ariaLabel}
        data={fontSizePixelOptions}
        value={this.state.data[member]}
        onChange={(size) => this.changeSize(member, size)}
      />
    );
  }

  /** Formulas go along with the text that they stand in. Their own size can still be chosen. */
  private changeSize(member: SizeMember, size: number) {
    // The new formula size is worked out from sized and not from data. Otherwise the rounding of
    // one choice would go into the next, and trying a few text sizes would slowly shift the
    // proportion.
    const { data, sized } = this.state;
    // With 16 for text and 18 for formulas, choosing 11 gives 18 * 11 / 16 = 12.375, so 12.
    // Choosing 16 again gives 18 back; worked out from the rounded 12 it would be 17.
    const mathSize = Math.round((sized.mathFontSize * size) / sized.fontSize);
    // Very small or large text could push the formulas past the sizes allowed. The limit touches
    // the draft alone, so the proportion in sized survives it.
    const mathFontSize = clamp(mathSize, smallestFontSize, largestFontSize);
    // The derived formula size is added for a change of text size only; otherwise the spread of
    // false adds nothing. The chosen member comes last, so a formula size picked by hand is taken
    // as it is.
    const changed = { ...data, ...(member === "fontSize" && { mathFontSize }), [member]: size };
    // A new text size keeps the old base, while a formula or code size makes the present sizes the
    // new one. If text is at 24 and formulas are then set to 32, choosing 12 for text gives 32 *
    // 12 / 24 = 16.
    this.setState({ data: changed, sized: member === "fontSize" ? sized : changed });
  }

  /**
   * Text and mathematics have separate ratios but the same limits and steps, so both rows are
   * built here.
   */
  private renderLineHeight(
    member: "textLineHeight" | "mathLineHeight",
    ariaLabel: string,
  ): ReactNode {
    return (
      <>
        <NumericInput
          ariaLabel={ariaLabel}
          min={1}
          max={50}
          step={0.1}
          decimals={2}
          disableSlider
          style={{ width: 60 }}
          value={this.state.data[member]}
          onValueChanged={(value) => this.change({ [member]: value })}
        />
        <small>(ratio to font size)</small>
      </>
    );
  }

  /**
   * The visible text is the same on each of these buttons, so the aria-label names the setting for
   * screen readers.
   */
  private renderConfigure(dialog: SmallDialog, name: string): ReactNode {
    return (
      <Button
        className="settings-configure"
        aria-label={`Configure ${name}`}
        onClick={() => this.setState({ open: dialog })}
      >
        Configure
      </Button>
    );
  }

  /**
   * The dialogs are mounted when they open and get the draft as it is then. Most results come back
   * through closeWith, which stores and closes in one go.
   */
  private renderSmallDialog(): ReactNode {
    const { data, open } = this.state;
    const { requestLocalFonts } = this.props;
    switch (open) {
      // Closing without a name changes nothing. A chosen name replaces the whole font record, so
      // no other member of the old one is kept.
      case "local-fonts":
        return (
          requestLocalFonts && (
            <LocalFontsDialog
              requestLocalFonts={requestLocalFonts}
              onClose={(name) => this.closeWith(name ? { fontName: { name } } : {})}
            />
          )
        );
      case "paragraph":
        return (
          <ParagraphSpacingDialog
            paragraph={data.paragraph}
            onOk={(paragraph) => this.closeWith({ paragraph })}
          />
        );
      // onClose brings the settings along, so closing this dialog puts them into the draft; the
      // same goes for compatibility below.
      case "brackets":
        return (
          <BracketSettingsDialog
            settings={data.bracketSettings}
            onClose={(bracketSettings) => this.closeWith({ bracketSettings })}
          />
        );
      case "compatibility":
        return (
          <CompatibilitySettingsDialog
            settings={data.compatibility}
            onClose={(compatibility) => this.closeWith({ compatibility })}
          />
        );
      // Cancelling has a callback of its own here, because undefined is a valid result of onOk. It
      // is written over the old labels and means that the usual ones apply.
      case "worksheet-labels":
        return (
          <WorksheetLabelsDialog
            labels={data.worksheetLabels}
            onOk={(worksheetLabels) => this.closeWith({ worksheetLabels })}
            onCancel={this.close}
          />
        );
      // Gets the whole draft and changes it directly, while still open. Closing therefore has
      // nothing left to take over.
      case "lazy-math":
        return (
          <LazyMathSettingsDialog settings={data} onChange={this.change} onClose={this.close} />
        );
      case "refresh":
        return (
          <ConfirmDialog
            show
            title="Refresh math layout"
            okLabel="Refresh"
            icon={<Icon name="info" size="2em" />}
            label={refreshNote}
            onClose={(confirmed) => {
              // The confirmation goes first, whatever the answer was. The refresh then closes the
              // settings dialog around this component and drops the draft, so no state should be
              // set after it.
              this.close();
              if (confirmed) this.props.onRequestRefreshLazy();
            }}
          />
        );
      case undefined:
        return undefined;
    }
  }
}

/**
 * Stands below the class that uses it, which works because it is read during render, after the
 * module has been evaluated.
 */
const refreshNote = (
  <>
    This Action will recalculate Math Areas, it will fix issue relating to Layout Shift on
    Scrolling.
    <br />
    <br />
    Note: Document Settings Dialog will be close immediately without Saving.
  </>
);

/**
 * The label is a plain span that isn't tied to the control, so the controls carry an ariaLabel of
 * their own.
 */
function Row({ label, children }: { readonly label: ReactNode; readonly children: ReactNode }) {
  return (
    <div className="settings-row">
      <span className="settings-label">{label}</span>
      {children}
    </div>
  );
}
