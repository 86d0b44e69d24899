import type { Point } from "../../model/records/types.ts";
import { type PlotOverlay, plotOverlayRegistry } from "./plotOverlayRegistry.ts";

/** The rows of the settings. */
interface ModeHandlers {
  readonly clickHandler: (modelId: string, x: number, y: number) => void;
  readonly modeChangeHandler: (isOn: boolean) => void;
}

/** The disc in the preview. */
interface DiscDisplay {
  /** Nothing outside of the disc. */
  readonly viewToDisc: (point: Point) => Point | undefined;
  readonly renderOverlay: PlotOverlay["render"];
}

const handlers = new Map<string, ModeHandlers>();
const displays = new Map<string, DiscDisplay>();
let activeModelId: string | undefined;

/**
 * The mode in which a click into a phase portrait adds a trajectory. At most one expression of the
 * page is in it. The mode outlives the disc, which the preview may draw anew.
 */
export const poincareModeManager = {
  register: (modelId: string, modeHandlers: ModeHandlers): void =>
    void handlers.set(modelId, modeHandlers),

  /** The expression is gone, so nobody is told. */
  unregister(modelId: string): void {
    if (activeModelId === modelId) {
      plotOverlayRegistry.unregister(modelId);
      activeModelId = undefined;
    }
    handlers.delete(modelId);
  },

  registerDisplay(modelId: string, display: DiscDisplay): void {
    displays.set(modelId, display);
    if (activeModelId === modelId) showOverlay(modelId);
  },

  unregisterDisplay(modelId: string): void {
    displays.delete(modelId);
    plotOverlayRegistry.unregister(modelId);
  },

  activateMode(modelId: string): void {
    if (activeModelId !== modelId) poincareModeManager.deactivateMode();
    activeModelId = modelId;
    showOverlay(modelId);
    handlers.get(modelId)?.modeChangeHandler(true);
  },

  deactivateMode(): void {
    const modelId = activeModelId;
    if (modelId === undefined) return;
    activeModelId = undefined;
    plotOverlayRegistry.unregister(modelId);
    handlers.get(modelId)?.modeChangeHandler(false);
  },

  isActive: (modelId: string): boolean => activeModelId === modelId,
};

function showOverlay(modelId: string): void {
  const display = displays.get(modelId);
  if (!display) return;
  plotOverlayRegistry.register({
    id: modelId,
    cursor: "crosshair",
    render: display.renderOverlay,
    onMouseDown(x, y) {
      const point = displays.get(modelId)?.viewToDisc({ x, y });
      if (point) handlers.get(modelId)?.clickHandler(modelId, round4(point.x), round4(point.y));
    },
  });
}

const round4 = (value: number) => Math.round(value * 10000) / 10000;
