/*
 * Draws the labelled theme list shared by the appearance dialog and the user settings form. It
 * keeps no state: the caller supplies the value, and a choice only goes back through onChange, so
 * each caller decides when it takes effect.
 */
import type { UiTheme } from "../../services/uiThemeController.ts";
import { FormField } from "../../ui/controls/formParts.tsx";
import { SelectBox, type SelectBoxItem } from "../../ui/controls/SelectBox.tsx";

interface UiAppearanceSelectProps {
  readonly value: UiTheme;
  readonly onChange: (theme: UiTheme) => void;
}

const themes: readonly SelectBoxItem<UiTheme>[] = [
  { key: "light", value: "Light" },
  { key: "dark", value: "Dark" },
  { key: "system", value: "System" },
];

/** The theme of the program itself. */
export function UiAppearanceSelect({ value, onChange }: UiAppearanceSelectProps) {
  return (
    <FormField label="UI appearance">
      <SelectBox
        title="UI appearance"
        width={150}
        data={themes}
        value={value}
        onChange={onChange}
      />
    </FormField>
  );
}
