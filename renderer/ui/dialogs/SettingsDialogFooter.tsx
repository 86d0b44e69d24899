/*
 * Puts a status line beside the buttons that cancel or save. The owner holds the whole state and
 * passes it in; saving goes back through one callback, whose argument tells which way was chosen.
 * While `loading` is set, the buttons are disabled.
 */
import { Button } from "../controls/Button.tsx";
import { MenuButton } from "../menus/MenuButton.tsx";
import type { MenuItem } from "../menus/MenuList.tsx";
import { DialogActions } from "./DialogActions.tsx";
import { DialogStatus } from "./DialogStatus.tsx";
import "./SettingsDialogFooter.css";

/** The second one also makes the settings those of new documents. */
export type SettingsSaveAction = "default" | "save-set-as-default";

interface SettingsDialogFooterProps {
  readonly loading: boolean;
  readonly isError: boolean;
  /**
   * Shown only with `isError`, and only once loading is over.
   */
  readonly errorMessage?: string | undefined;
  readonly loadingMessage?: string | undefined;
  readonly onSave: (action: SettingsSaveAction) => void;
  /**
   * Without it there is no Cancel button.
   */
  readonly onCancel?: () => void;
}

/**
 * The plain save is missing here because the main button sends "default" itself.
 */
const items: readonly MenuItem<SettingsSaveAction>[] = [
  { value: "save-set-as-default", display: "Save and Set as default for New document" },
];

/** The footer of dialogs whose settings can also become those of new documents. */
export function SettingsDialogFooter(props: SettingsDialogFooterProps) {
  // Loading takes precedence over an error: with both set, the line shows progress and the loading
  // message in the "info" tone, so an earlier failure disappears during a new attempt. With
  // neither set, the message is false and the status renders nothing.
  const { loading, isError, onSave, onCancel } = props;
  return (
    <div className="settings-footer">
      <DialogStatus
        busy={loading}
        tone={isError && !loading ? "error" : "info"}
        message={isError && !loading ? props.errorMessage : loading && props.loadingMessage}
      />
      <DialogActions align="end" separator={false}>
        {onCancel && (
          <Button dialogAction disabled={loading} onClick={onCancel}>
            Cancel
          </Button>
        )}
        <MenuButton<SettingsSaveAction>
          buttonWithMoreOptionsStyle
          title="More ways to save"
          ariaLabel="More ways to save"
          label="OK"
          buttonWithMoreOptionsStyleClass="settings-save"
          disabled={loading}
          items={items}
          onMainButtonClick={() => onSave("default")}
          onItemSelect={onSave}
        />
      </DialogActions>
    </div>
  );
}
