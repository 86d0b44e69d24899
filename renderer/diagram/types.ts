// The records of a diagram and what the parts of the diagram editor agree on. Lengths are unzoomed
// pixels of the canvas with y growing downwards; angles are degrees, clockwise on the screen.
// Fields that begin with "___" are caches that are never saved.

import type { ComponentType, CSSProperties, ReactElement, ReactNode } from "react";
import type { ConnectionControlPoint, RelativeCubic } from "../model/geometry/controlPoints.ts";
import type {
  CubicBezierData,
  GenericLine,
  LineData,
  QuadraticBezierData,
} from "../model/geometry/genericLines.ts";
import type { CaptionedBlock } from "../model/records/captionRecords.ts";
import type {
  Box,
  ColorValue,
  EditorModel,
  FontSizeValue,
  Point,
  ShapeRect,
} from "../model/records/types.ts";

// The block

export interface DiagramBlock extends CaptionedBlock {
  /** From bottom to top. */
  readonly shapes?: readonly ShapeEntity[] | undefined;
  readonly connections?: readonly ConnectionEntity[] | undefined;
  readonly intersections?: IntersectionsRecord | undefined;
  readonly settings?: Partial<DiagramSettingValues> | undefined;
  readonly verticalGuides?: readonly VerticalGuide[] | undefined;
  readonly horizontalGuides?: readonly HorizontalGuide[] | undefined;
  /** What a screen reader tells of the drawing. */
  readonly accessibility?:
    | { readonly title?: string | undefined; readonly description?: string | undefined }
    | undefined;
}

export interface DiagramSettingValues {
  readonly grid: boolean;
  readonly gridSize: number;
  readonly gridBold: boolean | undefined;
  readonly gridBoldEvery: number | undefined;
  readonly textSnapToGrid: boolean;
  readonly onlyShowGridOnEditing: boolean;
  readonly snapToOtherShapes: boolean;
  /** Of inline diagrams; the others are as wide as the document. */
  readonly diagramWidth: number;
  readonly diagramHeight: number;
  /** Of inline diagrams in their line. */
  readonly verticalAlign: DiagramVerticalAlign;
  readonly cornerRadius: number;
}

/** A word of CSS, or by how many pixels the diagram stands above the line. */
export type DiagramVerticalAlign =
  "top" | "middle" | "bottom" | "text-top" | "text-bottom" | { readonly value: number };

export interface VerticalGuide {
  readonly id: string;
  readonly x: number;
}

export interface HorizontalGuide {
  readonly id: string;
  readonly y: number;
}

// Entities. The prefix of an id alone tells the kind (`entityClassifier`).

export type DiagramEntityKind =
  | "temporary"
  | "text"
  | "connection"
  | "shape-arrow"
  | "shape-object"
  | "shape-composite"
  | "intersection"
  | "group"
  | "linked"
  | "diagram";

/** What a diagram keeps in `shapes`. */
export type ShapeEntity = ArrowEntity | PolygonEntity | CompositeShapeEntity | GroupEntity;

export type DiagramEntity =
  | ShapeEntity
  | LabelEditorModel
  | ConnectionEntity
  | IntersectionsRecord
  | LinkEntity
  | TemporaryShape;

/** A text or formula of the diagram, kept in `elements` under its id. */
export interface LabelEditorModel extends EditorModel {
  readonly shape: LabelShape;
}

export interface LabelShape {
  readonly data: LabelPlacement;
  /** The spot of the label's box that stands on `data.p`; its centre when absent. */
  readonly anchor?: LabelAnchor | undefined;
  readonly frameType?: "rectangle" | "ellipse" | "circle" | undefined;
  readonly style?: EntityStyle | undefined;
  readonly settings?: Partial<LabelSettingValues> | undefined;
}

export interface LabelPlacement extends LabelTransform {
  readonly p: Point;
  /** Of a text box with a fixed size; other labels are as large as their content. */
  readonly size?: { readonly width: number; readonly height: number } | undefined;
}

export type LabelTransform = Omit<ShapeRect, "p1" | "p2">;

export type LabelAnchor =
  | "center"
  | "left-top"
  | "top"
  | "top-right"
  | "left"
  | "right"
  | "bottom-left"
  | "bottom"
  | "right-bottom";

export interface LabelSettingValues {
  readonly fontSize: FontSizeValue;
  readonly cornerRadius: number;
}

