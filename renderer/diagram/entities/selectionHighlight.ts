/*
 * Computes the stroke that marks entities selected as part of a group or by a remote user, and
 * tells whether an entity is selected in any way.
 */
import type { CSSProperties } from "react";
import type { EntityStyle, SelectionFlags } from "../types.ts";

const groupColor = "#b3d6b3";

/** The halo of selected entities. A single selection shows its handles instead. */
export const selectionHighlight = {
  getSelectionStyle(
    flags: SelectionFlags,
    entity: number | { readonly style?: EntityStyle | undefined },
  ): CSSProperties | undefined {
    if (!flags.isGroupSelected && !flags.isRemoteSelected) return undefined;
    const thickness = typeof entity === "number" ? entity : entity.style?.thickness;
    // The halo is 5 wider than the line: a thickness of 3 gives 8, and 0 or none counts as 1 and
    // gives 6.
    const strokeWidth = (thickness || 1) + 5;
    // A group selection wins when both flags are set.
    return flags.isGroupSelected
      ? { stroke: groupColor, strokeOpacity: 0.5, strokeWidth }
      : { stroke: flags.remoteSelectedColor ?? groupColor, strokeOpacity: 0.3, strokeWidth };
  },

  isAnySelection: ({ isSelected, isGroupSelected, isRemoteSelected }: SelectionFlags): boolean =>
    !!(isSelected || isGroupSelected || isRemoteSelected),
};
