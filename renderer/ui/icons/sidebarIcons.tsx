/*
 * Draws the pictures of the sidebar by name as inline SVGs. Outlines used by the file and folder
 * pictures are kept as path constants, the table combines them with details, and the component
 * adds the frame with its stroke and colour. Shapes that need a solid look, such as the dots of
 * "more", override the frame's settings.
 */
import type { ReactNode } from "react";

// Drawn like the shared icons: on a grid of 16, in the colour of the text around them.
const sheet = "M4 1.8h5.2L12.5 5v9.2H4z";
const folder = "M1.8 3.5h4.4l1.6 1.8h6.4v7.7H1.8z";

/**
 * The closing "satisfies" checks that each entry can be drawn yet keeps the exact keys, which the
 * name property below is built from. A plain Record annotation would widen the names to any
 * string.
 */
const shapes = {
  document: (
    <>
      <path d={sheet} fill="currentColor" fillOpacity="0.28" />
      <path d="M9 2v3.2h3.3" />
    </>
  ),
  documentOutlined: (
    <>
      <path d={sheet} />
      <path d="M9 2v3.2h3.3M6 8h4.5M6 10.8h4.5" />
    </>
  ),
  directory: <path d={folder} fill="currentColor" fillOpacity="0.28" />,
  newDocument: (
    <>
      <path d="M12.5 8V5L9.2 1.8H4v12.4h4" />
      <path d="M9 2v3.2h3.3M12 10v5M9.5 12.5h5" />
    </>
  ),
  newDirectory: <path d="M14.2 8.5V5.3H7.8L6.2 3.5H1.8V13h6.4M12 10v5M9.5 12.5h5" />,
  more: (
    <g fill="currentColor" stroke="none">
      <circle cx="3.5" cy="8" r="1.3" />
      <circle cx="8" cy="8" r="1.3" />
      <circle cx="12.5" cy="8" r="1.3" />
    </g>
  ),
  moreVertical: (
    <g fill="currentColor" stroke="none">
      <circle cx="8" cy="3.5" r="1.3" />
      <circle cx="8" cy="8" r="1.3" />
      <circle cx="8" cy="12.5" r="1.3" />
    </g>
  ),
  search: (
    <>
      <circle cx="7" cy="7" r="4.2" />
      <path d="M10.2 10.2l3.6 3.6" />
    </>
  ),
  doubleLeft: <path d="M8 4L4 8l4 4M12.5 4l-4 4 4 4" />,
  doubleRight: <path d="M3.5 4l4 4-4 4M8 4l4 4-4 4" />,
  doubleDown: <path d="M4 3.5l4 4 4-4M4 8l4 4 4-4" />,
  doubleUp: <path d="M4 8l4-4 4 4M4 12.5l4-4 4 4" />,
  letterA: <path d="M3.5 13L8 2.8 12.5 13M5.2 9.5h5.6" />,
  history: <path d="M2.2 3v3h3M2.5 6A6 6 0 1 1 2 8.6M8 4.8V8l2.4 1.6" />,
  share: <path d="M9.5 3.5L14 7.2l-4.5 3.7V8.7C6 8.7 3.6 9.8 2 12.5 2.4 8.6 5 5.8 9.5 5.6z" />,
  copies: <path d="M5.5 5.5h8v8.7h-8zM10.5 5.2V1.8h-8v8.7h2.8" />,
  trash: <path d="M2.8 4.3h10.4M6 4V2h4v2M4.2 4.5l.6 9.7h6.4l.6-9.7M6.7 7v4.5M9.3 7v4.5" />,
  refresh: (
    <path d="M13.5 2.5v3.7H9.8M2.5 13.5V9.8h3.7M13 6A5.5 5.5 0 0 0 3 5.5M3 10a5.5 5.5 0 0 0 10 .5" />
  ),
  person: (
    <path d="M3 14c0-3 2-4.7 5-4.7s5 1.7 5 4.7M8 7.3a2.7 2.7 0 1 0 0-5.4 2.7 2.7 0 0 0 0 5.4z" />
  ),
  graduation: (
    <path d="M1.5 6.2L8 3l6.5 3.2L8 9.4zM4.3 7.8v3.4c2 1.7 5.4 1.7 7.4 0V7.8M14.5 6.2v4.5" />
  ),
} satisfies Record<string, ReactNode>;

interface SidebarIconProps {
  name: keyof typeof shapes;
  /**
   * In pixels, and used for the height as well. The default of 14 shrinks the grid of 16 to 7/8,
   * so a stroke of 1.3 units comes out about 1.14 pixels wide.
   */
  width?: number;
}

/** A picture only: the control around it carries the name. */
export function SidebarIcon({ name, width = 14 }: SidebarIconProps) {
  // The frame has no fill, so closed outlines stay hollow unless a shape asks for a fill itself,
  // as "document" and "directory" do with a faint one.
  return (
    <svg
      className="sidebar-icon"
      width={width}
      height={width}
      viewBox="0 0 16 16"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.3"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {shapes[name]}
    </svg>
  );
}
