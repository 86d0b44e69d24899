/*
 * Shows a modal dialog in which one line is edited, with the toolbar and the line editor as
 * siblings joined through refs. The editor hands its toolbar element up through a callback, and
 * the slot renders it. The edited line stays in the editor until OK reads it from there and passes
 * it to the caller.
 */
import { createRef, type ReactElement, useEffect, useState } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { LineModel } from "../../model/records/types.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { EditorToolbarSlot } from "../EditorToolbarSlot.tsx";
import { ShortcutLineEditor } from "./ShortcutLineEditor.tsx";
import type { ShortcutMode } from "./shortcutLineModel.ts";

interface ShortcutContentDialogProps {
  readonly mode: ShortcutMode;
  readonly lineModel: LineModel | undefined;
  readonly mtSettings: Partial<GeneralSettings>;
  /** Gets nothing after Cancel and for an empty line. */
  readonly onClose: (line?: LineModel) => void;
}

const ModalDialog = modalService.getModalDialog();

/** More room, and a toolbar, for the line of a shortcut. */
export function ShortcutContentDialog(props: ShortcutContentDialogProps) {
  const { lineModel, mode, mtSettings, onClose } = props;
  // Kept in state, since a new ref at each render would run the focus effect again.
  const [editor] = useState(() => createRef<ShortcutLineEditor>());
  const [toolbar] = useState(() => createRef<EditorToolbarSlot>());
  // The outer function is only the initializer that React calls once; the inner one is the stable
  // callback. A request made before the slot is mounted is dropped.
  const [showToolbar] = useState(
    () => (element: ReactElement) => toolbar.current?.requestRender(element),
  );
  // The dialog below holds the focus until this one stands.
  useEffect(() => scheduler.next(() => editor.current?.focus()), [editor]);
  // Changes are found by identity, so an equal copy of the line counts as changed, too.
  return (
    <ModalDialog show>
      <DialogFrame
        show
        title="Edit shortcut content"
        size="large"
        style={{ ...modalService.getCenterStyle(), width: 650, maxWidth: "95vw" }}
        btnLarge
        disableEscapeToClose
        hasChanges={() => editor.current?.getModelLine() !== lineModel}
        onOk={() => onClose(editor.current?.getModelLine())}
        onCancel={() => onClose()}
      >
        <div className="shortcut-content">
          <EditorToolbarSlot ref={toolbar} />
          <ShortcutLineEditor
            ref={editor}
            mode={mode}
            lineModel={lineModel}
            mtSettings={mtSettings}
            requestRenderToolbar={showToolbar}
          />
        </div>
      </DialogFrame>
    </ModalDialog>
  );
}
