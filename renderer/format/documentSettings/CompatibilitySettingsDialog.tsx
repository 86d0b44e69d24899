/*
 * Edits the compatibility settings in a local copy, at present one check box for the table-based
 * \align. The copy goes to onClose when the dialog closes; until then the owner's settings stay as
 * they are.
 */
import { useState } from "react";
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { SettingsChecksDialog } from "./SettingsChecksDialog.tsx";

type CompatibilitySettings = MergedPageSettings["compatibility"];

interface CompatibilitySettingsDialogProps {
  readonly settings: CompatibilitySettings;
  readonly onClose: (settings: CompatibilitySettings) => void;
}

/** Keeps documents of older versions as they looked there. */
export function CompatibilitySettingsDialog(props: CompatibilitySettingsDialogProps) {
  // Taken from the prop on mounting only. Each change spreads the old settings first, so fields
  // without a check box are kept.
  const [settings, setSettings] = useState(props.settings);
  return (
    <SettingsChecksDialog title="Compatibility settings" onClose={() => props.onClose(settings)}>
      <CheckBox
        name="Use old \align rendering (table-based)"
        checked={settings.useOldAlignBehavior}
        onValueChanged={(useOldAlignBehavior) => setSettings({ ...settings, useOldAlignBehavior })}
      />
    </SettingsChecksDialog>
  );
}
