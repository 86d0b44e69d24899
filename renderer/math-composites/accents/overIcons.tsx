// The pictures of accents and the like in palette and suggestion lists: a square with the sign.
import type { ReactElement } from "react";
import { BigSquare } from "../paletteSquares.tsx";
import "./overIcons.css";

interface OverIconProps {
  readonly symbol: string;
  /** Of the sign's row, in pixels. */
  readonly height?: number | undefined;
}

export function OverIcon({ height = 8, symbol }: OverIconProps): ReactElement {
  return (
    <span className="over-icon">
      {/* Full stops would stand on the square */}
      <span style={{ height }}>{symbol.replaceAll(".", "·")}</span>
      <BigSquare />
    </span>
  );
}

export function OverlineIcon(): ReactElement {
  return (
    <span className="over-icon">
      <span className="rule" />
      <BigSquare />
    </span>
  );
}

const underPaths = {
  arc: "M1 1Q6 6 11 1",
  brace: "M1 0.5Q1 2.5 3 2.5H4.5Q6 2.5 6 4.5Q6 2.5 7.5 2.5H9Q11 2.5 11 0.5",
  line: "M1 1H11",
  "double-line": "M1 1H11M1 4H11",
};

/** A sign under the square. Fonts put theirs far below the line, so it is drawn. */
export function UnderSign({ shape }: { readonly shape: keyof typeof underPaths }): ReactElement {
  return (
    <svg width="12" height="5" fill="none" stroke="currentColor" aria-hidden="true">
      <path d={underPaths[shape]} />
    </svg>
  );
}

export function UnderIcon(props: Parameters<typeof UnderSign>[0]): ReactElement {
  return (
    <span className="over-icon">
      <BigSquare />
      <UnderSign {...props} />
    </span>
  );
}
