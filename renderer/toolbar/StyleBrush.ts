import { getController } from "../editor-input/editorContainerController.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { scheduler } from "../model/environment/scheduler.ts";
import type { BlockStyle, CursorRoute } from "../model/records/types.ts";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";

/**
 * Carries a copied style to the next text that the user selects. The selection is complete once the
 * mouse button or Shift is released; Escape or a second press of the toolbar's button drops the
 * style.
 */
export class StyleBrush {
  private readonly editor: MathEditor;
  private readonly onChange: () => void;
  private style: BlockStyle | undefined;
  private source: CursorRoute | undefined;

  constructor(editor: MathEditor, onChange: () => void) {
    this.editor = editor;
    this.onChange = onChange;
  }

  isLoaded = (): boolean => this.style !== undefined;

  toggle(): void {
    if (this.isLoaded()) {
      this.drop();
      return;
    }
    this.style = getController(this.editor).getShownStyle(this.editor.getContainerModel());
    this.source = this.editor.getSafeExtendedSelected();
    document.addEventListener("mouseup", this.handleRelease);
    document.addEventListener("keyup", this.handleRelease);
    keydownStack.stack(this.handleKey);
    this.onChange();
  }

  drop(): void {
    if (!this.isLoaded()) return;
    this.style = undefined;
    document.removeEventListener("mouseup", this.handleRelease);
    document.removeEventListener("keyup", this.handleRelease);
    keydownStack.remove(this.handleKey);
    this.onChange();
  }

  private readonly handleKey = (info: KeyInfo) => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.drop();
  };

  private readonly handleRelease = (event: Event) => {
    if (event instanceof KeyboardEvent && event.key !== "Shift") return;
    // The editor has its selection after its own handling of the release.
    scheduler.next(() => this.paint());
  };

  private paint(): void {
    if (this.editor.unMounted) {
      this.drop();
      return;
    }
    const selected = this.editor.getSafeExtendedSelected();
    if (!this.style || !selected || selected === this.source) return;
    const cm = this.editor.getContainerModel();
    // A formula has one font and size for all of it.
    const { fontName: _name, fontSize: _size, textDecoration: _line, ...inFormula } = this.style;
    const style = cm.isMathModeSelected() ? inFormula : this.style;
    this.editor.handleResult(getController(this.editor).overrideStyle(cm, style));
    this.drop();
  }
}