/** The tips and the shaft of arrows and connections. */
export interface LineLook {
  /** At the end of the line; "no" when absent. */
  readonly head?: ArrowTipName | undefined;
  /** At its start. */
  readonly tail?: ArrowTipName | undefined;
  readonly shaft?: ShaftType | undefined;
  readonly middle?: ArrowTipName | undefined;
  /** 1: the middle of the tip stands in the middle of the line, otherwise its anchor does. */
  readonly mVer?: number | undefined;
  /** At every vertex and joint. */
  readonly bpHead?: ArrowTipName | undefined;
  readonly headScale?: number | undefined;
  /** How much of a curve, in pixels, decides the directions of its end tips. */
  readonly angleBy?: number | undefined;
  /** The same for tips in the middle. */
  readonly mAngleBy?: number | undefined;
  readonly style?: EntityStyle | undefined;
  readonly settings?: Partial<ArrowSettingValues> | undefined;
}

export interface ArrowSettingValues {
  /** The joints of a curve may be sharp. */
  readonly isControlPointBreak: boolean;
  /** Between the marks of a ruler line. */
  readonly separatorDistance: number;
  readonly separatorLength: number;
  readonly breakWidth: number | undefined;
  readonly breakPositionPercentage: number;
  /** Moves a connection aside that shares its two labels with another. */
  readonly perpendicularDistance: number;
  readonly blockIntersection: boolean | undefined;
  readonly cornerRadius: number;
}

export type ArrowEntity = PolylineEntity | CurveEntity;

export interface PolylineEntity extends LineLook {
  readonly id: string;
  readonly type?: undefined;
  readonly data: readonly Point[];
}

export interface CurveEntity extends LineLook {
  readonly id: string;
  readonly type: "cubic" | "quadratic";
  readonly data: readonly RelativeCubic[];
}

export type PolygonEntity = StraightPolygonEntity | CurvedPolygonEntity;

interface PolygonBase {
  readonly id: string;
  readonly style?: EntityStyle | undefined;
  readonly settings?: { readonly isControlPointBreak?: boolean | undefined } | undefined;
}

export interface StraightPolygonEntity extends PolygonBase {
  readonly type: "polygon";
  readonly data: readonly Point[];
}

interface CurvedPolygonEntity extends PolygonBase {
  readonly type: "polygon-curve";
  /** The last segment ends where the first begins. */
  readonly data: readonly RelativeCubic[];
}

/**
 * A shape of the shape library. Nearly every type fills a box and adds parameters of its own, which
 * its `ShapeManagement` knows.
 */
export interface CompositeShapeEntity<Data extends object = ShapeRect> {
  readonly id: string;
  readonly type: string;
  readonly data: Data;
  readonly settings?: { readonly [key: string]: unknown } | undefined;
  readonly style?: EntityStyle | undefined;
  ___breakdownInfoCache?: BreakdownInfoCache | undefined;
  ___tempStyleId?: string | undefined;
}

export interface ConnectionEntity extends LineLook {
  readonly id: string;
  readonly fromEditorId: string;
  readonly toEditorId: string;
  /** Straight when absent. */
  readonly type?: "quadratic" | "cubic" | undefined;
  readonly data?: ConnectionData | undefined;
  readonly isInGroup?: boolean | undefined;
  /** The line between the frames of its labels, as it was drawn last. */
  ___path?: ConnectionPath | undefined;
}

interface ConnectionData {
  readonly cp?: ConnectionControlPoint | undefined;
  readonly cp2?: ConnectionControlPoint | undefined;
}

export type ConnectionPath = LineData | QuadraticBezierData | CubicBezierData;

export interface GroupEntity {
  readonly id: string;
  readonly type?: undefined;
  /** From bottom to top. */
  readonly entities: readonly GroupMember[];
  readonly data?:
    | { readonly rotation?: number | undefined; readonly skewX?: number | undefined }
    | undefined;
  readonly style?: EntityStyle | undefined;
  readonly settings?: { readonly [key: string]: unknown } | undefined;
}

export type GroupMember = ShapeEntity | LinkEntity;

/** Stands in a group for a label, which stays in the diagram's `elements`. */
export interface LinkEntity {
  readonly id: string;
  readonly linkedId: string;
}

/** The marks where entities cross; one record for the whole diagram. */
export interface IntersectionsRecord {
  readonly id: string;
  readonly items: readonly IntersectionItem[];
  readonly style?: EntityStyle | undefined;
  readonly settings?: Partial<IntersectionSettingValues> | undefined;
}

export interface IntersectionItem {
  readonly id: string;
  readonly entities: readonly string[];
}

export interface IntersectionSettingValues {
  readonly shapeType: string;
  readonly radius: number;
  readonly cornerRadius: number;
}

