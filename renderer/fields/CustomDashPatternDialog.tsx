/*
 * Lets the user type a dash pattern and see it before it is chosen. The text in the state is both
 * the field's content and the sign that the dialog is open: open fills it, and closing sets it
 * back to undefined. The preview and the OK button read it through the same readPattern, so what
 * is drawn is what onChosen receives.
 */
import { Component, type ReactNode } from "react";
import type { CustomDash, ShaftType } from "../diagram/types.ts";
import { InfoIconTooltip } from "../ui/controls/InfoIconTooltip.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./CustomDashPatternDialog.css";

/**
 * Taken once for the module, so that React sees the same component type at every render and keeps
 * the field with its focus.
 */
const DashLayer = modalService.getModalDialog();

interface CustomDashPatternDialogProps {
  readonly current: ShaftType;
  onChosen(dash: CustomDash): void;
}

interface CustomDashPatternDialogState {
  /** What is in the field; the dialog is shown while there is any. */
  readonly text: string | undefined;
}

/** Dashes of the user's own. Opened by its owner. */
export class CustomDashPatternDialog extends Component<
  CustomDashPatternDialogProps,
  CustomDashPatternDialogState
> {
  override state: CustomDashPatternDialogState = { text: undefined };

  /**
   * Starts from the current pattern if that is a custom one, and from an example otherwise. The
   * prop is read only here, so a later change of it doesn't overwrite what the user is typing.
   */
  open(): void {
    const { current } = this.props;
    this.setState({ text: typeof current === "object" ? current.pattern.join(" ") : "5 4 10 2" });
  }

  private readonly close = () => this.setState({ text: undefined });

  private readonly confirm = () => {
    // Text such as "5, 4; .5" gives 5, 4 and 0.5. Text without a number gives an empty pattern,
    // which is passed on as well.
    const pattern = readPattern(this.state.text ?? "");
    this.close();
    this.props.onChosen({ type: "dash", pattern });
  };

  override render(): ReactNode {
    // An emptied field is still a string and keeps the dialog open; only undefined hides it.
    const { text } = this.state;
    return (
      <DashLayer show={text !== undefined}>
        <DialogFrame
          show
          title="Custom dash pattern"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), minWidth: 200 }}
          okLabel="OK"
          onOk={this.confirm}
          onCancel={this.close}
          onClose={this.close}
        >
          <div className="custom-dash">
            <div>
              <label htmlFor="custom-dash-pattern">Dash Array Pattern:</label>
              <InfoIconTooltip msg={patternHint} />
            </div>
            <input
              id="custom-dash-pattern"
              className="ui-input"
              spellCheck={false}
              autoComplete="off"
              value={text ?? ""}
              onChange={(event) => this.setState({ text: event.target.value })}
            />
            <span>Preview:</span>
            <svg width="200" height="50" stroke="currentColor" aria-hidden="true">
              {[1, 2].map((width) => (
                <path
                  key={width}
                  d={`M5 ${20 * width - 10}H195`}
                  strokeWidth={width}
                  strokeDasharray={readPattern(text ?? "").join(" ")}
                />
              ))}
            </svg>
          </div>
        </DialogFrame>
      </DashLayer>
    );
  }
}

/**
 * This and readPattern may stand below the class because they are used only when it renders or
 * confirms, after the module has been run.
 */
const patternHint = (
  <>
    The numbers are in format: <b>draw gap draw gap ...</b> For example, below are valid numbers
    {["2 3", "2 3 5 4", "2 3 5 4 9 20"].map((example) => (
      <div key={example}>{example}</div>
    ))}
  </>
);

/** Whatever stands between the numbers: one that SVG can't read would take all dashes away. */
const readPattern = (text: string): readonly number[] =>
  (text.match(/\d+(\.\d+)?|\.\d+/g) ?? []).map(Number);
