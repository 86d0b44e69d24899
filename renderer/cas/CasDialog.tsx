/*
 * Runs computer algebra on the mathematics at the caret and has the editor put each result below
 * the line it came from. The stored snapshot is read first, and until then nothing is drawn or
 * saved; afterwards a timer stores the layout and the fields whenever they differ from the last
 * save. A run takes fresh blocks from the editor, becomes a request, gets the assumptions and goes
 * to the shared engine, and ends in a status text or an error. Closing stores the panel as hidden,
 * while any other unmounting leaves it stored as open.
 */
import { type ComponentClass, createRef, PureComponent, type ReactNode } from "react";
import { findVariableLetters } from "../../workers/typed-math/variableLetters.ts";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { EditorModel } from "../model/records/types.ts";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { ElementMovingHandler } from "../ui/dom/ElementMovingHandler.ts";
import { TouchOrMouseDownListener } from "../ui/dom/TouchOrMouseDownListener.tsx";
import { addAssumptions, buildCasRequest } from "./buildCasRequest.ts";
import { CasAssumedNote } from "./CasAssumedNote.tsx";
import { CasAssumingArea } from "./CasAssumingArea.tsx";
import { CasCurrentExpression } from "./CasCurrentExpression.tsx";
import "./CasDialog.css";
import { CasEngineLoader } from "./CasEngineLoader.tsx";
import { CasErrorDetails } from "./CasErrorDetails.tsx";
import { CasHeightResizer } from "./CasHeightResizer.tsx";
import { type CasOperationError, CasOperationList } from "./CasOperationList.tsx";
import { CasRunningNote } from "./CasRunningNote.tsx";
import { CasSettingsMenu } from "./CasSettingsMenu.tsx";
import {
  type CasDialogSnapshot,
  type CasPanelLayout,
  type CasPoint,
  casDialogSnapshotStore,
} from "./casDialogSnapshotStore.ts";
import { casEngine } from "./casEngine.ts";
import { casFieldModels } from "./casFieldModels.ts";
import { casOperations } from "./casOperations.ts";
import { casPanelLayout } from "./casPanelLayout.ts";
import { constantNote } from "./constantNote.ts";
import { logarithmNote } from "./logarithmNote.ts";
import { SympyTerminal } from "./SympyTerminal.tsx";
import type { CasBlocks, CasOperationType } from "./types.ts";

export type CasDockLayout = Pick<CasPanelLayout, "dockMode" | "dockSize">;

interface CasDialogProps {
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  /** A copy of the mathematics at the caret; nothing when the caret is elsewhere. */
  readonly getInputBlocks: () => CasBlocks | undefined;
  /** The user may write elsewhere when the result comes. */
  readonly getInputLineId: () => string | undefined;
  /** Puts a result below the line, or below the one with the caret; false when it isn't there. */
  readonly insertResultBlocks: (blocks: CasBlocks, lineId?: string) => boolean;
  readonly onDockLayoutChange: (layout: CasDockLayout) => void;
  readonly onClose: () => void;
}

/**
 * The layout part is what a snapshot stores; the fields below live only as long as the panel, so
 * search text, errors and a running operation don't come back.
 */
interface CasDialogState extends CasPanelLayout {
  /** Fields keep what they are first handed, so nothing is drawn before the snapshot is read. */
  readonly isRestored: boolean;
  readonly isEngineLoaded: boolean;
  readonly inputBlocks: CasBlocks | undefined;
  readonly operationSearchText: string;
  readonly runningOperation?: CasOperationType | undefined;
  readonly lastError?: CasOperationError | undefined;
  readonly errorDetailsVisible: boolean;
  readonly lastRunInfo?: string | undefined;
}

/**
 * In milliseconds: a change waits at most about this long before the timer stores it.
 */
const persistPeriod = 2000;

/** The panel of computer algebra beside its editor. What it works on and where results go is the
 * editor's business; the engine is shared by all panels. */
export class CasDialog extends PureComponent<CasDialogProps, CasDialogState> {
  override state: CasDialogState = {
    ...casPanelLayout.createDefault(),
    isRestored: false,
    isEngineLoaded: casEngine.isInitialized,
    inputBlocks: this.props.getInputBlocks(),
    operationSearchText: "",
    errorDetailsVisible: false,
  };
  private readonly casEngine = casEngine;
  /**
   * Gives a run's log its way into the terminal; the optional call on it covers the time when no
   * terminal is mounted.
   */
  private readonly terminal = createRef<SympyTerminal>();
  /**
   * Carries the width at the moment of the press, from which the new width is reckoned while
   * moving.
   */
  private readonly dockMover = new ElementMovingHandler<{ readonly dockSize: number }>();
  private persistInterval: ReturnType<typeof setInterval> | undefined;
  /**
   * The last saved content without its time. While it is empty, the next check after restoring
   * saves in any case.
   */
  private lastPersistedSnapshotText = "";
  /**
   * Tells componentWillUnmount that the hidden state is stored already and mustn't be replaced by
   * an open one.
   */
  private isClosing = false;
  /** Of the lines with results: i is no imaginary unit where it was the variable. */
  private readonly variablesOfLines = new Map<string | undefined, ReadonlySet<string>>();

