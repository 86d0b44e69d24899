/*
 * Opens either the whole settings dialog or the one for worksheet labels, and writes the result to
 * the document. show takes a snapshot of the settings and asks the editor to render this handler.
 * On OK the result is compared with that snapshot, and just the differences are laid over the
 * settings that the document has by then. Closing goes through the editor as well, which stops
 * rendering the handler.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { PageSettings } from "../../model/records/types.ts";
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";
import { fontCssLoader } from "../../services/fonts/fontCssLoader.ts";
import { fontsAnalyzer } from "../../services/fonts/fontsAnalyzer.ts";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { DocumentSettingsDialog } from "./DocumentSettingsDialog.tsx";
import { WorksheetLabelsDialog } from "./WorksheetLabelsDialog.tsx";

/**
 * Adds the function to the interface that blocks use. It is optional, so callers have to reckon
 * with an editor that doesn't provide it.
 */
declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs {
    requestWorksheetLabels?(): void;
  }
}

const SettingsLayer = modalService.getModalDialog();

/** Shows the settings of its editor's document, and gives the document what the user chose. */
export class PageSettingsHandler extends EditorHandler {
  /**
   * Set at each opening, and decides in render which of the two dialogs appears.
   */
  private showsOnlyLabels = false;
  /** As the dialog showed them first: what others set meanwhile isn't the user's choice. */
  private opened: MergedPageSettings | undefined;

  showPageSetting(): void {
    this.show(false);
  }

  /** One of the settings alone, for who is busy with an exercise. */
  showWorksheetLabels(): void {
    this.show(true);
  }

  override readonly forBlocks = { requestWorksheetLabels: () => this.showWorksheetLabels() };

  /**
   * Does nothing in a document that can't be edited. The snapshot has to be taken before rendering
   * is requested, because render reads it.
   */
  private show(onlyLabels: boolean): void {
    if (this.target.isNotEditable()) return;
    this.showsOnlyLabels = onlyLabels;
    this.opened = this.target.getPageSettings();
    this.target.requestRender(this);
  }

  private readonly close = (): void => this.target.closeRender(this);

  /** One undo step. What new documents get is stored first: it may fail. */
  private readonly apply = async (
    settings: MergedPageSettings,
    setAsDefault: boolean,
  ): Promise<void> => {
    const { target } = this;
    if (setAsDefault) {
      // Awaited before the document is touched. If it rejects, the rest is skipped: the document
      // keeps its settings and the dialog stays open.
      await target.props.onUserSettingsChange?.({
        type: "default-page",
        pageSettings: settings,
        theoremInfo: target.getTheoremInfo(),
      });
    }
    // Without changes there is no call to setPageSettings.
    const changes = findChanges(this.opened ?? target.getPageSettings(), settings);
    // The base is what the document stores now, not the merged settings. Defaults that nobody
    // chose are therefore not written into it, and settings that others changed while the dialog
    // was open survive.
    if (changes) target.setPageSettings({ ...target.getModel().pageSettings, ...changes });
    this.close();
  };

  /**
   * The labels dialog returns the same record when nothing changed, so comparing by identity is
   * enough. Undefined is passed on too, and replaces labels that were stored before.
   */
  private readonly applyLabels = (worksheetLabels: PageSettings["worksheetLabels"]): void => {
    if (worksheetLabels !== this.opened?.worksheetLabels) {
      this.target.setPageSettings({ ...this.target.getModel().pageSettings, worksheetLabels });
    }
    this.close();
  };

  private readonly refreshMath = (): void => {
    this.close();
    // Given to the scheduler after closing instead of being called here. The function is passed
    // without its object, so it has to work unbound.
    scheduler.next(this.target.requestRecreateWholePage);
  };

  private readonly saveGlobalIgnoredWords = (ignoreWords: string) =>
    this.target.props.onUserSettingsChange?.({ type: "ignored-words", ignoreWords });

  render(): ReactNode {
    return (
      <SettingsLayer show>
        {this.showsOnlyLabels ? this.renderLabels() : this.renderSettings()}
      </SettingsLayer>
    );
  }

  private renderLabels(): ReactNode {
    return (
      <WorksheetLabelsDialog
        labels={this.opened?.worksheetLabels}
        onOk={this.applyLabels}
        onCancel={this.close}
      />
    );
  }

  /**
   * The callbacks of the editor's props are passed as they are, possibly undefined; the dialog
   * leaves out the choices that need them.
   */
  private renderSettings(): ReactNode {
    const { target } = this;
    return (
      <DocumentSettingsDialog
        data={this.opened ?? target.getPageSettings()}
        unsetWidth={target.getDocumentWidthPixel()}
        spellCheckInfo={target.props.settings?.complexObject?.spellCheckInfo}
        loadFonts={loadFonts}
        requestLocalFonts={target.props.requestLocalFonts}
        onRequestDicManager={target.props.onRequestDicManager}
        onGlobalIgnoreSaved={this.saveGlobalIgnoredWords}
        onRequestRefreshLazy={this.refreshMath}
        onDataChanged={this.apply}
        onClose={this.close}
      />
    );
  }
}

/** Documents store only what was ever set. */
function findChanges(
  current: MergedPageSettings,
  edited: MergedPageSettings,
): PageSettings | undefined {
  // Compares by identity: a nested record that was rebuilt counts as changed even with equal
  // content. If only fontSize goes from 16 to 18, the result is { fontSize: 18 }.
  const changed = Object.entries(edited).filter(
    ([name, value]) => value !== current[name as keyof PageSettings],
  );
  return changed.length > 0 ? Object.fromEntries(changed) : undefined;
}

/** Of the settings alone: the fonts of the text are there already. */
const loadFonts = (settings: PageSettings) =>
  fontCssLoader.loadFonts(fontsAnalyzer.analyze(modelFactory.createEmptyEditor(), settings));
