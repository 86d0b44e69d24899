/*
 * Shows the operation of a row with its fields, and on Run takes a request from the fields, starts
 * the engine if needed and passes the result to the owner. The operation type is read from
 * mainBlock on each drawing, so a new choice shows only after the owner has changed the block.
 * Only progress and error live in the state. The mounted fields are reached through a single ref,
 * whichever of the three components is drawn.
 */
import { createRef, PureComponent, type ReactNode } from "react";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { Button } from "../ui/controls/Button.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import {
  CasItemExpressionFields,
  type CasItemFields,
  type CasItemFieldsProps,
  CasItemSubstituteFields,
  CasItemVariableFields,
} from "./CasItemFields.tsx";
import { casEngine } from "./casEngine.ts";
import { describeCasFailure } from "./casFailure.ts";
import { casItemOperation } from "./casItemBlock.ts";
import { casOperations } from "./casOperations.ts";
import { createCasContext } from "./createCasContext.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

interface CasItemOperationSideProps extends Omit<CasItemFieldsProps, "type"> {
  readonly isEditable: boolean;
  readonly showDelete: boolean;
  readonly onOperationChange: (type: CasOperationType) => void;
  readonly onResult: (result: CasBlocks) => void;
  readonly onDelete: () => void;
}

interface CasItemOperationSideState {
  /**
   * Doubles as the button's text and as its lock: while it is defined, Run is disabled, so a row
   * can't start a second run before the first has ended.
   */
  readonly progress?: string | undefined;
  readonly error?: string | undefined;
}

/**
 * Built once, so that SelectBox gets the same array on each drawing.
 */
const choices = casOperations.map(({ title, type }) => ({ key: type, value: title }));

/** Chooses the operation of a worksheet row and runs it. */
export class CasItemOperationSide extends PureComponent<
  CasItemOperationSideProps,
  CasItemOperationSideState
> {
  override state: CasItemOperationSideState = {};
  private readonly fields = createRef<CasItemFields>();

  private readonly run = async (): Promise<void> => {
    // The ref is empty while no fields are mounted; then there is nothing to run.
    const request = this.fields.current?.getRequest();
    if (!request) return;
    // An incomplete form ends here: its message is shown and the engine isn't started for it.
    if (request.type === "info-error") {
      this.setState({ error: request.msg });
      return;
    }
    // Must be read before init, as it only decides whether the button says "Starting ..." or
    // "...".
    const isStarting = !casEngine.isInitialized;
    this.setState({ error: undefined, progress: isStarting ? "Starting ..." : "..." });
    try {
      // Awaited on each run, whether or not the engine has started. It stands inside the try so
      // that a failed start is shown in the row like a failed computation.
      await casEngine.init(createCasContext(symbolRegistry), () => {});
      this.props.onResult(await casEngine.run(request));
    } catch (error) {
      // Only the summary fits into the row; the panel's cards also offer the details.
      this.setState({ error: describeCasFailure((error as Error).message).summary });
    }
    // Reached after success and failure alike. Without it the Run button would stay disabled after
    // an error.
    this.setState({ progress: undefined });
  };

  override render(): ReactNode {
    const { isEditable, mainBlock, onDelete, onOperationChange, showDelete } = this.props;
    const { error, progress } = this.state;
    const { type } = casItemOperation(mainBlock);
    return (
      <div className="cas-item-side no-print">
        {/* A press here leaves the caret where it is. */}
        <div className="cas-item-controls" onMouseDown={(event) => event.stopPropagation()}>
          <SelectBox
            data={choices}
            value={type}
            width={130}
            ariaLabel="Operation"
            searchable
            disabled={!isEditable}
            onChange={onOperationChange}
          />
          <Button
            compact
            variant="primary"
            disabled={!isEditable || progress !== undefined}
            onClick={this.run}
          >
            {progress ?? "Run"}
          </Button>
          {showDelete && (
            <Button variant="toolbar" title="Delete this row" onClick={onDelete}>
              <Icon name="delete" />
            </Button>
          )}
        </div>
        <div className="cas-item-fields">{this.renderFields(type)}</div>
        {error && (
          <div className="cas-item-error" role="alert">
            {error}
          </div>
        )}
      </div>
    );
  }

  /**
   * The type picks the component, and the cases repeat the members of VariableType in
   * CasItemFields. An operation that takes more than the expression needs a case here; otherwise
   * it falls to the default and its fields are neither drawn nor sent.
   */
  private renderFields(type: CasOperationType): ReactNode {
    const { mainBlock, onRenderEditArea } = this.props;
    const shared = { mainBlock, onRenderEditArea };
    switch (type) {
      case "substitute":
        return <CasItemSubstituteFields {...shared} ref={this.refOf()} type={type} />;
      case "solve":
      case "refine":
      case "limit":
      case "sum":
      case "product":
      case "differentiate":
      case "integrate":
      case "collect":
        return <CasItemVariableFields {...shared} ref={this.refOf()} type={type} />;
      default:
        return <CasItemExpressionFields {...shared} ref={this.refOf()} type={type} />;
    }
  }

  private refOf<Fields extends CasItemFields>() {
    // React wants a ref of the exact class, while run needs just getRequest. The cast lets the
    // same ref object serve all three classes, so current is whichever one is mounted.
    return this.fields as React.RefObject<Fields | null>;
  }
}
