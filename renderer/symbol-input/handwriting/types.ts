/** A point of a drawing: CSS pixels from the canvas's top left corner, milliseconds since 1970. */
export interface StrokePoint {
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

/** What the pen drew from going down until it was lifted. */
export type Stroke = readonly StrokePoint[];

/** A whole drawing, in the order in which it was drawn. */
export type HandwritingStrokes = readonly Stroke[];
