/*
 * Offers a pasted image for insertion as it is or as an equation. In the equation step each crop
 * change goes through `scheduleRecognition`, a short wait and `recognize`; the LaTeX then passes
 * through `setLatex`, which builds the lines to insert and a preview model. Insertion opens once
 * the preview editor reports that it has mounted. A generation number ties these asynchronous
 * steps together: a newer change raises it, and older work then ends without touching the state.
 */
import { Component, type ReactNode } from "react";
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import type { EquationImageDialogProps } from "../conversion/types.ts";
import { wrapInMathContainer } from "../conversion/writing/wrapInMathContainer.ts";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { TextArea } from "../ui/controls/formParts.tsx";
import { ToggleButtonGroup } from "../ui/controls/ToggleButtonGroup.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { notSetUp } from "./createRecognitionWorker.ts";
import { defaultCropEdits } from "./cropGeometry.ts";
import { EquationImageCropper } from "./EquationImageCropper.tsx";
import { EquationRecognitionClient, isRecognizable, toError } from "./EquationRecognitionClient.ts";
import "./equationImage.css";
import { equationImageCrop } from "./equationImageCrop.ts";
import { isFeatureEnabled, onFeatureToggleChanged } from "./featureToggles.ts";
import { InsertImageChoiceDialog } from "./InsertImageChoiceDialog.tsx";
import {
  getRecognitionDownload,
  type RecognitionAssetsDownload,
  type RecognitionDownloadState,
} from "./RecognitionAssetsDownload.ts";
import { RecognitionDownloadProgress } from "./RecognitionDownloadProgress.tsx";
import { recognitionSettings } from "./recognitionSettings.ts";
import type { CropEdits } from "./types.ts";

/**
 * `running` and `stale` are separate because the old result stays visible, dimmed, during a new
 * reading. After a failure `running` is false but `stale` stays true, which keeps insertion
 * closed.
 */
interface ConvertImageToEquationDialogState {
  readonly step: "image" | "equation";
  /** Known once the host has answered. */
  readonly isSetUp?: boolean | undefined;
  /**
   * Kept when the user goes back to the image step, so the crop is still there on return.
   */
  readonly edits: CropEdits;
  /** A recognition is due or under way. */
  readonly running: boolean;
  /** What is shown belongs to an earlier crop. */
  readonly stale: boolean;
  /**
   * Progress while a reading runs; afterwards the note on an incomplete result.
   */
  readonly status: string;
  /**
   * Serves both steps: a failed reading, and a refusal from `onInsert` or `onImage`.
   */
  readonly error?: string | undefined;
  readonly latex: string;
  /**
   * Separate from `error`, because it is mended by typing and brings no Retry button.
   */
  readonly parseError?: string | undefined;
  /**
   * Blocks insertion until the user has changed the LaTeX.
   */
  readonly incomplete: boolean;
  /** The user has changed the LaTeX since. */
  readonly corrected: boolean;
  readonly showLatex: boolean;
  /**
   * What `onInsert` receives; undefined when the LaTeX gave no lines.
   */
  readonly lines?: readonly LineModel[] | undefined;
  /** The preview, which has been drawn when it is ready. */
  readonly model?: EditorModel | undefined;
  /**
   * Goes back to false with each new LaTeX and when the equation step is left.
   */
  readonly previewReady: boolean;
  readonly download?: RecognitionDownloadState | undefined;
}

/**
 * One component type for all renders; React would remount the dialog's content if the type
 * changed.
 */
const ModalDialog = modalService.getModalDialog();
const latexParser = new LatexParser();
/**
 * Milliseconds the crop must rest before it is read; each further change starts the wait again.
 */
const delayAfterChange = 350;

const resultViews = [
  { key: "math", element: "Math" },
  { key: "latex", element: "LaTeX" },
] as const;

/**
 * What becomes of a pasted image: an image, or an equation. For that the user chooses the part that
 * shows it; it is read anew after each change, and may be corrected as LaTeX.
 */
export class ConvertImageToEquationDialog extends Component<
  EquationImageDialogProps,
  ConvertImageToEquationDialogState
