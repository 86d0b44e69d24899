import type { ContainerModel } from "../editor-view/ContainerModel.ts";
import type { Side } from "../editor-view/lineDirectionSides.ts";
import type { CursorRoute } from "../model/types.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";

/** A route inside the caret's line, or where the plain arrow key would lead. */
export type WordBreak =
  | {
      readonly type: "selected";
      readonly cloneSelected: CursorRoute;
      readonly leafSelected: CursorRoute;
    }
  | { readonly type: "dom-cursor-info"; readonly info: MoveTarget };

export const wordBreakMover = {
  next: (_containerModel: ContainerModel, _direction: Side): WordBreak | undefined => undefined,
};
