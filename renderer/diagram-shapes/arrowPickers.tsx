/*
 * Offers the scale and the distance of arrow tips as two compact select boxes. Both go through
 * `NumberPicker`, which uses the number itself as the key of an entry, so what is chosen reaches
 * the callback without parsing.
 */
import type { ReactNode } from "react";
import { SelectBox, type SelectBoxItem } from "../ui/controls/SelectBox.tsx";

// The numbers of an arrow's tips in the settings bar. The first line of a list says what it is for.

const scales = [0.4, 0.6, 0.7, 0.8, 0.9, 1, 1.1, 1.2, 1.4, 1.6, 1.8, 2];
/**
 * Whole pixels from 0 to 19.
 */
const distances = Array.from({ length: 20 }, (_, pixels) => pixels);

interface NumberPickerProps {
  readonly caption: string;
  readonly value: number;
  readonly choices: readonly SelectBoxItem<number>[];
  readonly expansionWidth: number;
  readonly maxHeight?: number;
  onChange(value: number): void;
}

function NumberPicker({
  caption,
  choices,
  maxHeight,
  value,
  ...rest
}: NumberPickerProps): ReactNode {
  // The caption is an entry that cannot be selected, under the key -1, which no choice uses. A
  // value outside the choices, such as a scale of 1.5, sets `showEmpty`. `rest` carries
  // `expansionWidth` and `onChange`.
  return (
    <SelectBox<number>
      {...rest}
      variant="compact"
      className="head-scale-input"
      ariaLabel={caption.replace(/:$/, "")}
      width={35}
      style={{ marginTop: 2 }}
      itemsStyle={maxHeight ? { maxHeight, overflowY: "auto" } : undefined}
      hideCaret
      data={[{ key: -1, value: caption, noSelect: true }, ...choices]}
      value={value}
      showEmpty={!choices.some(({ key }) => key === value)}
      onRenderValue={({ key }) => key}
    />
  );
}

/**
 * A missing scale counts as 1. Labels have one decimal, so 2 is listed as "2.0".
 */
export const ArrowScalePicker = ({
  headScale,
  onHeadScaleChange,
}: {
  readonly headScale: number | null | undefined;
  onHeadScaleChange(scale: number): void;
}): ReactNode => (
  <NumberPicker
    caption="Arrow Scale:"
    value={headScale ?? 1}
    choices={scales.map((scale) => ({ key: scale, value: scale.toFixed(1) }))}
    expansionWidth={100}
    onChange={onHeadScaleChange}
  />
);

/**
 * A missing distance counts as 0. The unit appears in the list, while the closed box shows the key
 * without it.
 */
export const HeadAngleDistancePicker = ({
  angleByDistance,
  headerName,
  onHAngleAtDistanceChange,
}: {
  readonly headerName: string;
  readonly angleByDistance: number | null | undefined;
  onHAngleAtDistanceChange(pixels: number): void;
}): ReactNode => (
  <NumberPicker
    caption={headerName}
    value={angleByDistance ?? 0}
    choices={distances.map((pixels) => ({ key: pixels, value: `${pixels}px` }))}
    expansionWidth={130}
    maxHeight={250}
    onChange={onHAngleAtDistanceChange}
  />
);
