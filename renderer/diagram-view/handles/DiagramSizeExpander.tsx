/*
 * Lets the user drag the bottom edge of a diagram, and the right edge of an inline one, to change
 * its height or width. A press measures the root element, and each move adds the pointer's
 * distance to that measure and keeps the result in state, where it sizes a preview box. The
 * diagram itself changes once, on release, through onDiagramChange.
 */
import { Component, type MouseEvent, type ReactNode, type TouchEvent } from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import type { ControlsContext } from "./controlsContext.ts";
import { DragHandle } from "./DragHandle.tsx";

interface DiagramSizeExpanderProps {
  readonly data: DiagramBlock;
  readonly context: Pick<ControlsContext, "claimPress" | "getDzContainer" | "getRootElement">;
  readonly onDiagramChange: (diagram: DiagramBlock) => void;
}

interface Size {
  readonly width: number;
  readonly height: number;
}

const smallest = 5;
const edges = {
  bottom: { field: "height", setting: "diagramHeight", origin: "center top" },
  right: { field: "width", setting: "diagramWidth", origin: "left center" },
} as const;

/** The small squares at the edges of a diagram that change its size. */
export class DiagramSizeExpander extends Component<
  DiagramSizeExpanderProps,
  { readonly size: Size | undefined }
> {
  override state = { size: undefined as Size | undefined };

  /**
   * DragHandle returns early when there is no root element, before it asks for a start value, so
   * the cast holds. The offset sizes are layout pixels, which CSS transforms leave alone.
   */
  private readonly getSize = (): Size => {
    const root = this.props.context.getRootElement() as HTMLElement;
    return { width: root.offsetWidth, height: root.offsetHeight };
  };

  override render(): ReactNode {
    const { size } = this.state;
    return (
      <>
        {this.renderHandle("bottom")}
        {this.props.data.isInline && this.renderHandle("right")}
        {size && <div className="diagram-new-size no-print" style={size} />}
      </>
    );
  }

  private renderHandle(edge: keyof typeof edges): ReactNode {
    const { context, data, onDiagramChange } = this.props;
    const { field, origin, setting } = edges[edge];
    return (
      <DragHandle
        context={context}
        start={this.getSize}
        onMove={(start, point, _event, down) => {
          // With a height of 300, a press at y 290 and the pointer at y 340, the new height is 300
          // + 50 = 350. Dragging up to y -20 would give -10, so the minimum of 5 applies.
          const grown = edge === "bottom" ? point.y - down.y : point.x - down.x;
          this.setState({
            size: { ...start, [field]: Math.max(smallest, start[field] + grown) },
          });
        }}
        onEnd={() => {
          // The size is still undefined if no move came after the press, and then nothing is
          // saved. Otherwise only the field of the dragged edge is stored; the other one served
          // the preview.
          const { size } = this.state;
          this.setState({ size: undefined });
          if (size) onDiagramChange(entitySettings.setSetting(data, setting, size[field]));
        }}
      >
        {(press: (event: MouseEvent | TouchEvent) => void) => (
          <diagram-expander
            className={`${edge} no-print`}
            style={reverseZoomStyles.applyReverseZoomStyle(
              { transform: edge === "bottom" ? "translateX(-50%)" : "translateY(-50%)" },
              context.getDzContainer(),
              origin,
            )}
            onMouseDown={press}
            onTouchStart={press}
          />
        )}
      </DragHandle>
    );
  }
}
