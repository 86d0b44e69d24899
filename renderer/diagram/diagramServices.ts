import { setDiagramOperations } from "../editor-input/diagramController.ts";
import { setModelNeighbours } from "../model/modelNeighbours.ts";
import { diagramKeyOperations, diagramModelNeighbours } from "./diagramOperations.ts";

/** Gives the floors below what keys and the clipboard do to diagrams. */
export function registerDiagramServices(): void {
  setDiagramOperations(diagramKeyOperations);
  setModelNeighbours(diagramModelNeighbours);
}
