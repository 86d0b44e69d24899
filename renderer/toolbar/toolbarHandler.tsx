import { Component, type ReactElement, type ReactNode } from "react";
import { getController } from "../editor-input/editorContainerController.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { ToolbarRenderRequest, ToolbarSlot } from "../editor-view/types.ts";
import { EditorToolbar, type EditorToolbarProps } from "./EditorToolbar.tsx";

/** Gives the host the editor's toolbar, and passes on what parts of the editor put into it. */
export class ToolbarHandler extends EditorHandler {
  private toolbar: EditorToolbar | null = null;
  /** The newest request of each slot from before the host had drawn the toolbar. */
  private readonly early = new Map<ToolbarSlot, ToolbarRenderRequest>();

  private readonly getToolbarRef = (toolbar: EditorToolbar | null) => {
    this.toolbar = toolbar;
    if (!toolbar) return;
    for (const request of this.early.values()) toolbar.requestRender(request);
    this.early.clear();
  };

  /** Part of the editor's own elements: it draws nothing there. */
  renderToolBar(): ReactNode {
    const { props } = this.target;
    const isShown =
      props.toolbarEnabled || (!this.target.isRestrictedView() && !this.target.isReadOnly());
    if (!isShown || !props.requestRenderToolbar) return null;
    return (
      <ToolbarOutlet
        selectOnly={this.target.isSelectOnly()}
        onRender={(selectOnly) =>
          props.requestRenderToolbar?.(
            <EditorToolbar ref={this.getToolbarRef} {...this.getToolbarProps(selectOnly)} />,
          )
        }
      />
    );
  }

  private getToolbarProps(selectOnly: boolean): EditorToolbarProps {
    const { props } = this.target;
    return {
      selectOnly,
      mathOptionOnly: props.toolbarMathOptionOnly,
      hideUndoRedo: props.hideUndoRedo || props.toolbarBasic,
      onUndoRequest: this.handleUndoRequest,
      onRedoRequest: this.handleRedoRequest,
    };
  }

  readonly requestRenderToolBarComponent = (request: ToolbarRenderRequest): void => {
    if (this.toolbar) {
      this.toolbar.requestRender(request);
      return;
    }
    this.early.delete(request.key);
    this.early.set(request.key, request);
  };

  override readonly forBlocks = {
    requestRenderToolBarComponent: this.requestRenderToolBarComponent,
  };

  updateUndoRedoState(): void {
    const controller = getController(this.target);
    // Of a shared document the session keeps the history.
    const isShared = this.target.inColMode();
    this.toolbar?.updateUndoRedo(
      isShared || controller.canUndo(),
      isShared || controller.canRedo(),
    );
  }

  private readonly handleUndoRequest = () => {
    const { target } = this;
    if (target.inColMode()) target.props.onUndoRequest?.();
    else target.handleResult(getController(target).requestUndo());
  };
  private readonly handleRedoRequest = () => {
    const { target } = this;
    if (target.inColMode()) target.props.onRedoRequest?.();
    else target.handleResult(getController(target).requestRedo());
  };
}

interface ToolbarOutletProps {
  readonly selectOnly: boolean;
  readonly onRender: (selectOnly: boolean) => void;
}

/** Hands the toolbar over once the editor stands on the page: a host can't change while its editor
 * renders. */
class ToolbarOutlet extends Component<ToolbarOutletProps> {
  override shouldComponentUpdate(next: ToolbarOutletProps): boolean {
    return next.selectOnly !== this.props.selectOnly;
  }

  override componentDidMount() {
    this.handOver();
  }

  override componentDidUpdate() {
    this.handOver();
  }

  private handOver() {
    this.props.onRender(this.props.selectOnly);
  }

  override render(): ReactElement | null {
    return null;
  }
}
