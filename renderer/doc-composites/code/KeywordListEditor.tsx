/*
 * Lays out a labelled text area for a list of words, with a toggle for capitals where one is
 * wanted. Both are controlled: an edit goes to the owner and shows only when it comes back in the
 * props.
 */
import type { ReactNode } from "react";
import { classNames } from "../../ui/dom/classNames.ts";

interface LabeledSectionProps {
  readonly label: ReactNode;
  readonly children?: ReactNode;
}

export function LabeledSection({ children, label }: LabeledSectionProps) {
  return (
    <div className="labeled-section">
      <div className="labeled-section-label">{label}</div>
      {children}
    </div>
  );
}

interface KeywordListEditorProps {
  readonly label: string;
  /** The words. */
  readonly value: string | undefined;
  readonly placeHolder?: string | undefined;
  readonly caseInsensitive?: boolean | undefined;
  readonly showCaseInsensitive?: boolean | undefined;
  /**
   * Gets both values whichever one changed, so the owner can store them together without losing
   * the other. Without the toggle, the second is just what was passed in.
   */
  readonly onValueChange: (words: string, caseInsensitive: boolean | undefined) => void;
}

/** A list of words, and whether capitals count in them. */
export function KeywordListEditor(props: KeywordListEditorProps): ReactNode {
  const { caseInsensitive, label, onValueChange, placeHolder, value = "" } = props;
  // Unset counts as off, so the first click reports true, along with the words as they are.
  const toggle = props.showCaseInsensitive && (
    <button
      type="button"
      className={classNames("case-toggle", caseInsensitive && "enabled")}
      title="Disable/Enable Case Insensitive"
      aria-pressed={Boolean(caseInsensitive)}
      onClick={() => onValueChange(value, !caseInsensitive)}
    >
      i
    </button>
  );
  return (
    <LabeledSection
      label={
        <>
          {label}
          {toggle}
        </>
      }
    >
      <textarea
        value={value}
        placeholder={placeHolder}
        aria-label={label}
        spellCheck={false}
        rows={1}
        onChange={({ target }) => onValueChange(target.value, caseInsensitive)}
      />
    </LabeledSection>
  );
}