  constructor(props: CasDialogProps) {
    super(props);
    // The handle is dragged left to widen: from 400 with x at -30 the panel asks for 430, with x
    // at 30 for 370, and the clamp then sets the limits.
    this.dockMover.onMoving = ({ x }, _point, { customData }) =>
      this.setState({ dockSize: casPanelLayout.clampDockSize(customData.dockSize - x) });
  }

  override componentDidMount(): void {
    this.isClosing = false;
    // Not awaited, so the timer and the listener start before the snapshot is there;
    // persistIfChanged waits for isRestored itself.
    this.loadPersistedData();
    this.persistInterval = setInterval(this.persistIfChanged, persistPeriod);
    window.addEventListener("resize", this.handleWindowResize);
  }

  override componentDidUpdate(_props: CasDialogProps, previous: CasDialogState): void {
    const { dockMode, dockSize, isRestored } = this.state;
    // The first update after restoring never counts as the same, even when the stored layout
    // equals the default, so the owner hears the layout once at the start and then only when it
    // changes.
    const isSame =
      previous.isRestored && previous.dockMode === dockMode && previous.dockSize === dockSize;
    if (isRestored && !isSame) this.props.onDockLayoutChange({ dockMode, dockSize });
  }

  override componentWillUnmount(): void {
    // The timer, the listener and a drag under way would otherwise go on calling into a panel that
    // is gone.
    clearInterval(this.persistInterval);
    window.removeEventListener("resize", this.handleWindowResize);
    this.dockMover.cancel();
    // Without "Close" the panel ends with its document or the window, and comes back with them.
    if (!this.isClosing) this.persistIfChanged();
  }

  // The snapshot

  private async loadPersistedData(): Promise<void> {
    const snapshot = await casDialogSnapshotStore.load();
    // Without a snapshot the present state is set again and only isRestored changes.
    const layout = snapshot ? casPanelLayout.restore(this.state, snapshot) : this.state;
    // The comparison text is taken in the callback, when the state holds the restored layout. With
    // a snapshot stored as open, the next check then finds nothing new; with one stored as closed,
    // or with none, the text stays empty and the check saves the panel as open.
    this.setState({ ...layout, isRestored: true }, () => {
      // A panel that was closed before has to be stored as open.
      if (snapshot?.show)
        this.lastPersistedSnapshotText = toComparisonText(this.buildSnapshot(true));
    });
  }

  private buildSnapshot(show: boolean): CasDialogSnapshot {
    const { state } = this;
    return {
      version: 3,
      show,
      dockMode: state.dockMode,
      dockSize: state.dockSize,
      terminalVisible: state.terminalVisible,
      assumingVisible: state.assumingVisible,
      terminalHeight: state.terminalHeight,
      size: state.size,
      pos: state.pos,
      fieldModels: state.fieldModels,
      updatedAt: Date.now(),
    };
  }

  private readonly persistIfChanged = (): void => {
    // Before restoring, the state holds defaults, and saving them would overwrite what is stored.
    if (!this.state.isRestored) return;
    const snapshot = this.buildSnapshot(true);
    const text = toComparisonText(snapshot);
    // The unmounting and the timer share this check, so leaving right after a save writes nothing
    // twice.
    if (text === this.lastPersistedSnapshotText) return;
    this.lastPersistedSnapshotText = text;
    casDialogSnapshotStore.save(snapshot);
  };

  // Running

  /** The caret may stand in another expression now. */
  showInput(): void {
    // Only the preview and its suggestions use this copy; a run asks the editor anew.
    this.setState({ inputBlocks: this.props.getInputBlocks() });
  }

