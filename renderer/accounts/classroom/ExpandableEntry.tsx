/*
 * Draws a row whose toggle button opens and closes a CourseList below it. The list is mounted at
 * the first opening, which is when it loads, and later closings only hide it. The row's Reload
 * button reaches the list through a ref, because the list owns its entries and its request.
 */
import { Component, type ReactNode } from "react";
import { Icon } from "../../ui/icons/icons.tsx";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { CourseList } from "./CourseList.tsx";

interface ExpandableEntryProps<Item> {
  readonly title: ReactNode;
  readonly actions?: ReactNode;
  /** Shown beside the reload button while the row is open. */
  readonly openActions?: ReactNode;
  readonly load: () => Promise<readonly Item[]>;
  readonly renderItem: (item: Item) => ReactNode;
  readonly getItemName?: (item: Item) => string;
  readonly emptyText: string;
}

interface ExpandableEntryState {
  readonly isExpanded: boolean;
  /**
   * Turns true at the first opening and never goes back, so it decides whether the list is
   * mounted, while isExpanded decides whether it is visible. Unmounting on close would lose the
   * entries, the filter text and a failure message, and would load again at the next opening.
   */
  readonly wasExpanded: boolean;
}

/** A row with a list below it, which is asked for when it first opens and kept from then on. */
export class ExpandableEntry<Item extends { readonly id: string }> extends Component<
  ExpandableEntryProps<Item>,
  ExpandableEntryState
> {
  override state: ExpandableEntryState = { isExpanded: false, wasExpanded: false };
  /**
   * Null until the first opening has mounted the list, hence the optional call in the Reload
   * button.
   */
  private items: CourseList<Item> | null = null;

  override render() {
    const { title, actions, openActions, load, renderItem, getItemName, emptyText } = this.props;
    const { isExpanded, wasExpanded } = this.state;
    return (
      <>
        <div className="course-entry expandable">
          <button
            type="button"
            className="course-entry-toggle"
            aria-expanded={isExpanded}
            onClick={() => this.setState({ isExpanded: !isExpanded, wasExpanded: true })}
          >
            <Icon name={isExpanded ? "caret-down" : "caret-right"} size={14} />
            {title}
          </button>
          {actions}
          {isExpanded && (
            <>
              <button
                type="button"
                className="sidebar-button"
                title="Reload"
                aria-label="Reload"
                onClick={() => this.items?.reload()}
              >
                <SidebarIcon name="refresh" width={12} />
              </button>
              {openActions}
            </>
          )}
        </div>
        {wasExpanded && (
          <div hidden={!isExpanded}>
            <CourseList<Item>
              ref={(list) => {
                // React passes null here when the list unmounts.
                this.items = list;
              }}
              isInner
              load={load}
              renderEntry={renderItem}
              getName={getItemName}
              emptyText={emptyText}
            />
          </div>
        )}
      </>
    );
  }
}
