/*
 * Divides a settings item into a trigger and a form that is drawn when it expands, both supplied
 * by the caller, while the base class supplies the container's ref and its style.
 */
import type { ReactNode } from "react";
import { ExpandableComponent, type ExpandableProps } from "../ui/controls/ExpandableComponent.tsx";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import "./PanelPopup.css";

interface PanelPopupProps extends ExpandableProps {
  readonly title: string;
  readonly trigger: ReactNode;
  readonly children: ReactNode;
}

/** An item of the settings bar with a small form below it, which stays open while it is used. */
export class PanelPopup extends ExpandableComponent<PanelPopupProps> {
  override closedOnEscape = true;

  /**
   * The trigger and the form are nodes made by the parent, so each of its renders has to come
   * through, or an open form would keep showing old values.
   */
  override shouldComponentUpdate(): boolean {
    return true;
  }

  override renderExpandComponent(): ReactNode {
    return (
      <div
        ref={this.registerExpandContainer}
        className="panel-popup"
        style={this.getSuggestExpandStyle()}
        onMouseDown={pointerEvents.onMouseDownStopPropagation}
      >
        {this.props.children}
      </div>
    );
  }

  override renderComponent(): ReactNode {
    return <item className="setting panel-popup-trigger">{this.props.trigger}</item>;
  }
}
