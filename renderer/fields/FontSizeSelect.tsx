/*
 * Offers the named LaTeX sizes, a row for the current custom size and a small form for typing one
 * in pixels. Sizes are shown in pixels but reported either as a command or as a ratio to the
 * surrounding text, so a custom size grows and shrinks with that text. A typed number passes from
 * CustomSize through apply to readSize, which clamps and converts it before onChange hears of it.
 */
import { createRef, type KeyboardEvent, type MouseEvent } from "react";
import { parseNumberOr } from "../model/environment/numericText.ts";
import type { FontSizeValue } from "../model/records/types.ts";
import { fontSizeCommands, fontSizeResolver } from "../model/styles/fontSizeResolver.ts";
import { Button } from "../ui/controls/Button.tsx";
import { SelectBox, type SelectBoxItem } from "../ui/controls/SelectBox.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import "./styleSelects.css";

interface FontSizeSelectProps {
  /** Nothing is the normal size, "" a selection of several sizes. */
  readonly value: FontSizeValue | undefined;
  readonly onChange: (value: FontSizeValue) => void;
  /** Pixels. */
  readonly fontBaseSize: number;
  /** How much larger than the base the text around the selection is. */
  readonly requestFontSizeRatio: () => number;
  readonly width?: number;
  readonly id?: string;
  readonly ariaLabel?: string;
}

const { r2 } = fontSizeResolver;
const smallestSize = 1;
const largestSize = 500;

/** The LaTeX sizes, and any size in pixels. */
export function FontSizeSelect(props: FontSizeSelectProps) {
  const { value, onChange, width = 100 } = props;
  const base = r2(props.fontBaseSize * props.requestFontSizeRatio());
  // Only a missing value becomes the normal size. An empty string passes through ?? unchanged, so
  // a mixed selection is not shown as normal.
  const shown = value ?? "\\normalsize";
  const isCustom = typeof shown === "object";
  // The custom row exists only while the size is an object, so choosing it simply hands the same
  // object back. The last row cannot be selected, because it holds the form.
  const items: SelectBoxItem<string>[] = [
    ...Array.from(fontSizeCommands.keys(), (key) => ({ key, value: key.slice(1) })),
    ...(isCustom
      ? [{ key: "\\custom", value: `${fontSizeResolver.getAbsoluteFontSize(shown, base)}px` }]
      : []),
    { key: "\\more-options", value: "More Options", noSelect: true },
  ];
  const apply = (text: string) => onChange(readSize(text, base));
  return (
    <SelectBox
      id={props.id}
      ariaLabel={props.ariaLabel}
      title={toolbarTooltips.getToolTipByKey("font-size")}
      variant="compact"
      width={width}
      expansionWidth={165}
      itemsStyle={{ maxHeight: 320 }}
      data={items}
      value={isCustom ? "\\custom" : shown}
      onChange={(key) => onChange(key === "\\custom" ? shown : key)}
      onRenderValue={(item) => item.value}
      onRenderItem={(item) =>
        item.noSelect ? (
          <CustomSize size={fontSizeResolver.getAbsoluteFontSize(shown, base)} onApply={apply} />
        ) : (
          <div className="font-size-option">
            <span>{item.value}</span>
            {item.key !== "\\custom" && (
              <small>
                ({fontSizeResolver.getAbsoluteFontSize(item.key, base)}
                {" px)"}
              </small>
            )}
          </div>
        )
      }
    />
  );
}

/**
 * Turns typed pixels into a ratio of the base, kept to four decimals. With a base of 18, "25"
 * gives 25 / 18 = 1.38888…, stored as 1.3889.
 */
function readSize(text: string, base: number): FontSizeValue {
  const typed = parseNumberOr(text, Number.NaN);
  // The limits hold for the pixels, not for the ratio: with a base of 16, 900 becomes 500 and then
  // 31.25. Where no number was read, the base itself is taken, which gives the ratio 1.
  const pixels = Number.isNaN(typed) ? base : Math.min(largestSize, Math.max(smallestSize, typed));
  return { value: Math.round((pixels / base) * 10_000) / 10_000 };
}

interface CustomSizeProps {
  readonly size: number;
  readonly onApply: (text: string) => void;
}

function CustomSize({ size, onApply }: CustomSizeProps) {
  // The input is uncontrolled: what is typed stays in the DOM until Enter or the button reads it
  // through this ref.
  const field = createRef<HTMLInputElement>();
  const apply = () => onApply(field.current?.value ?? "");
  const handleKey = (event: KeyboardEvent) => {
    if (event.key === "Enter") apply();
  };
  return (
    // Neither the list nor the editor hears of a press in here.
    <div className="custom-font-size" role="none" onMouseDown={stopPropagation}>
      <input
        ref={field}
        className="ui-input"
        aria-label="Custom font size"
        defaultValue={size}
        onKeyDown={handleKey}
      />
      <span>px</span>
      <Button variant="primary" compact onClick={apply}>
        Apply
      </Button>
    </div>
  );
}

function stopPropagation(event: MouseEvent) {
  event.stopPropagation();
}
