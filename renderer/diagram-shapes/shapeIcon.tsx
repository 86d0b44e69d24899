import type { ReactNode } from "react";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import type { ShapeIcon } from "../diagram/types.ts";

/** The picture of a type in palettes, which find it by its key. */
export const drawIcon = (key: string, picture: ReactNode, caption = ""): ShapeIcon => ({
  caption,
  component: (
    <svg
      key={key}
      width={23}
      height={20}
      viewBox="0 0 23 20"
      style={entityStyles.getIconSvgStyle()}
      aria-hidden="true"
    >
      {picture}
    </svg>
  ),
});
