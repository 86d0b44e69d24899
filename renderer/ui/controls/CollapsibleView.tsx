import { Component, type CSSProperties, type ReactNode } from "react";
import { Button } from "./Button.tsx";
import "./CollapsibleView.css";
import { Icon } from "../icons/icons.tsx";

interface CollapsibleViewProps {
  title: ReactNode;
  expanded: boolean;
  onExpandedChange?: (expanded: boolean) => void;
  content: ReactNode;
  headerStyle?: CSSProperties;
  contentStyle?: CSSProperties;
}

let lastId = 0;

export class CollapsibleView extends Component<CollapsibleViewProps> {
  private readonly contentId = `collapsible-view-${++lastId}`;

  override render() {
    const { title, expanded, onExpandedChange, content, headerStyle, contentStyle } = this.props;
    return (
      <div className="collapsible-view">
        <Button
          variant="disclosure"
          className="collapsible-view-title"
          aria-expanded={expanded}
          aria-controls={expanded ? this.contentId : undefined}
          style={headerStyle}
          onClick={() => onExpandedChange?.(!expanded)}
        >
          {title}
          <Icon name={expanded ? "caret-down" : "caret-right"} />
        </Button>
        {expanded && (
          <div id={this.contentId} className="collapsible-view-content" style={contentStyle}>
            {content}
          </div>
        )}
      </div>
    );
  }
}
