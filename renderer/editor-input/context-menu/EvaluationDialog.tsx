/*
 * Sends the selected lines to the evaluation service when the dialog opens and shows them above
 * the answer, both in editors that only allow selecting. The state's single result goes from
 * "loading" to a model or to "failed", and a failure offers a retry. Each request has its own
 * abort controller; starting another or closing the dialog aborts the last one, and an aborted
 * request no longer touches the state.
 */
import { Component, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import "./EvaluationDialog.css";
import { evaluateLines } from "./evaluationService.ts";

interface EvaluationDialogProps {
  /**
   * Called once when the dialog is created and again for each retry.
   */
  readonly getSelectionData: () => readonly LineModel[];
  readonly onClose: () => void;
}

interface EvaluationDialogState {
  /**
   * The two words stand for states without an answer; anything else is the answer itself.
   */
  readonly result: EditorModel | "loading" | "failed";
}

/** Shows the selected mathematics and what the evaluation service makes of it. */
export class EvaluationDialog extends Component<EvaluationDialogProps, EvaluationDialogState> {
  override state: EvaluationDialogState = { result: "loading" };
  private readonly selection = this.props.getSelectionData();
  /**
   * Depends on the field above, as fields are set in the order they are written. Built once, so
   * the model keeps its id and its editor through all renders.
   */
  private readonly question = wrapAsMathematics(this.selection);
  private request: AbortController | undefined;

  override componentDidMount(): void {
    this.evaluate(this.selection);
  }

  override componentWillUnmount(): void {
    this.request?.abort();
  }

  private async evaluate(lines: readonly LineModel[]): Promise<void> {
    // A slow earlier answer could otherwise arrive last and replace the newer one.
    this.request?.abort();
    const request = new AbortController();
    this.request = request;
    this.setState({ result: "loading" });
    let result: EvaluationDialogState["result"];
    try {
      const address = appEnvironment.getEvaluationApiUrl() ?? "";
      result = await evaluateLines(address, lines, request.signal);
    } catch (error) {
      // Aborting ends up here too, but it is no error worth logging.
      if (!request.signal.aborted) console.error(error);
      result = "failed";
    }
    // Asks this call's own controller and not the field, which may already hold that of a later
    // request. It also covers a dialog that was closed meanwhile.
    if (!request.signal.aborted) this.setState({ result });
  }

  private readonly retry = () => this.evaluate(this.props.getSelectionData());

  override render(): ReactNode {
    const { onClose } = this.props;
    return (
      <DialogFrame
        show
        title="Evaluation"
        size="large"
        scroll="body"
        style={{ maxWidth: "95vw" }}
        showOk={false}
        cancelLabel="Close"
        onCancel={onClose}
      >
        <div className="evaluation">
          <div className="evaluation-question">{renderMathematics(this.question)}</div>
          <Icon name="caret-down" />
          <div className="evaluation-result" aria-live="polite">
            {this.renderResult()}
          </div>
        </div>
      </DialogFrame>
    );
  }

  private renderResult(): ReactNode {
    const { result } = this.state;
    if (result === "loading") return "Loading...";
    if (result !== "failed") return renderMathematics(result);
    return (
      <>
        <span className="evaluation-error">Error on loading Result</span>
        <Button className="btn-large" style={{ width: 70 }} onClick={this.retry}>
          Retry
        </Button>
      </>
    );
  }
}

/**
 * The model's id as the key gives another model a fresh editor instead of changing the one that is
 * there.
 */
function renderMathematics(model: EditorModel): ReactNode {
  return (
    <MathEditor
      key={model.id}
      model={model}
      selectOnly
      preventFocusOnCreated
      cursorHiddenOnLostFocus
    />
  );
}

/** Alignments stand for themselves; other mathematics needs an area around it. */
function wrapAsMathematics(lines: readonly LineModel[]): EditorModel {
  // Only a single line with a single block can pass as an alignment. Text beside it, a second line
  // or an empty selection leads to the area below.
  const [block, ...others] = lines.flatMap((line) => line.blocks);
  const isAlignment =
    lines.length === 1 &&
    others.length === 0 &&
    ["\\align", "\\gather"].includes(block?.text ?? "");
  if (isAlignment) return modelFactory.createEditorWith(lines);
  const area = {
    ...modelFactory.createComposite("\\math-container"),
    displayMode: true,
    elements: { mathValue: modelFactory.createEditorWith(lines) },
  };
  return modelFactory.createEditorWith(area);
}
