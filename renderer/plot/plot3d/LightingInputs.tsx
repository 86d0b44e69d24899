/*
 * Draws one numeric input for each lighting value of a surface, all from one table of names,
 * labels, limits and start values. A change is passed up as a new lighting record.
 */
import type { ReactNode } from "react";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { StyleLine } from "./StyleLine.tsx";
import type { Plot3dLighting } from "./types.ts";

interface LightingInputsProps {
  readonly lighting: Plot3dLighting;
  readonly onLightingChange: (lighting: Plot3dLighting) => void;
}

/**
 * The start value is only shown in place of an unset one, not stored: with an empty record,
 * setting Specular to 0.3 gives just `{ specular: 0.3 }`.
 */
const entries: readonly (readonly [
  name: keyof Plot3dLighting,
  label: string,
  max: number,
  start: number,
])[] = [
  ["ambient", "Ambient", 1, 0.8],
  ["diffuse", "Diffuse", 1, 0.8],
  ["specular", "Specular", 2, 0.05],
  ["roughness", "Roughness", 1, 0.5],
  ["fresnel", "Fresnel", 5, 0.2],
];

/** How a surface takes the light. */
export const LightingInputs = ({ lighting, onLightingChange }: LightingInputsProps): ReactNode =>
  entries.map(([name, label, max, start]) => (
    <StyleLine key={name} label={`${label}:`}>
      <NumericInput
        ariaLabel={label}
        style={{ width: 40 }}
        min={0}
        max={max}
        step={0.1}
        decimals={2}
        value={lighting[name] ?? start}
        onValueChanged={(value) => onLightingChange({ ...lighting, [name]: value })}
      />
    </StyleLine>
  ));
