/*
 * Renders a row for each label of the template: its name, a field for its content and a button
 * that opens the placement control below it. Nothing is stored here; what is selected or placed
 * comes from the props, and changes go up through callbacks. Fields go by the label's key, while
 * selection and placements go by the identity of a drawn target, and getTargets leads from one to
 * the other.
 */
import type { ReactNode } from "react";
import type { EditorModel, PageSettings } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { figureLabelText } from "../figureSettings.ts";
import type { LabelPlacement, ScientificFigureData, TemplateLabel } from "../types.ts";
import { FigureLabelField } from "./FigureLabelField.tsx";
import { LabelPlacementControl, type PlacementTarget } from "./LabelPlacementControl.tsx";

interface FigureLabelFieldsProps {
  readonly data: ScientificFigureData;
  readonly labels: readonly TemplateLabel[];
  /** Where a label is drawn. */
  readonly getTargets: (key: string) => readonly PlacementTarget[];
  readonly pageSettings: PageSettings | undefined;
  /** The label that is selected in the preview. */
  readonly selected: string | undefined;
  /** The label whose placement is open. */
  readonly placed: string | undefined;
  /**
   * Gets undefined when the open placement is closed by its own button.
   */
  readonly onPlace: (key: string | undefined) => void;
  readonly onChange: (key: string, model: EditorModel) => void;
  readonly onPlacementChange: (identity: string, placement: LabelPlacement | undefined) => void;
  readonly onHover: (key: string | undefined) => void;
  readonly onFocus: (key: string | undefined) => void;
}

/** The texts of a figure that can be changed, each with a way to place it. */
export function FigureLabelFields(props: FigureLabelFieldsProps): ReactNode {
  const { data, labels, onFocus, onHover, onPlace, placed } = props;
  // Only an explicit false hides the labels. Their fields stay in the list, disabled, and still
  // show their text, since it is looked up with showLabels set to true.
  const isHidden = data.showLabels === false;
  // A label without a mode is edited as mathematics. The row's key contains the figure, so another
  // template mounts new fields even where both have a label of the same key.
  return labels.map(({ key, mode = "math", name }) => {
    const targets = props.getTargets(key);
    // While a label has no target, its control is gone and its button disabled, even if `placed`
    // still names it. The control is back as soon as there is a target again.
    const isPlaced = placed === key && targets.length > 0;
    return (
      <div key={`${data.figure} ${key}`} className="scientific-figure-label">
        <span aria-hidden="true">{name}</span>
        <FigureLabelField
          label={name}
          model={data.labelModels?.[key]}
          value={figureLabelText({ ...data, showLabels: true }, key)}
          mode={mode}
          pageSettings={props.pageSettings}
          disabled={isHidden}
          highlighted={targets.some(({ identity }) => identity === props.selected)}
          onChange={(model) => props.onChange(key, model)}
          onHover={(isOver) => onHover(isOver ? key : undefined)}
          onFocusChange={(hasFocus) => onFocus(hasFocus ? key : undefined)}
          action={
            <Button
              variant="toolbar"
              compact
              disabled={isHidden || targets.length === 0}
              title="Place this label"
              aria-label={`Place ${name}`}
              aria-expanded={isPlaced}
              onClick={() => onPlace(isPlaced ? undefined : key)}
            >
              <Icon name="move" />
            </Button>
          }
        />
        {isPlaced && (
          <LabelPlacementControl
            targets={targets}
            placements={data.labelPlacements}
            onChange={props.onPlacementChange}
          />
        )}
      </div>
    );
  });
}
