/*
 * Draws a message box whose tone picks the role, the spoken name, the class and the icon. An error
 * gets the alert role, which screen readers announce when it appears; info and warning are a note,
 * read in passing.
 */
import type { ReactNode } from "react";
import { Icon } from "../icons/icons.tsx";
import "./UiNote.css";

interface UiNoteProps {
  tone?: "info" | "warning" | "error";
  title?: ReactNode;
  /** Content at the end, such as a small button. */
  action?: ReactNode;
  children?: ReactNode;
}

const toneLabels = { info: "Information", warning: "Warning", error: "Error" };

export function UiNote(props: UiNoteProps) {
  const { tone = "info", title, action, children } = props;
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles take a name
    <div
      role={tone === "error" ? "alert" : "note"}
      aria-label={toneLabels[tone]}
      className={`ui-note ui-note-${tone}`}
    >
      <Icon name={tone} />
      <div className="ui-note-text">
        {title && <div className="ui-note-title">{title}</div>}
        {children}
      </div>
      {action}
    </div>
  );
}
