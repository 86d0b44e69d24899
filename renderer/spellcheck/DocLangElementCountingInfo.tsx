/*
 * Shows the language and the running counts of a document, and opens a dialog with the full
 * figures on request. A new model is stored at once and counted after a pause, in a worker that is
 * sent just the changed lines where an earlier count exists. The full count is a separate request
 * whose answer is completed with the lines measured on the page. Both ways check after waiting
 * that the model is still there, since unmounting clears it.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../model/environment/logService.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { spellLanguages } from "../model/environment/spellLanguages.ts";
import type { EditorModel, SpellCheckLanguage } from "../model/records/types.ts";
import "./DocLangElementCountingInfo.css";
import { DocumentInfoDialog, type FullDocumentInfo } from "./DocumentInfoDialog.tsx";
import { documentInfoWorker } from "./documentInfoWorker.ts";
import { domLineCounter } from "./domLineCounter.ts";
import type { DocumentInfoCounts, OverallCounts } from "./types.ts";

interface DocLangElementCountingInfoProps {
  readonly lang: SpellCheckLanguage;
  readonly isReadonly: boolean;
  readonly hidden: boolean;
  readonly requestRootEditArea: () => HTMLElement | null | undefined;
  readonly requestOpenPageSettings: () => void;
}

interface DocLangElementCountingInfoState {
  /** Nothing until the document has been counted once. */
  readonly counts?: OverallCounts;
  readonly showFullInfo: boolean;
  readonly fullInfo?: FullDocumentInfo | undefined;
}

const countDelay = 300;

/** How many words and formulas the document has, kept current while the user types. */
export class DocLangElementCountingInfo extends Component<
  DocLangElementCountingInfoProps,
  DocLangElementCountingInfoState
> {
  override state: DocLangElementCountingInfoState = { showFullInfo: false };
  /**
   * Tells the worker which running count a request belongs to, so it has to stay the same for the
   * life of the component.
   */
  private readonly counterId = String(Math.random());
  private readonly pause = scheduler.createLaterRunObject("latest", countDelay);
  private model: EditorModel | undefined;
  /** The last one that the worker has counted. */
  private countedModel: EditorModel | undefined;
  private isCounting = false;

  override componentWillUnmount(): void {
    // Clearing the model ends the loop in count and keeps an answer that arrives late from setting
    // state on an unmounted component.
    this.pause.cancel();
    this.model = undefined;
  }

  setDocumentModel(model: EditorModel): void {
    // The model is stored before the pause, so count reads whichever one is newest when it starts.
    this.model = model;
    this.pause.later(() => this.count());
  }

  /** One question at a time: the worker changes what it remembers with each. */
  private async count(): Promise<void> {
    // Returning here loses no change: the running loop compares the models again after each answer
    // and goes on with the newer one.
    if (this.isCounting) return;
    this.isCounting = true;
    try {
      while (this.model && this.model !== this.countedModel) {
        const { model } = this;
        // Null from countChange, as on the first count, leads to a count of the whole document.
        const counts = (await this.countChange(model)) ?? (await this.countAll(model));
        // Noted even when both answers were null; otherwise the loop would ask about the same
        // model without end. The local model is used because this.model may have been replaced
        // during the wait.
        this.countedModel = model;
        if (counts && this.model) this.setState({ counts });
      }
    } catch (error) {
      logService.warn(error);
    } finally {
      this.isCounting = false;
    }
  }

  /** Only the lines between the first and the last that differ go to the worker. */
  private async countChange(model: EditorModel): Promise<OverallCounts | null> {
    const { counterId, countedModel } = this;
    if (!countedModel) return null;
    const before = countedModel.lines;
    const after = model.lines;
    const shortest = Math.min(before.length, after.length);
    let start = 0;
    while (start < shortest && before[start] === after[start]) start++;
    let same = 0;
    // The bound keeps the common end from overlapping the common start. Without it, going from [A,
    // A] to [A, A, A] would count both old lines twice and make removed -2 instead of 0.
    while (same < shortest - start && before.at(-1 - same) === after.at(-1 - same)) same++;
    return documentInfoWorker.request<OverallCounts>(
      {
        action: "overal-incremental",
        counterId,
        lineIndex: start,
        removed: before.length - same - start,
        lines: after.slice(start, after.length - same),
      },
      counterId,
    );
  }

  private countAll(model: EditorModel): Promise<OverallCounts | null> {
    const { counterId } = this;
    return documentInfoWorker.request({ action: "full-overall", counterId, model }, counterId);
  }

  private readonly showMore = async (): Promise<void> => {
    const { lang, requestRootEditArea } = this.props;
    const { model } = this;
    if (!model) return;
    // The dialog opens before the answer is there; dropping the earlier figures makes it show
    // progress instead of old numbers.
    this.setState({ showFullInfo: true, fullInfo: undefined });
    try {
      // Asked under an id of its own, apart from the running count, and with the whole model.
      const counts = await documentInfoWorker.request<DocumentInfoCounts>(
        { action: "full", model },
        `${this.counterId}-full`,
      );
      const area = requestRootEditArea();
      // The component may have been unmounted or the edit area may have gone during the wait, and
      // lines can't be counted without the area.
      if (!counts || !area || !this.model) return;
      const lines = domLineCounter.countLinesOnDom(area);
      const language = spellLanguages.langToDisplay(lang);
      this.setState({ fullInfo: { ...counts, lines, language } });
    } catch (error) {
      logService.warn(error);
    }
  };

  private readonly close = (): void => this.setState({ showFullInfo: false, fullInfo: undefined });

  /**
   * The dialog is closed first, so it doesn't stay open beside the page settings.
   */
  private readonly changeLanguage = (): void => {
    this.close();
    this.props.requestOpenPageSettings();
  };

  override render(): ReactNode {
    const { hidden, isReadonly, lang } = this.props;
    const { counts, fullInfo, showFullInfo } = this.state;
    const language = spellLanguages.langToDisplay(lang);
    return (
      <div className="document-counts" hidden={hidden}>
        Lang:&nbsp;
        <span className="document-counts-language" title={language}>
          {language}
        </span>
        {counts && `, Words: ${counts.words}, Math: ${counts.mathSections}`}
        <button type="button" onClick={this.showMore}>
          More
        </button>
        {showFullInfo && (
          <DocumentInfoDialog
            data={fullInfo}
            onRequestPageSettings={isReadonly ? undefined : this.changeLanguage}
            onClose={this.close}
          />
        )}
      </div>
    );
  }
}
