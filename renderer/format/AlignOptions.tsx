/*
 * Draws one toggle button for each entry of a fixed table of alignments. The button matching the
 * line's current alignment is shown pressed, and a press goes to one of two triggers, chosen by
 * the kind of place the caret is in. Nothing is stored here: the pressed state changes only when
 * new line info comes in.
 */
import { ToolbarButton } from "../fields/ToolbarButton.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import type { LineAlign } from "../model/records/types.ts";
import { Icon, type IconName } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import type { LineSettingTriggers } from "./LineSettings.tsx";
import type { LineContextKind, LineInfo } from "./lineContext.ts";

interface AlignOptionsProps {
  readonly kind: LineContextKind;
  readonly lineInfo: LineInfo;
  readonly triggers: LineSettingTriggers;
}

const options: readonly {
  readonly align: LineAlign;
  readonly icon: IconName;
  readonly tooltip: string;
}[] = [
  { align: "left", icon: "align-left", tooltip: "align-left" },
  { align: "center", icon: "align-center", tooltip: "align-middle" },
  { align: "right", icon: "align-right", tooltip: "align-right" },
  { align: "justify", icon: "align-justify", tooltip: "align-justify" },
];

/**
 * Kinds whose lines take no alignment by default; lineInfo.allowAlign overrides this list.
 */
const unalignedKinds: readonly LineContextKind[] = ["none", "list-bullet", "restricted-text"];

export function AlignOptions({ kind, lineInfo, triggers }: AlignOptionsProps) {
  // For example, "list-bullet" with allowAlign true can be aligned, while without it all four
  // buttons are disabled.
  const canAlign = lineInfo.allowAlign || !unalignedKinds.includes(kind);
  // In a "latex-table" the alignment belongs to the selected cells, so the line trigger would be
  // the wrong receiver there.
  const change = kind === "latex-table" ? triggers.changeCellAlign : triggers.changeLineAlign;
  return (
    <align-options>
      {options.map(({ align, icon, tooltip }) => {
        // Only "justify" depends on the platform; the other three skip the check.
        const isSupported = align !== "justify" || appEnvironment.supportTextJustify();
        return (
          <ToolbarButton
            key={align}
            title={
              isSupported
                ? toolbarTooltips.getToolTipByKey(tooltip)
                : "Justification is only supported in Chrome"
            }
            selected={lineInfo.align === align}
            disabled={!canAlign || !isSupported}
            onPress={() => change(align)}
          >
            <Icon name={icon} />
          </ToolbarButton>
        );
      })}
    </align-options>
  );
}
