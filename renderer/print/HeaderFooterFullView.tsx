/*
 * Shows a `HeaderFooterEditor` as a modal dialog that collects edits and hands them over on
 * closing. The button and Escape both end in `close`, so there is no way here to discard what was
 * typed.
 */
import { Component, createRef, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import type { LineModel } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { FocusTrap } from "../ui/dialogs/FocusTrap.ts";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";
import { HeaderFooterEditor } from "./HeaderFooterEditor.tsx";
import type { PageSide } from "./types.ts";

interface HeaderFooterFullViewProps {
  readonly fixedContextHandler: FixedContextHandler;
  readonly type: PageSide;
  readonly pageWidth: number;
  readonly lines: readonly LineModel[];
  readonly onClose: (lines: readonly LineModel[]) => void;
}

/** The editor of a header or footer with room for tables and pictures. */
export class HeaderFooterFullView extends Component<HeaderFooterFullViewProps> {
  private readonly root = createRef<HTMLDivElement>();
  private readonly trap = new FocusTrap();
  /**
   * Starts with the given lines, so that closing without an edit returns them unchanged. It is a
   * field and not state because nothing drawn depends on it, and typing needs no render.
   */
  private lines = this.props.lines;

  override componentDidMount() {
    // The trap needs the dialog's element, which exists from mounting on.
    this.trap.mount(this.root.current as HTMLElement);
    keydownStack.stack(this.closeOnEscape);
  }

  override componentWillUnmount() {
    // Must be the same function that was stacked, which is why `closeOnEscape` is a field and not
    // made anew for each call.
    keydownStack.remove(this.closeOnEscape);
    this.trap.unmount();
  }

  private readonly closeOnEscape = (info: KeyInfo): void => {
    if (info.event.key !== "Escape") return;
    // Keeps Escape from also reaching other handlers on the stack, such as one of a dialog
    // beneath.
    info.stopOther = true;
    this.close();
  };

  private readonly close = (): void => this.props.onClose(this.lines);

  override render(): ReactNode {
    // `onClose` stays here and the rest goes to the editor. As `requestFullView` isn't among it,
    // the editor takes its large form.
    const { onClose, ...editor } = this.props;
    return (
      <div
        ref={this.root}
        className="header-footer-full-view"
        role="dialog"
        aria-modal
        aria-label="Edit header/footer"
        tabIndex={-1}
      >
        <HeaderFooterEditor
          {...editor}
          onLinesChanged={(lines) => {
            this.lines = lines;
          }}
        />
        <Button dialogAction onClick={this.close}>
          Close
        </Button>
      </div>
    );
  }
}
