import type { ReactNode } from "react";

/** The sign of a setting, from a path of 18 × 16 pixels. */
export const PanelIcon = ({ d }: { readonly d: string }): ReactNode => (
  <svg
    width={18}
    height={16}
    viewBox="0 0 18 16"
    fill="none"
    stroke="currentColor"
    aria-hidden="true"
  >
    <path d={d} />
  </svg>
);
