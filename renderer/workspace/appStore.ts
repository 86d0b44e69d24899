/*
 * Keeps the workspace state in one record that is replaced, not modified, on each change. A plain
 * change passes through one reducer for each part of the state, and listeners are called only if
 * some part came back as a different object. A deferred operation is a function instead, which
 * gets the means to read the state and to dispatch. The shared store is created as the module
 * loads, and its first listener passes on whether the user is logged in.
 */
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { envSettings } from "../services/envSettings.ts";
import { treeSettingsSubmitter } from "../services/treeSettingsSubmitter.ts";
import { type DockingLayout, dockingLayouts } from "./dockingLayouts.ts";
import { documentsReducer, emptyDocumentsState } from "./documentsReducer.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type {
  AppChange,
  AppState,
  CommonState,
  DeferredOperation,
  Dispatch,
  SidebarState,
  UserState,
} from "./types.ts";

/** Holds the state of the workspace. Views and operations see a new record for every change. */
export class AppStore {
  private state: AppState;
  /**
   * A set holds a function once, so subscribing the same one twice gives one call per change, and
   * a single unsubscribe ends it.
   */
  private readonly listeners = new Set<() => void>();

  constructor(state: AppState = createAppState()) {
    this.state = state;
  }

  readonly getState = (): AppState => this.state;

  /**
   * An arrow function in a field, so it keeps its store when handed on by itself, as to views and
   * deferred operations.
   */
  readonly dispatch: Dispatch = <Result>(change: AppChange | DeferredOperation<Result>) => {
    // The caller gets whatever the operation returns, such as a promise to await. The state itself
    // changes only through the plain changes that it dispatches.
    if (typeof change === "function") return change(this.dispatch, this.getState);
    const next = reduceAppState(this.state, change);
    if (next !== this.state) {
      // Must come before the calls below, because listeners read the new state through `getState`.
      this.state = next;
      // Goes through a copy, as a listener may subscribe or unsubscribe others meanwhile. One
      // added during the round waits for the next change; one removed during it is still called
      // this time.
      for (const listener of [...this.listeners]) listener();
    }
    return undefined as Result;
  };

  /** Calls the listener after every change. Returns what ends that. */
  subscribe(listener: () => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }
}

/**
 * `createAppState` is defined further down and can be used here because function declarations are
 * hoisted; a `const` function would fail at this point.
 */
export const appStore = new AppStore();
// Nothing of an unknown visitor is sent, and everybody is unknown until the start-up data came.
appStore.subscribe(() =>
  treeSettingsSubmitter.setIsLoggedIn(!appStore.getState().user.isAnonymous),
);

export function createAppState(): AppState {
  return {
    documents: emptyDocumentsState,
    sidebar: {
      show: !appEnvironment.isMobileOrTablet() && !envSettings.isDisableSideBar(),
      width: 220,
    },
    docking: dockingLayouts.initial,
    user: { isAnonymous: true, settings: {}, loading: true },
    common: { networkStatus: "up" },
  };
}

/**
 * Every reducer sees every change, as one change can concern several parts. Each must return its
 * input when nothing changed: setting the width to 220 when it is 220 already keeps the whole
 * record, and no listener runs. A needless copy would wake them all.
 */
function reduceAppState(state: AppState, change: AppChange): AppState {
  const documents = documentsReducer(state.documents, change);
  const sidebar = sidebarReducer(state.sidebar, change);
  const docking = dockingReducer(state.docking, change);
  const user = userReducer(state.user, change);
  const common = commonReducer(state.common, change);
  return documents === state.documents &&
    sidebar === state.sidebar &&
    docking === state.docking &&
    user === state.user &&
    common === state.common
    ? state
    : { documents, sidebar, docking, user, common };
}

function sidebarReducer(state: SidebarState, change: AppChange): SidebarState {
  switch (change.type) {
    case "sidebar_show":
      return state.show === change.show ? state : { ...state, show: change.show };
    case "sidebar_setWidth":
      return state.width === change.width ? state : { ...state, width: change.width };
    default:
      return state;
  }
}

/** The panel of earlier versions follows its document, and goes with it. */
function dockingReducer(state: DockingLayout, change: AppChange): DockingLayout {
  const { history } = state;
  switch (change.type) {
    case "docking_change":
      return change.change(state);
    case "documents_setDocumentName":
      // Without an open panel the left side is undefined, which matches no document id.
      return history?.docId === change.id
        ? { ...state, history: { ...history, docName: change.name } }
        : state;
    case "documents_settree":
      // A change that brings no tree says nothing about the document, so the panel stays.
      return history && change.tree && !treeNodeOps.findDocument(change.tree, history.docId)
        ? { ...state, history: undefined }
        : state;
    default:
      return state;
  }
}

function userReducer(state: UserState, change: AppChange): UserState {
  // The function in the change decides; returning its input means that nothing changed.
  return change.type === "user_custom" ? change.func(state) : state;
}

function commonReducer(state: CommonState, change: AppChange): CommonState {
  switch (change.type) {
    case "setInitialized":
      // Makes a new record even when the flag is set already, so listeners are called each time.
      return { ...state, isInitialized: true };
    case "common_setNetworkStatus":
      return state.networkStatus === change.status
        ? state
        : { ...state, networkStatus: change.status };
    default:
      return state;
  }
}
