import { Component, type ComponentClass, type CSSProperties, type ReactNode } from "react";
import { DialogFrame } from "./DialogFrame.tsx";
import "../dom/elements.ts";
import "./modalService.css";

export interface FakeModalDialogProps {
  show: boolean;
  children?: ReactNode;
}

interface ModalEntry {
  readonly id: string;
  readonly element: ReactNode;
}

const centerStyle: CSSProperties = { transform: "none", position: "static", margin: "auto" };

/**
 * Dialogs are drawn by one root above the workspace. An owner renders a proxy class of its own,
 * and the proxy hands its content to the root.
 */
export const modalService = {
  /** Set by the root; nothing before the page has one. */
  sendModalComponent: undefined as ((content: ReactNode, id: string) => void) | undefined,

  /** For the application's root component, which renders the class once beside the workspace. */
  getModalDialogContainer: (): ComponentClass => class extends ModalDialogRoot {},

  /**
   * Called once by each owner, never while rendering: a new class would mount the dialog anew and
   * lose its state.
   */
  getModalDialog: (): ComponentClass<FakeModalDialogProps> => class extends FakeModalDialog {},

  /** Merged into a frame's style to centre it in its layer. */
  getCenterStyle: () => centerStyle,
};

class ModalDialogRoot extends Component {
  private modals: readonly ModalEntry[] = [];
  private mounted = false;
  /** Dialogs that failed and were closed here; their owners still count them as open. */
  private readonly dropped = new Set<string>();

  constructor(props: object) {
    super(props);
    modalService.sendModalComponent = this.receive;
  }

  override componentDidMount() {
    this.mounted = true;
    // Dialogs of the very first drawing mount before this root does.
    if (this.modals.length > 0) this.forceUpdate();
  }

  override componentWillUnmount() {
    this.mounted = false;
  }

  override shouldComponentUpdate() {
    return false;
  }

  private receive = (content: ReactNode, id: string) => {
    if (!content) this.dropped.delete(id);
    else if (this.dropped.has(id)) return;
    const existing = this.modals.find((modal) => modal.id === id);
    if (existing ? existing.element === content : !content) return;
    const entry = { id, element: content };
    if (!content) this.modals = this.modals.filter((modal) => modal !== existing);
    else if (!existing) this.modals = [...this.modals, entry];
    else this.modals = this.modals.map((modal) => (modal === existing ? entry : modal));
    if (this.mounted) this.forceUpdate();
  };

  private drop(id: string) {
    this.receive(undefined, id);
    this.dropped.add(id);
  }

  override render() {
    const isEmpty = this.modals.length === 0;
    return (
      <div
        className="modal-dialog-root-container"
        style={isEmpty ? { width: 0, height: 0 } : undefined}
      >
        {this.modals.map(({ id, element }, index) => (
          <div key={id} className="modal-dialog-layer" style={{ zIndex: 10 + index }}>
            <overlay />
            <DialogGuard onClose={() => this.drop(id)}>{element}</DialogGuard>
          </div>
        ))}
      </div>
    );
  }
}

interface DialogGuardProps {
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** A dialog that can't be drawn must not take the page with it, and the open documents. */
class DialogGuard extends Component<DialogGuardProps, { readonly hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <DialogFrame
        show
        title="Problem"
        size="small"
        style={centerStyle}
        showOk={false}
        cancelLabel="Close"
        onCancel={this.props.onClose}
      >
        This dialog could not be shown. Your documents are still open.
      </DialogFrame>
    );
  }
}

class FakeModalDialog extends Component<FakeModalDialogProps> {
  private readonly id = `mdialog-${Math.random()}`;

  override componentDidMount() {
    if (this.props.show) modalService.sendModalComponent?.(this.props.children, this.id);
  }

  override componentDidUpdate(previous: FakeModalDialogProps) {
    if (this.props.show) modalService.sendModalComponent?.(this.props.children, this.id);
    else if (previous.show) modalService.sendModalComponent?.(undefined, this.id);
  }

  override componentWillUnmount() {
    if (this.props.show) modalService.sendModalComponent?.(undefined, this.id);
  }

  /** Many stand in a line of text, which a box would part. */
  override render() {
    return <div hidden />;
  }
}
