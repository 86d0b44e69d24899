/*
 * Leads the user through a list of steps, each with an instruction and a practice editor that
 * starts from the step's model. The only state is the index of the step; going past the last one
 * calls nextStep instead of changing it. While it is mounted, the guide holds a focus trap and a
 * handler on the shared keydown stack, and both are given back on unmounting.
 */
import { Component, createRef, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { Button } from "../../ui/controls/Button.tsx";
import { FocusTrap } from "../../ui/dialogs/FocusTrap.ts";
import { type KeyInfo, keydownStack } from "../../ui/dom/keydownStack.ts";
import "./quickStart.css";
import { createQuickStartSteps } from "./quickStartSteps.tsx";

interface QuickStartGuideProps {
  /** The last step is done. */
  readonly nextStep: () => void;
  readonly onClose: () => void;
}

/** Lets a new user type mathematics in a small editor, with one instruction after the other. Its
 * owner draws it in a modal layer. */
export class QuickStartGuide extends Component<
  QuickStartGuideProps,
  { readonly currentStepIndex: number }
> {
  override state = { currentStepIndex: 0 };
  /**
   * Made once for each guide, so a new render finds the same models and not fresh ones.
   */
  private readonly steps = createQuickStartSteps();
  private readonly layer = createRef<HTMLDivElement>();
  private readonly trap = new FocusTrap();

  override componentDidMount() {
    // The element exists only after the first render, so the trap can't be mounted earlier.
    if (this.layer.current) this.trap.mount(this.layer.current);
    keydownStack.stack(this.handleKey);
  }

  override componentWillUnmount() {
    keydownStack.remove(this.handleKey);
    this.trap.unmount();
  }

  /**
   * An arrow function in a field keeps one identity, which lets unmounting remove the same handler
   * that mounting stacked.
   */
  private readonly handleKey = (info: KeyInfo) => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.props.onClose();
  };

  /**
   * With two steps, Next on index 1 asks for 2, which isn't below the length, so nextStep is
   * called and the index stays 1. There is no lower check: Previous is disabled at index 0.
   */
  private goTo(index: number) {
    if (index < this.steps.length) this.setState({ currentStepIndex: index });
    else this.props.nextStep();
  }

  /**
   * The editor's key is the step index. A change of step therefore makes React build a new editor,
   * which takes its model and caret afresh.
   */
  override render(): ReactNode {
    const { currentStepIndex: index } = this.state;
    const step = this.steps[index];
    if (!step) return null;
    return (
      <div
        ref={this.layer}
        className="quick-start"
        role="dialog"
        aria-modal="true"
        aria-label="Quick Start"
        aria-describedby="quick-start-text"
        tabIndex={-1}
        onMouseDown={(event) => event.stopPropagation()}
      >
        <div className="quick-start-board">
          <header>
            <span>{step.title}</span>
            <Button variant="header" disabled={index === 0} onClick={() => this.goTo(index - 1)}>
              Previous
            </Button>
            <Button variant="header" onClick={() => this.goTo(index + 1)}>
              Next
            </Button>
          </header>
          <div id="quick-start-text" className="quick-start-text" aria-live="polite">
            {step.content}
          </div>
        </div>
        <div className="quick-start-practice">
          <MathEditor
            key={index}
            model={step.model}
            selected={step.selected}
            shouldFocusOnCreated
            restrictedView
          />
        </div>
        <footer>
          Ok, I've got it
          <Button onClick={this.props.onClose}>Close</Button>
        </footer>
      </div>
    );
  }
}
