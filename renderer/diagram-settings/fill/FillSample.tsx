/*
 * Renders a small decorative box painted with any fill value. The style and any definitions it
 * refers to come from `entityStyles`, and both are placed in the same SVG.
 */
import { type ReactNode, useId } from "react";
import { entityStyles } from "../../diagram/entities/entityStyles.tsx";
import type { FillValue } from "../../diagram/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "./fills.css";

interface FillSampleProps {
  readonly fill: FillValue | undefined;
  readonly width: number;
  readonly height: number;
}

/** A box as a shape with this fill looks. A chequered ground shows through colours, paper through
 * patterns. */
export function FillSample({ fill, height, width }: FillSampleProps): ReactNode {
  // Each sample gets an id of its own, since many stand on one page and shared ids would let one
  // sample pick up the definitions of another.
  const id = `fill-${useId()}`;
  const { defs, style } = entityStyles.getReactStyleInfo(
    { fillColor: fill },
    ["fillColor"],
    undefined,
    id,
  );
  return (
    <svg
      className={classNames("fill-sample", !entityStyles.isPattern(fill) && "chequered")}
      width={width}
      height={height}
      aria-hidden="true"
    >
      {defs}
      <rect width="100%" height="100%" style={style} />
    </svg>
  );
}
