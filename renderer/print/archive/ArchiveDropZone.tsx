/*
 * Passes a dropped file and one picked in the input through the same check, which hands the caller
 * the first file unless the zone is disabled.
 */
import { useState } from "react";
import { classNames } from "../../ui/dom/classNames.ts";

interface ArchiveDropZoneProps {
  readonly disabled: boolean;
  /** Of the chosen file. */
  readonly name: string | undefined;
  readonly onFile: (file: File) => void;
}

/** Takes a file by drop or choice. */
export function ArchiveDropZone({ disabled, name, onFile }: ArchiveDropZoneProps) {
  const [isDraggedOver, setDraggedOver] = useState(false);
  const choose = (files: FileList | null) => {
    // Further files are ignored, and a null or empty list does nothing. The disabled check matters
    // for drops, which land on the label and not on the disabled input.
    const file = files?.[0];
    if (file && !disabled) onFile(file);
  };
  return (
    <label
      className={classNames("archive-drop-zone", isDraggedOver && !disabled && "dragged-over")}
      onDragOver={(event) => {
        // Browsers allow a drop only where the drag-over default is prevented.
        event.preventDefault();
        setDraggedOver(true);
      }}
      onDragLeave={() => setDraggedOver(false)}
      onDrop={(event) => {
        // Keeps the browser from opening the file itself.
        event.preventDefault();
        setDraggedOver(false);
        choose(event.dataTransfer.files);
      }}
    >
      <input
        type="file"
        accept=".tolvane"
        disabled={disabled}
        onChange={({ target }) => {
          // Runs before the reset below, which empties the input's file list.
          choose(target.files);
          // The same file can be chosen again.
          target.value = "";
        }}
      />
      <span>{name ?? "Drop .tolvane file here, or click to select "}</span>
    </label>
  );
}
