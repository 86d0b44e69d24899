/*
 * Draws one operation of the panel with its math fields, its Run button and its last error. It
 * keeps no state: edits go up through onFieldChange, and a run starts from the button or from
 * Enter in a field, both by calling onRun with the operation's type. Drawing is limited to changes
 * of the error and the two running flags, so typing in a field doesn't redraw the card.
 */
import { Component, type ComponentClass, type KeyboardEvent } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { EditorModel } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { CasFieldMathInput } from "./CasFieldMathInput.tsx";
import { describeCasFailure } from "./casFailure.ts";
import { type CasFieldModels, casFieldModels } from "./casFieldModels.ts";
import { type CasFieldName, type CasOperation, casFields } from "./casOperations.ts";
import { keepFocus } from "./keepFocus.ts";
import type { CasOperationType } from "./types.ts";

interface CasOperationCardProps {
  readonly operation: CasOperation;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly fieldModels: CasFieldModels;
  /**
   * This very operation runs: it changes the button's text and the card's look, while isDisabled
   * locks the button.
   */
  readonly isRunning: boolean;
  /** Another operation may run. */
  readonly isDisabled: boolean;
  /**
   * The full message, perhaps of several lines; the card shows a summary of it.
   */
  readonly error: string | undefined;
  readonly onRun: (type: CasOperationType) => void;
  readonly onFieldChange: (type: CasOperationType, field: string, model: EditorModel) => void;
  readonly onShowDetails: () => void;
  readonly onClearError: () => void;
}

export class CasOperationCard extends Component<CasOperationCardProps> {
  /** Fields show their own edits, so new models alone change nothing here. */
  override shouldComponentUpdate(next: CasOperationCardProps): boolean {
    const { error, isDisabled, isRunning } = this.props;
    // A prop that has to show up at once must be added to this comparison. The same holds for
    // callbacks: the Run button keeps the onRun of the last drawing, whereas the Enter handler
    // reads the current one from the props.
    return next.error !== error || next.isDisabled !== isDisabled || next.isRunning !== isRunning;
  }

  override render() {
    const { error, isDisabled, isRunning, onRun, operation } = this.props;
    // Without fields the operation gets no field area, and so no Enter handling.
    const { description, fields, title, type } = operation;
    return (
      <section
        aria-label={title}
        className={classNames("cas-card", isRunning && "running", error && "failed")}
      >
        <div className="cas-card-head">
          <div className="cas-card-text">
            <h4>{title}</h4>
            <p title={description}>{description}</p>
          </div>
          <Button
            compact
            variant="primary"
            className="cas-run"
            aria-label={isRunning ? `${title} is running` : `Run ${title}`}
            disabled={isDisabled}
            onMouseDown={keepFocus}
            onClick={() => onRun(type)}
          >
            {isRunning ? "..." : "Run"}
          </Button>
        </div>
        {fields && (
          <div className="cas-card-fields" onKeyDownCapture={this.handleFieldKey}>
            {fields.map(this.renderField)}
          </div>
        )}
        {error && this.renderError(error)}
      </section>
    );
  }

  /** The fields have one line. In an open suggestion box Enter chooses, and the focus is there. */
  private readonly handleFieldKey = ({ key, nativeEvent, target }: KeyboardEvent): void => {
    // While an input method is composing, Enter confirms the composed text and must not start a
    // run. The handler sits in the capture phase, so it sees the key before the field does.
    const isField = target instanceof HTMLTextAreaElement && !nativeEvent.isComposing;
    if (key === "Enter" && isField) this.props.onRun(this.props.operation.type);
  };

  /**
   * The same field name can occur in several operations, so the cache key, the label and the
   * model's key all include the operation: two cards with the same field don't share its content.
   */
  private readonly renderField = (name: CasFieldName) => {
    // The models are read at drawing time only. Since new models alone don't redraw the card, a
    // model set from outside reaches the field with the next drawing.
    const { fieldModels, MathTypeClss, onFieldChange, operation } = this.props;
    const { title, type } = operation;
    const { label, width } = casFields[name];
    return (
      <div key={name} className="cas-card-field">
        <span aria-hidden>{label}</span>
        <CasFieldMathInput
          cacheKey={`${type}-${name}`}
          label={`${title}: ${label}`}
          MathTypeClss={MathTypeClss}
          model={fieldModels[casFieldModels.keyOf(type, name)]}
          width={width}
          onModelChanged={(model) => onFieldChange(type, name, model)}
        />
      </div>
    );
  };

  private renderError(error: string) {
    // The summary is always shown, and Details appears only if the text has more than one line.
    // The ref is a function outside the class, so it stays the same between drawings and React
    // calls it when the message appears, not on each redraw; an inline function would scroll the
    // card into view again each time.
    const { summary, text } = describeCasFailure(error);
    return (
      <div ref={showCard} className="cas-card-error" role="alert">
        <Icon name="warning" size={14} />
        <span>{summary}</span>
        {text.includes("\n") && (
          <button type="button" className="cas-link" onClick={this.props.onShowDetails}>
            Details
          </button>
        )}
        <button
          type="button"
          className="cas-icon-button"
          aria-label="Close this message"
          onClick={this.props.onClearError}
        >
          <Icon name="close" size={12} />
        </button>
      </div>
    );
  }
}

/** It may have been started from the suggestions, with its card out of sight. */
const showCard = (error: HTMLElement | null) =>
  error?.closest(".cas-card")?.scrollIntoView({ block: "nearest" });
