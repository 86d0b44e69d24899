/*
 * Keeps a working copy of the print settings in its state and turns it into a print request. Each
 * edit goes through `change`, which merges it into the state and then stores it in the document if
 * that may be edited. Rendering derives the regions, the validation and a `PrintContext` from that
 * copy. The buttons build a fresh input and hand it to the `PrintProcessContainer` inside the
 * dialog, whose errors and saved path come back through callbacks.
 */
import { Component, createRef, type ReactNode } from "react";
import { findLostReferences } from "../doc-composites/references/findLostReferences.ts";
import { showPart } from "../doc-composites/references/scrollToPart.ts";
import type { BatchUpdater, FixedContextHandler } from "../editor-view/types.ts";
import { PageMarginEditor } from "../format/documentSettings/PageMarginEditor.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import type { HeaderFooterRegion, PrintedPageSize } from "../model/records/types.ts";
import { pageSizePresets, pageSizeValidator } from "../model/styles/pageSizePresets.ts";
import { httpClient } from "../services/httpClient.ts";
import { Button } from "../ui/controls/Button.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { DialogStatus } from "../ui/dialogs/DialogStatus.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { HeaderFooterEditors } from "./HeaderFooterEditors.tsx";
import { HeaderFooterRegionTabs } from "./HeaderFooterRegionTabs.tsx";
import { PageRangeDialog } from "./PageRangeDialog.tsx";
import { PrintContext, type RegionKey } from "./PrintContext.ts";
import { PrintedPageSizeEditor } from "./PrintedPageSizeEditor.tsx";
import { PrintProcessContainer, type PrintProcessInput } from "./PrintProcessContainer.tsx";
import { printCloner } from "./printCloner.ts";
import { printErrorReporter } from "./printErrorReporter.ts";
import { printInfoDefaults } from "./printInfoDefaults.ts";

interface PrintSettingsDialogProps {
  readonly updater: BatchUpdater;
  /**
   * The document that is printed. Its page settings, height and messages are used even when the
   * settings belong to another one.
   */
  readonly fixedContextHandler: FixedContextHandler;
  /**
   * Searched for exercises and side notes to decide on the hints, and copied when printing.
   */
  readonly mathTypeHtml: HTMLElement;
  /** Keeps the settings, where what is printed is only made of it. */
  readonly settingsOwner?: FixedContextHandler | undefined;
  /** Leads to the worksheet of a document with exercises. */
  readonly onWorksheet?: (() => void) | undefined;
  /**
   * Also called after a failed run and before a lost reference is shown, not just by the Close
   * button.
   */
  readonly onClose: () => void;
}

interface PrintSettingsDialogState {
  /**
   * What the editors show and what is printed, whether or not it could be stored.
   */
  readonly size: PrintedPageSize;
  /**
   * "main", or an index into `moreHdFtRegions`. It has to name an existing region, as `getRegion`
   * doesn't check it.
   */
  readonly selectedKey: RegionKey;
  readonly isRangeOpen: boolean;
  /** Where the PDF lies that was made last. */
  readonly savedPath?: string | undefined;
  /**
   * Empty until the search after mounting has ended, so the hint appears a moment later than the
   * dialog.
   */
  readonly lostReferences: readonly HTMLElement[];
}

const DialogLayer = modalService.getModalDialog();
const RangeLayer = modalService.getModalDialog();

/**
 * How the document is cut into pages, and what is done with them. The settings are the document's:
 * each change is written into it at once, and a look changes nothing.
 */
export class PrintSettingsDialog extends Component<
  PrintSettingsDialogProps,
  PrintSettingsDialogState
