/*
 * Turns the document into pages in two rounds of layout. The headers and footers are drawn in the
 * overlay and measured, then a copy of the document is laid out of sight, cut into lines and
 * slotted into pages. The pages built from it take the copy's place and get what depends on their
 * final position. `run` wraps each request: it holds the lock, listens for Escape, reports
 * failures and cleans up, while preview, print and PDF differ only in what they do with the
 * finished pages.
 */
import { Component, createRef, type ReactNode } from "react";
import type { BatchUpdater, FixedContextHandler } from "../editor-view/types.ts";
import { httpClient } from "../services/httpClient.ts";
import { ProgressBar } from "../ui/controls/ProgressBar.tsx";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";
import { fitToColumn, fitToMargins, measureMargin } from "./fitToColumn.ts";
import { footnotePrinter } from "./footnotePrinter.ts";
import { HeaderFooterPrintRenderer } from "./HeaderFooterPrintRenderer.tsx";
import { headerFooterAssigner } from "./headerFooterAssigner.ts";
import type { PrintContext } from "./PrintContext.ts";
import { pageSlotter } from "./pageSlotter.ts";
import { PrintBlockFinder } from "./printBlockFinder.ts";
import { printCloner } from "./printCloner.ts";
import { printCrossRefResolver } from "./printCrossRefResolver.ts";
import { printCssWriter } from "./printCssWriter.ts";
import { PrintLineBuilder } from "./printLineBuilder.ts";
import { placeMeasuredMarks } from "./printMeasuredMarks.ts";
import { PrintPageBuilder } from "./printPageBuilder.ts";
import { printPlaceholderRegistry } from "./printPlaceholderRegistry.ts";
import { assignPageNumbersToContents } from "./printTableOfContents.ts";

export interface PrintProcessInput {
  readonly updater: BatchUpdater;
  readonly mathTypeElement: HTMLElement;
  /**
   * Has the margins as set. The room for headers and footers is added during the run, once their
   * heights are known.
   */
  readonly printContext: PrintContext;
  readonly fixedContextHandler: FixedContextHandler;
}

interface PrintProcessProps {
  /**
   * Not called when the user has stopped the request.
   */
  readonly onError: (text: string, error: unknown) => void;
  readonly onSaved: (path: string) => void;
}

interface PrintProcessState {
  readonly input?: PrintProcessInput | undefined;
  /** The part of the long formulas that is drawn. */
  readonly progress?: number | undefined;
}

/**
 * Makes the pages of a document and prints, saves or shows them. One request runs at a time; those
 * that come meanwhile are dropped, as its overlay lies over the page.
 */
export class PrintProcessContainer extends Component<PrintProcessProps, PrintProcessState> {
  override state: PrintProcessState = {};
  private readonly headersAndFooters = createRef<HeaderFooterPrintRenderer>();
  /** The user has changed their mind. What is under way is finished, and nothing comes of it. */
  private isStopped = false;

  preview = (input: PrintProcessInput): Promise<void> =>
    this.run(input, "The print preview could not be made", async () => {
      // The pages stay in the preview, and it is up to the user to close it.
      await this.layOutPages(input, false);
    });

  print = (input: PrintProcessInput): Promise<void> =>
    this.run(input, "The document could not be printed", async () => {
      const context = await this.layOutPages(input, true);
      // Takes the context that the layout gives back, not the one in `input`: margins that grew
      // for a header make the page of a whole document taller.
      printCssWriter.print(context.toCssPrintParams());
      printPlaceholderRegistry.requestPrintClose();
    });

  saveAsPdf = (input: PrintProcessInput, defaultFileName: string): Promise<void> =>
    this.run(input, "The document could not be saved as PDF", async () => {
      const context = await this.layOutPages(input, true);
      // Only prepares the styles. The request below carries just a file name, so the pages have to
      // stay in place until it is answered.
      printCssWriter.setupCssPrint(context.toCssPrintParams());
      const answer = await httpClient.httpPost("/api/commands/save-as-pdf", { defaultFileName });
      // None when the dialog for the file was cancelled.
      const { path } = (await answer.json()) as { readonly path?: string };
      // A cancelled file dialog is no failure: nothing is reported, and the pages are still taken
      // away.
      if (path) this.props.onSaved(path);
      printPlaceholderRegistry.requestPrintClose();
    });

  override componentWillUnmount(): void {
    this.stop();
  }

  /**
   * Interrupts nothing by itself. The work runs on to its next `checkStopped`, which throws. The
   * key handler goes at once, so a second Escape is no longer caught here.
   */
  private stop(): void {
    keydownStack.remove(this.stopOnEscape);
    this.isStopped = true;
  }

