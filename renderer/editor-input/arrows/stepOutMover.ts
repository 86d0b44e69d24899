import { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { CursorRoute } from "../../model/records/types.ts";

/** Takes the caret out of the innermost composite, to the place behind it. */
export const stepOutMover = {
  /** The snapshot with the new route; an editor's state is not touched. */
  move(containerModel: ContainerModel): ContainerModel {
    return new ContainerModel({
      ...containerModel.target,
      mainSelected: stepOutMover.changeSelected(containerModel.cursorSelected),
      cursorPos: containerModel.cursorPos,
    });
  },

  changeSelected(route: CursorRoute | undefined): CursorRoute {
    if (!route?.selected) throw new Error("wrong data passed");
    if (route.selected.selected) {
      return { ...route, selected: stepOutMover.changeSelected(route.selected) };
    }
    const { key: _key, selected: _selected, ...place } = route;
    return { ...place, charIndex: route.charIndex + 1 };
  },
};
