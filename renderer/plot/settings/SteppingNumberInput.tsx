/*
 * Edits a number through a text draft, so that half-typed input can stay in the field while the
 * parent keeps receiving numbers. Focus starts the draft from the value, typing and the arrow keys
 * update both the draft and the parent, and blur drops the draft. While the draft exists, a value
 * that changes from outside is not displayed.
 */
import { type KeyboardEvent, type ReactNode, useState } from "react";
import { parseNumberOr } from "../../model/environment/numericText.ts";

interface SteppingNumberInputProps {
  readonly value: number;
  readonly label: string;
  readonly min?: number;
  readonly max?: number;
  readonly isInteger?: boolean;
  readonly width?: number;
  readonly onChange: (value: number) => void;
}

/** A number whose arrow keys change the last decimal that was typed. */
export function SteppingNumberInput(props: SteppingNumberInputProps): ReactNode {
  const { isInteger, label, onChange, value, width = 50 } = props;
  const { max = Number.POSITIVE_INFINITY, min = Number.NEGATIVE_INFINITY } = props;
  const [text, setText] = useState<string>();
  // Rounding comes before the limits, so a limit that is not whole is returned as it stands.
  const bound = (number: number) =>
    Math.min(Math.max(isInteger ? Math.round(number) : number, min), max);

  const type = (typed: string) => {
    setText(typed);
    onChange(bound(parseNumberOr(typed, value)));
  };
  const handleKey = (event: KeyboardEvent) => {
    if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
    // Otherwise the browser would also move the caret to the start or end of the text.
    event.preventDefault();
    const direction = event.key === "ArrowUp" ? 1 : -1;
    const stepped = getStepped(text ?? String(value), value, direction, isInteger);
    const next = Number(bound(stepped.value).toFixed(stepped.decimals));
    setText(String(next));
    onChange(next);
  };
  return (
    <input
      {...numberField}
      aria-label={label}
      value={text ?? String(value)}
      style={{ width }}
      onFocus={(event) => {
        setText(String(value));
        event.target.select();
      }}
      onBlur={() => setText(undefined)}
      onChange={(event) => type(event.target.value)}
      onKeyDown={handleKey}
    />
  );
}

/** A small field that takes text: what is being typed may not be a number yet. */
export const numberField = {
  className: "plot-number-field",
  type: "text",
  inputMode: "decimal",
  autoComplete: "off",
  spellCheck: false,
} as const;

/**
 * The step is one unit of the last typed decimal: "0.2" has one decimal, so ArrowUp adds 0.1. The
 * sum is 0.30000000000000004 in floating point, and the caller's toFixed turns it into 0.3. Text
 * that is not a number steps the last value by 1.
 */
function getStepped(text: string, value: number, direction: number, isInteger = false) {
  const typed = parseNumberOr(text, Number.NaN);
  const isNumber = !Number.isNaN(typed);
  const decimals = isNumber ? (text.split(/[.,]/)[1]?.length ?? 0) : 0;
  return {
    value: (isNumber ? typed : value) + direction * 10 ** -decimals,
    decimals: Math.max(decimals, isInteger ? 0 : 2),
  };
}