  private readonly stopOnEscape = (info: KeyInfo): void => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.stop();
    // `isStopped` is no part of the state, so the message in the overlay would not change to
    // "Stopping…" by itself.
    this.forceUpdate();
  };

  /**
   * Its promise also resolves when the work fails; callers learn of failures through `onError`
   * only.
   */
  private async run(
    input: PrintProcessInput,
    failureText: string,
    work: () => Promise<void>,
  ): Promise<void> {
    // `input` is the lock: set for the whole run and cleared in the `finally` block.
    if (this.state.input) return;
    // Still true if the request before was stopped.
    this.isStopped = false;
    keydownStack.stack(this.stopOnEscape);
    // Waits until the overlay is rendered, because `layOutPages` needs the header and footer
    // renderer in it. Its ref would still be empty otherwise.
    await new Promise<void>((resolve) => this.setState({ input }, resolve));
    try {
      await work();
    } catch (error) {
      // A failed run may have left its copy or half-finished pages in the print container.
      printPlaceholderRegistry.requestPrintClose();
      // A stop arrives here as an error as well, but the user asked for it and needs no message.
      if (!this.isStopped) this.props.onError(failureText, error);
    } finally {
      keydownStack.remove(this.stopOnEscape);
      // Takes the overlay away and lets the next request in.
      this.setState({ input: undefined, progress: undefined });
    }
  }

  private checkStopped(): void {
    // Throwing leaves the layout from whatever step it has reached and leads to the cleanup in
    // `run`. It is called after the long waits, when Escape may have been pressed.
    if (this.isStopped) throw new Error("Printing was stopped");
  }

  /** Leaves the finished pages in the page's place for printing. Gives the settings they are made with. */
  private async layOutPages(input: PrintProcessInput, hidden: boolean): Promise<PrintContext> {
    const { fixedContextHandler, mathTypeElement, updater } = input;
    // Set for sure, since `run` has waited for the overlay to render.
    const renderer = this.headersAndFooters.current as HeaderFooterPrintRenderer;
    await renderer.waitForReady();
    const elements = renderer.extractHtmlElements();
    // Gives a new context and leaves the input's as it is. With a top margin of 96 on letter
    // paper, a header 200 tall raises it to 220. All sizes below have to come from this context,
    // or text and header would overlap.
    const context = input.printContext.withRoomFor({
      header: measureMargin(elements, "header"),
      footer: measureMargin(elements, "footer"),
    });
    const { drawForPaper } = fixedContextHandler.getMtFuncs();
    // Switches the document itself over, so it is switched back once the copy is made, and also
    // when copying fails.
    drawForPaper(true);
    const copy = await printCloner
      .cloneForPrint(updater, mathTypeElement, context.contentSizePixel().width, (done, total) =>
        this.setState({ progress: done / total }),
      )
      .finally(() => drawForPaper(false));
    this.checkStopped();
    // Out of sight even for a preview, since this copy isn't cut into pages yet. It has to be in
    // the page with its pictures loaded before its heights mean anything.
    await showWithPictures(copy, true, context);
    this.checkStopped();
    const { height } = context.contentSizePixel();
    const text = mathTypeElement.querySelector("math-edit-container");
    // Comes before the lines are taken, so that they are built from the fitted copy. Without a
    // text container in the document the copy's own width serves.
    fitToColumn(copy, height, text?.clientWidth ?? copy.clientWidth);
    const lines = PrintLineBuilder.construct(PrintBlockFinder.parse(copy));
    const footnotes = footnotePrinter.findMtFootnotes(copy);
    // Uses the same content height as the fitting above; with another one, what was fitted might
    // not go on a page.
    const pages = pageSlotter.slot(lines, footnotes, height);
    const paged = PrintPageBuilder.createDom(copy, pages, getPrintDomInfo(context));

    // Done before the pages are shown, so that pictures in headers and footers are waited for too.
    await headerFooterAssigner.assignHeaderFooter(paged, elements, context, updater);
    this.checkStopped();
    // Replaces the measured copy by the pages. For a preview this is the moment when something
    // becomes visible.
    await showWithPictures(paged.mathType, hidden, context);
    this.checkStopped();
    fitToMargins(paged.mathType);
    // This step and the next two need the finished pages, as the page something lands on isn't
    // known earlier.
    assignPageNumbersToContents(paged.mathType);
    placeMeasuredMarks(paged.mathType);
    printCrossRefResolver.handleAll(paged.mathType);
    return context;
  }

  override render(): ReactNode {
    const { input, progress } = this.state;
    // Without a request there is no overlay, and no header or footer is drawn.
    if (!input) return null;
    return (
      <div className="print-process-overlay" role="status">
        <HeaderFooterPrintRenderer
          ref={this.headersAndFooters}
          fixedContextHandler={input.fixedContextHandler}
          context={input.printContext}
        />
        <div className="print-process-message">
          {this.isStopped ? "Stopping…" : "Preparing pages…"}
          <ProgressBar progress={progress} />
        </div>
      </div>
    );
  }
}

/** Large pictures may take longer than the page gives an element to settle; broken ones don't come. */
async function showWithPictures(
  element: HTMLElement,
  hidden: boolean,
  context: PrintContext,
): Promise<void> {
  await printPlaceholderRegistry.requestPrintElement(element, hidden, context);
  // Looked up after the element has settled in the page, so pictures added until then are
  // included.
  const pictures = [...element.querySelectorAll("img")];
  await Promise.allSettled(pictures.map((picture) => picture.decode()));
}

/**
 * The page size is that of the whole sheet, with the margins as padding inside it: letter with
 * one-inch margins gives a width of 816 and a padding of 96 on each side, which leaves 624 for the
 * text.
 */
function getPrintDomInfo(context: PrintContext) {
  const { left, right, top, bottom } = context.marginPixel();
  const { width, height } = context.pageSizePixel();
  return {
    pageWidth: width,
    pageHeight: height,
    paddingLeft: left,
    paddingRight: right,
    paddingTop: top,
    paddingBottom: bottom,
    pageCountingShift: context.getPageCountShift(),
  };
}
