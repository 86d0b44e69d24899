/*
 * Lists the plot's named values with fields for name and number and buttons to add and remove
 * them. It keeps no copy of the list: edits send a new array to `onVariablesChange`, and the rows
 * follow when it returns as a prop. Only `VariableName` has state, for a command that is still
 * being typed.
 */
import { memo, type ReactNode, useState } from "react";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { toPlainLetters } from "../editorModelToExpression.ts";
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
            // Other types get no row but stay in the array. Skipping them here instead of
            // filtering first keeps `index` valid for the full list, on which `with` and
            // `toSpliced` work.
            if (variable.type !== "value") return null;
            // Copies both the array and the variable. The memo compares the array by identity, so
            // a change in place would not be drawn.
            const change = (part: Partial<PlotVariable>) =>
              onVariablesChange(variables.with(index, { ...variable, ...part }));
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: names may stand twice
              <div className="plot-variable" key={index}>
                <VariableName name={variable.name} onNameChange={(name) => change({ name })} />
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

interface VariableNameProps {
  readonly name: string;
  readonly onNameChange: (name: string) => void;
}

/** One character, which may be typed as a command: \mu. */
function VariableName({ name, onNameChange }: VariableNameProps): ReactNode {
  // Holds the text while it gives no letter yet, and is undefined otherwise; the field then shows
  // `name`.
  const [command, setCommand] = useState<string>();
  const type = (text: string) => {
    // Spreading splits by code points, so a letter made of two UTF-16 units stays whole. Of "xy"
    // only "x" is kept.
    const letter = text.startsWith("\\") ? findLetter(text) : [...text][0];
    // An empty field is finished, not pending: it sets the name to "". For a command such as \mu
    // the name stays untouched until a letter is found; then the pending text is cleared and the
    // letter shows. Leaving the field earlier discards the text and brings the old name back.
    const isUnfinished = letter === undefined && text !== "";
    setCommand(isUnfinished ? text : undefined);
    if (!isUnfinished) onNameChange(letter ?? "");
  };
  return (
    <input
      className="plot-variable-name"
      type="text"
      value={command ?? name}
      style={command ? { width: `${command.length + 1}ch` } : undefined}
      autoComplete="off"
      spellCheck={false}
      aria-label="Name"
      onFocus={(event) => event.target.select()}
      onBlur={() => setCommand(undefined)}
      onChange={({ target }) => type(target.value)}
    />
  );
}

/**
 * An unknown command becomes "", which fails the pattern just as a symbol that isn't exactly one
 * letter does; both give undefined, so the caller goes on waiting.
 */
function findLetter(command: string): string | undefined {
  const letter = toPlainLetters(symbolRegistry.getByName(command)?.symbol ?? "");
  return /^\p{L}$/u.test(letter) ? letter : undefined;
}
