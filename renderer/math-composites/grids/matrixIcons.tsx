// The pictures of grids in palette and suggestion lists.
import type { ReactElement } from "react";
import { classNames } from "../../ui/dom/classNames.ts";
import { SmallSquare } from "../paletteSquares.tsx";
import { findBracketPair } from "./matrixBrackets.ts";
import "./matrices.css";

/**
 * The signs are optional, and without them only the squares are drawn.
 */
interface GridIconProps {
  readonly open?: string;
  readonly close?: string;
  readonly columns?: number;
  readonly smaller?: boolean;
}

/** Two rows of cells between the signs of the brackets. */
export function GridIcon({ close, columns = 2, open, smaller }: GridIconProps): ReactElement {
  // The number of rows is fixed at two, so three columns give six squares, which the column
  // template breaks into lines.
  const cells = Array.from({ length: 2 * columns }, (_, index) => index);
  return (
    <span className={classNames("grid-icon", smaller && "smaller")}>
      {open}
      <span className="squares" style={{ gridTemplateColumns: `repeat(${columns}, auto)` }}>
        {cells.map((cell) => (
          <SmallSquare key={cell} className="square" />
        ))}
      </span>
      {close}
    </span>
  );
}

export function MatrixBracketIcon({
  bracketType = "(",
  smaller = false,
}: {
  readonly bracketType?: string;
  readonly smaller?: boolean;
}): ReactElement {
  // The first and last characters are taken, which passes over the blank in the middle of "| |". A
  // sign that belongs to no pair gives empty strings and so a picture without brackets.
  const pair = findBracketPair(bracketType)?.pair ?? "";
  return <GridIcon open={pair.at(0) ?? ""} close={pair.at(-1) ?? ""} smaller={smaller} />;
}

/**
 * One element can stand in several places of the icons below, as React elements are never changed
 * once made.
 */
const bar = <span className="bar" />;

/** Two equations under each other, with their relation signs in one column. */
export const alignIcon = (
  <span className="equations-icon">
    <span>
      {bar}={bar}
    </span>
    <span>
      {bar}={bar}
    </span>
  </span>
);

const threeBars = (
  <span className="equations-icon">
    {bar}
    {bar}
    {bar}
  </span>
);

export const gatherIcon = (
  <span className="equations-icons">
    {threeBars}
    {threeBars}
  </span>
);

/**
 * The widths also serve as keys, so they have to differ from each other.
 */
export const gatheredIcon = (
  <span className="equations-icon">
    {[14, 10, 6].map((width) => (
      <span key={width} className="bar" style={{ width }} />
    ))}
  </span>
);

export const multilineIcon = (
  <span className="multiline-icon">
    <span />
    <span />
  </span>
);
