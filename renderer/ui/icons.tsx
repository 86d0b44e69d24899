/*
 * Draws one of a fixed set of line pictures as an inline SVG. The table holds only the inner
 * shapes, and the component looks one up by name and wraps it in a frame that supplies size,
 * stroke and colour. Shapes inherit those settings unless they set their own, as the filled square
 * of "arrange" does.
 */
import type { CSSProperties } from "react";
import { classNames } from "./classNames.ts";

// Drawn on a grid of 16 with one stroke width, in the colour of the text around them.
const shapes = {
  check: <path d="M3.5 8.5l3 3 6-7" />,
  add: <path d="M8 3.5v9M3.5 8h9" />,
  close: <path d="M4 4l8 8M12 4l-8 8" />,
  "caret-down": <path d="M4.5 6.5L8 10l3.5-3.5" />,
  "caret-right": <path d="M6.5 4.5L10 8l-3.5 3.5" />,
  "caret-left": <path d="M9.5 4.5L6 8l3.5 3.5" />,
  "double-down": <path d="M4.5 4L8 7.5 11.5 4M4.5 8.5L8 12l3.5-3.5" />,
  edit: <path d="M3 13l.7-3L10.5 3.2l2.3 2.3L6 12.3zM9 4.7L11.3 7" />,
  "full-view": <path d="M3 6V3h3M10 3h3v3M13 10v3h-3M6 13H3v-3" />,
  "exit-full-view": <path d="M6 3v3H3M13 6h-3V3M10 13v-3h3M3 10h3v3" />,
  info: (
    <>
      <circle cx="8" cy="8" r="6" />
      <path d="M8 7.5V11M8 5v.01" />
    </>
  ),
  warning: <path d="M8 2.5L14 13H2zM8 6.5v3M8 11.2v.01" />,
  error: (
    <>
      <circle cx="8" cy="8" r="6" />
      <path d="M8 5v3.5M8 11v.01" />
    </>
  ),
  remove: (
    <>
      <circle cx="8" cy="8" r="6" />
      <path d="M6 6l4 4M10 6l-4 4" />
    </>
  ),
  copy: <path d="M5.5 5.5h8v8h-8zM10.5 5.5v-3h-8v8h3" />,
  cut: (
    <>
      <circle cx="4.5" cy="12" r="1.8" />
      <circle cx="11.5" cy="12" r="1.8" />
      <path d="M5.5 10.5L11 2.5M10.5 10.5L5 2.5" />
    </>
  ),
  delete: <path d="M3 4.5h10M6 4.5v-2h4v2M4.5 4.5l.5 9h6l.5-9M7 7v4M9 7v4" />,
  undo: <path d="M5.5 3L2.5 6l3 3M2.5 6h7a3.5 3.5 0 0 1 0 7H6" />,
  redo: <path d="M10.5 3l3 3-3 3M13.5 6h-7a3.5 3.5 0 0 0 0 7H10" />,
  arrange: (
    <>
      <path d="M2.5 2.5h7.5v7.5H2.5z" fill="currentColor" fillOpacity="0.3" />
      <path d="M10 6h3.5v7.5H6V10" />
    </>
  ),
  "suggestion-box": <path d="M2.5 3h11v4h-11zM4.5 5h3M4.5 9.5h7M4.5 11.5h7M4.5 13.5h7" />,
  settings: (
    <>
      <path d="M2.5 5H7M11 5h2.5M2.5 11H5M9 11h4.5" />
      <circle cx="9" cy="5" r="2" />
      <circle cx="7" cy="11" r="2" />
    </>
  ),
};

/**
 * The names come from the keys of the table, so a new shape can be used at once, and the type
 * checker reports each use of a name that was taken out.
 */
type IconName = keyof typeof shapes;

interface IconProps {
  name: IconName;
  /** In pixels or as a CSS length. */
  size?: number | string;
  className?: string;
  style?: CSSProperties;
}

/** A picture only: the control around it carries the name. */
export function Icon({ name, size = 16, className, style }: IconProps) {
  // The view box stays at 16 units whatever the size, so the stroke grows with the picture: at
  // size 16 a line is 1.4 pixels wide, at size 32 it is 2.8. Setting the text colour on the
  // element or on a parent recolours the strokes, because they use currentColor.
  return (
    <svg
      className={classNames("ui-icon", className)}
      width={size}
      height={size}
      viewBox="0 0 16 16"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.4"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      style={style}
    >
      {shapes[name]}
    </svg>
  );
}