> {
  override state: ConvertImageToEquationDialogState = {
    step: "image",
    edits: defaultCropEdits,
    running: false,
    stale: true,
    status: "",
    latex: "",
    incomplete: false,
    corrected: false,
    showLatex: false,
    previewReady: false,
  };
  /**
   * An object URL keeps the image in memory until it is revoked, which happens on unmount.
   */
  private readonly imageUrl = URL.createObjectURL(this.props.image);
  private client: EquationRecognitionClient | undefined;
  /**
   * Survives a return to the image step, so entering the equation step again does not request it
   * anew.
   */
  private download: RecognitionAssetsDownload | undefined;
  private debounce: ReturnType<typeof setTimeout> | undefined;
  /** Each change of the crop begins a new one; what an older one brings no longer counts. */
  private generation = 0;
  /**
   * A plain field and not state, since nothing drawn depends on it and `scheduleRecognition` must
   * see a change at once.
   */
  private interacting = false;
  private disposed = false;
  /**
   * Does nothing until a subscription replaces it, so unmounting can call it without a check.
   */
  private unsubscribeDownload = () => {};
  private unsubscribeFeature = () => {};

  override componentDidMount(): void {
    // The same instance can be mounted again, as React's StrictMode does, and must then count as
    // alive.
    this.disposed = false;
    this.unsubscribeFeature = onFeatureToggleChanged("equationImageRecognition", (isEnabled) => {
      // The equation step cannot outlive its feature: switching it off leads back to the choice.
      if (!isEnabled && this.state.step === "equation") this.backToImage();
    });
    // Until this answers, `isSetUp` is undefined: the equation button is disabled, but no reason
    // is given yet.
    recognitionSettings.load().then((settings) => {
      if (!this.disposed) this.setState({ isSetUp: Boolean(settings) });
    });
  }

  override componentWillUnmount(): void {
    this.disposed = true;
    this.invalidate();
    this.unsubscribeDownload();
    this.unsubscribeFeature();
    URL.revokeObjectURL(this.imageUrl);
  }

  // Recognition

  private invalidate(): void {
    clearTimeout(this.debounce);
    // Raised before the cancel, so a status or rejection that the cancel causes already finds
    // itself out of date and is dropped.
    this.generation++;
    this.client?.cancel();
  }

  /**
   * Marks the result as outdated at once and starts the timer later. LaTeX, lines and model are
   * left in place, so the last result stays visible meanwhile.
   */
  private scheduleRecognition(delay = delayAfterChange): void {
    this.invalidate();
    this.setState({
      running: true,
      stale: true,
      status: "Preparing equation…",
      corrected: false,
      error: undefined,
      parseError: undefined,
    });
    // No timer during a drag. The end of the drag calls this method again; without that call
    // `running` would stay true.
    if (this.interacting) return;
    // Captured now, so the timer compares its own number with the one current when it fires.
    const { generation } = this;
    this.debounce = setTimeout(() => this.recognize(generation), delay);
  }

  /**
   * Asks `isCurrent` again after every wait, since the crop, the step or the mount may have
   * changed meanwhile. Say generation 3 waits for the cropped image when a handle moves: the
   * number becomes 4, and 3 stops before a client is made.
   */
  private async recognize(generation: number): Promise<void> {
    const isCurrent = () =>
      !this.disposed && generation === this.generation && this.state.step === "equation";
    if (!isCurrent()) return;
    // Read when the timer fires, so it holds the last change made during the wait.
    const { edits } = this.state;
    try {
      // Without a download this passes straight on. A rejection lands in the catch below.
      await this.download?.ready;
      if (!isCurrent()) return;
      const image = await equationImageCrop(this.props.image, edits);
      if (!isCurrent()) return;
      // Each reading has its own client, stored so that `invalidate` can cancel it.
      this.client = new EquationRecognitionClient(
        (status) => isCurrent() && this.setState({ status }),
      );
      const { complete, latex } = await this.client.recognize(image);
      if (!isCurrent()) return;
      // Must come before `setLatex`, whose updater keeps the status it finds; in the other order
      // the note on an incomplete result would rest on an older status.
      this.setState({
        running: false,
        incomplete: !complete,
        status: complete ? "" : "Incomplete recognition. Edit before inserting.",
      });
      this.setLatex(latex, false);
    } catch (error) {
      if (!isCurrent()) return;
      // The download's state, not the kind of error, decides whether the message speaks of the
      // download.
      const isDownloadFailed = this.download?.state.status === "error";
      const { message } = toError(error);
      // Leaves `stale` true, so an older equation still on show cannot be inserted in place of the
      // failed one.
      this.setState({
        running: false,
        status: "",
        error: isDownloadFailed ? `Download failed. ${message}` : message,
      });
    }
  }

  /**
   * Common end of a reading and of typing in the LaTeX field. Each call makes a new model, so the
   * preview has to mount again before insertion is possible.
   */
  private setLatex(latex: string, corrected: boolean): void {
    // Blank text skips the parser and is handled like text that gives no lines.
    const lines = latex.trim() === "" ? [] : latexParser.parse(latex, "MathExpression");
    const result = { latex, corrected, stale: false, previewReady: false };
    if (lines.length === 0) {
      const parseError = "Could not import this LaTeX.";
      // The text itself is kept, so the user can go on typing; without lines insertion stays
      // closed.
      this.setState({ ...result, lines: undefined, model: undefined, parseError });
      return;
    }
    const container = wrapInMathContainer(modelFactory.createEditorWith(lines));
    const model = modelFactory.createEditorWithSingleLineBlocks([container]);
    // In the updater form `status` includes updates queued just before. With `forMathMode` the
    // bare lines are inserted, otherwise the lines that hold the math container; the preview shows
    // the container in both cases.
    this.setState(({ status }) => ({
      ...result,
      error: undefined,
      parseError: undefined,
      status: corrected ? "" : status,
      lines: this.props.forMathMode ? lines : model.lines,
      model,
    }));
  }

  private startDownload(): void {
    // A retry comes through here again; without this, two listeners would report to the state.
    this.unsubscribeDownload();
    this.download = getRecognitionDownload();
    this.unsubscribeDownload = this.download.subscribe((download) => {
      if (!this.disposed) this.setState({ download });
    });
  }

  private readonly retry = (): void => {
    // Only a failed download is requested again; after other errors just the reading is repeated.
    if (this.download?.state.status === "error") this.startDownload();
    this.scheduleRecognition(0);
  };

  // Steps

  private readonly enterEquation = (): void => {
    // Asked at the click, since the toggle may have changed after the button was drawn.
    if (!isFeatureEnabled("equationImageRecognition")) return;
    this.setState({ step: "equation", error: undefined });
    if (!this.download) this.startDownload();
    // A result that still fits the crop is shown again without a new reading. A reading broken off
    // by going back has left `stale` true and is started anew.
    if (!this.state.lines || this.state.stale) this.scheduleRecognition(0);
  };

  private readonly backToImage = (): void => {
    this.invalidate();
    // The cropper disappears with this step, perhaps in the middle of a drag. A flag left at true
    // would hold back every later reading.
    this.interacting = false;
    this.setState({
      step: "image",
      running: false,
      previewReady: false,
      status: "",
      error: undefined,
    });
  };

  private readonly changeEdits = (edits: CropEdits): void => {
    this.setState({ edits });
    this.scheduleRecognition();
  };

  /** While a handle is dragged nothing is read. */
  private setInteracting(interacting: boolean): void {
    // Set first, because `scheduleRecognition` looks at it: true stops the current reading without
    // starting a timer, false starts the wait.
    this.interacting = interacting;
    this.scheduleRecognition();
  }

  /**
   * An incomplete reading with a drawn preview gives false; once the user edits the LaTeX and the
   * new preview has mounted, it gives true.
   */
  private canInsert(): boolean {
    const { corrected, incomplete, lines, previewReady, running, stale } = this.state;
    return !running && !stale && Boolean(lines) && previewReady && (!incomplete || corrected);
  }

  private readonly insert = (): void => {
    // The same test that disables the button, repeated on the state at the time of the call.
    if (!this.canInsert()) return;
    // A refusal comes back as a value and is shown; without one, nothing more happens here, and
    // the dialog does not close itself.
    const error = this.props.onInsert(this.state.lines ?? []);
    if (error) this.setState({ error });
  };

  private readonly insertAsImage = (): void => {
    this.invalidate();
    const error = this.props.onImage();
    if (error) this.setState({ error, running: false });
  };

  // Drawing

  override render(): ReactNode {
    // Only one step is mounted at a time. Switching drops the cropper and the preview editor,
    // while their data lives on in this state.
    return this.state.step === "image" ? this.renderChoice() : this.renderEquation();
  }

  private renderChoice(): ReactNode {
    const { error, isSetUp } = this.state;
    const isTypeKnown = isRecognizable(this.props.image);
    // An unsupported type is named first. Otherwise only a definite false gives the set-up
    // message; undefined disables the button without a text.
    const obstacle = isTypeKnown
      ? isSetUp === false && notSetUp
      : "Equation conversion supports PNG, JPEG and WebP.";
    return (
      <InsertImageChoiceDialog
        imageUrl={this.imageUrl}
        error={error}
        obstacle={obstacle || undefined}
        isEquationDisabled={!isTypeKnown || !isSetUp}
        onImage={this.insertAsImage}
        onEquation={this.enterEquation}
        onClose={this.props.onClose}
      />
    );
  }

  private renderEquation(): ReactNode {
    const { image, onClose } = this.props;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Convert image to equation"
          size="large"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), maxWidth: "95%" }}
          onClose={onClose}
          renderFooterContent={() => (
            <div className="ui-dialog-buttons">
              <Button dialogAction onClick={this.backToImage}>
                Back to image
              </Button>
              <Button dialogAction onClick={onClose}>
                Cancel
              </Button>
              <Button
                dialogAction
                variant="primary"
                disabled={!this.canInsert()}
                onClick={this.insert}
              >
                Insert equation
              </Button>
            </div>
          )}
        >
          <div className="equation-image-dialog">
            <EquationImageCropper
              image={image}
              height={280}
              edits={this.state.edits}
              onChange={this.changeEdits}
              onInteractionStart={() => this.setInteracting(true)}
              onInteractionEnd={() => this.setInteracting(false)}
            />
            {this.renderResult()}
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderResult(): ReactNode {
    // The field is disabled while a reading runs, or its result would overwrite what was typed.
    // Status shows in the content only when the card is absent, so it does not appear twice.
    const { error, latex, model, parseError, running, showLatex, stale, status } = this.state;
    return (
      <section
        className="equation-result"
        aria-label="Recognition result"
        aria-busy={running ? "true" : undefined}
      >
        <ToggleButtonGroup
          variant="segmented"
          ariaLabel="Equation result view"
          items={resultViews}
          selectedKeys={[showLatex ? "latex" : "math"]}
          onSelect={({ key }) => this.setState({ showLatex: key === "latex" })}
        />
        <div className="equation-result-content" style={{ opacity: stale && model ? 0.45 : 1 }}>
          {!running && !error && status && <p role="status">{status}</p>}
          {showLatex && (
            <>
              <TextArea
                aria-label="Equation LaTeX"
                aria-invalid={Boolean(parseError)}
                disabled={running}
                spellCheck={false}
                value={latex}
                onChange={({ target }) => this.setLatex(target.value, true)}
              />
              {parseError && (
                <p role="alert" className="equation-image-error">
                  {parseError}
                </p>
              )}
            </>
          )}
          {model && this.renderPreview(model)}
        </div>
        {(running || error) && <div className="equation-result-card">{this.renderCard()}</div>}
      </section>
    );
  }

  /** Stays while the LaTeX is shown: only what could be drawn is inserted. */
  private renderPreview(model: EditorModel): ReactNode {
    // The model's id is the key, so a new id mounts a new editor and its mount callback fires for
    // that model. `hidden` keeps the editor mounted while the LaTeX is shown.
    return (
      <section
        className="equation-preview"
        aria-label="Recognized equation preview"
        hidden={this.state.showLatex}
      >
        <MathEditor
          key={model.id}
          readOnly
          restrictedView
          preventFocusOnCreated
          model={model}
          onMountedProcessed={() => {
            // A late callback from an earlier editor must not declare the current model drawn.
            if (!this.disposed && this.state.model === model) this.setState({ previewReady: true });
          }}
        />
      </section>
    );
  }

  private renderCard(): ReactNode {
    const { download, error, running, status } = this.state;
    // The card is drawn only while running or with an error, so not running means there is an
    // error to show.
    if (!running) {
      return (
        <>
          <p role="alert" className="equation-image-error">
            {error}
          </p>
          <Button onClick={this.retry}>Retry</Button>
        </>
      );
    }
    // Download progress takes precedence over the status text, since the reading waits for the
    // download.
    if (download?.status === "downloading") {
      return <RecognitionDownloadProgress download={download} />;
    }
    return <p role="status">{status || "Recognizing equation…"}</p>;
  }
}
