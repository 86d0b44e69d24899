/*
 * Builds the symbol that inserts a diagram with a plot, carrying a request for the chosen kind and
 * width.
 */
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import type { DiagramRequest, PlotKind } from "./types.ts";

export const itemSymbolInfoFactory = {
  /** For a diagram that isn't empty; nothing in editors without diagrams. */
  get(kind: PlotKind, diagramWidth: number): SymbolInfo | undefined {
    const info = symbolRegistry.getByName("\\diagram");
    // A copy is returned, so the registered symbol doesn't keep this request.
    return info && { ...info, customData: createRequest(kind, diagramWidth) };
  },
};

function createRequest(kind: PlotKind, diagramWidth: number): DiagramRequest {
  if (kind === "function") return { type: "function-plot", diagramWidth };
  if (kind === "xymatrix") return { type: "xymatrix-request", diagramWidth };
  // What is left goes by its own name, so "pie" becomes the plotType "pie".
  return { type: "plotly-request", plotType: kind, diagramWidth };
}
