/*
 * Draws the documents with the panel container beside them and keeps the layout in localStorage.
 * The layout lives in the store: callbacks dispatch a change, the StateView draws the result, and
 * a subscription writes it down. The same subscription loads the layout of a course member when a
 * role appears, and closes a floating history that belongs to another document. On mounting, the
 * stored layout goes into the store before the subscription begins.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import type { DocumentHistoryEntry } from "../../model/records/storeTypes.ts";
import { LazyView } from "../../ui/controls/LazyView.tsx";
import { appStore } from "../../workspace/appStore.ts";
import {
  type DockingLayout,
  dockingLayouts,
  historyPanelKey,
} from "../../workspace/dockingLayouts.ts";
import { requestEditingDocument } from "../../workspace/documentOpener.ts";
import { documentStateSelectors } from "../../workspace/documentStateSelectors.ts";
import { StateView } from "../../workspace/StateView.tsx";
import type { AppState } from "../../workspace/types.ts";
import { DocHistoryView } from "../sidebar/DocHistoryView.tsx";
import { courseDockingManager, courseLoaders, selectCourseRole } from "./courseDocking.tsx";
import { DockContainer, type DockPanel } from "./DockContainer.tsx";

interface DockingManagerProps {
  /** Only the document shows. */
  readonly hidden: boolean;
  /** The documents, which a docked panel leaves their room. */
  readonly children: ReactNode;
}

/**
 * A hidden sidebar counts as 0 wide, which lets a bottom panel begin at the left edge and hides a
 * panel docked in the sidebar.
 */
const selectDocking = (state: AppState) => ({
  docking: state.docking,
  selectedId: state.documents.docTabs.selectedId,
  sidebarWidth: state.sidebar.show ? state.sidebar.width : 0,
  // The first document comes before the code of panels.
  courseRole: state.documents.docTabs.isLoaded ? selectCourseRole(state) : undefined,
});

type DockingInputs = ReturnType<typeof selectDocking>;

/** Puts the panels beside the documents where the user wants them, and remembers the place. */
export class DockingManager extends Component<DockingManagerProps> {
  private unsubscribe: (() => void) | undefined;
  /**
   * The layout last read or handed to storage, compared by identity: a layout must be replaced and
   * not altered in place, or the change would not be written.
   */
  private stored: DockingLayout | undefined;
  private shownId: string | undefined;

  override componentDidMount() {
    this.start(dockingLayouts.fromStored(readStoredText()));
    this.unsubscribe = appStore.subscribe(this.followState);
    window.addEventListener("keydown", this.closeHistoryOnEscape);
  }

  override componentWillUnmount() {
    this.unsubscribe?.();
    window.removeEventListener("keydown", this.closeHistoryOnEscape);
  }

  /** Behind everything that has a use for the key. Docked, the list stays while the user writes. */
  private readonly closeHistoryOnEscape = (event: KeyboardEvent) => {
    if (event.key !== "Escape" || event.defaultPrevented || this.props.hidden) return;
    const { history, container } = appStore.getState().docking;
    const isMeant =
      container.type === "float" || (event.target as Element).closest(".dkc") !== null;
    if (!history || container.type === "none" || !isMeant) return;
    closeHistory();
  };

  private start(layout: DockingLayout) {
    // Set before the dispatch, which can bring followState at once: it then finds the layout known
    // and does not write back what was just read.
    this.stored = layout;
    changeLayout(() => layout);
  }

  private readonly followState = () => {
    const state = appStore.getState();
    const { docking } = state;
    const role = selectCourseRole(state);
    // A role has appeared while the layout is not yet one for a course, so start again from the
    // member's own text, to which getStorageKey now points. The layout from startCourse has to
    // carry hasCourse, or the dispatch in start would lead back here.
    if (role && !docking.hasCourse) {
      const firstType = role === "instructor" ? "float" : "dock-sidebar";
      this.start(dockingLayouts.startCourse(readStoredText(), firstType));
      return;
    }
    this.followDocument(state);
    if (docking === this.stored) return;
    this.stored = docking;
    try {
      // As stored is already set, a failed write is not tried again until the layout changes once
      // more.
      localStorage.setItem(getStorageKey(), dockingLayouts.toStored(docking));
    } catch (error) {
      logService.warn(error);
    }
  };

  /** The floating history of another document would cover the one that was just opened. */
  private followDocument(state: AppState) {
    const shown = documentStateSelectors.activeTab(state)?.loadedDoc;
    // Other changes of the store end here, so the user can keep the floating history of a document
    // that is not in front.
    if (!shown || shown.id === this.shownId) return;
    this.shownId = shown.id;
    const { container, history } = state.docking;
    // A version counts as the document it came from: one with originalDocId "a" leaves the history
    // of "a" open.
    const originalId = shown.lastOpenParams?.byHistory?.originalDocId ?? shown.id;
    if (container.type === "float" && history && history.docId !== originalId) closeHistory();
  }

