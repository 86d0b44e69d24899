/*
 * Shows the manager of preset colours as a layer that the editor renders on request.
 * showColorPresetManager asks the target to render this handler, and close takes it away again.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { ColorPresetManager } from "./ColorPresetManager.tsx";

const PresetLayer = modalService.getModalDialog();

/** Lets the user change the colours that every colour picker offers. */
export class ColorPresetHandler extends EditorHandler {
  showColorPresetManager(): void {
    this.target.requestRender(this);
  }

  private readonly close = (): void => this.target.closeRender(this);

  private readonly save = async (colors: readonly string[]): Promise<void> => {
    // Closing waits for the change to be stored; if that rejects, the manager stays open. Without
    // a listener the await ends at once and the layer closes.
    await this.target.props.onUserSettingsChange?.({ type: "preset-colors", colors });
    this.close();
  };

  render(): ReactNode {
    const { requestColorPickerSettings } = this.target.getFixedContextHandler().getMtFuncs();
    return (
      <PresetLayer show>
        <ColorPresetManager
          presetColors={requestColorPickerSettings().presetColors}
          onSave={this.save}
          onCancel={this.close}
        />
      </PresetLayer>
    );
  }
}
