/*
 * Switches between plain colours, a gradient editor and a pattern editor for one fill. The shown
 * kind is local state, so switching tabs reports nothing. Edits from the gradient and pattern
 * editors go into a draft first and then to the parent, and both editors read from that draft.
 * Plain colours come in as `children` and do their own reporting.
 */
import { type ReactNode, useState } from "react";
import { entityStyles } from "../../diagram/entities/entityStyles.tsx";
import type { ChangeMode, FillGradient, FillPattern, FillValue } from "../../diagram/types.ts";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { GradientEditor } from "./GradientEditor.tsx";
import { PatternFillSettings } from "./PatternFillSettings.tsx";
import { useDraft } from "./useDraft.ts";

interface FillChoicesProps {
  readonly fill: FillValue | undefined;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onChange: (fill: FillGradient | FillPattern, mode?: ChangeMode) => void;
  /** For plain colours. */
  readonly children: ReactNode;
}

const kinds = [
  { key: "color", element: "Color", label: "Color" },
  { key: "gradient", element: "Gradient", label: "Gradient" },
  { key: "pattern", element: "Pattern", label: "Pattern" },
] as const;

/** Three ways to fill a shape. Looking at another one changes nothing yet. */
export function FillChoices(props: FillChoicesProps): ReactNode {
  const { children, onChange, requestPickerSettings } = props;
  const [fill, setDraft] = useDraft(props.fill);
  // At most one of these two is set. The other editor then gets undefined and starts with nothing
  // chosen.
  const gradient = entityStyles.isGradient(fill) ? fill : undefined;
  const pattern = entityStyles.isPattern(fill) ? fill : undefined;
  // The fill decides the kind only at the first render; afterwards the buttons do. A fill that is
  // neither gradient nor pattern, undefined included, opens on "color".
  const [kind, setKind] = useState<(typeof kinds)[number]["key"]>(
    gradient ? "gradient" : pattern ? "pattern" : "color",
  );
  const shared = {
    requestPickerSettings,
    onChange: (changed: FillGradient | FillPattern, mode?: ChangeMode) => {
      // The draft is set along with the report, so the editor can show the new fill without
      // waiting for the prop.
      setDraft(changed);
      onChange(changed, mode);
    },
  };
  return (
    <>
      <ToggleButtonGroup
        variant="segmented"
        ariaLabel="Kind of fill"
        preventDefault
        items={kinds}
        selectedKeys={[kind]}
        onSelect={({ key }) => setKind(key)}
      />
      {kind === "color" && children}
      {kind === "gradient" && <GradientEditor {...shared} gradient={gradient} />}
      {kind === "pattern" && <PatternFillSettings {...shared} pattern={pattern} />}
    </>
  );
}
