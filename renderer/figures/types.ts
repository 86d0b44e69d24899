import type { CompositeShapeEntity } from "../diagram/types.ts";
import type { CubicBezierData, LineData } from "../model/geometry/genericLines.ts";
import type { Box, EditorModel, Point } from "../model/records/types.ts";

// The recipes that figures are drawn from. A recipe is plain data; `validateDrawingTemplate` checks
// what these types can't say: the limits, and that every name stands for something.

export interface DrawingTemplate {
  readonly schemaVersion: 1;
  /** Unique; figures in documents are stored with it. */
  readonly key: string;
  readonly version: number;
  readonly name: string;
  /** The subject it is filed under: "Mathematics", "Physics", … */
  readonly field: string;
  /** Searched besides name and field. */
  readonly keywords: string;
  readonly description: string;
  /** The recipe's own coordinates: the origin is top left, y grows downward. */
  readonly viewport: { readonly width: number; readonly height: number };
  readonly parameters: readonly TemplateParameter[];
  readonly labels: readonly TemplateLabel[];
  readonly values?: NamedValues;
  /** In drawing order. */
  readonly nodes: readonly TemplateNode[];
}

export interface TemplateParameter {
  readonly key: string;
  readonly label: string;
  readonly min: number;
  readonly max: number;
  /** Where a new figure starts. */
  readonly value: number;
  /** A step of 1 makes it a whole number. */
  readonly step?: number;
  /** Offered by name in place of a number. */
  readonly choices?: readonly TemplateChoice[];
  /** The caption of the controls it stands among. */
  readonly group?: string;
  readonly showWhen?: ShowWhen;
}

interface TemplateChoice {
  readonly value: number;
  readonly label: string;
}

/** Every comparison that is given must hold. */
export interface ShowWhen {
  readonly parameter: string;
  readonly equals?: number;
  readonly atLeast?: number;
  readonly oneOf?: readonly number[];
}

export type LabelMode = "text" | "math";

export interface TemplateLabel {
  readonly key: string;
  /** The caption of its field. */
  readonly name: string;
  readonly value: string;
  /** Math when absent. */
  readonly mode?: LabelMode;
  readonly showWhen?: ShowWhen;
}

/** Evaluated in the order in which they are written; each sees the ones before it. */
export type NamedValues = { readonly [name: string]: Expression };

/** A number, the name of a value in scope, or an operator with its operands. */
export type Expression = number | string | readonly [TemplateOperator, ...Expression[]];

export type TemplateOperator =
  | "+"
  | "-"
  | "*"
  | "/"
  | "min"
  | "max"
  | "sin"
  | "cos"
  | "tan"
  | "sqrt"
  | "abs"
  | "exp"
  | "log"
  | "round"
  | "floor"
  | "atan2"
  | "<"
  | ">"
  | ">="
  | "=="
  | "if"
  | "aqueous-ph"
  // Its operand is the key of a label, not an expression.
  | "text-length";

export type TemplatePoint = readonly [x: Expression, y: Expression];
export type LabelAnchor = "start" | "middle" | "end";

export type TemplateNode =
  PathNode | LabelNode | TextNode | MathRowNode | SnapNode | RepeatNode | GroupNode;

/** The nodes that draw lines and may have a style. */
export type PathNode =
  PolylineNode | CircleNode | ArcNode | ArrowNode | CubicNode | SpringNode | SampleNode;

interface NodeBase {
  /** The node and its children are drawn where this isn't 0. */
  readonly when?: Expression;
}

interface PathNodeBase extends NodeBase {
  readonly style?: PathNodeStyle;
}

export interface PathNodeStyle {
  readonly fill?: boolean;
  /**
   * 1 is white and 0 is black on any page: what is lit must be brighter than its dark side. Without
   * it an area has the colour of the lines.
   */
  readonly brightness?: 0 | 1;
  readonly fillOpacity?: Expression;
  readonly dashed?: boolean;
  /** False draws no outline. */
  readonly stroke?: boolean;
}