/** Stands in for a label or a connection when outlines are compared; never stored. */
export interface TemporaryShape {
  readonly id: string;
  readonly breakDownInfo?: BreakdownInfo | undefined;
  readonly snapPoints?: readonly Point[] | undefined;
  /** What it stands for. */
  readonly realId?: string | undefined;
}

// Styles

export interface EntityStyle {
  readonly strokeColor?: ColorValue | undefined;
  readonly fillColor?: FillValue | undefined;
  readonly thickness?: number | undefined;
  readonly strokeType?: ShaftType | undefined;
  readonly fillRule?: "evenodd" | undefined;
  readonly lineJoin?: CSSProperties["strokeLinejoin"];
  readonly lineCap?: CSSProperties["strokeLinecap"];
  readonly boxShadow?: BoxShadow | undefined;
  readonly textColor?: ColorValue | undefined;
}

export type FillValue = ColorValue | FillGradient | FillPattern;

export interface FillGradient {
  readonly type?: "linear" | "radial" | undefined;
  readonly stops: readonly { readonly pos: number; readonly color: ColorValue }[];
  readonly rotation?: number | undefined;
  /** In percent of the box. */
  readonly center?: Point | undefined;
  /** From the centre, in percent. */
  readonly focal?: Point | undefined;
  readonly scale?: number | undefined;
}

export interface FillPattern {
  readonly name: string;
  readonly size?: number | undefined;
  readonly thickness?: number | undefined;
  readonly radius?: number | undefined;
  readonly color?: string | undefined;
}

export interface BoxShadow {
  readonly xOffset?: number | undefined;
  readonly yOffset?: number | undefined;
  readonly blur?: number | undefined;
  readonly fill?: ColorValue | undefined;
}

/** An entity's look as SVG, with the gradients and the like that it refers to. */
export interface HtmlStyleInfo {
  readonly style: CSSProperties;
  readonly defs?: ReactNode;
}

/** The full view draws the same entities once more, so its definitions need ids of their own. */
export type StyleIdContext = "normal" | "dg-full-view";

// Lines and arrows

export type ShaftName = "-" | "." | "--" | "2-" | "2." | "2--" | "~" | "~." | "2~" | "2~." | "|";

export interface CustomDash {
  readonly type?: "dash" | undefined;
  /** Lengths of dashes and gaps in turn. */
  readonly pattern: readonly number[];
}

export type ShaftType = ShaftName | CustomDash;

export type ArrowTipName =
  | "no"
  | ">"
  | "<"
  | "2>"
  | "2<"
  | "f>"
  | "f<"
  | "fh>"
  | "fh<"
  | ">|"
  | "2>|"
  | "|<"
  | "2|<"
  | ">>"
  | "2>>"
  | "<<"
  | "2<<"
  | ">>|"
  | "2>>|"
  | "|<<"
  | "2|<<"
  | "|"
  | "||"
  | ")"
  | "("
  | "elg>"
  | "elg<"
  | "hook-up-("
  | "hook-down-("
  | "hook-up-)"
  | "hook-down-)";

// Selection

export interface SelectionFlags {
  readonly isSelected?: boolean | undefined;
  readonly isGroupSelected?: boolean | undefined;
  readonly isRemoteSelected?: boolean | undefined;
  readonly remoteSelectedColor?: string | undefined;
}

/** A part of the selected entity, such as one vertex of a line. */
export interface SubSelection {
  readonly type: string;
  readonly [field: string]: unknown;
}

// The rendered diagram

/** Only the ratio is read, so anything that knows it will do. */
export interface ZoomInfo {
  readonly zoomRatio: number;
}

/** Labels by id, as the diagram view has drawn them. */
export type LabelRefMap = { readonly [labelId: string]: RenderedLabel | undefined };

export interface RenderedLabel {
  /** The edit area; its parent is the label's container. */
  readonly editor: HTMLElement | null;
  getData(): LabelEditorModel;
}

/** What measuring labels, links and connections needs. */
export interface BoundsContext {
  readonly editorRef?: LabelRefMap | null | undefined;
  readonly editors?: DiagramBlock["elements"] | undefined;
  /** Where connections end when that isn't at the label's own frame. */
  readonly outlines?: LabelOutlines | undefined;
}

export type LabelOutlines = ReadonlyMap<string, readonly GenericLine[]>;

// The shape library

/** An outline as segments, for hit tests, crossings and snapping. */
export interface BreakdownInfo {
  readonly data: readonly GenericLine[];
  /** The closed outline of the box. Shapes whose boxes do not touch do not cross. */
  readonly boxLines?: readonly LineData[] | undefined;
}

