import type { CSSProperties, ReactNode } from "react";
import "./DialogStatus.css";
import { ProgressBar } from "../controls/ProgressBar.tsx";

interface DialogStatusProps {
  message?: ReactNode;
  tone?: "info" | "error" | "warning" | "success";
  busy?: boolean;
  /** The fraction that is done, while busy. */
  progress?: number;
  style?: CSSProperties;
}

/** The line in which a dialog tells how its work goes. */
export function DialogStatus(props: DialogStatusProps) {
  const { message, tone = "info", busy, progress, style } = props;
  if (!message && !busy) return null;
  return (
    <div className={`ui-dialog-status ui-dialog-status-${tone}`} style={style}>
      {busy && <ProgressBar progress={progress} />}
      {message && <div role={tone === "error" ? "alert" : "status"}>{message}</div>}
    </div>
  );
}
