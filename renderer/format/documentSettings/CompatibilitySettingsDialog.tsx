import { useState } from "react";
import type { MergedPageSettings } from "../../model/pageSettingsDefaults.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { DialogFrame } from "../../ui/DialogFrame.tsx";
import { modalService } from "../../ui/modalService.tsx";
import "./documentSettings.css";

type CompatibilitySettings = MergedPageSettings["compatibility"];

interface CompatibilitySettingsDialogProps {
  readonly settings: CompatibilitySettings;
  readonly onClose: (settings: CompatibilitySettings) => void;
}

/** Keeps documents of older versions as they looked there. */
export function CompatibilitySettingsDialog(props: CompatibilitySettingsDialogProps) {
  const [settings, setSettings] = useState(props.settings);
  const close = () => props.onClose(settings);
  return (
    <DialogFrame
      show
      title="Compatibility settings"
      style={{ ...modalService.getCenterStyle(), width: 500 }}
      okLabel="Close"
      showCancel={false}
      onOk={close}
      onCancel={close}
    >
      <div className="settings-checks">
        <CheckBox
          name="Use old \align rendering (table-based)"
          checked={settings.useOldAlignBehavior}
          onValueChanged={(useOldAlignBehavior) =>
            setSettings({ ...settings, useOldAlignBehavior })
          }
        />
      </div>
    </DialogFrame>
  );
}
