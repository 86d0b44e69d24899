/*
 * Fetches the history of a document and lists its versions, each with a button that hands the
 * entry to the owner. Mounting and a change of docId start a fetch, as does the Refresh button.
 * The state then moves from loading to either an error or a list, and the content is chosen from
 * it. Opening a version is left to the callback.
 */
import { Component, createRef } from "react";
import { logService } from "../../model/environment/logService.ts";
import {
  type DocumentHistoryAnswer,
  type DocumentHistoryEntry,
  storePaths,
} from "../../model/records/storeTypes.ts";
import { httpClient } from "../../services/httpClient.ts";
import "./DocHistoryView.css";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";

interface DocHistoryViewProps {
  docId: string;
  docName: string;
  /** The document in the current tab; for an earlier version its key. */
  selectedDocId: string;
  /** It lies over the document, and Escape has to reach it. */
  takesKeys: boolean;
  onRequestHistoryDoc: (entry: DocumentHistoryEntry) => void;
}

interface DocHistoryViewState {
  hDocs: readonly DocumentHistoryEntry[];
  loading: boolean;
  error: boolean;
}

/** Lists the earlier versions of one document, the newest first. */
export class DocHistoryView extends Component<DocHistoryViewProps, DocHistoryViewState> {
  /**
   * Loading is true from the beginning, so the first render doesn't claim an empty history before
   * the answer is there.
   */
  override state: DocHistoryViewState = { hDocs: [], loading: true, error: false };

  private readonly root = createRef<HTMLDivElement>();

  override componentDidMount() {
    this.show();
  }

  override componentDidUpdate(previous: DocHistoryViewProps) {
    // A changed name or selection needs only a new render; the entries depend on the id alone.
    if (previous.docId !== this.props.docId) this.show();
  }

  private show() {
    // The root can take the focus by script because of its tabIndex of -1, which keeps it out of
    // the Tab order.
    if (this.props.takesKeys) this.root.current?.focus();
    void this.refresh();
  }

  /**
   * The id is remembered before the request and compared after it, so an answer for p is dropped
   * if the view shows q by then. A failure is logged and ends in the error state with an empty
   * list. An entry whose date can't be parsed is filtered out too, since its year is NaN, and so
   * it never reaches the sorting.
   */
  private readonly refresh = async () => {
    const { docId } = this.props;
    this.setState({ loading: true, error: false });
    let hDocs: readonly DocumentHistoryEntry[] = [];
    let error = false;
    try {
      const response = await httpClient.httpGet(storePaths.documentHistory(docId));
      const { docs }: DocumentHistoryAnswer = await response.json();
      // Older dates come from clocks that were never set.
      hDocs = docs
        .filter(({ lastUpdated }) => new Date(lastUpdated).getFullYear() >= 2020)
        .toSorted((a, b) => toTime(b) - toTime(a));
    } catch (failure) {
      logService.error(failure);
      error = true;
    }
    // The user may have chosen another document meanwhile.
    if (docId === this.props.docId) this.setState({ hDocs, error, loading: false });
  };

  override render() {
    return (
      <div ref={this.root} className="doc-history" tabIndex={-1}>
        <button
          type="button"
          className="sidebar-button"
          title="Refresh"
          aria-label="Refresh"
          onClick={this.refresh}
        >
          <SidebarIcon name="refresh" />
        </button>
        <h3>
          <SidebarIcon name="document" />
          {this.props.docName}
        </h3>
        {this.renderContent()}
      </div>
    );
  }

  private renderContent() {
    // The order of the checks matters: during a refresh the old entries are still in the state,
    // and an error also leaves an empty list, which must not be reported as a missing history.
    const { hDocs, loading, error } = this.state;
    const { selectedDocId, onRequestHistoryDoc } = this.props;
    if (loading) return <p>Loading Data...</p>;
    if (error) return <p className="doc-history-error">Error on loading history documents</p>;
    if (hDocs.length === 0) return <p>There is no history documents</p>;
    return (
      <ul>
        {hDocs.map((entry) => (
          <li key={entry.docKey}>
            <SidebarIcon name={selectedDocId === entry.docKey ? "documentOutlined" : "document"} />
            <span title={new Date(entry.lastUpdated).toLocaleString()}>
              {new Date(entry.lastUpdated).toLocaleString(undefined, shortTime)}
            </span>
            <button
              type="button"
              className="doc-history-open"
              onClick={() => onRequestHistoryDoc(entry)}
            >
              Open
            </button>
          </li>
        ))}
      </ul>
    );
  }
}

/** Docked in the sidebar there is no room for seconds. */
const shortTime = { dateStyle: "short", timeStyle: "short" } as const;

/**
 * Gives the sorting numbers to subtract: for 2025 and 2026 the later time minus the earlier one is
 * positive, which puts 2026 first.
 */
const toTime = ({ lastUpdated }: DocumentHistoryEntry) => new Date(lastUpdated).getTime();
