/*
 * Shows a fixed list of keys and their effects in a modal dialog. The list is plain data that the
 * component turns into a definition list, and both ways out of the dialog, OK and cancel, end in
 * the same callback of the owner.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./quickStart.css";

const ModalDialog = modalService.getModalDialog();
/**
 * Read once when the module loads, because the list below is built at that time too.
 */
const control = appEnvironment.isMac() ? "⌘" : "Ctrl";

/**
 * The effect serves as the React key of its row, so no two rows may share a text. The same holds
 * for the keys within one row.
 */
const instructions: readonly (readonly [keys: readonly string[], effect: string])[] = [
  [["\\"], "opens the suggestion box, with all symbols and structures"],
  [["$"], "begins a formula in the text"],
  [["^"], "raises, and _ lowers what is typed next"],
  [["Tab"], "goes to the next part of a fraction, a root or a matrix"],
  [[control, "S"], "saves the document"],
  [[control, "F"], "finds text and mathematics"],
];

/** What a user needs most often, after the quick start. */
export function InstructionPopup({ onClose }: { readonly onClose: () => void }) {
  return (
    <ModalDialog show>
      <DialogFrame
        show
        title="The keys to remember"
        size="medium"
        style={modalService.getCenterStyle()}
        okLabel="Close"
        showCancel={false}
        onOk={onClose}
        onCancel={onClose}
      >
        <dl className="instructions">
          {instructions.map(([keys, effect]) => (
            <div key={effect}>
              <dt>
                {keys.map((key) => (
                  <kbd key={key}>{key}</kbd>
                ))}
              </dt>
              <dd>{effect}</dd>
            </div>
          ))}
        </dl>
      </DialogFrame>
    </ModalDialog>
  );
}
