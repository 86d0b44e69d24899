/*
 * Loads entries through the load prop and draws them with a filter box, a refresh button and texts
 * for loading, failure and emptiness. Mounting, the refresh button and an owner that holds a ref
 * all go through reload, which clears the entries, awaits load and stores the outcome. Filtering
 * works on the entries already loaded, so typing asks the service for nothing.
 */
import { Component, Fragment, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import "./classroom.css";
import { LtiSearchBox } from "./courseControls.tsx";

interface CourseListProps<Entry> {
  readonly load: () => Promise<readonly Entry[]>;
  readonly renderEntry: (entry: Entry) => ReactNode;
  /** What the filter box looks at; a list without has no box. */
  readonly getName?: (entry: Entry) => string;
  /** A list below the row of another is loaded anew from that row. */
  readonly isInner?: boolean;
  readonly emptyText: string;
  /** When the filter keeps nothing. */
  readonly unmatchedText?: string;
}

interface CourseListState<Entry> {
  /** Absent while they are on their way. */
  readonly entries?: readonly Entry[] | undefined;
  readonly hasFailed: boolean;
  readonly filter: string;
}

/** What the service lists, with the ways to filter it and to ask again. */
export class CourseList<Entry extends { readonly id: string }> extends Component<
  CourseListProps<Entry>,
  CourseListState<Entry>
> {
  override state: CourseListState<Entry> = { hasFailed: false, filter: "" };
  /**
   * Marks the newest request; it is only compared by identity.
   */
  private request: object | undefined;

  override componentDidMount() {
    void this.reload();
  }

  override componentWillUnmount() {
    // Without a token the comparison in reload fails, so a late answer sets no state on an
    // unmounted list.
    this.request = undefined;
  }

  reload = async () => {
    // A new object equals no other. If request A is still running when B starts, A's answer finds
    // B's token and is dropped.
    const request = {};
    this.request = request;
    // This brings back the loading text but leaves the filter alone, so a reload through a ref
    // keeps what was typed.
    this.setState({ entries: undefined, hasFailed: false });
    // After a failure this stays an empty array, which ends the loading state; hasFailed tells it
    // apart from a list that really is empty.
    let entries: readonly Entry[] = [];
    let hasFailed = false;
    try {
      entries = await this.props.load();
    } catch (error) {
      logService.warn(error);
      hasFailed = true;
    }
    // Only the newest request counts.
    if (this.request === request) this.setState({ entries, hasFailed });
  };

  private readonly refresh = () => {
    this.setState({ filter: "" });
    void this.reload();
  };

  override render() {
    const { getName, isInner } = this.props;
    const { filter, entries } = this.state;
    // An inner list shows its tools only once it has entries, while an outer one with getName
    // keeps them during loading and after a failure.
    return (
      <div className={isInner ? "course-list inner" : "course-list"}>
        {getName && (!isInner || !!entries?.length) && (
          <div className="course-list-tools">
            <LtiSearchBox
              value={filter}
              onValueChange={(text) => this.setState({ filter: text })}
              inputStyle={{ maxWidth: isInner ? 200 : 300 }}
            />
            {!isInner && (
              <button
                type="button"
                className="sidebar-button"
                title="Refresh"
                aria-label="Refresh"
                onClick={this.refresh}
              >
                <SidebarIcon name="refresh" />
              </button>
            )}
          </div>
        )}
        {this.renderEntries()}
      </div>
    );
  }

  private renderEntries(): ReactNode {
    const { renderEntry, getName, isInner, emptyText, unmatchedText } = this.props;
    const { entries, hasFailed, filter } = this.state;
    if (!entries) return <p>{isInner ? "Loading Documents..." : "Loading..."}</p>;
    // This has to come before the length check, since a failed load also leaves zero entries and
    // would otherwise show emptyText.
    if (hasFailed) {
      return (
        <p role="alert" className="course-error">
          Error on fetching Data, please try again
        </p>
      );
    }
    if (entries.length === 0) return <p>{emptyText}</p>;
    const wanted = filter.toLowerCase();
    // Without getName the chain yields undefined and every entry is kept. With it, "GRACE" becomes
    // "grace" and matches "Grace Hopper"; an empty filter matches every name.
    const shown = entries.filter(
      (entry) => getName?.(entry).toLowerCase().includes(wanted) ?? true,
    );
    if (shown.length === 0) return unmatchedText && <p>{unmatchedText}</p>;
    return shown.map((entry) => <Fragment key={entry.id}>{renderEntry(entry)}</Fragment>);
  }
}
