/*
 * Edits the rule for numbers: whether they are coloured, what may stand before and after them, and
 * which decimal separator they have. It keeps no state, and each control reports a whole new rule,
 * made of the old one and its own field.
 */
import type { ReactNode } from "react";
import type { NumberRule } from "../../model/records/codeLanguageRecords.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { LabeledSection } from "./KeywordListEditor.tsx";

interface NumberRuleEditorProps {
  readonly numbers: NumberRule | undefined;
  readonly onNumbersChange: (numbers: NumberRule) => void;
}

const separators = [
  { key: "none", value: "None" },
  { key: "comma", value: "Comma" },
  { key: "dot", value: "Dot" },
  { key: "both", value: "Comma, Dot" },
] as const;

const parts = [
  { name: "prefix", placeholder: "Allow Prefix" },
  { name: "suffix", placeholder: "Allow Suffix" },
] as const;

/** What counts as a number. */
export function NumberRuleEditor({ numbers, onNumbersChange }: NumberRuleEditorProps): ReactNode {
  // A missing rule counts as off, but a rule without `disabled` as on. So typing the prefix 0x
  // where there was no rule gives `{ prefix: "0x" }`, and the box becomes checked. Unchecking it
  // keeps the prefix for later.
  const isEnabled = numbers !== undefined && !numbers.disabled;
  return (
    <div className="number-rule">
      <LabeledSection
        label={
          <CheckBox
            name="Numbers"
            checked={isEnabled}
            onValueChanged={(checked) => onNumbersChange({ ...numbers, disabled: !checked })}
          />
        }
      >
        {parts.map(({ name, placeholder }) => (
          <input
            key={name}
            value={numbers?.[name] ?? ""}
            placeholder={placeholder}
            aria-label={placeholder}
            spellCheck={false}
            onChange={({ target }) => onNumbersChange({ ...numbers, [name]: target.value })}
          />
        ))}
      </LabeledSection>
      <LabeledSection label="Decimal Separator">
        <SelectBox
          data={separators}
          value={numbers?.separator ?? "none"}
          width={150}
          ariaLabel="Decimal Separator"
          onChange={(separator) => onNumbersChange({ ...numbers, separator })}
        />
      </LabeledSection>
    </div>
  );
}
