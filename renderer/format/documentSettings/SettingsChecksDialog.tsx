import type { ReactNode } from "react";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./documentSettings.css";

interface SettingsChecksDialogProps {
  readonly title: string;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** A few check boxes that belong to the settings dialog below, which saves or drops them. */
export function SettingsChecksDialog({ title, onClose, children }: SettingsChecksDialogProps) {
  return (
    <DialogFrame
      show
      title={title}
      style={{ ...modalService.getCenterStyle(), width: 500 }}
      okLabel="Close"
      showCancel={false}
      onOk={onClose}
      onCancel={onClose}
    >
      <div className="settings-checks">{children}</div>
    </DialogFrame>
  );
}