export interface PolylineNode extends PathNodeBase {
  readonly type: "polyline";
  readonly points: readonly TemplatePoint[];
  /** A construction line, drawn dashed. */
  readonly auxiliary?: boolean;
}

export interface CircleNode extends PathNodeBase {
  readonly type: "circle";
  readonly center: TemplatePoint;
  readonly radius: Expression;
}

/** Angles are in degrees, from +x toward +y. */
export interface ArcNode extends PathNodeBase {
  readonly type: "arc";
  readonly center: TemplatePoint;
  readonly radius: Expression;
  readonly from: Expression;
  readonly to: Expression;
}

export interface ArrowNode extends PathNodeBase {
  readonly type: "arrow";
  readonly from: TemplatePoint;
  readonly to: TemplatePoint;
  /** A head at `from`, too. */
  readonly both?: boolean;
}

export interface CubicNode extends PathNodeBase {
  readonly type: "cubic";
  readonly segments: readonly TemplateCubic[];
}

interface TemplateCubic {
  readonly from: TemplatePoint;
  readonly cp: TemplatePoint;
  readonly cp2: TemplatePoint;
  readonly to: TemplatePoint;
}

export interface SpringNode extends PathNodeBase {
  readonly type: "spring";
  readonly from: TemplatePoint;
  readonly to: TemplatePoint;
  readonly radius?: Expression;
  readonly turns?: Expression;
}

/** A curve through evenly spaced values of its index, both ends included. */
export interface SampleNode extends PathNodeBase {
  readonly type: "sample";
  readonly index: string;
  readonly from: Expression;
  readonly to: Expression;
  readonly samples: number;
  readonly values?: NamedValues;
  readonly point: TemplatePoint;
  /** A y; the path then encloses the region between the curve and it. */
  readonly baseline?: Expression;
}

export interface LabelNode extends NodeBase {
  readonly type: "label";
  /** Of a declared label. */
  readonly key: string;
  readonly at: TemplatePoint;
  /** In pixels of a label set at 13 px; it grows with the label. */
  readonly offset?: TemplatePoint;
  readonly anchor?: LabelAnchor;
  /** Written on top of a body, so nothing moves it. */
  readonly inside?: boolean;
  readonly prefix?: string;
  readonly suffix?: Expression;
  /** Tells apart the places of a label that is drawn repeatedly. */
  readonly instance?: Expression;
}

/** A computed number, followed by `append`. */
export interface TextNode extends NodeBase {
  readonly type: "text";
  readonly value: Expression;
  readonly append?: string;
  readonly at: TemplatePoint;
  readonly offset?: TemplatePoint;
  readonly fontScale?: number;
  readonly anchor?: LabelAnchor;
}

export interface MathRowNode extends NodeBase {
  readonly type: "math-row";
  readonly parts: readonly MathPart[];
  readonly at: TemplatePoint;
  readonly offset?: TemplatePoint;
}

export type MathPart = NodeBase &
  (
    | { readonly type: "value"; readonly value: Expression; readonly append?: string }
    | { readonly type: "literal"; readonly text: string }
    | { readonly type: "label"; readonly key: string }
    | {
        readonly type: "fraction";
        readonly numerator: Expression;
        readonly denominator: Expression;
      }
  );

/** Points that the diagram snaps to; nothing is drawn. */
export interface SnapNode extends NodeBase {
  readonly type: "snap";
  readonly points: readonly TemplatePoint[];
}

/** Its children once for every index from `from` up to, but not including, `to`. */
export interface RepeatNode extends NodeBase {
  readonly type: "repeat";
  readonly index: string;
  readonly from: Expression;
  readonly to: Expression;
  readonly step?: number;
  readonly values?: NamedValues;
  readonly nodes: readonly TemplateNode[];
}

/** Its children scaled, turned by `rotation` radians and moved to `at`. */
export interface GroupNode extends NodeBase {
  readonly type: "group";
  readonly at: TemplatePoint;
  readonly rotation?: Expression;
  readonly scale?: Expression;
  readonly values?: NamedValues;
  readonly nodes: readonly TemplateNode[];
}

