// Small parts that the lists of a course are put together from.
import type { CSSProperties, ReactElement } from "react";
import { Button } from "../../ui/controls/Button.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import "./classroom.css";
import { ltiTimeFormat } from "./ltiTimeFormat.ts";

/** "created 3 days ago" with the exact time as its tooltip; nothing without a time. */
export function timeAgo(time: number | string | undefined, prefix: string): ReactElement | null {
  // Zero and an empty string count as no time as well. Returning null lets a caller put something
  // in its place with ??, as the list of students' copies does with "not modified".
  if (!time) return null;
  return (
    <span className="course-time" title={ltiTimeFormat.formatTimestamp(time)}>
      {prefix} {ltiTimeFormat.fromNow(time)}
    </span>
  );
}

/**
 * The label can be replaced for buttons that open something else, such as "Open Original" or "Show
 * Key".
 */
export function getOpenButton(action: () => void, label = "Open"): ReactElement {
  return (
    <Button variant="toolbar" className="course-open" onClick={action}>
      {label}
    </Button>
  );
}

interface LtiSearchBoxProps {
  readonly value: string;
  readonly onValueChange: (text: string) => void;
  readonly inputStyle?: CSSProperties;
}

/**
 * Keeps no text of its own: the owner passes value and must store what onValueChange reports, or
 * typing has no effect. inputStyle goes to the surrounding div, not to the input itself.
 */
export function LtiSearchBox({ value, onValueChange, inputStyle }: LtiSearchBoxProps) {
  return (
    <div className="course-search" style={inputStyle}>
      <SidebarIcon name="search" width={12} />
      <TextInput
        aria-label="Filter by name"
        placeholder="Filter by name"
        spellCheck={false}
        className={value ? "with-text" : undefined}
        value={value}
        onChange={(event) => onValueChange(event.target.value)}
      />
    </div>
  );
}
