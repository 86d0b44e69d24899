/*
 * Draws a row of preset buttons next to a larger preview of the current fill, for gradients and
 * patterns alike. A press hands the preset object itself to `onChoose`, and the caller decides how
 * to merge it with what is there.
 */
import type { ReactNode } from "react";
import type { FillGradient, FillPattern } from "../../diagram/types.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { FillSample } from "./FillSample.tsx";

/**
 * One type parameter ties the three together, so a list of gradients can only report and preview
 * gradients. `shown` is undefined until a fill is chosen.
 */
interface FillPresetsProps<Fill> {
  readonly presets: readonly Fill[];
  readonly shown: Fill | undefined;
  readonly onChoose: (preset: Fill) => void;
}

/** Fills to begin with, and beside them what is chosen. */
export const FillPresets = <Fill extends FillGradient | FillPattern>({
  onChoose,
  presets,
  shown,
}: FillPresetsProps<Fill>): ReactNode => (
  <div className="fill-presets">
    <figure>
      <div>
        {presets.map((preset, index) => (
          <button
            // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
            key={index}
            type="button"
            aria-label={"name" in preset ? preset.name : `Gradient ${index + 1}`}
            {...pressOrKey(false, () => onChoose(preset))}
          >
            <FillSample fill={preset} width={25} height={25} />
          </button>
        ))}
      </div>
      <figcaption>Presets</figcaption>
    </figure>
    <figure>
      <FillSample fill={shown} width={65} height={65} />
      <figcaption>Preview</figcaption>
    </figure>
  </div>
);