  override render() {
    return <StateView select={selectDocking}>{this.renderLayout}</StateView>;
  }

  /**
   * The documents stay in the same element with or without a panel, so docking does not mount them
   * anew. A course has a panel from the start: the waiting one is shown until the code has loaded.
   */
  private readonly renderLayout = (inputs: DockingInputs) => {
    const { docking, courseRole } = inputs;
    const { hidden, children } = this.props;
    const isShown = docking.container.type !== "none" && (docking.history || docking.hasCourse);
    return (
      <>
        <div
          className="document-views"
          style={isShown && !hidden ? getRoom(docking.container) : undefined}
        >
          {children}
        </div>
        {courseRole ? (
          <LazyView key={courseRole} load={courseLoaders[courseRole]}>
            {(course, hasFailed) =>
              this.renderContainer(inputs, [
                ...(course?.coursePanels.map(({ key, name, View }) => ({
                  key,
                  name,
                  content: (
                    <View dockingManager={courseDockingManager} selectedDocId={inputs.selectedId} />
                  ),
                })) ?? [describeWaiting(hasFailed)]),
                ...getHistoryPanels(inputs),
              ])
            }
          </LazyView>
        ) : (
          this.renderContainer(inputs, getHistoryPanels(inputs))
        )}
      </>
    );
  };

  private renderContainer(inputs: DockingInputs, panels: readonly DockPanel[]): ReactNode {
    const { docking, sidebarWidth } = inputs;
    const { selectedPanel, hasCourse } = docking;
    const isClosed = docking.container.type === "none";
    // Without a course, closing takes the container off the page. With one it is drawn hidden, and
    // openContainer gives it a place, as DockContainer has no form for "none".
    if (panels.length === 0 || (isClosed && !hasCourse)) return null;
    // Closed, the panels of a course keep what they have loaded.
    const { container } = isClosed ? dockingLayouts.openContainer(docking) : docking;
    if (container.type === "none") return null;
    const isInHiddenSidebar =
      container.type === "docked" && container.pos === "sidebar" && sidebarWidth === 0;
    return (
      <DockContainer
        panels={panels}
        selectedPanel={selectedPanel}
        onSelectPanel={(key) => changeLayout((layout) => ({ ...layout, selectedPanel: key }))}
        container={container}
        sidebarWidth={sidebarWidth}
        hidden={this.props.hidden || isClosed || isInHiddenSidebar}
        onChange={(next) => changeLayout((layout) => ({ ...layout, container: next }))}
        onDockTypeChange={(type) =>
          changeLayout((layout) => dockingLayouts.swithDockType(type, layout))
        }
      />
    );
  }
}

function getHistoryPanels({ docking, selectedId }: DockingInputs): readonly DockPanel[] {
  if (!docking.history) return [];
  const content = (
    <DocHistoryView
      {...docking.history}
      takesKeys={docking.container.type === "float"}
      selectedDocId={selectedId}
      onRequestHistoryDoc={openVersion}
    />
  );
  return [{ key: historyPanelKey, name: "Document History", content }];
}

const describeWaiting = (hasFailed: boolean): DockPanel => ({
  key: "waiting",
  name: "Course",
  content: hasFailed ? "The course could not be loaded" : "Content Loading...",
});

/** Each member of a course has a layout of their own. */
function getStorageKey(): string {
  // Worked out at each read and write, since the role can come while the page is open; for
  // distinctId "u2" the key is "u2-dockm".
  const state = appStore.getState();
  return selectCourseRole(state) ? `${state.user.distinctId}-dockm` : "dockm";
}

/** A page without storage starts anew each time. */
function readStoredText(): string | null {
  try {
    return localStorage.getItem(getStorageKey());
  } catch {
    return null;
  }
}

/**
 * Takes a function, so a change builds on the layout in the store at that time and not on one that
 * an earlier render had.
 */
function changeLayout(change: (layout: DockingLayout) => DockingLayout) {
  appStore.dispatch({ type: "docking_change", change });
}

const closeHistory = () => changeLayout((layout) => ({ ...layout, history: undefined }));

function getRoom(container: DockingLayout["container"]): CSSProperties | undefined {
  if (container.type !== "docked") return undefined;
  // DockContainer takes its size from the same call, so the margin matches the panel even where a
  // small window cuts it. In the sidebar the panel takes nothing from the documents.
  const size = dockingLayouts.getShownSize(container);
  if (container.pos === "right") return { marginRight: size };
  return container.pos === "bottom" ? { marginBottom: size } : undefined;
}

function openVersion({ docKey, lastUpdated }: DocumentHistoryEntry) {
  const { history } = appStore.getState().docking;
  if (!history) return;
  const { docId: originalDocId, docName } = history;
  // followDocument looks for originalDocId in the opened document; without it, opening a version
  // would close the floating history it was picked from.
  const byHistory = { originalDocId, docName, createdDate: lastUpdated };
  void appStore.dispatch(requestEditingDocument({ docId: docKey, newTab: true, byHistory }));
}
