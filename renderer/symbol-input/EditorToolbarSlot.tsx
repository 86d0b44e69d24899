import { Component, type ReactElement, type ReactNode } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import "./editorToolbarSlot.css";

/** Where a dialog shows the toolbar of the editor that it holds. */
export class EditorToolbarSlot extends Component<
  { readonly hidden?: boolean },
  { readonly toolbar?: ReactElement }
> {
  override state: { readonly toolbar?: ReactElement } = {};

  /** The editor hands it over while the dialog is being drawn. */
  requestRender = (toolbar: ReactElement): void => scheduler.next(() => this.setState({ toolbar }));

  override render(): ReactNode {
    return (
      <div className="editor-toolbar-slot role-toolbar-wrapper">
        <div hidden={this.props.hidden}>{this.state.toolbar}</div>
      </div>
    );
  }
}
