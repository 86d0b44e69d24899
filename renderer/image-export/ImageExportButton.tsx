/*
 * Shows the button and menu for picture exports and opens the export dialog in the mode that was
 * picked. One state field drives everything: it is null while the dialog is closed and otherwise
 * names the mode. The main button, the menu items and the hidden buttons all go through the same
 * opening function.
 */
import { Component, type ReactNode } from "react";
import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import { ImageExportDialog } from "./ImageExportDialog.tsx";
import "./imageExport.css";
import type { ImageExportRequestType } from "./types.ts";

interface ImageExportButtonProps {
  readonly fixedContextHandler: FixedContextHandler;
  /** The drawn math area, or the `math-diagram` element, at the time of the call. */
  readonly requestMathAreaElement: () => HTMLElement | undefined;
  /**
   * A diagram has no menu item for exporting all math areas.
   */
  readonly isDiagram?: boolean;
}

interface ImageExportButtonState {
  readonly showExportDialog: ImageExportRequestType | null;
}

/** Exports the math area at the caret, or a diagram, as a picture. Its menu has the ways without the options. */
export class ImageExportButton extends Component<ImageExportButtonProps, ImageExportButtonState> {
  override state: ImageExportButtonState = { showExportDialog: null };

  /**
   * New props alone don't cause a render; they show up when the dialog next opens, closes or
   * changes its mode. The element is therefore asked for through a function instead of being
   * passed as a value.
   */
  override shouldComponentUpdate(_next: ImageExportButtonProps, state: ImageExportButtonState) {
    return state.showExportDialog !== this.state.showExportDialog;
  }

  private readonly open = (showExportDialog: ImageExportRequestType) => {
    if (showExportDialog === "all") {
      // The dialog finds the areas by searching the elements of the page, so the page has to be
      // drawn before the dialog counts them.
      drawWholePage(this.props.fixedContextHandler.getMtFuncs().getMathTypeHtmlElement());
    }
    this.setState({ showExportDialog });
  };
  /**
   * Going back to null unmounts the dialog, and with it the body, which stores its options at that
   * moment.
   */
  private readonly close = () => this.setState({ showExportDialog: null });

  override render(): ReactNode {
    const { isDiagram } = this.props;
    const { showExportDialog } = this.state;
    // One check governs both the menu items and the hidden buttons, so the keys offer no copy that
    // the menu lacks.
    const canCopy = appEnvironment.supportCopyMathImageToClipboard();
    return (
      <>
        <MenuButton<ImageExportRequestType>
          label="Image"
          title="Export Image"
          buttonWithMoreOptionsStyle
          buttonWithMoreOptionsStyleClass="btn-normal save-as-svg"
          buttonWithMoreOptionsTitle="Export Image"
          containerStyle={{ width: 310 }}
          items={[
            ...(isDiagram
              ? []
              : [{ value: "all" as const, display: "Export All Math Containers" }]),
            ...(canCopy ? copyItems : []),
          ]}
          onMainButtonClick={() => this.open("single")}
          onItemSelect={(type) => type && this.open(type)}
        />
        {canCopy && (
          // The keys of the editor press these
          <>
            <button
              type="button"
              hidden
              className="hidden-cp-image"
              onClick={() => this.open("clipboard")}
            />
            <button
              type="button"
              hidden
              className="hidden-cp-svg"
              onClick={() => this.open("svg-to-clipboard")}
            />
          </>
        )}
        {showExportDialog && (
          <ImageExportDialog {...this.props} type={showExportDialog} onClose={this.close} />
        )}
      </>
    );
  }
}

/**
 * Declared after the class but read only in render, which runs once the module has been evaluated.
 */
const copyItems = [
  {
    value: "clipboard" as const,
    display: <WithKeys text="Copy as Image to Clipboard" letter="L" />,
  },
  {
    value: "svg-to-clipboard" as const,
    display: <WithKeys text="Copy as SVG Code to Clipboard" letter="G" />,
  },
];

/**
 * The letter is only shown here; with "L" the text ends in "(Ctrl+Shift+L)" outside the Mac.
 * Nothing here binds the key.
 */
function WithKeys({ letter, text }: { readonly text: string; readonly letter: string }) {
  return (
    <span className="menu-item-with-keys">
      {text}
      <small>
        ({appEnvironment.isMac() ? "⌘" : "Ctrl"}+Shift+{letter})
      </small>
    </span>
  );
}
