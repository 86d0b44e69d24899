/*
 * Places one label of a diagram and switches it between its turned look and an upright one for
 * measuring and editing. A transformed label is mounted upright, and a callback handed to
 * requestCycle turns it once its content is laid out; new content or the end of editing runs the
 * same round again. A double click maps the pointer back through the transforms, asks the owner to
 * start editing and then sets the caret. While a transformed label is edited, its measured place
 * is kept in an instance field and a shadow box shows where it will return to.
 */
import {
  Component,
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  type TouchEvent,
} from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import { anchorGeometry } from "../../diagram/snapping/anchorGeometry.ts";
import { anchorLayout } from "../../diagram/snapping/anchorLayout.ts";
import type { LabelEditorModel } from "../../diagram/types.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { skewGeometry } from "../../model/geometry/skewGeometry.ts";
import type { ColorValue, CursorRoute, Point } from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { CursorEventInfoBuilder } from "../../ui/dom/cursorEventInfo.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import "../elements.ts";

export interface LabelEditorProps {
  readonly editor: LabelEditorModel;
  readonly isSelected: boolean;
  readonly isEditing: boolean;
  readonly editingSelected: CursorRoute | undefined;
  readonly isRemotedSelected: boolean;
  readonly remoteSelectedColor: string | undefined;
  readonly isDarkMode: boolean;
  /** What the shape behind it is filled with, on a dark page. */
  readonly ground?: ColorValue | undefined;
  /**
   * Screen pixels per diagram unit: screen offsets are divided by it, and line widths too, so that
   * they look equally thin at every zoom.
   */
  readonly zoomRatio: number;
  /** The live edit area of the label. */
  readonly renderEditArea: (label: LabelEditorModel, style: CSSProperties) => ReactNode;
  /** Absent for labels that can't be edited here. */
  readonly onRequestEdit?: ((id: string) => void) | undefined;
  readonly onSelectItem: (event: MouseEvent | TouchEvent, label: LabelEditorModel) => void;
  readonly getBaseElement: () => Element | null;
  readonly getMtFuncs: () => MathTypeFuncs;
  /** Runs after the content of labels is laid out. */
  readonly requestCycle: (run: () => void) => void;
}

interface LabelEditorState {
  /**
   * Mathematics is laid out by measuring, which a turned element would falsify: a label is drawn
   * upright first, and turned when its content stands.
   */
  readonly isUpright: boolean;
}

/** One text or formula of a diagram, placed, turned and mirrored; upright while it is edited. */
export class LabelEditor extends Component<LabelEditorProps, LabelEditorState> {
  /**
   * Only a rotated, skewed or mirrored label begins upright; others need no second render after
   * mounting.
   */
  override state: LabelEditorState = { isUpright: isTransformed(this.props.editor) };
  private container: HTMLElement | null = null;
  private isMounted = false;
  /** Where the upright label hangs while it is edited: its middle stays. */
  private editing:
    | { readonly p: Point; readonly width: number; readonly height: number }
    | undefined;

  /**
   * Props are compared by identity, so an edited label must arrive as a new editor object; one
   * changed in place would not be redrawn.
   */
  override shouldComponentUpdate(next: LabelEditorProps, nextState: LabelEditorState): boolean {
    return nextState !== this.state || redrawProps.some((name) => next[name] !== this.props[name]);
  }

  override componentDidMount(): void {
    this.isMounted = true;
    if (this.state.isUpright) this.turnAfterLayout();
  }

  override componentDidUpdate(previous: LabelEditorProps): void {
    const { editor, isEditing } = this.props;
    // Lines are compared by identity as well. The switch of isEditing counts as new content in
    // both directions, which is what turns the label again when editing ends.
    const hasNewContent =
      previous.editor.lines !== editor.lines ||
      previous.isEditing !== isEditing ||
      getFontSize(previous.editor) !== getFontSize(editor);
    // A change of rotation alone passes here without a new measuring round, as render applies it
    // directly. The setState below leads to another update with the same props, where
    // hasNewContent is false, so the rounds don't repeat endlessly.
    if (!hasNewContent || !isTransformed(editor)) return;
    if (!this.state.isUpright) this.setState({ isUpright: true });
    // A label being edited stays upright; its turn is requested by the update that ends the
    // editing.
    if (!isEditing) this.turnAfterLayout();
  }

  override componentWillUnmount(): void {
    this.isMounted = false;
  }

  private turnAfterLayout(): void {
    // The callback may run after the label was removed or after editing began, so both are checked
    // when it runs and not when it is requested.
    this.props.requestCycle(() => {
      if (this.isMounted && !this.props.isEditing) this.setState({ isUpright: false });
    });
  }

  // Editing

  private readonly handleDoubleClick = (event: MouseEvent): void => {
    // For a label that can't be edited here, the event goes on untouched to the elements around
    // it.
    if (!this.props.onRequestEdit) return;
    event.preventDefault();
    event.stopPropagation();
    this.requestEditing(pointerEvents.getLeftTopFromEvent(event));
  };