  /**
   * A suggestion passes its own field models for this one run, and they aren't put into the state.
   * Without them the panel's fields are used.
   */
  readonly handleRunOperation = async (
    operation: CasOperationType,
    fieldModels = this.state.fieldModels,
  ): Promise<void> => {
    // One run at a time for each panel; a second request is dropped, not queued.
    if (this.state.runningOperation) return;
    // Also clears runningOperation, so each failure after the start frees the panel for another
    // run.
    const fail = (message: string) =>
      this.setState({
        lastError: { operation, message },
        lastRunInfo: undefined,
        runningOperation: undefined,
      });
    // Read again here because the caret may have moved since the preview was drawn. An empty list
    // fails just as a missing one does.
    const blocks = this.props.getInputBlocks();
    if (!blocks?.length) {
      fail("Current selection is not in math mode, so this CAS action cannot run.");
      return;
    }
    // Fields that don't make a request come back as an info-error with a message, before the
    // engine is asked.
    const request = buildCasRequest(operation, blocks, fieldModels);
    if (request.type === "info-error") {
      fail(request.msg);
      return;
    }
    // The details are hidden as well, so that a failure of this run doesn't open with the layer of
    // an earlier one.
    this.setState({
      runningOperation: operation,
      lastError: undefined,
      lastRunInfo: undefined,
      errorDetailsVisible: false,
    });
    // Taken before the engine is awaited, as the caret may be in another line by the time the
    // result comes.
    const lineId = this.props.getInputLineId();
    const known = this.variablesOfLines.get(lineId) ?? [];
    // Joins the letters that earlier runs left for this line with those found in this request. If
    // i was a variable in the run that made this line, it stays one here even when the new request
    // doesn't name it. The letters are looked for before the assumptions are added.
    const symbolOverrides = new Set([...known, ...findVariableLetters(request)]);
    // The engine is shared and this is a single slot, so each run points it at the terminal of its
    // own panel.
    this.casEngine.onRunLog = (log) => this.terminal.current?.logProgram(log);
    try {
      const run = { ...addAssumptions(request, fieldModels), symbolOverrides };
      const result = await this.casEngine.run(run);
      // Has to be asked before the insertion, which may itself move the caret.
      const isFollowed = lineId === this.props.getInputLineId();
      // With a line id the result goes below that line, wherever the caret is now. When the line
      // has been deleted meanwhile, the run ends as a failure although the engine succeeded.
      if (!this.props.insertResultBlocks(result, lineId)) {
        fail("The formula isn't there any more, so its result has no place.");
        return;
      }
      // The id is read again after inserting, so the letters are kept for the line that has the
      // caret then. When the user had gone elsewhere, that line has nothing to do with the result,
      // and nothing is recorded.
      if (isFollowed) this.variablesOfLines.set(this.props.getInputLineId(), symbolOverrides);
      // The notes that don't apply are filtered out below, so with neither condition nor notes the
      // status is the first sentence alone.
      const { condition, title } = casOperations.find(({ type }) => type === operation) ?? {};
      this.setState({
        runningOperation: undefined,
        lastError: undefined,
        lastRunInfo: [
          `${title} inserted a result into the next line.`,
          condition,
          logarithmNote(blocks),
          constantNote(run),
        ]
          .filter(Boolean)
          .join(" "),
      });
    } catch (error) {
      // Something thrown without a message is shown as text, and an empty string becomes "Unknown
      // error".
      fail((error as Error).message || String(error) || "Unknown error");
    }
  };

  private readonly handleAddCasItemFromInteractive = (blocks: CasBlocks): boolean => {
    // No line id is passed, so the blocks go below the line with the caret. On false the status
    // stays as it was and the terminal is told.
    if (!this.props.insertResultBlocks(blocks)) return false;
    this.setState({
      lastError: undefined,
      lastRunInfo: "Inserted result from SymPy terminal.",
    });
    return true;
  };

  // Fields and layout

  private readonly setFieldModel = (
    operation: CasOperationType,
    field: string,
    model: EditorModel,
  ): void => this.setFieldModelByKey(casFieldModels.keyOf(operation, field), model);

  /**
   * Builds on the latest state, so two fields changed before one render both keep their models; a
   * new object is needed for the change to be noticed.
   */
  private readonly setFieldModelByKey = (key: string, model: EditorModel): void =>
    this.setState(({ fieldModels }) => ({ fieldModels: { ...fieldModels, [key]: model } }));

  private readonly handleToggleTerminal = (): void =>
    this.setState(({ terminalVisible }) => ({ terminalVisible: !terminalVisible }));

  private readonly handleToggleAssuming = (): void =>
    this.setState(({ assumingVisible }) => ({ assumingVisible: !assumingVisible }));

  private readonly handleDockModeChange = (dockMode: CasPanelLayout["dockMode"]): void =>
    this.setState({ dockMode });

  /**
   * The window's size isn't in the state, so only a forced render fits the floating frame to it
   * again.
   */
  private readonly handleWindowResize = (): void => this.forceUpdate();

  private readonly handlePosSizeChange = (pos: CasPoint, size: CasPoint): void =>
    this.setState({ pos, size });

  private readonly handleClose = (): void => {
    // Set before onClose, which may unmount the panel at once; otherwise the unmounting would
    // store it as open over the save below.
    this.isClosing = true;
    casDialogSnapshotStore.save(this.buildSnapshot(false));
    this.props.onClose();
  };

  // Views

