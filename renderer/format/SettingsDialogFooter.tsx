/*
 * Renders the end of a settings dialog: a status line, an optional Cancel button and a main button
 * with a menu. Both the main button and its menu report through onSave, and the action tells them
 * apart. While loading is set, the buttons are disabled and the separator is dropped. It holds no
 * state, so progress and errors are whatever the caller passes.
 */
import type { ReactNode } from "react";
import { Button } from "../ui/Button.tsx";
import { DialogActions } from "../ui/DialogActions.tsx";
import { DialogStatus } from "../ui/DialogStatus.tsx";
import { MenuButton } from "../ui/MenuButton.tsx";

/**
 * "default" comes from the main button, the other value from its menu.
 */
export type SettingsSaveAction = "default" | "save-set-as-default";

interface SettingsDialogFooterProps {
  readonly loading: boolean;
  readonly isError: boolean;
  readonly errorMessage?: string | undefined;
  readonly loadingMessage?: string | undefined;
  /** Of the main button. */
  readonly buttonDefaultName: string;
  readonly buttonActionFixed?: boolean | undefined;
  readonly onSave: (action: SettingsSaveAction) => void;
  readonly onCancel?: (() => void) | undefined;
}

/** Ends a dialog whose settings can be those of new documents too. */
export function SettingsDialogFooter(props: SettingsDialogFooterProps): ReactNode {
  const { isError, loading, onCancel, onSave } = props;
  // An error from an earlier try gives way to the progress of the next one: with isError and
  // loading both set, loadingMessage is shown.
  const showsError = isError && !loading;
  return (
    <>
      <DialogStatus
        busy={loading}
        tone={isError ? "error" : "info"}
        message={showsError ? props.errorMessage : props.loadingMessage}
      />
      <DialogActions separator={!loading} align="end">
        {onCancel && (
          <Button dialogAction disabled={loading} onClick={onCancel}>
            Cancel
          </Button>
        )}
        <MenuButton<SettingsSaveAction>
          label={props.buttonDefaultName}
          disabled={loading}
          buttonWithMoreOptionsStyle
          useFixedPosition={props.buttonActionFixed}
          containerStyle={{ width: 280 }}
          items={saveItems}
          onMainButtonClick={() => onSave("default")}
          onItemSelect={(action) => onSave(action)}
        />
      </DialogActions>
    </>
  );
}

/**
 * The values must belong to SettingsSaveAction, since the chosen one goes to onSave unchanged.
 */
const saveItems = [
  { value: "save-set-as-default", display: "Save and Set as default for New document" },
] as const;
