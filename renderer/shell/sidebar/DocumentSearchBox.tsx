/*
 * Draws a search input whose text belongs to the owner: each change goes out through
 * onSearchChange and comes back as a prop. From the input, the down arrow leads on into the
 * document tree, and Escape first empties the text and then leaves the box.
 */
import { Component, createRef } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import "./DocumentSearchBox.css";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";

interface DocumentSearchBoxProps {
  searchText: string;
  onSearchChange: (text: string) => void;
}

/** An icon that spreads over the header while it has the focus or a text. */
export class DocumentSearchBox extends Component<DocumentSearchBoxProps> {
  private readonly input = createRef<HTMLInputElement>();

  /**
   * The clear button is drawn only while there is a text, so it vanishes with the focus it may
   * hold. The input gets the focus in a later step.
   */
  private readonly clear = () => {
    this.props.onSearchChange("");
    scheduler.next(() => this.input.current?.focus());
  };

  override render() {
    const { searchText, onSearchChange } = this.props;
    return (
      <label className={classNames("document-search", searchText && "with-text")}>
        <SidebarIcon name="search" width={12} />
        <input
          ref={this.input}
          type="text"
          aria-label="Search documents"
          title="Search documents"
          spellCheck={false}
          value={searchText}
          onChange={(event) => onSearchChange(event.target.value)}
          onKeyDown={(event) => {
            if (event.key === "ArrowDown") {
              event.preventDefault();
              goToFirstFind();
            }
            if (event.key !== "Escape") return;
            // Handlers of elements above the box don't get this Escape, whether it clears the text
            // or leaves the input.
            event.stopPropagation();
            if (searchText) onSearchChange("");
            // Gives the header back what lies below the box.
            else event.currentTarget.blur();
          }}
        />
        {searchText && (
          <button type="button" aria-label="Clear search" title="Clear search" onClick={this.clear}>
            <Icon name="close" size={12} />
          </button>
        )}
      </label>
    );
  }
}

/**
 * Focus alone chooses no row, so a Home key is simulated on the tree. It has to bubble, because
 * React listens at its root and not on the element. Without a tree nothing happens.
 */
function goToFirstFind() {
  const tree = document.querySelector<HTMLElement>(".document-tree");
  tree?.focus();
  tree?.dispatchEvent(new KeyboardEvent("keydown", { key: "Home", bubbles: true }));
}
