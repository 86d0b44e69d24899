/*
 * Edits the labels as five flat texts, although they are stored with the two for marks in a nested
 * record. toTexts flattens them with the usual labels filled in, and toStored turns the texts
 * back, leaving out those that equal the usual ones. The edits stay in local state until OK.
 */
import { useState } from "react";
import type { PageSettings } from "../../model/records/types.ts";
import {
  type WorksheetLabels,
  worksheetLabelsModule,
} from "../../model/records/worksheetLabelsModule.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField, FormLayout, TextInput } from "../../ui/controls/formParts.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";

/**
 * Undefined stands for a document without labels of its own.
 */
type StoredLabels = PageSettings["worksheetLabels"];

interface WorksheetLabelsDialogProps {
  readonly labels: StoredLabels;
  /** Gets the same record when nothing changed, and none when every label is the usual one. */
  readonly onOk: (labels: StoredLabels) => void;
  readonly onCancel: () => void;
}

/**
 * The keys are those of Texts, and the order is that of the form. A placeholder is passed to the
 * validation of its label and selects the note below the field.
 */
const fields = [
  { key: "exerciseHeading", name: "Exercise heading", placeholder: "number" },
  { key: "hintHeading", name: "Hint heading", placeholder: undefined },
  { key: "solutionHeading", name: "Solution heading", placeholder: undefined },
  { key: "one", name: "One mark", placeholder: "count" },
  { key: "other", name: "Several marks", placeholder: "count" },
] as const;

const placeholderNotes = {
  number: "{number} is the number of the exercise.",
  count: "{count} is the number of marks.",
};

type Texts = Readonly<Record<(typeof fields)[number]["key"], string>>;

/**
 * Evaluated while the module loads, which works because toTexts is a hoisted function declaration.
 */
const usualTexts = toTexts(worksheetLabelsModule.defaultWorksheetLabels);

/** The words that exercises and worksheets of the document use, for example in another language. */
export function WorksheetLabelsDialog({ labels, onOk, onCancel }: WorksheetLabelsDialogProps) {
  // Fixed at the first render, so that isChanged compares with what the user saw first even if
  // other labels arrive meanwhile.
  const [initial] = useState(() =>
    toTexts(worksheetLabelsModule.getWorksheetLabels({ worksheetLabels: labels })),
  );
  const [texts, setTexts] = useState(initial);
  // One entry for each field in the same order, since the form finds its error by index. A single
  // problem disables OK.
  const problems = fields.map(({ key, placeholder }) =>
    worksheetLabelsModule.validateWorksheetLabel(texts[key], placeholder),
  );
  // Compares texts, so typing something and taking it back counts as no change. OK then returns
  // the labels it was given, and the caller can tell by identity.
  const isChanged = fields.some(({ key }) => texts[key] !== initial[key]);
  return (
    <DialogFrame
      show
      title="Worksheet Labels"
      size="medium"
      style={{ ...modalService.getCenterStyle(), width: 440 }}
      isOkDisabled={problems.some(Boolean)}
      onOk={() => onOk(isChanged ? toStored(texts) : labels)}
      onCancel={onCancel}
    >
      <FormLayout>
        {fields.map(({ key, name, placeholder }, index) => (
          <FormField
            key={key}
            label={name}
            error={problems[index]}
            description={placeholder && placeholderNotes[placeholder]}
          >
            <TextInput
              value={texts[key]}
              onChange={(event) => setTexts({ ...texts, [key]: event.target.value })}
            />
          </FormField>
        ))}
        <Button onClick={() => setTexts(usualTexts)}>Restore Defaults</Button>
      </FormLayout>
    </DialogFrame>
  );
}

function toTexts({ marks, ...headings }: WorksheetLabels): Texts {
  return { ...headings, ...marks };
}

/** Only the labels of the user's own: the others follow the program. */
function toStored(texts: Texts): StoredLabels {
  // A text that equals the usual one is left out, even if the document had stored it before.
  const pick = (...keys: (keyof Texts)[]) =>
    Object.fromEntries(
      keys.filter((key) => texts[key] !== usualTexts[key]).map((key) => [key, texts[key]]),
    );
  const marks = pick("one", "other");
  // The nested record is added only if it has a member. If just "one" differs, the result is {
  // marks: { one: ... } } without any heading.
  const stored = {
    ...pick("exerciseHeading", "hintHeading", "solutionHeading"),
    ...(Object.keys(marks).length > 0 && { marks }),
  };
  return Object.keys(stored).length > 0 ? stored : undefined;
}
