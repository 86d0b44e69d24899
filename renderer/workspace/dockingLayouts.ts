import type { ScreenPoint } from "../ui/dom/ElementMovingHandler.ts";

/** The forms of the panel's container, as its menu offers them. */
export type DockType = "none" | "float" | "dock-bottom" | "dock-right" | "dock-sidebar";

export interface FloatContainer {
  readonly type: "float";
  /** Pixels from the corner of the workspace. */
  readonly dialogPos: ScreenPoint;
  readonly dialogSize: ScreenPoint;
}

export interface DockedContainer {
  readonly type: "docked";
  readonly pos: "bottom" | "right" | "sidebar";
  /** The width at the right, the height elsewhere. */
  readonly size: number;
  readonly collapsedView?: boolean | undefined;
}

export type OpenContainer = FloatContainer | DockedContainer;

export interface DockingLayout {
  readonly container: { readonly type: "none" } | OpenContainer;
  /** What the container was, for the next time that it is of that form. */
  readonly lastDockInfo: LastDockInfo;
  /** The document whose earlier versions a panel lists. */
  readonly history?: HistoryPanelData | undefined;
  /** The user belongs to a course, whose panels are always there. */
  readonly hasCourse?: boolean | undefined;
  /** The key of the panel in front; the first one without. */
  readonly selectedPanel?: string | undefined;
}

export const historyPanelKey = "docHistory";

interface HistoryPanelData {
  readonly docId: string;
  readonly docName: string;
}

interface LastDockInfo {
  readonly dockable: DockedContainer;
  readonly float: FloatContainer;
  readonly selectedDockType: DockType;
}

const dockContainerPresets = {
  float: { type: "float", dialogPos: { x: 260, y: 100 }, dialogSize: { x: 400, y: 300 } },
  docked: { type: "docked", pos: "bottom", size: 200 },
  none: { type: "none" },
} as const;

export const smallestFloat = { x: 300, y: 200 };
const smallestDocked = 100;
const largestDocked = 900;
const smallestAtRight = 240;
/** What is left of a collapsed container: its header, and at the right a strip. */
const collapsedSizes = { bottom: 20, right: 15, sidebar: 20 };

