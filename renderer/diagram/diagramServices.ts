import { setDiagramOperations } from "../editor-input/keys/diagramController.ts";
import { setModelNeighbours } from "../model/records/modelNeighbours.ts";
import { diagramKeyOperations, diagramModelNeighbours } from "./diagramOperations.ts";

/** Gives the floors below what keys and the clipboard do to diagrams. */
export function registerDiagramServices(): void {
  setDiagramOperations(diagramKeyOperations);
  setModelNeighbours(diagramModelNeighbours);
}
