import type { ReactElement } from "react";
import { BlockEditArea } from "../editor-view/lines/BlockEditArea.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import { SingleLineEditArea } from "../editor-view/lines/SingleLineEditArea.tsx";
import type { ChildEditAreaProps } from "../editor-view/types.ts";
import { modelQueries } from "../model/records/modelQueries.ts";

/** In em of the area, besides what is stripped from its lines. */
export interface AreaMargins {
  readonly mgTopEm?: number | undefined;
  readonly mgBottomEm?: number | undefined;
}

interface ElementAreaProps extends ChildEditAreaProps, AreaMargins {
  readonly className?: string | undefined;
}

/** The area of an element: one of a single line costs much less than one of several. */
export function ElementArea(props: ElementAreaProps): ReactElement {
  return modelQueries.isSingleLineEditor(props.data) ? (
    <SingleLineEditArea {...props} />
  ) : (
    <EditArea {...props} noAreaContainer />
  );
}

/** Scripts and limits, against the symbols that they belong to. */
export const smallRatio = 0.7;

/** The area of a script or a limit, which is mostly empty or one run of letters. */
export function SmallArea(props: ElementAreaProps): ReactElement {
  return modelQueries.isEmptyOrOneTextEditor(props.data) ? (
    <BlockEditArea {...props} model={props.data} />
  ) : (
    <ElementArea {...props} noSpacingRule />
  );
}
