import type { CSSProperties, ReactNode } from "react";
import { classNames } from "../dom/classNames.ts";
import { Icon } from "../icons/icons.tsx";
import "./UiNote.css";

interface UiNoteProps {
  tone?: "info" | "warning" | "error";
  title?: ReactNode;
  /** One line without the title. */
  compact?: boolean;
  /** Content at the end, such as a small button. */
  action?: ReactNode;
  children?: ReactNode;
  className?: string;
  style?: CSSProperties;
}

const toneLabels = { info: "Information", warning: "Warning", error: "Error" };

export function UiNote(props: UiNoteProps) {
  const { tone = "info", title, compact, action, children, className, style } = props;
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles take a name
    <div
      role={tone === "error" ? "alert" : "note"}
      aria-label={toneLabels[tone]}
      className={classNames(`ui-note ui-note-${tone}`, compact && "ui-note-compact", className)}
      style={style}
      title={compact && typeof children === "string" ? children : undefined}
    >
      <Icon name={tone} />
      <div className="ui-note-text">
        {title && !compact && <div className="ui-note-title">{title}</div>}
        {children}
      </div>
      {action}
    </div>
  );
}
