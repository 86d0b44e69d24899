/*
 * Chooses the handles for one selected entity: a line or polygon gets its control points, anything
 * else gets none.
 */
import type { ReactNode } from "react";
import { entityClassifier } from "../entityClassifier.ts";
import type { DiagramEntity } from "../types.ts";
import type { ControlsContext } from "./controlsContext.ts";
import { LineControlPoints } from "./LineControlPoints.tsx";

interface DiagramControlsProps {
  readonly entity: DiagramEntity;
  readonly context: ControlsContext;
}

/** The handles of the only selected entity. */
export function DiagramControls({ context, entity }: DiagramControlsProps): ReactNode {
  if (entityClassifier.isLineOrPolygon(entity)) {
    // The key makes React build new handles when another line is selected, so no state carries
    // over.
    return <LineControlPoints key={entity.id} entity={entity} context={context} />;
  }
  return null;
}
