import type { DiagramHost } from "../diagramHost.ts";
import { addGuide } from "../layers/GuidesLayer.tsx";
import type { GuidesMenuProps } from "./GuidesMenu.tsx";

/** The menu of a diagram's guides, as both its toolbar and its full view show it. */
export function guidesMenuOf(view: DiagramHost): GuidesMenuProps {
  const { horizontalGuides, verticalGuides } = view.getModel();
  return {
    hasAnyGuide: Boolean(verticalGuides?.length || horizontalGuides?.length),
    showGuide: !view.state.hidesGuides,
    onAddGuide: (axis) => {
      const { offsetHeight, offsetWidth } = view.canvas.current as HTMLElement;
      const size = axis === "vertical" ? offsetWidth : offsetHeight;
      view.setState({ hidesGuides: false });
      view.raiseDataChanged(addGuide(view.props.data, axis, size));
    },
    onGuideShow: (isShown) => view.setState({ hidesGuides: !isShown }),
  };
}
