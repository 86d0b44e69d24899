/*
 * Offers a line's height as a choice between the page's default, the line's own value and a field
 * for a new one. An undefined height stands for the default throughout, both in what comes in and
 * in what is reported.
 */
import { parseNumberOr } from "../model/environment/numericText.ts";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { CustomValueForm } from "./CustomValueForm.tsx";

interface LineHeightSelectProps {
  /** The line's own, as a multiple of its font size. */
  readonly lineHeight: number | undefined;
  readonly pageLineHeight: number;
  readonly onChange: (lineHeight: number | undefined) => void;
}

export function LineHeightSelect({ lineHeight, pageLineHeight, onChange }: LineHeightSelectProps) {
  // Limits what was typed to 0.1 up to 100: "0" becomes 0.1 and "250" becomes 100. The fallback
  // for parsing is 1.2, not the page's height.
  const apply = ([text]: readonly string[]) =>
    onChange(Math.min(Math.max(parseNumberOr(text, 1.2), 0.1), 100));
  // The field starts with the height in effect: a line without its own on a page with 1.5 shows
  // 1.5.
  const custom = (
    <CustomValueForm
      fields={[{ label: "Custom", value: lineHeight ?? pageLineHeight }]}
      onApply={apply}
    />
  );
  // The "custom" entry only exists to show the line's own value, so it is hidden without one;
  // choosing it reports the same value again. The form's entry is marked noSelect because it
  // reports through its own Apply.
  return (
    <div className="line-menu-row">
      <span>Line Height: </span>
      <SelectBox
        variant="compact"
        width={110}
        expansionWidth={170}
        title="Line Height"
        value={lineHeight === undefined ? "default" : "custom"}
        data={[
          { key: "default", value: `Default (${pageLineHeight})` },
          { key: "custom", value: String(lineHeight), hidden: lineHeight === undefined },
          { key: "custom-select", value: custom, noSelect: true },
        ]}
        onChange={(key) => onChange(key === "default" ? undefined : lineHeight)}
      />
    </div>
  );
}
