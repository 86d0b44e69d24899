import type { ReactNode } from "react";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import "./classroom.css";
import { getOpenButton } from "./courseControls.tsx";

interface CourseDocumentEntryProps {
  readonly name: ReactNode;
  readonly time: ReactNode;
  /** In front of the name. */
  readonly mark?: ReactNode;
  /** The document, or what it was made from, is in the selected tab. */
  readonly isOpen: boolean;
  readonly onOpen: () => void;
  readonly onOpenOriginal?: () => void;
}

const originalItems = [{ value: "open-original", display: "Open Original Doc" }];

/** A line for one document: what it is, when it changed, and the ways to open it. */
export function CourseDocumentEntry(props: CourseDocumentEntryProps) {
  const { name, time, mark, isOpen, onOpen, onOpenOriginal } = props;
  return (
    <div className="course-entry">
      <SidebarIcon name={isOpen ? "documentOutlined" : "document"} />
      {mark}
      <span className="course-name">{name}</span>
      {time}
      {getOpenButton(onOpen)}
      {onOpenOriginal && (
        <MenuButton
          label="..."
          ariaLabel="More"
          caret={false}
          containerStyle={{ width: 150 }}
          items={originalItems}
          onItemSelect={onOpenOriginal}
        />
      )}
    </div>
  );
}
