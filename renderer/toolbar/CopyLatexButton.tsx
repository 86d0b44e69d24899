/*
 * Draws a menu button whose main part exports the LaTeX and whose single entry copies it. The copy
 * handler is also attached to a hidden button, which gives the keyboard shortcut something to
 * click.
 */
import type { ReactNode } from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { commandKeyName } from "../ui/menus/commandKeys.ts";
import { MenuButton } from "../ui/menus/MenuButton.tsx";

interface CopyLatexButtonProps {
  readonly onExportLatex: () => void;
  readonly onCopyLatexToClipboard: () => void;
}

/** Shows the LaTeX of what is around the caret, or copies it at once. */
export function CopyLatexButton(props: CopyLatexButtonProps): ReactNode {
  // One answer governs both ways to copy: without clipboard support the list is empty and the
  // hidden button is absent, while exporting stays available.
  const canCopy = appEnvironment.supportCopyMathImageToClipboard();
  const copy = {
    value: "latex-to-clipboard",
    display: (
      <span className="menu-item-with-keys">
        Copy Latex to Clipboard <small>({commandKeyName}+Shift+J)</small>
      </span>
    ),
  };
  // The hidden button sits outside the menu, so it is there to be pressed while the list is
  // closed.
  return (
    <>
      <MenuButton
        label="Latex"
        title="Export Latex"
        buttonWithMoreOptionsStyle
        buttonWithMoreOptionsStyleClass="btn-normal"
        buttonWithMoreOptionsTitle="Export Latex"
        containerStyle={{ width: 270 }}
        items={canCopy ? [copy] : []}
        onMainButtonClick={props.onExportLatex}
        onItemSelect={props.onCopyLatexToClipboard}
      />
      {canCopy && (
        // The keys of the editor press it
        <button
          type="button"
          hidden
          className="hidden-cp-latex"
          onClick={props.onCopyLatexToClipboard}
        />
      )}
    </>
  );
}
