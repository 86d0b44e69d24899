/** What the settings' list points at in a phase portrait. */
interface PoincareHover {
  readonly hoveredTrajectoryIndex?: number | undefined;
  readonly hoveredEquilibriaIndex?: number | undefined;
  readonly hoveredBoundaryEquilibriaIndex?: number | undefined;
}

type Listener = () => void;

const states = new Map<string, PoincareHover>();
const listeners = new Map<string, Set<Listener>>();
const nothing: PoincareHover = {};

/** Joins the rows of the settings with the preview, by the id of the expression's model. */
export const poincareHoverStore = {
  getState: (modelId: string): PoincareHover => states.get(modelId) ?? nothing,

  setHoveredTrajectory(modelId: string, hoveredTrajectoryIndex: number | undefined): void {
    states.set(modelId, { ...poincareHoverStore.getState(modelId), hoveredTrajectoryIndex });
    for (const listener of listeners.get(modelId) ?? []) listener();
  },

  /** Returns what ends it. */
  subscribe(modelId: string, listener: Listener): () => void {
    const ofModel = listeners.get(modelId) ?? new Set();
    listeners.set(modelId, ofModel.add(listener));
    return () => {
      ofModel.delete(listener);
      if (ofModel.size === 0) listeners.delete(modelId);
    };
  },

  cleanup: (modelId: string): void => void states.delete(modelId),
};
