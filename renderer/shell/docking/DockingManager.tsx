import { Component, type CSSProperties, type ReactNode } from "react";
import { logService } from "../../model/logService.ts";
import type { DocumentHistoryEntry } from "../../model/storeTypes.ts";
import { requestEditingDocument } from "../../services/documentOpener.ts";
import { DocHistoryView } from "../sidebar/DocHistoryView.tsx";
import { appStore } from "../state/appStore.ts";
import { StateView } from "../state/StateView.tsx";
import type { AppState } from "../state/types.ts";
import { DockContainer } from "./DockContainer.tsx";
import { type DockingLayout, dockingLayouts } from "./dockingLayouts.ts";

interface DockingManagerProps {
  /** Only the document shows. */
  readonly hidden: boolean;
  /** The documents, which a docked panel leaves their room. */
  readonly children: ReactNode;
}

const storageKey = "dockm";

const selectDocking = ({ docking, documents, sidebar }: AppState) => ({
  docking,
  selectedId: documents.docTabs.selectedId,
  sidebarWidth: sidebar.show ? sidebar.width : 0,
});

/** Puts the panel with a document's history where the user wants it, and remembers the place. */
export class DockingManager extends Component<DockingManagerProps> {
  private unsubscribe: (() => void) | undefined;
  private stored: DockingLayout | undefined;

  override componentDidMount() {
    const stored = readStoredLayout();
    this.stored = stored;
    changeLayout(() => stored);
    this.unsubscribe = appStore.subscribe(this.storeLayout);
  }

  override componentWillUnmount() {
    this.unsubscribe?.();
  }

  private readonly storeLayout = () => {
    const { docking } = appStore.getState();
    if (docking === this.stored) return;
    this.stored = docking;
    try {
      localStorage.setItem(storageKey, dockingLayouts.toStored(docking));
    } catch (error) {
      logService.warn(error);
    }
  };

  override render() {
    return <StateView select={selectDocking}>{this.renderLayout}</StateView>;
  }

  private readonly renderLayout = (inputs: ReturnType<typeof selectDocking>) => {
    const { docking, selectedId, sidebarWidth } = inputs;
    const { hidden, children } = this.props;
    const { container, history } = docking;
    const isShown = container.type !== "none" && history !== undefined;
    const isInHiddenSidebar =
      container.type === "docked" && container.pos === "sidebar" && sidebarWidth === 0;
    return (
      <>
        <div className="document-views" style={isShown && !hidden ? getRoom(container) : undefined}>
          {children}
        </div>
        {isShown && (
          <DockContainer
            title="Document History"
            container={container}
            sidebarWidth={sidebarWidth}
            hidden={hidden || isInHiddenSidebar}
            onChange={(next) => changeLayout((layout) => ({ ...layout, container: next }))}
            onDockTypeChange={(type) =>
              changeLayout((layout) => dockingLayouts.swithDockType(type, layout))
            }
          >
            <DocHistoryView
              {...history}
              selectedDocId={selectedId}
              onRequestHistoryDoc={openVersion}
            />
          </DockContainer>
        )}
      </>
    );
  };
}

/** A page without storage starts anew each time. */
function readStoredLayout(): DockingLayout {
  try {
    return dockingLayouts.fromStored(localStorage.getItem(storageKey));
  } catch {
    return dockingLayouts.initial;
  }
}

function changeLayout(change: (layout: DockingLayout) => DockingLayout) {
  appStore.dispatch({ type: "docking_change", change });
}

function getRoom(container: DockingLayout["container"]): CSSProperties | undefined {
  if (container.type !== "docked") return undefined;
  const size = dockingLayouts.getShownSize(container);
  if (container.pos === "right") return { marginRight: size };
  return container.pos === "bottom" ? { marginBottom: size } : undefined;
}

function openVersion({ docKey, lastUpdated }: DocumentHistoryEntry) {
  const { history } = appStore.getState().docking;
  if (!history) return;
  const { docId: originalDocId, docName } = history;
  const byHistory = { originalDocId, docName, createdDate: lastUpdated };
  void appStore.dispatch(requestEditingDocument({ docId: docKey, newTab: true, byHistory }));
}
