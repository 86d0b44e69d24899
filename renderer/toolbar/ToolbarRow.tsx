import { Component, type ReactNode } from "react";
import { Icon } from "../ui/icons/icons.tsx";
import "../fields/elements.ts";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";

/** Of the button for the rest, with the gap before it. */
const restWidth = 22;

interface ToolbarRowProps {
  readonly children: ReactNode;
}

interface ToolbarRowState {
  /** Where the rest of a row lies that is wider than its place. */
  readonly hidden: "left" | "right" | undefined;
}

/** The groups of the toolbar side by side. Where they don't fit, a button brings the rest. */
export class ToolbarRow extends Component<ToolbarRowProps, ToolbarRowState> {
  override state: ToolbarRowState = { hidden: undefined };
  private row: HTMLElement | null = null;
  private readonly sizes = new ResizeObserver(() => this.findHidden());

  override componentWillUnmount() {
    this.sizes.disconnect();
  }

  private readonly setRow = (row: HTMLElement | null) => {
    this.row = row;
    if (!row) return;
    this.sizes.observe(row);
    if (row.firstElementChild) this.sizes.observe(row.firstElementChild);
  };

  private readonly findHidden = () => {
    if (!this.row) return;
    const { clientWidth, scrollLeft, scrollWidth } = this.row;
    const isAtEnd = scrollLeft + clientWidth >= scrollWidth - 1;
    // The button goes as soon as the row fits into its place, too.
    const width = clientWidth + (this.state.hidden ? restWidth : 1);
    const hidden = scrollWidth <= width ? undefined : isAtEnd ? "left" : "right";
    if (hidden !== this.state.hidden) this.setState({ hidden });
  };

  private readonly showRest = () => {
    const { row } = this;
    if (!row) return;
    const isAtRight = this.state.hidden === "left";
    row.scrollTo({ left: isAtRight ? 0 : row.scrollWidth, behavior: "smooth" });
  };

  override render(): ReactNode {
    const { hidden } = this.state;
    return (
      <>
        <too-bar-container ref={this.setRow} data-hidden={hidden} onScroll={this.findHidden}>
          <div className="toolbar-groups">{this.props.children}</div>
        </too-bar-container>
        {hidden && (
          <ToolbarButton className="toolbar-rest" title="More settings" onPress={this.showRest}>
            <Icon name={hidden === "left" ? "caret-left" : "caret-right"} />
          </ToolbarButton>
        )}
      </>
    );
  }
}
