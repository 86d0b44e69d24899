/*
 * Draws the header's save button, whose label, progress mark and disabled state all follow from
 * four props. A readonly or collaborating document takes precedence over any save status, so it
 * never shows as busy and can't be saved by this button.
 */
import { Button } from "../../ui/controls/Button.tsx";
import { toolbarTooltips } from "../../ui/menus/toolbarTooltips.ts";
import type { SaveStatus } from "../../workspace/types.ts";

interface SaveButtonProps {
  readonly isReadonly: boolean;
  readonly isCollaborating: boolean;
  /** A request to save is on its way, whatever was edited since. */
  readonly isSaving: boolean;
  readonly saveStatus: SaveStatus;
  readonly onClick: () => void;
}

/** Saves, and says at the same time whether there is something to save. */
export function SaveButton(props: SaveButtonProps) {
  const { isReadonly, isCollaborating, isSaving, saveStatus, onClick } = props;
  const isBusy = !isReadonly && !isCollaborating && (isSaving || saveStatus === "saving");
  // Only "unsave" enables the button. If the user edits during a request, isSaving is true and the
  // status may be "unsave": the button then stays disabled and reads "Saving".
  const isDisabled = isReadonly || isCollaborating || isBusy || saveStatus !== "unsave";
  return (
    <Button
      variant="header"
      className="save-button"
      aria-live="polite"
      title={toolbarTooltips.getToolTipByKey("save")}
      disabled={isDisabled}
      aria-busy={isBusy || undefined}
      onClick={onClick}
    >
      {isBusy && <span className="save-progress" />}
      {getLabel(props, isBusy)}
    </Button>
  );
}

function getLabel({ isReadonly, isCollaborating, saveStatus }: SaveButtonProps, isBusy: boolean) {
  // The order matters: readonly wins over collaborating, and both over the save status.
  if (isReadonly) return isCollaborating ? "InSync|Read" : "Readonly";
  if (isCollaborating) return "InSync";
  if (isBusy) return "Saving";
  return saveStatus === "saved" ? "Saved" : "Save";
}
