import { memo, type ReactNode } from "react";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import type { PlotVariable } from "../types.ts";

interface PlotVariablesListProps {
  readonly variables: readonly PlotVariable[];
  readonly onVariablesChange: (variables: readonly PlotVariable[]) => void;
}

/** Values with a name, which the expressions use and the user drags. */
export const PlotVariablesList = memo(
  function PlotVariablesList(props: PlotVariablesListProps): ReactNode {
    const { onVariablesChange, variables } = props;
    const add = () => onVariablesChange([...variables, { type: "value", name: "a", value: 1 }]);
    return (
      <div className="plot-variables">
        <div className="plot-variables-header">
          Variables
          <button type="button" title="Add Variable" aria-label="Add Variable" onClick={add}>
            <Icon name="add" size={14} />
          </button>
        </div>
        <div className="plot-variables-rows">
          {variables.map((variable, index) => {
            if (variable.type !== "value") return null;
            const change = (part: Partial<PlotVariable>) =>
              onVariablesChange(variables.with(index, { ...variable, ...part }));
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: names may stand twice
              <div className="plot-variable" key={index}>
                <input
                  className="plot-variable-name"
                  type="text"
                  value={variable.name}
                  autoComplete="off"
                  spellCheck={false}
                  aria-label="Name"
                  onFocus={(event) => event.target.select()}
                  onChange={({ target }) => change({ name: [...target.value][0] ?? "" })}
                />
                =
                <NumericInput
                  value={variable.value}
                  step={variable.step ?? 1}
                  min={Number.MIN_SAFE_INTEGER}
                  max={Number.MAX_SAFE_INTEGER}
                  decimals={12}
                  ariaLabel={`Value of ${variable.name}`}
                  style={{ width: 80 }}
                  onValueChanged={(value = 0) => change({ value })}
                />
                <button
                  type="button"
                  className="plot-hover-button"
                  title="Remove"
                  aria-label="Remove"
                  onClick={() => onVariablesChange(variables.toSpliced(index, 1))}
                >
                  <Icon name="close" size={12} />
                </button>
              </div>
            );
          })}
        </div>
      </div>
    );
  },
  (previous, next) => previous.variables === next.variables,
);
