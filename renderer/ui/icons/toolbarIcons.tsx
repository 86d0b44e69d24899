/*
 * Builds a table of functions that each return a diagram command's picture as an SVG of 20 pixels.
 * The pictures are made once from path constants and three small helpers, and each call wraps one
 * in a new frame with the given style.
 */
import type { CSSProperties, ReactNode } from "react";

const square = "M3.5 3.5h9v9h-9z";
const lowerSquare = "M7.5 7.5h9v9h-9z";
/**
 * The area shared by the two squares: one spans 3.5 to 12.5 on both axes, the other 7.5 to 16.5,
 * so they meet from 7.5 to 12.5. The two rests below are each square without this area, so moving
 * a square means changing all three.
 */
const overlap = "M7.5 7.5h5v5h-5z";
const upperRest = "M3.5 3.5h9v4h-5v5h-4z";
const lowerRest = "M12.5 7.5h4v9h-9v-4h5z";

/**
 * Sets only the opacity; the fill colour comes from the frame.
 */
const filled = (path: string) => <path d={path} fillOpacity="0.3" />;
const outlined = (path: string) => <path d={path} fill="none" />;
const faint = (path: string) => <path d={path} fill="none" strokeOpacity="0.35" />;

const pictures = {
  union: filled("M3.5 3.5h9v4h4v9h-9v-4h-4z"),
  intersection: (
    <>
      {faint(square)}
      {faint(lowerSquare)}
      {filled(overlap)}
    </>
  ),
  subtraction: (
    <>
      {faint(lowerSquare)}
      {filled(upperRest)}
    </>
  ),
  exclusion: (
    <>
      {filled(upperRest)}
      {filled(lowerRest)}
    </>
  ),
  division: (
    <>
      {filled("M2.5 2.5h9v4h-5v5h-4z")}
      {filled("M8.5 8.5h3v3h-3z")}
      {filled("M13.5 8.5h4v9h-9v-4h5z")}
    </>
  ),
  group: (
    <>
      <path d="M2.5 2.5h15v15h-15z" fill="none" strokeDasharray="2 1.75" />
      {filled("M5.5 5.5h5v5h-5z")}
      {filled("M9.5 9.5h5v5h-5z")}
    </>
  ),
  ungroup: (
    <>
      {filled("M2.5 2.5h6v6h-6z")}
      {filled("M11.5 11.5h6v6h-6z")}
      {outlined("M11.5 5.5h3v3M8.5 14.5h-3v-3")}
    </>
  ),
  boxShadow: (
    <>
      {outlined("M3.5 3.5h10v10h-10z")}
      <path d="M13.5 6.5h3v10h-10v-3h7z" fillOpacity="0.5" stroke="none" />
    </>
  ),
} satisfies Record<string, ReactNode>;

/**
 * Without a style the picture takes the colour of the surrounding text.
 */
type ToolbarIcon = (style?: CSSProperties) => ReactNode;

/** The pictures of the diagram's commands, in the colours of the style or of the text around them. */
export const toolbarIcons = Object.fromEntries(
  Object.entries(pictures).map(([name, picture]): [string, ToolbarIcon] => [
    name,
    (style) => (
      <svg
        width="20"
        height="20"
        viewBox="0 0 20 20"
        fill="currentColor"
        stroke="currentColor"
        aria-hidden="true"
        style={style}
      >
        {picture}
      </svg>
    ),
  ]),
) as Record<keyof typeof pictures, ToolbarIcon>;
