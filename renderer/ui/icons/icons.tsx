/*
 * Holds the line pictures for editing, layout and text commands and draws one of them by name as
 * an inline SVG. The table stores bare paths and circles, while the component adds the frame with
 * the view box, stroke and colour. A shape inherits these from the frame and may override them:
 * "bold" asks for a heavier line, the digits of "ordered-list" for a thinner one, and "arrange"
 * for a translucent fill. Nothing is kept between draws, so the picture depends on the props and
 * the surrounding text colour alone.
 */
import { classNames } from "../dom/classNames.ts";

// Drawn on a grid of 16 with one stroke width, in the colour of the text around them.
const shapes = {
  check: <path d="M3.5 8.5l3 3 6-7" />,
  add: <path d="M8 3.5v9M3.5 8h9" />,
  minus: <path d="M3 8h10" />,
  close: <path d="M4 4l8 8M12 4l-8 8" />,
  "caret-down": <path d="M4.5 6.5L8 10l3.5-3.5" />,
  "caret-right": <path d="M6.5 4.5L10 8l-3.5 3.5" />,
  "caret-left": <path d="M9.5 4.5L6 8l3.5 3.5" />,
  "double-down": <path d="M4.5 4L8 7.5 11.5 4M4.5 8.5L8 12l3.5-3.5" />,
  "double-up": <path d="M4.5 12L8 8.5l3.5 3.5M4.5 7.5L8 4l3.5 3.5" />,
  "arrow-right": <path d="M3 8h10M9 4l4 4-4 4" />,
  "arrow-left": <path d="M13 8H3M7 4L3 8l4 4" />,
  move: (
    <path d="M8 2.5v11M2.5 8h11M6.2 4.3L8 2.5l1.8 1.8M6.2 11.7L8 13.5l1.8-1.8M4.3 6.2L2.5 8l1.8 1.8M11.7 6.2L13.5 8l-1.8 1.8" />
  ),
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
  eraser: <path d="M6 13L2.8 9.8 9.5 3.1l3.8 3.8L7.2 13H6zM6 6.6l3.8 3.8M6 13h7.5" />,
  undo: <path d="M5.5 3L2.5 6l3 3M2.5 6h7a3.5 3.5 0 0 1 0 7H6" />,
  redo: <path d="M10.5 3l3 3-3 3M13.5 6h-7a3.5 3.5 0 0 0 0 7H10" />,
  refresh: <path d="M13 8a5 5 0 1 1-1.6-3.7M13 2.5v3h-3" />,
  bold: (
    <path
      d="M4.7 3h3.8a2.4 2.4 0 0 1 0 4.8H4.7zM4.7 7.8h4.4a2.6 2.6 0 0 1 0 5.2H4.7z"
      strokeWidth="1.9"
    />
  ),
  italic: <path d="M7 3h5M4 13h5M9.6 3L6.4 13" />,
  underline: <path d="M4.5 2.5v4.3a3.5 3.5 0 0 0 7 0V2.5M4 13.5h8" />,
  "strike-through": (
    <path d="M11.4 4.9C11 3.6 9.7 3 8 3 6 3 4.7 3.9 4.7 5.3c0 .6.2 1.1.6 1.5M2.5 8h11M4.5 11c.3 1.3 1.7 2 3.5 2 2 0 3.4-.9 3.4-2.4 0-.4-.1-.7-.3-1" />
  ),
  "text-color": <path d="M4.3 10L8 2l3.7 8M5.7 7.2h4.6" />,
  "text-background": <path d="M9.7 2.2l3.6 3.6-4.6 4.1H6.2L5 8.7V7.1zM6 9.4l-1.7 1.2H3" />,
  link: (
    <path d="M6.6 9.4l2.8-2.8M7.3 4.8l1.5-1.5a2.75 2.75 0 0 1 3.9 3.9l-1.5 1.5M8.7 11.2l-1.5 1.5a2.75 2.75 0 0 1-3.9-3.9l1.5-1.5" />
  ),
  "copy-style": <path d="M3 2.5h8v3.3H3zM11 4.2h2.3v3.3H7v2M5.8 9.5h2.4v4H5.8z" />,
  "remove-style": <path d="M3 3h8M7 3l-1.7 9M9.5 9.5l3.8 3.8M13.3 9.5l-3.8 3.8" />,
  note: <path d="M2.7 2.5h10.6v7.7L9.6 13.9H2.7zM9.6 13.6v-3.4h3.5M5.3 5.6h5.4M5.3 8.1H8" />,
  arrange: (
    <>
      <path d="M2.5 2.5h7.5v7.5H2.5z" fill="currentColor" fillOpacity="0.3" />
      <path d="M10 6h3.5v7.5H6V10" />
    </>
  ),
  "suggestion-box": <path d="M2.5 3h11v4h-11zM4.5 5h3M4.5 9.5h7M4.5 11.5h7M4.5 13.5h7" />,
  "align-left": <path d="M2.5 3.5h11M2.5 6.5h7M2.5 9.5h11M2.5 12.5h7" />,
  "align-center": <path d="M2.5 3.5h11M4.5 6.5h7M2.5 9.5h11M4.5 12.5h7" />,
  "align-right": <path d="M2.5 3.5h11M6.5 6.5h7M2.5 9.5h11M6.5 12.5h7" />,
  "align-justify": <path d="M2.5 3.5h11M2.5 6.5h11M2.5 9.5h11M2.5 12.5h11" />,
  indent: <path d="M2.5 3.5h11M7.5 6.5h6M7.5 9.5h6M2.5 12.5h11M2.5 6.2L4.8 8 2.5 9.8" />,
  outdent: <path d="M2.5 3.5h11M7.5 6.5h6M7.5 9.5h6M2.5 12.5h11M4.8 6.2L2.5 8l2.3 1.8" />,
  "ordered-list": (
    <>
      <path d="M7 4h6.5M7 8h6.5M7 12h6.5" />
      <path
        d="M2.6 2.7l1-.6v3.4M2.4 7c.5-.8 2-.6 1.8.5-.1.6-1.1 1.1-1.8 1.8h2M2.5 10.9h1.8l-1 1.2c1.4.1 1.2 1.8 0 1.8-.4 0-.7-.1-.9-.4"
        strokeWidth="1"
      />
    </>
  ),
  "unordered-list": (
    <>
      <path d="M7 4h6.5M7 8h6.5M7 12h6.5" />
      <path d="M3.4 4v.01M3.4 8v.01M3.4 12v.01" strokeWidth="2.6" />
    </>
  ),
  "left-to-right": (
    <path d="M8.5 9V2.5M11 9V2.5M12.5 2.5H7a2 2 0 0 0 0 4h1.5M3 12.5h10M11 10.7l2 1.8-2 1.8" />
  ),
  "right-to-left": (
    <path d="M8.5 9V2.5M11 9V2.5M12.5 2.5H7a2 2 0 0 0 0 4h1.5M13 12.5H3M5 10.7l-2 1.8 2 1.8" />
  ),
  "align-top": <path d="M3 3h10M8 13V6M5.5 8.3L8 5.8l2.5 2.5" />,
  "align-middle": <path d="M3 8h10M8 1.5v4M6.4 4L8 5.6 9.6 4M8 14.5v-4M6.4 12L8 10.4 9.6 12" />,
  "align-bottom": <path d="M3 13h10M8 3v7M5.5 7.7L8 10.2l2.5-2.5" />,
  table: <path d="M2.5 3h11v10h-11zM2.5 6.3h11M2.5 9.6h11M6.2 6.3V13M9.8 6.3V13" />,
  lock: <path d="M4 7.5h8v6H4zM5.5 7.5V5.5a2.5 2.5 0 0 1 5 0v2" />,
  unlock: <path d="M4 7.5h8v6H4zM5.5 7.5V5a2.5 2.5 0 0 1 4.8-1" />,
  image: <path d="M2.5 3.5h11v9h-11zM2.5 11l3-3 2.5 2.5 2-2 3.5 3M10.5 6v.01" />,
  "corner-radius": <path d="M3 13V8a5 5 0 0 1 5-5h5" />,
  settings: (
    <>
      <path d="M2.5 5H7M11 5h2.5M2.5 11H5M9 11h4.5" />
      <circle cx="9" cy="5" r="2" />
      <circle cx="7" cy="11" r="2" />
    </>
  ),
};

/**
 * Derived from the keys of the table, so the list of names cannot drift from the shapes. Renaming
 * a key is a change for the callers too: the type checker then rejects the old name wherever it is
 * written out, while a name built at run time and cast would find no shape and leave an empty
 * frame.
 */
export type IconName = keyof typeof shapes;

interface IconProps {
  /**
   * Must be a key of the table; the lookup has no fallback picture.
   */
  name: IconName;
  /** In pixels or as a CSS length. */
  size?: number | string;
  /**
   * Joined to "ui-icon" rather than replacing it, so rules written for that class keep applying to
   * an icon that has a class of its own.
   */
  className?: string;
}

/** A picture only: the control around it carries the name. */
export function Icon({ name, size = 16, className }: IconProps) {
  // One value sets both width and height, which keeps the picture square. Since the view box is
  // fixed at 16 units, the strokes scale along: size 24 gives lines of 1.4 × 24 / 16 = 2.1 pixels.
  // A text such as "1em" makes the icon follow the font size instead. The round line caps are more
  // than decoration: the dots in "info", "warning" and the bullets are strokes only 0.01 long, and
  // they show as dots because the caps extend them to the width of the line. With butt caps they
  // would all but vanish.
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
    >
      {shapes[name]}
    </svg>
  );
}
