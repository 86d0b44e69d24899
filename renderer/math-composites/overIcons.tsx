// The pictures of accents and the like in palette and suggestion lists: a square with the sign.
import type { ReactElement } from "react";
import { BigSquare } from "./paletteSquares.tsx";
import "./overIcons.css";

interface OverIconProps {
  readonly symbol: string;
  /** Of the sign's row, in pixels. */
  readonly height?: number | undefined;
}

export function OverIcon({ height = 8, symbol }: OverIconProps): ReactElement {
  return (
    <span className="over-icon">
      <span style={{ height }}>{symbol}</span>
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

interface UnderIconProps {
  readonly symbol: string;
  readonly isDouble?: boolean;
}

export function UnderIcon({ isDouble, symbol }: UnderIconProps): ReactElement {
  return (
    <span className="over-icon">
      <BigSquare />
      {symbol === "_" ? <span className="rule" /> : <span className="under">{symbol}</span>}
      {isDouble && <span className="rule" />}
    </span>
  );
}
