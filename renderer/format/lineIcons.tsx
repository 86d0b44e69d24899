/*
 * Draws the small pictures for alignment, indenting, lists, text direction and tables as inline
 * SVG. The table of shapes holds the paths, and the component puts the chosen one into a shared
 * frame that sets size and stroke.
 */
import type { ReactNode } from "react";

// Like the shared icons: a grid of 16, one stroke width, the colour of the text around them.
const shapes = {
  left: <path d="M2.5 3.5h11M2.5 6.5h7M2.5 9.5h11M2.5 12.5h7" />,
  center: <path d="M2.5 3.5h11M4.5 6.5h7M2.5 9.5h11M4.5 12.5h7" />,
  right: <path d="M2.5 3.5h11M6.5 6.5h7M2.5 9.5h11M6.5 12.5h7" />,
  justify: <path d="M2.5 3.5h11M2.5 6.5h11M2.5 9.5h11M2.5 12.5h11" />,
  indent: <path d="M2.5 3.5h11M7.5 6.5h6M7.5 9.5h6M2.5 12.5h11M2.5 6.2L4.8 8 2.5 9.8" />,
  outdent: <path d="M2.5 3.5h11M7.5 6.5h6M7.5 9.5h6M2.5 12.5h11M4.8 6.2L2.5 8l2.3 1.8" />,
  order: (
    <>
      <path d="M7 4h6.5M7 8h6.5M7 12h6.5" />
      <path
        d="M2.6 2.7l1-.6v3.4M2.4 7c.5-.8 2-.6 1.8.5-.1.6-1.1 1.1-1.8 1.8h2M2.5 10.9h1.8l-1 1.2c1.4.1 1.2 1.8 0 1.8-.4 0-.7-.1-.9-.4"
        strokeWidth="1"
      />
    </>
  ),
  unorder: (
    <>
      <path d="M7 4h6.5M7 8h6.5M7 12h6.5" />
      <path d="M3.4 4v.01M3.4 8v.01M3.4 12v.01" strokeWidth="2.6" />
    </>
  ),
  ltr: <path d="M8.5 9V2.5M11 9V2.5M12.5 2.5H7a2 2 0 0 0 0 4h1.5M3 12.5h10M11 10.7l2 1.8-2 1.8" />,
  rtl: <path d="M8.5 9V2.5M11 9V2.5M12.5 2.5H7a2 2 0 0 0 0 4h1.5M13 12.5H3M5 10.7l-2 1.8 2 1.8" />,
  table: <path d="M2.5 3h11v10h-11zM2.5 6.3h11M2.5 9.6h11M6.2 6.3V13M9.8 6.3V13" />,
} satisfies Record<string, ReactNode>;

/**
 * The names come from the keys of `shapes`, so a new entry can be used at once and an unknown name
 * fails the type check.
 */
export function LineIcon({ name }: { readonly name: keyof typeof shapes }) {
  // The round caps matter: the dots of `unorder` are strokes 0.01 long that the caps widen to 2.6.
  // The picture is hidden from screen readers, so the control around it needs its own label.
  return (
    <svg
      width="16"
      height="16"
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
