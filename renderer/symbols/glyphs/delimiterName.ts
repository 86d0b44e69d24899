// One name for each side of each delimiter shape.
type DelimiterShape =
  | "parenthesis"
  | "bracket"
  | "brace"
  | "angle"
  | "vert"
  | "Vert"
  | "floor"
  | "ceil"
  | "slash"
  | "uparrow"
  | "downarrow"
  | "updownarrow"
  | "Uparrow"
  | "Downarrow"
  | "Updownarrow";

export type DelimiterName = `${"open" | "close"}-${DelimiterShape}`;
