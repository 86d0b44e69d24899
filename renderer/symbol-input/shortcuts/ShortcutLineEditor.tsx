/*
 * Wraps a MathEditor around a single line of a shortcut, in text or in mathematics. The line is
 * turned into an editor model once, at construction, and from then on the MathEditor owns the
 * content. The parent works through a ref: it reads the line with getModelLine and replaces it
 * with updateModelLine, because a changed lineModel prop has no effect after the first render.
 */
import { Component, createRef, type ReactElement, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { LineModel } from "../../model/records/types.ts";
import { type ShortcutMode, shortcutLineModel } from "./shortcutLineModel.ts";

interface ShortcutLineEditorProps {
  readonly mode: ShortcutMode;
  readonly lineModel: LineModel | undefined;
  readonly mtSettings: Partial<GeneralSettings>;
  /** Without it the editor has no toolbar. */
  readonly requestRenderToolbar?: (toolbar: ReactElement) => void;
}

const marker = ["\\cursor-placement"];
/**
 * In text mode these names are passed as the whole of rootSymbolSupports; in math mode the marker
 * alone is passed, as an addition.
 */
const textSymbols = [
  ...marker,
  ...["\\inline-math", "\\$", "\\tolvane", "\\checkbox", "\\sub-script", "\\super-script"],
];

/** Edits the one line that a shortcut inserts. */
export class ShortcutLineEditor extends Component<ShortcutLineEditorProps> {
  private readonly editor = createRef<MathEditor>();
  /**
   * Also what getModelLine reads while the ref is still empty, before mount.
   */
  private readonly model = shortcutLineModel.wrap(this.props.lineModel, this.props.mode);

  /**
   * Rendering again would hand the MathEditor the starting model and its cursor route while the
   * user is typing.
   */
  override shouldComponentUpdate(): boolean {
    return false;
  }

  focus = (): void => this.editor.current?.requestFocusWithoutScroll();

  /** Nothing when it is empty. */
  getModelLine = (): LineModel | undefined =>
    shortcutLineModel.read(this.editor.current?.getModel() ?? this.model, this.props.mode);

  /**
   * The way to change the content from outside, since render runs once. Before the editor is
   * mounted it does nothing.
   */
  updateModelLine = (line: LineModel): void =>
    this.editor.current?.setModel(shortcutLineModel.wrap(line, this.props.mode));

  override render(): ReactNode {
    const { mode, mtSettings, requestRenderToolbar } = this.props;
    return (
      <div
        role="group"
        aria-label={mode === "math" ? "Content in mathematics" : "Content in text"}
        className="shortcut-line-editor"
      >
        <MathEditor
          ref={this.editor}
          model={this.model}
          selected={shortcutLineModel.findEnd(this.model, mode)}
          settings={mtSettings}
          oneMode={mode === "math" ? "math-mode" : undefined}
          multiline={false}
          restrictedView
          cursorHiddenOnLostFocus
          preventFocusOnCreated
          mathTemplatesDisable
          rootSymbolSupports={mode === "text" ? textSymbols : undefined}
          mathModeAdditionalSymbolSupports={marker}
          toolbarEnabled={requestRenderToolbar !== undefined}
          toolbarBasic
          toolbarExportOptionsHide
          requestRenderToolbar={requestRenderToolbar}
        />
      </div>
    );
  }
}