  /** The caret goes to what was under the pointer before the label turned upright. */
  requestEditing(client: { readonly left: number; readonly top: number }): void {
    const { editor, getMtFuncs, onRequestEdit } = this.props;
    if (!onRequestEdit) return;
    // This must come before onRequestEdit: the place is worked out from the container as it stands
    // while the label is still turned.
    const place = this.getReversedMousePosition(client);
    onRequestEdit(editor.id);
    // The lookup is put off so that the upright edit area can be in the page by then. If another
    // element lies at that place, or one outside this label, no caret is set.
    scheduler.next(() => {
      const target = document.elementFromPoint(place.left, place.top);
      if (!(target instanceof HTMLElement) || !this.container?.contains(target)) return;
      const event = new window.MouseEvent("mousedown", {
        clientX: place.left,
        clientY: place.top,
      });
      // The event is never dispatched; it only carries the mapped coordinates to the selection
      // code.
      getMtFuncs().selectFromPos(target, event);
    });
  }

  /**
   * Maps a screen position on the turned label to where the same spot lies once it is upright.
   * Without a transform, a container or a base element, the position is returned unchanged.
   */
  private getReversedMousePosition(client: { readonly left: number; readonly top: number }) {
    const { editor, getBaseElement, zoomRatio } = this.props;
    const base = getBaseElement()?.getBoundingClientRect();
    if (!isTransformed(editor) || !this.container || !base) return client;
    const center = anchorGeometry.calculateCenterPoint(editor, this.container);
    const { flipX, rotation = 0, skewX = 0 } = editor.shape.data;
    // Screen pixels become diagram units relative to the base: with base.left 50 and a zoom of 2,
    // a client x of 250 becomes 100. The return value reverses this, 50 + 100 * 2 = 250.
    const pointer = {
      x: (client.left - base.left) / zoomRatio,
      y: (client.top - base.top) / zoomRatio,
    };
    // The drawing mirrors first, then skews, then rotates, so the way back goes in the opposite
    // order: rotation, skew, mirror. Changing the order gives a wrong spot as soon as two of them
    // are combined. Mirroring works around the centre: with center.x 100, an x of 120 becomes 80.
    const turned = geometry.pointRotate(pointer, center, -rotation);
    const straight = skewGeometry.pointSkewed(center, -skewX, turned);
    const { x, y } = flipX ? geometry.flipHorizontallyPoint(straight, center.x) : straight;
    return { left: base.left + x * zoomRatio, top: base.top + y * zoomRatio };
  }

  private readonly handleContentPress = (event: MouseEvent): void => {
    // Only presses in the text of the label being edited ask for a cursor; those on the covering
    // layer are left to its own handlers.
    if (!this.props.isEditing || !isInEditedLabel(event.target)) return;
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    pointerEvents.setCustomInfo(event, info.withRequestCursorSelect().build());
  };

  // Drawing

  private getEditingPlace(): LabelEditor["editing"] {
    const { editor, isEditing } = this.props;
    if (!isEditing || !isTransformed(editor)) {
      this.editing = undefined;
    } else if (!this.editing && this.container) {
      // Offset sizes ignore CSS transforms, so this is the width and height of the label before it
      // is turned.
      const { offsetHeight: height, offsetWidth: width } = this.container;
      const center = anchorGeometry.calculateCenterPoint(editor, this.container);
      const p = anchorGeometry.getSamplePosition(editor.shape.anchor, width, height, {}, center);
      this.editing = { p, width, height };
    }
    return this.editing;
  }

  private readonly setContainer = (element: HTMLElement | null): void => {
    this.container = element;
  };