> {
  /**
   * `readSize` runs while the instance is being built, before the arrow functions below are
   * assigned. What it calls on `this` must therefore stay ordinary methods.
   */
  override state: PrintSettingsDialogState = {
    size: this.readSize(),
    selectedKey: "main",
    isRangeOpen: false,
    lostReferences: [],
  };
  private readonly process = createRef<PrintProcessContainer>();

  override componentDidMount(): void {
    // The whole page can't be drawn while the dialog is.
    scheduler.next(() => this.setState({ lostReferences: findLostReferences(this.getFuncs()) }));
  }

  /** Those of a document that can't be changed hold until the dialog closes. */
  private readonly store = (): void => {
    // Runs as the callback of `setState`, so `this.state.size` already holds the change.
    const owner = this.getSettingsOwner().getMtFuncs();
    if (owner.allowEdit()) owner.setPrintedPageSize(this.state.size);
  };

  /**
   * Only reading and storing the settings goes through the owner; printing and measuring stay with
   * the printed document.
   */
  private getSettingsOwner(): FixedContextHandler {
    return this.props.settingsOwner ?? this.props.fixedContextHandler;
  }

  private getFuncs() {
    return this.props.fixedContextHandler.getMtFuncs();
  }

  private readSize(): PrintedPageSize {
    const stored = this.getSettingsOwner().getMtFuncs().getPageSettings().printedPageSize;
    // The upgraded settings stay in the dialog until the first change stores them, so just opening
    // it doesn't alter the document.
    if (!stored) return this.upgradePrintInfo();
    // A damaged document may lack them.
    return {
      ...stored,
      headerFooterModel: stored.headerFooterModel ?? printInfoDefaults.newRegion(),
    };
  }

  /** Documents of earlier versions, and those that were never printed. */
  private upgradePrintInfo(): PrintedPageSize {
    // Spread first below, so that it fills in whatever the older record lacks.
    const { defaultPrintInfo } = printInfoDefaults;
    // The oldest have no headers yet.
    const { marginInfo, pageSizeInfo, headerFooterModel } = {
      ...defaultPrintInfo,
      ...this.getSettingsOwner().createPersistentData("document", "print", defaultPrintInfo).get(),
    };
    const { width = 700, height = 700, unit = "inch", orientation = "portrait" } = pageSizeInfo;
    // Defaults apply to undefined values only: a stored margin of 0 stays 0, and a missing one
    // becomes 1.
    const { left = 1, top = 1, right = 1, bottom = 1, unit: marginUnit = "inch" } = marginInfo;
    // The old width and height serve only to find a preset. A size that matches none becomes "a4",
    // and the width and height kept beside the preset are those of A4 in inches.
    return {
      presetSize: pageSizePresets.getPredefinedSizeKeyBySize({ width, height, unit }) ?? "a4",
      width: 8.27,
      height: 11.69,
      sizeUnit: "inch",
      orientation,
      margin: { left, top, right, bottom, unit: marginUnit },
      headerFooterModel,
    };
  }

  /**
   * Merges one level deep: a margin, a region or the list of regions is replaced as a whole, so
   * callers pass complete ones.
   */
  private readonly change = (changed: Partial<PrintedPageSize>): void =>
    // Of two changes in one go the second must not undo the first.
    this.setState(({ size }) => ({ size: { ...size, ...changed } }), this.store);

  /** Prints with the document's own size and margins. */
  private isSizeOfDocument(): boolean {
    // The margin editor is locked for these two, and the document's page size is validated instead
    // of the one set here.
    return ["same-as-doc", "whole-doc"].includes(this.state.size.presetSize ?? "");
  }

  // Headers and footers

  private getRegions(): readonly HeaderFooterRegion[] {
    const { headerFooterModel, moreHdFtRegions = [] } = this.state.size;
    // The main region comes first, so the further region with key k stands at k + 1. The tabs rely
    // on the same order.
    return [headerFooterModel, ...moreHdFtRegions];
  }

  private getRegion(): HeaderFooterRegion {
    const { selectedKey } = this.state;
    const regions = this.getRegions();
    // "main" gives index 0 and key 1 gives index 2, the second of the further regions.
    return regions[selectedKey === "main" ? 0 : selectedKey + 1] as HeaderFooterRegion;
  }

  private readonly changeRegion = (changed: Partial<HeaderFooterRegion>): void => {
    const { selectedKey, size } = this.state;
    // The region and the list are copied, never altered in place, so the settings already handed
    // to the document don't change behind its back. `with` also throws for an index outside the
    // list.
    const region = { ...this.getRegion(), ...changed };
    this.change(
      selectedKey === "main"
        ? { headerFooterModel: region }
        : { moreHdFtRegions: size.moreHdFtRegions?.with(selectedKey, region) },
    );
  };

  /** From the second page of the one before it on: all of it would be gone at once otherwise. */
  private readonly addRegion = (): void => {
    // If the last region starts at page 4, the new one starts at 5; with only a main region that
    // has no start, it starts at 2. It has no end, so it covers the rest of the document, as later
    // regions go before earlier ones.
    const pageStart = (this.getRegions().at(-1)?.pageStart || 1) + 1;
    const region = { ...printInfoDefaults.newRegion(), pageStart };
    const { moreHdFtRegions = [] } = this.state.size;
    this.change({ moreHdFtRegions: [...moreHdFtRegions, region] });
    // The list here is still the old one, and its length is the index of the region just added.
    this.setState({ selectedKey: moreHdFtRegions.length });
  };

  private readonly deleteRegion = (): void => {
    const { selectedKey, size } = this.state;
    // Goes back to the main region before the list shrinks, as the old key may point past its end.
    // The filter below still uses the key read above.
    this.setState({ selectedKey: "main", isRangeOpen: false });
    // The regions behind the deleted one move up by one. With "main" selected nothing would match,
    // and the dialog offers deletion only for further regions.
    this.change({ moreHdFtRegions: size.moreHdFtRegions?.filter((_, key) => key !== selectedKey) });
  };

  private readonly changeRange = (region: HeaderFooterRegion, pageCountingShift: number): void => {
    // Only the range is taken over, so the header and footer in the settings stay as they are.
    this.changeRegion({ pageStart: region.pageStart, pageEnd: region.pageEnd });
    // The shift belongs to the whole print, not to a region, and the dialog shows it for the main
    // region only. This second change is merged with the one above, since `change` builds on the
    // latest state.
    if (this.state.selectedKey === "main") this.change({ pageCountingShift });
    this.setState({ isRangeOpen: false });
  };

  // Printing

  private getContext(): PrintContext {
    const funcs = this.getFuncs();
    const { pageSize = {} } = funcs.getPageSettings();
    const { size } = this.state;
    // Asked for only when a single page has to hold the whole document, the one case that uses the
    // height. This runs at each render, so other sizes are spared the measuring.
    const height = size.presetSize === "whole-doc" ? funcs.requestDocumentActualHeight() : 0;
    return new PrintContext(size, pageSize, height);
  }

  private getInput(): PrintProcessInput {
    const { fixedContextHandler, mathTypeHtml: mathTypeElement, updater } = this.props;
    // A single page is as tall as the document.
    printCloner.updateListsOfContents(mathTypeElement);
    // The context is made last: refreshed lists of contents may have gained or lost lines, and the
    // height of a single page has to include them.
    return { fixedContextHandler, mathTypeElement, updater, printContext: this.getContext() };
  }

  private readonly handleError = (text: string, error: unknown): void => {
    // The log gets the error itself, while the user sees only the text that `describeError`
    // chooses.
    printErrorReporter.log(this.props.fixedContextHandler, text, error);
    // Shown by the document rather than in the dialog, which closes next.
    this.getFuncs().showMessage(describeError(text, error), "error");
    this.props.onClose();
  };

  override render(): ReactNode {
    const { isRangeOpen, selectedKey, size } = this.state;
    const { fixedContextHandler, onClose } = this.props;
    const { pageSize = {} } = this.getFuncs().getPageSettings();
    const isSizeOfDocument = this.isSizeOfDocument();
    // Checks the size that will really be used. Any problem disables preview, print and PDF.
    const problems = pageSizeValidator.validate(isSizeOfDocument ? pageSize : size);
    // Made without knowing the header heights, which are measured only during a run. The content
    // width given to the editors doesn't depend on them.
    const context = this.getContext();
    // The editors have the selected key as their React key, so choosing another tab mounts new
    // ones and nothing typed for one region carries over to the next. The process container sits
    // inside the dialog, so a run under way is stopped when the dialog is taken away.
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Print Settings"
          size="wide"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 860 }}
          onClose={onClose}
          renderFooterContent={() => (
            <>
              {this.renderStatus(problems)}
              {this.renderActions(problems.length > 0)}
            </>
          )}
        >
          <div className="print-settings">
            {this.renderWorksheetHint()}
            <div className="print-settings-row">
              <HeaderFooterRegionTabs
                regions={this.getRegions()}
                selectedKey={selectedKey}
                onSelectKey={(key) => this.setState({ selectedKey: key })}
                onSettingsClick={() => this.setState({ isRangeOpen: true })}
                onAddRegion={this.addRegion}
              />
              <HeaderFooterEditors
                key={selectedKey}
                fixedContextHandler={fixedContextHandler}
                pageWidth={context.contentSizePixel().width}
                region={this.getRegion()}
                onRegionChange={this.changeRegion}
              />
            </div>
            <div className="print-settings-row">
              <PageMarginEditor
                disabled={isSizeOfDocument}
                marginInfo={pageSizePresets.getMaringOrDefault(
                  isSizeOfDocument ? pageSize.margin : size.margin,
                )}
                onMarginInfoChanged={(margin) => this.change({ margin })}
              />
              <PrintedPageSizeEditor
                size={size}
                context={context}
                onPrintedPageSizeChanged={this.change}
              />
            </div>
            {this.renderNotesHint()}
            {this.renderReferencesHint()}
          </div>
          <RangeLayer show={isRangeOpen}>
            <PageRangeDialog
              info={this.getRegion()}
              pageCountingShift={size.pageCountingShift ?? 0}
              isMainRegion={selectedKey === "main"}
              onOk={this.changeRange}
              onClose={() => this.setState({ isRangeOpen: false })}
              onDelete={this.deleteRegion}
            />
          </RangeLayer>
          <PrintProcessContainer
            ref={this.process}
            onError={this.handleError}
            onSaved={(savedPath) => this.setState({ savedPath })}
          />
        </DialogFrame>
      </DialogLayer>
    );
  }

  /** Whoever prints an exam wants to know what is on it. First, since a low window shows no more. */
  private renderWorksheetHint(): ReactNode {
    const { mathTypeHtml, onWorksheet } = this.props;
    // Needs both a way to the worksheet and at least one exercise in the document.
    if (!onWorksheet || !mathTypeHtml.querySelector("compositeblock.exercise-symbol")) return null;
    return (
      <div className="print-settings-row print-hint">
        The exercises are printed with their hints and solutions.
        <Button compact onClick={onWorksheet}>
          Print a worksheet without them
        </Button>
      </div>
    );
  }

  private renderNotesHint(): ReactNode {
    // One such element anywhere in the document is enough for the hint.
    if (!this.props.mathTypeHtml.querySelector("[data-note-rail]")) return null;
    return (
      <div className="print-settings-row print-hint">Notes beside the text are not printed.</div>
    );
  }

  private renderReferencesHint(): ReactNode {
    // Takes the count and the first element from the array in one go; `first` is undefined for an
    // empty one.
    const { length: count, 0: first } = this.state.lostReferences;
    if (!first) return null;
    // Closes the dialog before scrolling, since the reference lies in the document behind it.
    const show = () => {
      this.props.onClose();
      // The dialog gives the focus back first.
      scheduler.next(() => showPart(this.getFuncs(), first));
    };
    return (
      <div className="print-settings-row print-hint">
        {count === 1 ? "1 reference leads nowhere." : `${count} references lead nowhere.`}
        <Button compact onClick={show}>
          {count === 1 ? "Show it" : "Show the first"}
        </Button>
      </div>
    );
  }

  /** Beside the buttons, since a low window shows only a part of the settings. */
  private renderStatus(problems: readonly string[]): ReactNode {
    const { savedPath } = this.state;
    // Problems take precedence, so the path of an earlier PDF disappears while the settings are
    // invalid. Without a saved path the message is empty.
    if (problems.length === 0) {
      return <DialogStatus tone="success" message={savedPath && `Saved as ${savedPath}`} />;
    }
    // Shows no more than two to keep the footer low; with three problems the third appears once
    // one of the others is solved. The text serves as the key, so it should differ between
    // problems.
    const message = problems.slice(0, 2).map((problem) => <div key={problem}>- {problem}</div>);
    return <DialogStatus tone="error" message={message} />;
  }

  private renderActions(disabled: boolean): ReactNode {
    // The ref is read at the click, not here, as it is still empty during the first render.
    // Without a container `getInput` isn't called either, because `?.` skips the arguments too.
    const { process } = this;
    return (
      <div className="ui-dialog-buttons">
        <Button dialogAction className="cancel" onClick={this.props.onClose}>
          Close
        </Button>
        <Button
          dialogAction
          disabled={disabled}
          onClick={() => process.current?.preview(this.getInput())}
        >
          Print Preview
        </Button>
        <Button
          dialogAction
          variant="primary"
          disabled={disabled}
          onClick={() => process.current?.print(this.getInput())}
        >
          Print
        </Button>
        {appEnvironment.supportSaveAsPDF() && (
          <Button
            dialogAction
            variant="primary"
            disabled={disabled}
            onClick={() => {
              // Removes the message about the last PDF, which would otherwise still stand there
              // after a cancelled or failed attempt.
              this.setState({ savedPath: undefined });
              // The title of the page is the file name suggested to the user.
              process.current?.saveAsPdf(this.getInput(), document.title);
            }}
          >
            Save as PDF
          </Button>
        )}
      </div>
    );
  }
}

/**
 * Goes from the most specific to the most general: the host's message, then two known causes
 * recognised by a word in the error, then the caller's text.
 */
function describeError(text: string, error: unknown): string {
  // The host's own words, for example that a file can't be written.
  if (httpClient.isManagedError(error)) return error.message;
  // Something thrown without a message counts as an empty one, matches neither word and ends at
  // the general text.
  const { message = "" } = error as Partial<Error>;
  if (message.includes("RetryError")) {
    return "There was a problem on Print, please try refresh Tolvane page.";
  }
  // Matched letter for letter, unusual spelling included; a corrected spelling here would no
  // longer find it.
  if (message.includes("FontExtention")) {
    return "Please disable Browser Extentions/Plugins relating to Font for Tolvane to work properly";
  }
  // The error's own message is left out here and is found only in the log.
  return text;
}
