/*
 * A press on the strip hands the mover the height of that moment, and while the mouse moves, that
 * height plus y goes through the clamp to onHeightChange. No height is kept here: the strip
 * reports a new one and the owner has to pass it back as a prop.
 */
import { Component } from "react";
import { ElementMovingHandler } from "../ui/dom/ElementMovingHandler.ts";
import { TouchOrMouseDownListener } from "../ui/dom/TouchOrMouseDownListener.tsx";
import { casPanelLayout } from "./casPanelLayout.ts";

interface CasHeightResizerProps {
  readonly height: number;
  readonly onHeightChange: (height: number) => void;
}

/** The strip on the terminal's lower edge. */
export class CasHeightResizer extends Component<CasHeightResizerProps> {
  private readonly mover = new ElementMovingHandler<{ readonly height: number }>();

  constructor(props: CasHeightResizerProps) {
    super(props);
    // The sum starts from the height at the press, not from the current prop, so moves don't add
    // up twice: pressed at 200 with y at 30, it asks for 230.
    this.mover.onMoving = ({ y }, _point, { customData }) =>
      this.props.onHeightChange(casPanelLayout.clampTerminalHeight(customData.height + y));
  }

  override componentWillUnmount(): void {
    this.mover.cancel();
  }

  override render() {
    return (
      <TouchOrMouseDownListener
        onTouchOrMouseDown={(event) => this.mover.mouseDown(event, { height: this.props.height })}
      >
        <div className="cas-height-resizer" />
      </TouchOrMouseDownListener>
    );
  }
}
