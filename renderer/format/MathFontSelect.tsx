/*
 * A select box for math alphabets in which each option shows its name beside a sample in that
 * style, drawn with the document's math font. The items are built once when the module loads, and
 * a render only decides whether the default item goes in front.
 */
import { mathAlphabets } from "../model/fonts/mathAlphabets.ts";
import { blockStyles } from "../model/styles/blockStyles.ts";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import "../fields/styleSelects.css";

interface MathFontSelectProps {
  /** "default" or a math style command. */
  readonly value: string;
  readonly onChange: (key: string) => void;
  /** The document's math font, in which the samples show. */
  readonly baseMathModeFontFamily: string;
  /**
   * Leaves out the "default" item, so the caller should then pass a style command as value.
   */
  readonly noDefault?: boolean;
  readonly width?: number;
}

const defaultItem = { key: "default", value: "(font default)" };
/**
 * The key keeps the backslash, as value and onChange use the full command, while the shown name
 * drops it: "\mathnormal" is listed as "mathnormal".
 */
const styleItems = ["\\mathnormal", ...mathAlphabets, "\\text"].map((key) => ({
  key,
  value: key.slice(1),
}));

export function MathFontSelect(props: MathFontSelectProps) {
  const { value, onChange, baseMathModeFontFamily, noDefault, width = 100 } = props;
  return (
    <SelectBox
      title={toolbarTooltips.getToolTipByKey("math-font")}
      variant="compact"
      width={width}
      expansionWidth={200}
      inputStyle={{ color: "var(--ui-text-muted)" }}
      data={noDefault ? styleItems : [defaultItem, ...styleItems]}
      value={value}
      onChange={onChange}
      onRenderValue={(item) => item.value}
      onRenderItem={(item) => (
        <div className="math-font-option">
          <span>{item.value}</span>
          <span style={blockStyles.basicMathStyle(item.key, baseMathModeFontFamily)}>ABCDabc</span>
        </div>
      )}
    />
  );
}
