/*
 * Places a parametric figure in the diagram and leaves its geometry, drawing and editing dialog to
 * the content object it is given. The shape's data hold both the box and the figure's parameters.
 * The lines computed from them serve as the area to press and as the breakdown, and the computed
 * points are used for snapping. The settings panel opens the dialog, whose confirmed data replace
 * the shape's data.
 */
import { type ReactNode, useState } from "react";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import type {
  BreakdownInfo,
  CompositeShapeEntity,
  ShapeCreationInfo,
  ShapeSettingsProps,
  ShapeViewProps,
} from "../diagram/types.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import type { FigureShape } from "../figures/types.ts";
import type { Point } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { getSides, RectShapeManagement } from "./RectShapeManagement.ts";
import { HitOutline, ShapeGroup } from "./ShapeView.tsx";
import type { FigureContent } from "./shapeContents.ts";
import { PanelRow } from "./shapePanels.tsx";

const standardSize = { width: 320, height: 220 };
const margin = 24;

/** A drawing of physics, chemistry or geometry with parameters, which the figure engine draws. */
export class FigureManagement extends RectShapeManagement {
  private readonly content: FigureContent;
  private readonly View: (props: ShapeViewProps) => ReactNode;
  private readonly Settings: (props: ShapeSettingsProps) => ReactNode;

  /**
   * Both components are made once here, because they need `content` and must keep their identity.
   * If the getters made new functions at each call, React would remount the figure and lose the
   * state of an open dialog.
   */
  constructor(content: FigureContent) {
    super();
    this.content = content;
    // Its labels are set in the document's fonts, so it is drawn whenever the diagram is.
    this.View = (props) => (
      <ShapeGroup view={props}>
        <HitOutline view={props} d={svgPathData.pathsD(getSides(props.shape.data))} />
        {/* Whoever presses a triangle aims at its sides, not at the box around it. */}
        <path
          className="transparent no-print"
          d={svgPathData.pathsD(this.findLines(props.shape))}
        />
        <content.Drawing
          shape={props.shape as FigureShape}
          style={props.styleInfo.style}
          pageSettings={getPageSettings(props)}
        />
      </ShapeGroup>
    );
    this.Settings = (props) => <FigureSettings {...props} content={content} />;
  }

  getType(): string {
    return "scientific-figure";
  }

  getComponent() {
    return this.View;
  }

  override getSettingsComponent() {
    return this.Settings;
  }

  override styleSupports(): readonly string[] {
    return ["thickness", "strokeColor", "strokeType", "rotation", "skewX"];
  }

  override getBreakdownInfoWhenInvalidCache(shape: CompositeShapeEntity): BreakdownInfo {
    return { data: this.findLines(shape) };
  }

  /**
   * Joins the lines of all paths into one list, computed anew at each call.
   */
  private findLines(shape: CompositeShapeEntity) {
    const { paths } = this.content.computeFigureGeometry(shape as FigureShape);
    return paths.flatMap(({ lines }) => lines);
  }

  override getSnapablePoints(shape: CompositeShapeEntity): readonly Point[] {
    return this.content.computeFigureGeometry(shape as FigureShape).points;
  }

  /** In the middle of what is visible, smaller when there is no room. */
  override createShape(info: ShapeCreationInfo): CompositeShapeEntity {
    const { bottom, left, right, top } = shapePlacement.extractBoundary(info);
    const room = { width: right - left, height: bottom - top };
    // The tighter side decides, and the figure never grows past its standard size. Room of 184 by
    // 400 allows 160 / 320 = 0.5 across, so the figure becomes 160 by 110. The floor of 0.1 keeps
    // the size positive when the room is smaller than the margin.
    const scale = Math.max(
      0.1,
      Math.min(
        1,
        (room.width - margin) / standardSize.width,
        (room.height - margin) / standardSize.height,
      ),
    );
    const [width, height] = [standardSize.width * scale, standardSize.height * scale];
    // Centred where it fits; otherwise it starts at the left or top edge and runs over the
    // opposite one.
    const p1 = {
      x: left + Math.max(0, (room.width - width) / 2),
      y: top + Math.max(0, (room.height - height) / 2),
    };
    const box = { p1, p2: { x: p1.x + width, y: p1.y + height } };
    const figure = { autoLabelLayout: true, figure: "right-triangle" };
    const shape = super.createShape(info);
    // The order matters: custom data override the default figure, and the computed box overrides
    // any corners among them. Missing custom data add nothing.
    return { ...shape, data: { ...figure, ...(info.customData as object | undefined), ...box } };
  }
}

/**
 * Shared by the drawing and the dialog, so both use the same page settings. Without a context the
 * result is undefined.
 */
const getPageSettings = ({
  fixedContextHandler,
}: Pick<ShapeViewProps | ShapeSettingsProps, "fixedContextHandler">) =>
  (fixedContextHandler as FixedContextHandler | undefined)?.getMtFuncs().getPageSettings();

function FigureSettings(
  props: ShapeSettingsProps & { readonly content: FigureContent },
): ReactNode {
  const { content, entity, onEntityChanged } = props;
  // The dialog is mounted only while open, so it starts afresh from the current entity each time,
  // and cancelling changes nothing.
  const [isOpen, setOpen] = useState(false);
  return (
    <PanelRow>
      <Button compact data-scientific-figure-edit={entity.id} onClick={() => setOpen(true)}>
        Edit figure
      </Button>
      {isOpen && (
        <content.Dialog
          shape={entity as FigureShape}
          pageSettings={getPageSettings(props)}
          onCancel={() => setOpen(false)}
          onConfirm={(data, drawn) => {
            // The dialog's data replace the old ones entirely, box included, so they must be
            // complete. What was drawn is passed along with the change.
            onEntityChanged({ ...entity, data }, drawn);
            setOpen(false);
          }}
        />
      )}
    </PanelRow>
  );
}
