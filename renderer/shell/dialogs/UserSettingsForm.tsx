/*
 * Lays out the user's settings as checkboxes, a theme list, a hotkey field and, for offline data,
 * the folder section. It stores nothing: values come in as one flat record, and an edit goes out
 * through onChange as a record with just the changed key. Whether the hotkey is usable and which
 * folders were chosen travel through callbacks of their own, since neither is a setting.
 */
import type { ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { ComplexUserSettings, GeneralSettings } from "../../model/records/storeTypes.ts";
import type { UiTheme } from "../../services/uiThemeController.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { FormField } from "../../ui/controls/formParts.tsx";
import { hotkeys } from "../../ui/menus/hotkeys.ts";
import { HotkeyInput } from "./HotkeyInput.tsx";
import { type DataLocations, OfflineSection } from "./OfflineSection.tsx";
import { UiAppearanceSelect } from "./UiAppearanceSelect.tsx";

/** The settings of both levels beside each other; no name occurs twice. */
export type FlatSettings = Omit<GeneralSettings, "complexObject"> & ComplexUserSettings;

interface UserSettingsFormProps {
  readonly settings: FlatSettings;
  readonly uiTheme: UiTheme;
  readonly onChange: (change: Partial<FlatSettings>) => void;
  /**
   * Told apart from onChange, because an unusable key press must block OK without changing the
   * stored shortcut.
   */
  readonly onHotkeyValid: (isValid: boolean) => void;
  readonly onLocationsChanged: (locations: DataLocations | undefined) => void;
  /** Opens the list of typed shortcuts; without it there is no such button. */
  readonly requestShortcutConfigure?: (() => void) | undefined;
}

/**
 * The settings that are a plain yes or no under their own key, from both levels. The position of
 * the suggestion box isn't among them, since it stores "avoid" or "default".
 */
type Option =
  | "isDisablePowerIndexOneChar"
  | "displayStyleForInlineMath"
  | "displayStyleForDiagramMath"
  | "usingStandardMathWrapper"
  | "ignoreShowingUnknownFontsWarning"
  | "disableAutoAlignRTL";

const normalSize = "(\\frac will have normal size)";

/** What the user chose for all documents. */
export function UserSettingsForm(props: UserSettingsFormProps) {
  const { settings, onChange, onHotkeyValid, requestShortcutConfigure } = props;
  // A setting that was never stored is undefined and takes isDefault; a stored false stays false.
  // So the option for diagram math shows checked at first, and its first click reports {
  // displayStyleForDiagramMath: false }.
  const renderOption = (option: Option, name: string, note?: string, isDefault = false) => (
    <SettingCheck
      name={name}
      note={note}
      checked={settings[option] ?? isDefault}
      onChange={(checked) => onChange({ [option]: checked })}
    />
  );
  return (
    <div className="user-settings">
      <UiAppearanceSelect value={props.uiTheme} onChange={(uiTheme) => onChange({ uiTheme })} />
      {renderOption(
        "isDisablePowerIndexOneChar",
        "Stop Cursor automatically moving out Power/Index Region",
      )}
      {renderOption(
        "displayStyleForInlineMath",
        "Insert \\inline-math with \\displaystyle",
        normalSize,
      )}
      {renderOption(
        "displayStyleForDiagramMath",
        "Insert Diagram Math with \\displaystyle",
        normalSize,
        true,
      )}
      {renderOption(
        "usingStandardMathWrapper",
        "Using \\(...\\) (instead of $...$) to convert latex",
      )}
      <SettingCheck
        name="Prefer Suggestion Box to avoid blocking current line"
        note="(when no space left)"
        checked={settings.suggestionBoxPreferPosition === "avoid"}
        onChange={(checked) =>
          onChange({ suggestionBoxPreferPosition: checked ? "avoid" : "default" })
        }
      />
      {renderOption(
        "ignoreShowingUnknownFontsWarning",
        "Ignore showing Warning on Unknown Fonts found",
      )}
      {renderOption(
        "disableAutoAlignRTL",
        "Disable Text Alignment automatically on Rtl characters",
      )}
      <hr />
      {requestShortcutConfigure && (
        <FormField label="Editor Input Shortcut">
          <Button onClick={requestShortcutConfigure}>Configure</Button>
        </FormField>
      )}
      <FormField id="user-settings-suggestion-hotkey" label="Alternative suggestion box hotkey">
        <HotkeyInput
          hotkey={hotkeys.safeParseHotkey(settings.suggestionBoxTriggerShortcut)}
          onError={() => onHotkeyValid(false)}
          onHotkeyChanged={(hotkey) => {
            // Lifts the block that a modifier alone had set. Pressing Shift only calls onError, so
            // the shortcut chosen before stays in the settings; Ctrl+M then clears the block and
            // replaces it.
            onHotkeyValid(true);
            // Stored as JSON text, which safeParseHotkey above reads back.
            onChange({ suggestionBoxTriggerShortcut: JSON.stringify(hotkey) });
          }}
        />
      </FormField>
      <div
        className="setting-check"
        style={{ paddingLeft: "calc(var(--ui-label-width) + var(--ui-gap))" }}
      >
        <CheckBox
          name="Default replacement"
          checked={settings.disableDefaultSuggesstionHotkey}
          onValueChanged={(checked) => onChange({ disableDefaultSuggesstionHotkey: checked })}
        />
      </div>
      {appEnvironment.isDataOffline() && (
        <>
          <hr />
          <OfflineSection onLocationsChanged={props.onLocationsChanged} />
        </>
      )}
    </div>
  );
}

interface SettingCheckProps {
  readonly name: string;
  readonly note?: string | undefined;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
}

/**
 * Controlled by its caller: the box shows checked as given, and a click changes it only once the
 * new value comes back as a prop.
 */
function SettingCheck({ name, note, checked, onChange }: SettingCheckProps): ReactNode {
  return (
    <div className="setting-check">
      <CheckBox name={name} checked={checked} onValueChanged={onChange} />
      {note && <small>{note}</small>}
    </div>
  );
}