  override render(): ReactNode {
    const { editor, ground, isDarkMode, isEditing, onSelectItem, renderEditArea, zoomRatio } =
      this.props;
    // The text colour that suits the filling behind the label; undefined when no ground is given.
    const ink = ground && colorUtils.getGroundStyle(ground).color;
    const { anchor, data, style } = editor.shape;
    const editing = this.getEditingPlace();
    // A transformed label hangs at its measured place while edited, any other at the point in its
    // data. If editing starts with the very first render, there is no container to measure and
    // data.p is used.
    const { x, y } = editing?.p ?? data.p;
    const translate = anchorLayout.getAnchorTranslate(anchor);
    // Missing and zero angles drop out: a rotation of 30 with a skew of 0 gives just
    // "rotate(30deg)". Mirroring isn't part of this string, as it belongs to the inner container,
    // where it follows the anchor's translation.
    const transform = [
      data.rotation && `rotate(${data.rotation}deg)`,
      data.skewX && `skewX(${data.skewX}deg)`,
    ]
      .filter(Boolean)
      .join(" ");
    // Checks isEditing too, because in the render that starts the editing the state still says
    // turned; componentDidUpdate sets it only afterwards.
    const isTurned = !this.state.isUpright && !isEditing;
    return (
      <position-container
        data-rotation={geometry.round2(data.rotation ?? 0)}
        data-skewx={geometry.round2(data.skewX ?? 0)}
        data-flipx={Boolean(data.flipX)}
        data-anchor={anchor ?? "center"}
        style={{ left: x, top: y, transform: isTurned ? transform : "" }}
      >
        {editing && (
          <div
            className="shadow-box no-print"
            style={{
              minWidth: editing.width,
              minHeight: editing.height,
              // Where the label hangs when it isn't edited
              left: data.p.x - x,
              top: data.p.y - y,
              transformOrigin: "0 0",
              transform: `${transform} ${translate}`,
            }}
          />
        )}
        <dg-editor-container
          ref={this.setContainer}
          className={`no-border-on-print ${editor.isTextMode ? "text" : "math"}-diagram-editor`}
          data-annotation-ids={annotationStyles.getAnnotationClassNames(style)}
          data-editor-id={editor.id}
          style={{
            border: `${1 / zoomRatio}px solid transparent`,
            transform: translate + (data.flipX && !isEditing ? " scaleX(-1)" : ""),
            visibility: !isEditing && isHidden(editor) ? "hidden" : undefined,
            // Arrows and their labels keep their distance to the letters themselves.
            minWidth: editor.xyMatrixRole && 0,
            ...(isEditing && {
              zIndex: 10,
              background:
                isDarkMode && !ink ? "rgba(30, 30, 30, 0.58)" : "rgba(255, 255, 255, 0.58)",
            }),
          }}
          onMouseDown={this.handleContentPress}
        >
          {renderEditArea(editor, getEditAreaStyle(editor, ink))}
          <coverlayer
            className={classNames("no-print", isEditing && "frame-only")}
            onMouseDown={(event) => onSelectItem(event, editor)}
            onTouchStart={(event) => onSelectItem(event, editor)}
            onDoubleClick={this.handleDoubleClick}
          />
          {this.renderOutline()}
        </dg-editor-container>
      </position-container>
    );
  }

  /**
   * The local user's green wins over a remote colour, and without either no outline is drawn.
   * Widths and dashes are divided by the zoom: at a zoom of 2 the line is 0.5 wide with dashes of
   * 2 and gaps of 1, which looks the same on screen as at 1.
   */
  private renderOutline(): ReactNode {
    const { isEditing, isRemotedSelected, isSelected, remoteSelectedColor, zoomRatio } = this.props;
    const stroke =
      isEditing || isSelected ? "green" : isRemotedSelected ? remoteSelectedColor : undefined;
    return (
      stroke && (
        <svg className="label-outline no-print" aria-hidden="true">
          <rect
            width="100%"
            height="100%"
            fill="none"
            stroke={stroke}
            strokeWidth={1 / zoomRatio}
            strokeDasharray={`${4 / zoomRatio} ${2 / zoomRatio}`}
          />
        </svg>
      )
    );
  }
}

/**
 * The props whose change redraws a label. Handlers and renderEditArea are left out, so new
 * functions alone don't cause a redraw; a new prop that affects the drawing has to be added here.
 */
const redrawProps = [
  "editor",
  "isSelected",
  "isEditing",
  "editingSelected",
  "isRemotedSelected",
  "remoteSelectedColor",
  "isDarkMode",
  "ground",
  "zoomRatio",
] as const;

const getFontSize = (label: LabelEditorModel) => entitySettings.getTextSetting(label, "fontSize");

/**
 * A rotation or skew of 0 counts as no transform, so such a label skips the upright round.
 */
const isTransformed = ({ shape: { data } }: LabelEditorModel): boolean =>
  Boolean(data.rotation || data.skewX || data.flipX);

/** An empty cell of a commutative diagram keeps its place. */
const isHidden = ({ lines, xyMatrixHidden, xyMatrixRole }: LabelEditorModel): boolean =>
  Boolean(xyMatrixHidden) || (xyMatrixRole === "cell" && !lines[0]?.blocks[0]?.text);

/**
 * Later entries win: the label's own colour replaces the ink chosen for the ground. A cell with a
 * fixed size centres its content without padding, while other sized labels start at the left with
 * a small padding.
 */
function getEditAreaStyle(
  { shape, xyMatrixRole }: LabelEditorModel,
  ink: string | undefined,
): CSSProperties {
  const { size } = shape.data;
  const textColor = shape.style?.textColor;
  const color = textColor && colorUtils.getHtmlColor(textColor);
  // Black is treated as no colour of its own, so on a dark page the ink can still take its place.
  const hasColor = color && color !== "#000";
  return {
    ...(xyMatrixRole && { minWidth: 0 }),
    ...(ink && { color: ink }),
    ...(hasColor && { color, fill: color, stroke: color, borderColor: color }),
    ...(size &&
      (xyMatrixRole === "cell"
        ? {
            ...size,
            justifyContent: "center",
            alignItems: "center",
            textAlign: "center",
            padding: 0,
          }
        : { ...size, justifyContent: "flex-start", margin: 0, padding: "0.2em" })),
  };
}

/** Whether a press went into the text of a label that is being edited. */
export const isInEditedLabel = (target: EventTarget): boolean =>
  target instanceof Element &&
  target.closest("dg-editor-container") !== null &&
  editAreaDom.closestEditor(target as HTMLElement) !== null &&
  target.closest("coverlayer") === null;