// What a document stores of a figure.

export interface ScientificFigureData extends Box {
  readonly rotation?: number;
  readonly skewX?: number;
  readonly flipX?: boolean;
  /** The template's key. */
  readonly figure: string;
  readonly parameters?: { readonly [key: string]: number };
  readonly labels?: { readonly [key: string]: string };
  /** Labels that were edited as rich text or math. */
  readonly labelModels?: { readonly [key: string]: EditorModel };
  /** By the label's identity (`figureLabelIdentity`). */
  readonly labelPlacements?: LabelPlacements;
  readonly showLabels?: boolean;
  /** Labels make room for lines and for one another. */
  readonly autoLabelLayout?: boolean;
  /** With "figure" the labels turn with the shape. */
  readonly labelOrientation?: "figure";
  readonly mathFontSize?: unknown;
  readonly textFontSize?: unknown;
  /** The single label size in pixels of older figures. */
  readonly fontSize?: number;
}

export type FigureShape = CompositeShapeEntity<ScientificFigureData>;

export type LabelPlacements = { readonly [identity: string]: LabelPlacement };
export type LeaderMode = "auto" | "none" | "straight" | "elbow";

/** Where a user put a label: its shift in the shape's own axes. */
export interface LabelPlacement extends Point {
  readonly leader: LeaderMode;
}

// What a recipe becomes for one figure.

export type FigureSegment = LineData | CubicBezierData;

export interface FigurePath {
  readonly lines: readonly FigureSegment[];
  readonly style?: Omit<PathNodeStyle, "brightness" | "fillOpacity"> & {
    readonly fillColor?: string;
    readonly fillOpacity?: number;
  };
  readonly auxiliary?: boolean;
}

/** A label as the recipe places it, in the recipe's coordinates. */
export interface RawFigureLabel {
  /** Of the template's label; absent for computed numbers and math rows. */
  readonly key?: string;
  /** Stands in for the key: the same whenever the same node is evaluated. */
  readonly generatedId?: string;
  readonly text: string;
  readonly mode: LabelMode;
  readonly anchor: LabelAnchor;
  readonly fontSize: number;
  readonly p: Point;
  /** In pixels of a label set at 13 px. */
  readonly offset: Point;
  readonly inside: boolean;
  readonly prefix?: string;
  readonly suffix?: number;
  readonly instance?: number;
  readonly mathParts?: readonly FigureMathPart[];
}

export type FigureMathPart = { readonly id: string } & (
  | { readonly type: "value" | "literal"; readonly text: string }
  | {
      readonly type: "label";
      readonly key: string;
      readonly text: string;
      readonly mode: LabelMode;
    }
  | { readonly type: "fraction"; readonly numerator: string; readonly denominator: string }
);

/** A figure in the recipe's coordinates; shared by the cache, so nobody changes it. */
export interface RawFigureGeometry {
  readonly paths: readonly FigurePath[];
  /** Around the paths. */
  readonly bounds: Box;
  readonly labels: readonly RawFigureLabel[];
  readonly points: readonly Point[];
  /** The template's labels that the evaluation came by, drawn or not. */
  readonly activeLabelKeys: readonly string[];
}

export interface FigureLabel extends RawFigureLabel {
  /** Where the label belongs on the drawing; `p` is where it is set. */
  readonly attachment: Point;
  readonly rotation: number;
  readonly autoShift: Point;
  /** The automatic shift and the user's; absent in a geometry without layout. */
  readonly layoutShift?: Point;
}

/** A figure in the diagram's pixels. */
export interface FigureGeometry {
  /** Of math labels. */
  readonly fontSize: number;
  readonly activeLabelKeys?: readonly string[];
  readonly paths: readonly FigurePath[];
  readonly labels: readonly FigureLabel[];
  readonly points: readonly Point[];
}
