/*
 * Draws a title button that shows or hides the content below it. The owner holds `expanded`; a
 * click only asks for the opposite.
 */
import { Component, type ReactNode } from "react";
import { Button } from "./Button.tsx";
import "./CollapsibleView.css";
import { Icon } from "../icons/icons.tsx";

interface CollapsibleViewProps {
  title: ReactNode;
  expanded: boolean;
  onExpandedChange?: (expanded: boolean) => void;
  content: ReactNode;
}

/**
 * Counts the views on the page, so that no two share a content id.
 */
let lastId = 0;

export class CollapsibleView extends Component<CollapsibleViewProps> {
  private readonly contentId = `collapsible-view-${++lastId}`;

  override render() {
    // Collapsed content is unmounted and loses its state. `aria-controls` goes with it, as it
    // would name an element that doesn't exist.
    const { title, expanded, onExpandedChange, content } = this.props;
    return (
      <div className="collapsible-view">
        <Button
          variant="disclosure"
          className="collapsible-view-title"
          aria-expanded={expanded}
          aria-controls={expanded ? this.contentId : undefined}
          onClick={() => onExpandedChange?.(!expanded)}
        >
          {title}
          <Icon name={expanded ? "caret-down" : "caret-right"} />
        </Button>
        {expanded && (
          <div id={this.contentId} className="collapsible-view-content">
            {content}
          </div>
        )}
      </div>
    );
  }
}
