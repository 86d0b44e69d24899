/*
 * Draws a code block: the edit area with its lines, a settings bulb while the block is selected, a
 * notice about loading, and the dialog for the user's own languages. Settings are not kept in
 * state but sent up as changed block data, and come back as props. The edit area reports through
 * callbacks when it starts and ends loading a language, and that alone drives the notice. When the
 * user's languages change, refreshLanguage first updates the block's copy and then has the area
 * redraw.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { CodeSectionEditArea } from "./CodeSectionEditArea.tsx";
import { CodeSectionSettings } from "./CodeSectionSettings.tsx";
import "./codeSection.css";
import {
  type CodeSectionBlock,
  type CodeTheme,
  codeLanguages,
} from "../../conversion/codeLanguages.ts";
import { LanguageDefineDialog } from "./LanguageDefineDialog.tsx";

interface CodeSectionState {
  /**
   * Never true together with isError, since showLoading and showFinished set both at once.
   */
  readonly loading: boolean;
  readonly isError: boolean;
  readonly showLanguageDialog: boolean;
}

/** The settings stay open and keep the focus. */
const settingsChange = { preventScroll: true, focusAcquired: true };

/** Program code in the colours of its language. */
export class CodeSection extends CompositeBlockView<CodeSectionBlock, CodeSectionState> {
  override state = { loading: false, isError: false, showLanguageDialog: false };
  protected override readonly containerClassName = "code-section-symbol";

  override isInlineMode(): boolean {
    return false;
  }

  /** The block takes over what the user has changed in a language of their own. */
  refreshLanguage(): void {
    // A built-in language is stored as a string and has no definition in the block that could grow
    // old.
    const { language } = this.props.data;
    if (typeof language !== "object") return;
    const newest = codeLanguages.findCustomLanguage(language.id, this.getLanguageProvider());
    // Compared by identity, so a provider that returns the very object stored causes no change.
    // Where editing isn't allowed the data stays as it is, but the area below still redraws with
    // the newest definition.
    if (newest && newest !== language && this.getMtFuncs().allowEdit()) {
      this.change({ language: newest });
    }
    this.getCodeArea()?.refreshLanguageIfChanged();
  }

  /** One that nobody has coloured is dark on a dark page. */
  private getTheme(): CodeTheme {
    const { codeBlockStyle, theme } = this.props.data;
    // A stored theme or background ends this: a block with a background and no theme is "default"
    // even on a dark page.
    const followsPage = !theme && !codeBlockStyle?.bgColor;
    const isDark = followsPage && this.context.fixedContextHandler.isDarkMode();
    return isDark ? "tomorrow-night" : (theme ?? "default");
  }

  private getCodeArea(): CodeSectionEditArea | undefined {
    // Undefined until the edit area has been mounted under this name, hence the optional call in
    // refreshLanguage.
    return this.refMap.get("rawCode") as CodeSectionEditArea | undefined;
  }

  private getLanguageProvider() {
    return this.getMtFuncs().getCustomLanguageProvider();
  }

  /**
   * Merges at the top level only. Whoever changes part of codeBlockStyle has to pass the rest of
   * it along.
   */
  private readonly change = (changed: Partial<CodeSectionBlock>): void =>
    this.props.onDataChanged({ ...this.props.data, ...changed }, settingsChange);

  protected override renderComponent(): ReactNode {
    // A size of -1, or none, means the size set for code in the whole document; any other value is
    // used as it stands.
    const { codeBlockStyle, fontSize = -1, language, lineNumber } = this.props.data;
    const { fixedContextHandler } = this.context;
    return (
      <div
        className={`code-section theme-${this.getTheme()}`}
        style={{
          background: codeBlockStyle?.bgColor && colorUtils.getHtmlColor(codeBlockStyle.bgColor),
          fontSize: fontSize === -1 ? fixedContextHandler.getCodeSectionFontSize() : fontSize,
        }}
      >
        <CodeSectionEditArea
          {...this.buildMetaDataFromName("rawCode")}
          isTextMode
          showBorder={false}
          showBorderOnSelected={false}
          fontSizeRatio={1}
          readOnly={this.getMtFuncs().isReadOnly()}
          language={language}
          lineNumber={lineNumber}
          customLanguageProvider={this.getLanguageProvider()}
          codeSectionConnector={this.getMtFuncs().getCodeSectionEventConnector()}
          onLoading={this.showLoading}
          onFinished={this.showFinished}
        />
        {this.renderSettings()}
        {this.renderNotification()}
        {this.renderLanguageDialog()}
      </div>
    );
  }

  private readonly showLoading = (): void => {
    // Also clears an earlier error, so a new attempt doesn't start under the old message. The test
    // spares a render if loading is already shown.
    if (!this.state.loading) this.setState({ loading: true, isError: false });
  };

  private readonly showFinished = (isError: boolean): void => {
    const { state } = this;
    // Sets state only if something differs: finishing without an error when nothing was loading
    // and no error was shown changes nothing.
    if (state.loading || state.isError !== isError) this.setState({ loading: false, isError });
  };

  private renderNotification(): ReactNode {
    const { isError, loading } = this.state;
    if (!loading && !isError) return null;
    return (
      <div className={classNames("code-section-notification no-print", isError && "error")}>
        {loading
          ? "Language Processing..."
          : "There was an error while loading Language information"}
      </div>
    );
  }

  private renderSettings(): ReactNode {
    const { allowEdit, getCodeSectionEventConnector, requestColorPickerSettings } =
      this.getMtFuncs();
    // A connector supplies the language from outside, so there is nothing to choose here while one
    // is present.
    if (!this.isSelected() || getCodeSectionEventConnector() || !allowEdit()) return null;
    // Passed to both the bulb and the panel, so that they work with the same zoom container.
    const zoom = this.getDzContainer();
    return (
      <SettingsBulb
        key="settings"
        style={{ left: -23, top: 0 }}
        appliedDzContainer={zoom}
        reversedScaleDZOrigin="right bottom"
        closeOnClickOutside
      >
        <CodeSectionSettings
          block={{ ...this.props.data, theme: this.getTheme() }}
          zoom={zoom}
          customLanguageProvider={this.getLanguageProvider()}
          requestPickerSettings={requestColorPickerSettings}
          onChange={this.change}
          onOpenLanguages={() => this.setState({ showLanguageDialog: true })}
        />
      </SettingsBulb>
    );
  }

  private renderLanguageDialog(): ReactNode {
    const provider = this.getLanguageProvider();
    // Both are needed: the flag may be set, but without a provider there are no languages to
    // define.
    if (!this.state.showLanguageDialog || !provider) return null;
    const { getMathTypeClss, refreshCodeSectionLanguages } = this.getMtFuncs();
    return (
      <LanguageDefineDialog
        customLanguageProvider={provider}
        MathTypeClss={getMathTypeClss()}
        onOk={refreshCodeSectionLanguages}
        onClose={() => this.setState({ showLanguageDialog: false })}
      />
    );
  }
}
