/*
 * Shows either the plain name of the single open document, with a rename button where that is
 * allowed, or a row of tabs once two or more are open. What is shown comes from the docTabs prop,
 * and each choice goes back out through a callback with the tab's id, so the component holds no
 * document state itself. The one thing it keeps is the element of the selected tab, which it
 * scrolls into view after the selection has changed. Both forms take their text from the same
 * naming helper and put the same origin icon in front.
 */
import { Component, type MouseEvent } from "react";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { documentAccess } from "../../workspace/documentAccess.ts";
import type { DocTab, DocTabs } from "../../workspace/types.ts";
import { describeOrigin } from "./describeOrigin.tsx";
import "./DocumentTabs.css";

interface DocumentTabsProps {
  readonly docTabs: DocTabs;
  readonly isAnonymous: boolean;
  readonly onSelectTab: (id: string) => void;
  readonly onCloseTab: (id: string) => void;
  readonly onRename: (id: string) => void;
}

/** The name of the one open document, or a tab for each. */
export class DocumentTabs extends Component<DocumentTabsProps> {
  /**
   * Set by the ref of the selected tab in renderTab. It is null while a single name is drawn,
   * hence the optional call in componentDidUpdate.
   */
  private selected: HTMLElement | null = null;

  /**
   * The callbacks are left out of the comparison: a parent that passes new arrow functions on each
   * render doesn't redraw the tabs. A callback must therefore not depend on values that change
   * without docTabs or isAnonymous changing.
   */
  override shouldComponentUpdate(next: DocumentTabsProps) {
    const { docTabs, isAnonymous } = this.props;
    return next.docTabs !== docTabs || next.isAnonymous !== isAnonymous;
  }

  /**
   * Refs are attached before this runs, so the element is already that of the newly selected tab.
   * Without the check on the id, a mere change of save status would scroll the row back while the
   * user looks at other tabs.
   */
  override componentDidUpdate(previous: DocumentTabsProps) {
    if (previous.docTabs.selectedId === this.props.docTabs.selectedId) return;
    this.selected?.scrollIntoView({ inline: "nearest", block: "nearest" });
  }

  override render() {
    const { tabs, selectedId } = this.props.docTabs;
    if (tabs.length > 1) {
      return (
        <div
          className="document-tabs"
          role="tablist"
          aria-label="Open Documents"
          // The row has no scroll bar.
          onWheel={({ currentTarget, deltaY }) => currentTarget.scrollBy({ left: deltaY })}
        >
          {tabs.map((tab) => this.renderTab(tab, tab.id === selectedId))}
        </div>
      );
    }
    // With no tab, or a selectedId that matches none, the name stays an empty div.
    const selected = tabs.find(({ id }) => id === selectedId);
    return <div className="document-name">{selected && this.renderName(selected)}</div>;
  }

  private renderName(tab: DocTab) {
    const name = nameOf(tab);
    return (
      <>
        {this.isRenameable(tab) && (
          <button
            type="button"
            className="document-rename"
            title="Rename"
            aria-label="Rename"
            onMouseDown={(event) => {
              // Pressing the mouse would otherwise take the focus away from the document. The
              // rename starts here already, so the click handler acts only on detail 0, a click
              // made by the keyboard; a mouse click has detail 1 or more and would ask twice.
              event.preventDefault();
              this.props.onRename(tab.id);
            }}
            onClick={({ detail }) => detail === 0 && this.props.onRename(tab.id)}
          >
            <Icon name="edit" size={14} />
          </button>
        )}
        <DocumentInfoIcon tab={tab} />
        <span className="document-name-text" title={name}>
          {name}
        </span>
      </>
    );
  }

  /**
   * A tab without a loaded document passes the two checks with optional chaining, so the other
   * conditions decide there.
   */
  private isRenameable({ loadedDoc, isDocumentLoading }: DocTab): boolean {
    return (
      documentAccess.isDocumentWriteable(loadedDoc) &&
      !loadedDoc?.ltiContext &&
      !loadedDoc?.historyInfo &&
      !this.props.isAnonymous &&
      !isDocumentLoading
    );
  }

  private renderTab(tab: DocTab, isSelected: boolean) {
    const name = nameOf(tab);
    // A document "Fall" with status "unsave" reads "* Fall"; while its save request runs it reads
    // "Fall", even if it was edited again.
    const isUnsaved = tab.saveStatus !== "saved" && !tab.isSaving;
    const label = isUnsaved ? `* ${name}` : name;
    const select = (event: MouseEvent) => {
      // The focus stays in the document.
      event.preventDefault();
      // The middle button closes a tab, the left one selects it, and others do nothing.
      if (event.button === 1) this.close(event, tab.id);
      else if (event.button === 0 && !isSelected) this.props.onSelectTab(tab.id);
    };
    return (
      <div
        key={tab.id}
        ref={(element) => {
          // On a redraw React first calls the old refs with null and then the new ones with their
          // elements. As only the selected tab writes, the field ends at the new selection
          // whatever the order of the tabs.
          if (isSelected) this.selected = element;
        }}
        role="tab"
        tabIndex={-1}
        aria-selected={isSelected}
        // Else the name of the cross would be part of it.
        aria-label={label}
        className={classNames("document-tab-mark", isSelected && "selected")}
        title={describeVersion(tab)}
        onMouseDown={select}
      >
        <DocumentInfoIcon tab={tab} />
        <span className="document-name-text">{label}</span>
        <button
          type="button"
          tabIndex={-1}
          aria-label={`Close ${name}`}
          onMouseDown={(event) => this.close(event, tab.id)}
        >
          <Icon name="close" size={12} />
        </button>
      </div>
    );
  }

  /**
   * Stopping the event keeps a press on the cross from reaching the tab around it, which would
   * select the tab being closed, or close it twice on a middle click.
   */
  private close(event: MouseEvent, id: string) {
    event.preventDefault();
    event.stopPropagation();
    this.props.onCloseTab(id);
  }
}

const nameOf = ({ loadedDoc, isDocumentLoading }: DocTab): string =>
  loadedDoc?.name ?? (isDocumentLoading ? "Loading…" : "Not available");

/** Several versions of one document bear its name. */
function describeVersion(tab: DocTab): string {
  const date = tab.loadedDoc?.historyInfo?.createDate;
  return date ? `${nameOf(tab)}, ${new Date(date).toLocaleString()}` : nameOf(tab);
}

/** Tells that a document is no plain one of the user's own. */
function DocumentInfoIcon({ tab }: { readonly tab: DocTab }) {
  const origin = tab.loadedDoc && describeOrigin(tab.loadedDoc);
  return origin ? <InfoIconTooltip msg={origin} className="document-info-icon" /> : null;
}
