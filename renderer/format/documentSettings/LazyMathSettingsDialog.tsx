/*
 * Shows two check boxes, each with a help text, that turn off the delayed rendering of
 * mathematics. The dialog keeps no state: a check box reads its value from settings and sends its
 * change through onChange at once, so OK and Cancel both just close. The owner must merge the
 * change and pass the settings back in for the box to follow.
 */
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./documentSettings.css";

type LazyMathSettings = Pick<MergedPageSettings, "disableDelayRendering" | "disableDelayInDiagram">;

interface LazyMathSettingsDialogProps {
  readonly settings: LazyMathSettings;
  readonly onChange: (change: Partial<LazyMathSettings>) => void;
  readonly onClose: () => void;
}

/**
 * Each key names both the setting that is read and the one that is changed. "as const" keeps the
 * keys literal, so that settings[key] is typed and a misspelt key fails to compile.
 */
const options = [
  {
    key: "disableDelayRendering",
    name: "Disable Lazy Math",
    help: "Lazy Math delays rendering off-screen math to improve performance in large documents. Selecting this option renders all math immediately.",
  },
  {
    key: "disableDelayInDiagram",
    name: "Disable Lazy Math in Diagram/Drawing",
    help: "Selecting this option renders math inside diagrams and drawings immediately, rather than waiting until it is needed.",
  },
] as const;

export function LazyMathSettingsDialog(props: LazyMathSettingsDialogProps) {
  // A change holds one field, such as { disableDelayRendering: true }. Setting that one locks the
  // diagram box but leaves its value alone, so the earlier choice is back when the first is
  // cleared.
  const { settings, onChange, onClose } = props;
  return (
    <DialogFrame
      show
      title="Lazy math settings"
      style={{ ...modalService.getCenterStyle(), width: 550 }}
      okLabel="Close"
      showCancel={false}
      onOk={onClose}
      onCancel={onClose}
    >
      <div className="settings-checks">
        {options.map(({ key, name, help }) => (
          <div key={key}>
            <CheckBox
              name={name}
              checked={settings[key]}
              // The first one covers diagrams too.
              disabled={key === "disableDelayInDiagram" && settings.disableDelayRendering}
              onValueChanged={(checked) => onChange({ [key]: checked })}
            />
            <InfoIconTooltip
              msg={help}
              label={`${name} help`}
              popupStyle={{ maxWidth: 300, pointerEvents: "none" }}
            />
          </div>
        ))}
      </div>
    </DialogFrame>
  );
}