interface BreakdownInfoCache {
  readonly data: object;
  readonly settings: object | undefined;
  readonly info: BreakdownInfo;
}

/** Everything the diagram editor wants to know of one type of composite shape. */
export interface ShapeManagement<
  Shape extends CompositeShapeEntity<object> = CompositeShapeEntity,
> {
  getType(): string;
  getComponent(): ComponentType<ShapeViewProps<Shape>>;
  getSettingsComponent(): ComponentType<ShapeSettingsProps<Shape>>;
  getIcon(variant?: string): ShapeIcon;
  getInfo(): { readonly entityType: "shape-composite"; readonly type: string };
  getSettingDefaultValue(key: string): unknown;
  createShape(info: ShapeCreationInfo): Shape;

  getBreakdownInfo(shape: Shape): BreakdownInfo;
  getBreakdownInfoWhenInvalidCache(shape: Shape): BreakdownInfo;
  getSnapablePoints(shape: Shape): readonly Point[];
  /** Absent, or without a result: the shape can't be combined with others. */
  getPaperPath?: ((shape: Shape) => PathJson | undefined) | undefined;
  getBoundingRect(shape: Shape): Box;
  minMaxVertical(shape: Shape): MinMax;
  minMaxHorizontal(shape: Shape): MinMax;
  getCentralPoint(shape: Shape): Point;

  getControlPoints(
    shape: Shape,
    subSelection: SubSelection | undefined,
    zoom: ZoomInfo,
  ): readonly ShapeControlPoint[];
  moveControlPoint(info: ControlPointMoveInfo<Shape>): Shape;
  changeShapeData(shape: Shape, key: string, value: unknown): Shape;

  scale(shape: Shape, from: Box, to: Box, isFlipX?: boolean): Shape;
  rotate(shape: Shape, degrees: number): Shape;
  rotateAround(shape: Shape, degrees: number, center: Point): Shape;
  skewXAtCenter(shape: Shape, skewX: number, center: Point): Shape;
  flipHorizontally(shape: Shape): Shape;
  flipVertically(shape: Shape): Shape;
  flipToLineThroughPoint(shape: Shape, point: Point): Shape;
  flipToPoint(shape: Shape, point: Point): Shape;
  move(shape: Shape, delta: Point, options?: MoveOptions): Shape;

  styleSupports(shape: Shape): readonly string[];
  isSupportStyle(key: string, shape: Shape): boolean;

  // Callers test for these; a type that lacks one leaves the field undefined.
  getRotationPoints?: ((shape: Shape, zoom: ZoomInfo) => RotationPoints) | undefined;
  getSupplementaryLines?: ((shape: Shape) => readonly GenericLine[]) | undefined;
  controlPointMoved?: ((info: ControlPointMoveInfo<Shape>) => Shape | undefined) | undefined;
  getPositionDetails?: ((shape: Shape) => PositionDetails) | undefined;
  /** Where wires go on. On the grid they lead straight from one symbol to the next. */
  getTerminals?: ((shape: Shape) => readonly Point[]) | undefined;
  handleResize?: ((shape: Shape, width: number, height: number) => Shape) | undefined;
  /** Of types that stay square: what they become when scaled unevenly. */
  getTransformedShapeTypeWhenConstrainBroken?: (() => string) | undefined;
}

export interface MinMax {
  readonly min: number;
  readonly max: number;
}

export interface RotationPoints {
  /** The handle. */
  readonly p: Point;
  readonly cp: Point;
}