  /** Docked or floating, it is one frame: a change of place keeps what the panel shows. */
  override render(): ReactNode {
    const { dockMode, dockSize, isRestored } = this.state;
    if (!isRestored) return null;
    const isFloating = dockMode === "floating";
    // Fits the frame to the window for drawing only; the position and size in the state aren't
    // changed here.
    const { pos, size } = casPanelLayout.keepInWindow(this.state);
    return (
      <DialogFrame
        show
        title="CAS Dialog"
        size="medium"
        className={isFloating ? "cas-floating" : "cas-docked"}
        style={
          isFloating
            ? { left: pos.x, top: pos.y, width: size.x, height: size.y }
            : { width: dockSize }
        }
        resizeAndMoveable={isFloating ? { pos, size } : undefined}
        onPosSizeChange={this.handlePosSizeChange}
        noOverlay
        disableEscapeToClose
        hideCloseButton
        showOk={false}
        showCancel={false}
        renderHeaderActions={this.renderSettingsMenu}
        onCancel={this.handleClose}
      >
        {this.renderContent()}
        {!isFloating && (
          <TouchOrMouseDownListener
            onTouchOrMouseDown={(event) => this.dockMover.mouseDown(event, { dockSize })}
          >
            <div className="cas-dock-resizer" />
          </TouchOrMouseDownListener>
        )}
      </DialogFrame>
    );
  }

  private readonly renderSettingsMenu = (): ReactNode => (
    <CasSettingsMenu
      layout={this.state}
      onToggleTerminal={this.handleToggleTerminal}
      onToggleAssuming={this.handleToggleAssuming}
      onDockModeChange={this.handleDockModeChange}
      onClose={this.handleClose}
    />
  );

  private renderContent(): ReactNode {
    const { MathTypeClss } = this.props;
    const { state } = this;
    // A panel opened after the shared engine is ready starts with this true and skips the loader.
    if (!state.isEngineLoaded) {
      return (
        <CasEngineLoader
          casEngine={this.casEngine}
          onLoaded={() => this.setState({ isEngineLoaded: true })}
        />
      );
    }
    // The terminal is mounted even while hidden and only told so by a prop, so its ref can still
    // take the logs of runs. The assumptions have either their area or the short note, and the
    // running note with its stop button stands where the status text is otherwise.
    return (
      <div className="cas-content">
        <SympyTerminal
          ref={this.terminal}
          casEngine={this.casEngine}
          visible={state.terminalVisible}
          height={state.terminalHeight}
          onAddBlocks={this.handleAddCasItemFromInteractive}
        />
        {state.terminalVisible && (
          <CasHeightResizer
            height={state.terminalHeight}
            onHeightChange={(terminalHeight) => this.setState({ terminalHeight })}
          />
        )}
        <CasCurrentExpression
          blocks={state.inputBlocks}
          fieldModels={state.fieldModels}
          MathTypeClss={MathTypeClss}
          isDisabled={state.runningOperation !== undefined}
          onRun={this.handleRunOperation}
        />
        {!state.assumingVisible && (
          <CasAssumedNote
            model={state.fieldModels[casFieldModels.assumptionsKey]}
            onShow={this.handleToggleAssuming}
          />
        )}
        <div className="cas-scroll">
          {state.assumingVisible && (
            <CasAssumingArea
              MathTypeClss={MathTypeClss}
              model={state.fieldModels[casFieldModels.assumptionsKey]}
              onModelChanged={(model) =>
                this.setFieldModelByKey(casFieldModels.assumptionsKey, model)
              }
            />
          )}
          <CasOperationList
            MathTypeClss={MathTypeClss}
            fieldModels={state.fieldModels}
            searchText={state.operationSearchText}
            runningOperation={state.runningOperation}
            lastError={state.lastError}
            onSearch={(operationSearchText) => this.setState({ operationSearchText })}
            onRun={this.handleRunOperation}
            onFieldChange={this.setFieldModel}
            onShowDetails={() => this.setState({ errorDetailsVisible: true })}
            onClearError={() => this.setState({ lastError: undefined })}
          />
        </div>
        {state.runningOperation ? (
          <CasRunningNote onStop={() => this.casEngine.interrupt("Stopped.")} />
        ) : (
          <div className="cas-status" role="status">
            {state.lastRunInfo}
          </div>
        )}
        {state.errorDetailsVisible && state.lastError && (
          <CasErrorDetails
            message={state.lastError.message}
            onClose={() => this.setState({ errorDetailsVisible: false })}
          />
        )}
      </div>
    );
  }
}

/** The same for snapshots that only their time tells apart. */
function toComparisonText({ updatedAt: _time, ...content }: CasDialogSnapshot): string {
  // With the time left in, each check would find a difference and save every two seconds.
  // Snapshots come from buildSnapshot with their keys in one order, so equal content gives equal
  // text.
  return JSON.stringify(content);
}
