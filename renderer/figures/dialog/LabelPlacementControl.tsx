/*
 * Renders one fieldset for each target, with two shift fields, a leader choice and a reset button.
 * It keeps no state: what it shows is read from `placements` under the target's identity, and an
 * edit goes out through `onChange` as a complete placement, or as undefined on reset. The parent
 * has to store that and pass it back before the fields show it.
 */
import type { ReactNode } from "react";
import { Button } from "../../ui/controls/Button.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { normalizeLabelPlacement } from "../labels/labelPlacement.ts";
import type { LabelPlacement, LabelPlacements, LeaderMode } from "../types.ts";

export interface PlacementTarget {
  readonly identity: string;
  readonly name: string;
}

interface LabelPlacementControlProps {
  /** The places where one label is drawn. */
  readonly targets: readonly PlacementTarget[];
  readonly placements: LabelPlacements | undefined;
  /** Without a placement the label goes where the figure puts it. */
  readonly onChange: (identity: string, placement: LabelPlacement | undefined) => void;
}

const leaders: readonly { readonly key: LeaderMode; readonly value: string }[] = [
  { key: "auto", value: "Line when far" },
  { key: "none", value: "No line" },
  { key: "straight", value: "Straight line" },
  { key: "elbow", value: "Bent line" },
];

/**
 * Stands in for a label with nothing stored, both for display and as the base of its first edit:
 * choosing "No line" there sends { x: 0, y: 0, leader: "none" }.
 */
const atHome: LabelPlacement = { x: 0, y: 0, leader: "auto" };

/** How far a label is moved, and the line that leads to it. */
export function LabelPlacementControl(props: LabelPlacementControlProps): ReactNode {
  const { onChange, placements, targets } = props;
  return targets.map(({ identity, name }) => {
    // Kept apart from `placement` because Reset is disabled by the absence of a stored one, not by
    // the numbers shown.
    const stored = normalizeLabelPlacement(placements?.[identity]);
    const placement = stored ?? atHome;
    // Lays the changed field over the whole placement so that the others survive: from { x: 5, y:
    // 0, leader: "auto" }, entering 12 under Down sends { x: 5, y: 12, leader: "auto" }. An
    // emptied number field arrives here as 0.
    const change = (changes: Partial<LabelPlacement>) =>
      onChange(identity, { ...placement, ...changes });
    return (
      <fieldset key={identity} className="scientific-figure-placement">
        {targets.length > 1 && <legend>{name}</legend>}
        {(["x", "y"] as const).map((axis) => (
          <div key={axis}>
            <span aria-hidden="true">{axis === "x" ? "Right" : "Down"}</span>
            <NumericInput
              ariaLabel={axis === "x" ? `Move ${name} right` : `Move ${name} down`}
              min={-2000}
              max={2000}
              decimals={1}
              value={placement[axis]}
              style={{ width: 52 }}
              onValueChanged={(value) => change({ [axis]: value ?? 0 })}
            />
          </div>
        ))}
        <SelectBox
          ariaLabel={`Line to ${name}`}
          variant="compact"
          width={140}
          data={leaders}
          value={placement.leader}
          onChange={(leader) => change({ leader })}
        />
        <Button compact disabled={!stored} onClick={() => onChange(identity, undefined)}>
          Reset
        </Button>
      </fieldset>
    );
  });
}