/** How the panel's container changes. All of them return a new layout. */
export const dockingLayouts = {
  initial: {
    container: dockContainerPresets.none,
    lastDockInfo: {
      dockable: dockContainerPresets.docked,
      float: dockContainerPresets.float,
      selectedDockType: "float",
    },
  } as DockingLayout,

  buildContainerFromType,

  swithDockType(type: DockType, layout: DockingLayout): DockingLayout {
    const lastDockInfo = rememberContainer(layout);
    const { dockable, float } = lastDockInfo;
    return { ...layout, lastDockInfo, container: buildContainerFromType(type, dockable, float) };
  },

  /** A closed container comes back as it was, a collapsed one opens. */
  openContainer(layout: DockingLayout): DockingLayout {
    const { container, lastDockInfo } = layout;
    if (container.type === "none") {
      const { dockable, float, selectedDockType } = lastDockInfo;
      const type = selectedDockType === "none" ? "float" : selectedDockType;
      return { ...layout, container: buildContainerFromType(type, dockable, float) };
    }
    if (container.type === "float" || !container.collapsedView) return layout;
    return { ...layout, container: { ...container, collapsedView: false } };
  },

  /** The size of a docked container whose inner edge was dragged towards the middle by so much. */
  resizeDocked(container: DockedContainer, startSize: number, growth: number): DockedContainer {
    const size = Math.min(largestDocked, Math.max(smallestDocked, startSize + growth));
    const smallest = container.pos === "right" ? smallestAtRight : 0;
    return { ...container, size: Math.max(smallest, size) };
  },

  /** What a docked container takes from what it is docked to, as a length of a style. In a smaller
   * window than it was made in, its header and edge stay within reach. */
  getShownSize: ({ collapsedView, pos, size }: DockedContainer): string =>
    collapsedView
      ? `${collapsedSizes[pos]}px`
      : `min(${size}px, ${pos === "right" ? "100vw" : "100vh"} - 160px)`,

  /** What the sidebar leaves free at its lower end. */
  getHeightInSidebar: ({ container, history, hasCourse }: DockingLayout): string | undefined =>
    (history || hasCourse) && container.type === "docked" && container.pos === "sidebar"
      ? dockingLayouts.getShownSize(container)
      : undefined,

  // Kept from one start to the next: the forms, not what was shown

  toStored(layout: DockingLayout): string {
    const { dockable, float, selectedDockType } = rememberContainer(layout);
    const stored: StoredLayout = {
      isClosed: layout.container.type === "none",
      current: selectedDockType,
      dockedContainer: dockable,
      floatContainer: float,
    };
    return JSON.stringify(stored);
  },

  /** A member of a course finds its panels as they were left, at first where `type` says. */
  startCourse(text: string | null, type: DockType): DockingLayout {
    const { initial, fromStored, openContainer } = dockingLayouts;
    if (!text) {
      const float: FloatContainer = {
        type: "float",
        dialogPos: { x: 290, y: 100 },
        dialogSize: { x: 600, y: 400 },
      };
      const lastDockInfo = { ...initial.lastDockInfo, float, selectedDockType: type };
      return openContainer({ ...initial, lastDockInfo, hasCourse: true });
    }
    const layout = { ...fromStored(text), hasCourse: true };
    return readStored(text).isClosed ? layout : openContainer(layout);
  },

  /** A text that can't be read counts as none. */
  fromStored(text: string | null): DockingLayout {
    const { current, dockedContainer, floatContainer } = readStored(text);
    return {
      ...dockingLayouts.initial,
      lastDockInfo: {
        dockable: isDocked(dockedContainer) ? dockedContainer : dockContainerPresets.docked,
        float: isFloat(floatContainer) ? floatContainer : dockContainerPresets.float,
        selectedDockType: current && dockTypes.includes(current) ? current : "float",
      },
    };
  },
};

interface StoredLayout {
  readonly isClosed: boolean;
  readonly current: DockType;
  readonly dockedContainer: DockedContainer;
  readonly floatContainer: FloatContainer;
}

function readStored(text: string | null): Partial<StoredLayout> {
  try {
    return JSON.parse(text ?? "{}") ?? {};
  } catch {
    return {};
  }
}

const dockTypes: readonly unknown[] = ["float", "dock-bottom", "dock-right", "dock-sidebar"];

function resolveDockType(container: DockingLayout["container"]): DockType {
  return container.type === "docked" ? `dock-${container.pos}` : container.type;
}

function buildContainerFromType(
  type: DockType,
  docked: DockedContainer = dockContainerPresets.docked,
  float: FloatContainer = dockContainerPresets.float,
): DockingLayout["container"] {
  switch (type) {
    case "float":
      return float;
    case "dock-bottom":
      return {
        ...docked,
        pos: "bottom",
        size: Math.max(dockContainerPresets.docked.size, docked.size),
      };
    case "dock-right":
      return { ...docked, pos: "right", size: Math.max(smallestAtRight, docked.size) };
    case "dock-sidebar":
      return { ...docked, pos: "sidebar" };
    case "none":
      return dockContainerPresets.none;
  }
}

function rememberContainer({ container, lastDockInfo }: DockingLayout): LastDockInfo {
  if (container.type === "none") return lastDockInfo;
  const selectedDockType = resolveDockType(container);
  return container.type === "float"
    ? { ...lastDockInfo, float: container, selectedDockType }
    : { ...lastDockInfo, dockable: container, selectedDockType };
}

function isDocked(value: Partial<DockedContainer> | undefined): value is DockedContainer {
  return dockTypes.includes(`dock-${value?.pos}`) && Number.isFinite(value?.size);
}

function isFloat(value: Partial<FloatContainer> | undefined): value is FloatContainer {
  const numbers = [
    value?.dialogPos?.x,
    value?.dialogPos?.y,
    value?.dialogSize?.x,
    value?.dialogSize?.y,
  ];
  return numbers.every(Number.isFinite);
}
