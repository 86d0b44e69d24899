/*
 * Offers the vertical alignments of an inline diagram in a select box, with five named places and
 * a custom distance in pixels. A named place is reported by the select box itself. The last row
 * holds a small form instead of a value, and its Apply button reports an object with the distance,
 * past the box's own `onChange`.
 */
import { type ReactNode, useState } from "react";
import type { DiagramVerticalAlign } from "../diagram/types.ts";
import { parseNumberOr } from "../model/environment/numericText.ts";
import { Button } from "../ui/controls/Button.tsx";
import { TextInput } from "../ui/controls/formParts.tsx";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";

interface VerticalAlignSelectProps {
  readonly value: DiagramVerticalAlign;
  readonly onValueChange: (value: DiagramVerticalAlign) => void;
}

const places = [
  { key: "top", value: "Top" },
  { key: "middle", value: "Middle" },
  { key: "bottom", value: "Bottom" },
  { key: "text-top", value: "Text Top" },
  { key: "text-bottom", value: "Text Bottom" },
] as const;

type Place = (typeof places)[number]["key"];

/** Where an inline diagram stands in its line. */
export function VerticalAlignSelect({ onValueChange, value }: VerticalAlignSelectProps): ReactNode {
  // The value is either one of the named keys or an object with a pixel distance. Only the object
  // form adds the "custom" row, so a value of 4 shows as "4px" at the top of the list and as the
  // selected entry.
  const custom = typeof value === "object" ? value : undefined;
  return (
    <div className="vertical-align">
      <span>V Align:</span>
      <SelectBox<Place | "custom" | "custom-select">
        title="V Align"
        variant="compact"
        width={106}
        expansionWidth={160}
        data={[
          ...(custom ? [{ key: "custom" as const, value: `${custom.value}px` }] : []),
          ...places,
          {
            key: "custom-select",
            noSelect: true,
            value: <CustomPlace value={custom?.value ?? 0} onApply={onValueChange} />,
          },
        ]}
        value={custom ? "custom" : (value as Place)}
        onChange={(key) => {
          // Neither custom key is an alignment by itself. The distance comes from `CustomPlace`,
          // so these two keys must not reach `onValueChange`.
          if (key !== "custom" && key !== "custom-select") onValueChange(key);
        }}
      />
    </div>
  );
}

interface CustomPlaceProps {
  readonly value: number;
  readonly onApply: (value: { readonly value: number }) => void;
}

function CustomPlace({ onApply, value }: CustomPlaceProps): ReactNode {
  // The prop gives only the starting text. Typing changes this state alone, and nothing is
  // reported until Apply is pressed, when the limited number goes out: 20000 becomes 10000.
  const [text, setText] = useState(String(value));
  const pixels = parseNumberOr(text, Number.NaN);
  // A text that is no number moves the diagram by next to nothing.
  const shift = Number.isNaN(pixels) ? 1.2 : Math.max(-10000, Math.min(10000, pixels));
  return (
    <div className="custom-place">
      <TextInput
        aria-label="Pixels above the line"
        value={text}
        onMouseDown={pointerEvents.onMouseDownStopPropagation}
        onChange={(event) => setText(event.target.value)}
      />
      px
      <Button variant="toolbar" compact {...pressOrKey(false, () => onApply({ value: shift }))}>
        Apply
      </Button>
    </div>
  );
}