export interface PositionDetails {
  readonly type: "position-size";
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

export interface MoveOptions {
  readonly snapGridOptions?: GridSnapOptions | undefined;
}

/** How a move is corrected so that it ends on the grid. */
export interface GridSnapOptions {
  /** Below 2 nothing snaps. */
  readonly gridSize: number;
  readonly delta: Point;
  readonly diagram: DiagramBlock;
  /** Around everything that moves. */
  readonly groupBox: Box;
}

export interface ShapeControlPoint {
  readonly key: string;
  readonly p: Point;
  readonly type?: "square" | "skew" | "circle" | "circle-sub" | undefined;
  readonly cursor?: string | undefined;
  readonly rotation?: number | undefined;
  readonly selected?: boolean | undefined;
  readonly smaller?: boolean | undefined;
  /** Becomes the sub-selection when the handle is pressed. */
  readonly subSelectionOnClick?: SubSelection | undefined;
}

/** One pointer move of a handle drag. */
export interface ControlPointMoveInfo<
  Shape extends CompositeShapeEntity<object> = CompositeShapeEntity,
> {
  readonly key: string;
  readonly point: Point;
  /** As it was when the drag began. */
  readonly shape: Shape;
  readonly diagramModel: DiagramBlock;
  readonly e: Pick<MouseEvent, "ctrlKey" | "shiftKey" | "altKey">;
  readonly otherShapes: readonly ShapeEntity[];
  isShift: boolean;
  readonly isControl: boolean;
  readonly isAlt: boolean;
  /** 0 when nothing snaps to the grid. */
  readonly snapToGridSize: number;
  readonly dzc: ZoomInfo;
  /** The management writes where the handle snapped to. */
  outputSnapPoint?: Point | undefined;
}

export interface ShapeIcon {
  readonly caption?: string | undefined;
  /** 23 × 20 pixels. Its key, the type's, is how palettes find it. */
  readonly component: ReactElement;
}

export interface ShapeCreationInfo {
  readonly dzc: ZoomInfo;
  /** The diagram in screen pixels. */
  readonly diagramRect: ScreenRect & { readonly width: number; readonly height: number };
  /** The visible part of the document, in screen pixels. */
  readonly viewRect?: ScreenRect | undefined;
  readonly shapeWidth?: number | undefined;
  readonly shapeHeight?: number | undefined;
  readonly customData?: unknown;
}

export interface ScreenRect {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export interface PlacementBoundary extends ScreenRect {
  readonly dzc: ZoomInfo;
}

export interface ShapeViewProps<Shape extends CompositeShapeEntity<object> = CompositeShapeEntity>
  extends SelectionFlags {
  readonly shape: Shape;
  readonly styleInfo: HtmlStyleInfo;
  readonly className: string;
  readonly subSelection?: SubSelection | undefined;
  onShapeChanged(shape: Shape): void;
  onMouseDown(event: React.MouseEvent | React.TouchEvent): void;
  readonly fixedContextHandler?: unknown;
  readonly diagramFixedCtxHandler?: unknown;
  getBaseElement(): Element | null;
}

export interface ShapeSettingsProps<
  Shape extends CompositeShapeEntity<object> = CompositeShapeEntity,
> {
  readonly entity: Shape;
  readonly fixedContextHandler?: unknown;
  readonly forManyEntities?: boolean | undefined;
  readonly subSelection?: SubSelection | undefined;
  onEntityPropertyChanging(entity: Shape, group: PropertyGroup, key: string, value: unknown): void;
  onEntityPropertyChanged(
    entity: Shape,
    group: PropertyGroup,
    key: string,
    value: unknown,
    extra?: unknown,
  ): void;
  /** For every selected shape. */
  onNewTypeEntityChanged(convert: (shape: Shape) => CompositeShapeEntity<object>): void;
  /** The canvas grows for what the shape draws, where that isn't its box. */
  onEntityChanged(entity: Shape, drawn?: Box): void;
}

export type PropertyGroup = "data" | "settings" | "style";

/** How a control changes the diagram. */
export interface ChangeMode {
  /** On the way to a final value: it is shown, and the document stays as it is. */
  readonly changing?: boolean | undefined;
  /** The control goes on with the keyboard focus. */
  readonly keepFocus?: boolean | undefined;
  /** It may be half a value, which is no step of its own to undo: the "2" of "20". */
  readonly isTyping?: boolean | undefined;
}

export type EntityPress = (
  event: React.MouseEvent | React.TouchEvent,
  entity: DiagramEntity,
) => void;

export type BooleanOperation = "unite" | "intersect" | "subtract" | "exclude" | "divide";

// Vector paths as the path engine reads and writes them

export type PathJson = SimplePath | CompoundPath;
export type SimplePath = readonly ["Path", SimplePathAttributes];
export type CompoundPath = readonly ["CompoundPath", CompoundPathAttributes];

interface SimplePathAttributes {
  readonly applyMatrix: boolean;
  readonly segments: readonly PathSegment[];
  readonly closed: boolean;
  readonly [attribute: string]: unknown;
}

interface CompoundPathAttributes {
  readonly applyMatrix: boolean;
  readonly children: readonly PathJson[];
  readonly fillRule?: "evenodd" | "nonzero" | undefined;
  readonly [attribute: string]: unknown;
}

export type PathPoint = readonly [x: number, y: number];

/** A corner, or a point with the handles towards the previous and the next one. */
export type PathSegment = PathPoint | HandledSegment;
export type HandledSegment = readonly [
  point: PathPoint,
  handleIn?: PathPoint | null,
  handleOut?: PathPoint | null,
];
