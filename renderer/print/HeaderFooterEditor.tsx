/*
 * Wraps a `MathEditor` for the lines of a header or a footer, with a menu of page fields above it.
 * The model is made once from `lines`; after that, edits leave through `onLinesChanged` and a
 * replacement comes in through `setNewModel`. The editor hands its toolbar over as an element,
 * which `ToolbarOutlet` draws beside the menu. With `requestFullView` the component is the small
 * form with a button to enlarge it, and without it the large form.
 */
import { Component, createRef, type MouseEvent, type ReactElement, type ReactNode } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import type { EditorModel, LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { Button } from "../ui/controls/Button.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import "./headerFooter.css";
import { createHeaderFooterModel } from "./HeaderFooterPrintRenderer.tsx";
import { printInfoDefaults } from "./printInfoDefaults.ts";
import type { PageSide } from "./types.ts";

/**
 * The values are names looked up in `symbolRegistry`. A name it doesn't know is left out of the
 * menu, so an entry here isn't enough to make a command appear.
 */
const pageInsertItems = [
  { value: "\\page-number", display: "Add Page Number" },
  { value: "\\page-count", display: "Add Page Count" },
  { value: "\\page-section-level-1", display: "Add Page Section Level 1" },
  { value: "\\page-section-level-2", display: "Add Page Section Level 2" },
  { value: "\\page-section-level-3", display: "Add Page Section Level 3" },
] as const;

/**
 * Goes to the text mode of the small form, while the menu takes `insertItems`, which has the image
 * as well.
 */
const pageCommands = pageInsertItems.map(({ value }) => value);

/** There is no bar beside these editors that has it, and many a page begins with a logo. */
const insertItems = [...pageInsertItems, { value: "\\inline-image", display: "Add Image" }];

interface HeaderFooterEditorProps {
  readonly fixedContextHandler: FixedContextHandler;
  readonly type: PageSide;
  /** Of the printed text, in pixels. */
  readonly pageWidth: number;
  /**
   * Read once, when the component is created. Other lines passed later don't reach the editor; use
   * `setNewModel` or a new key.
   */
  readonly lines: readonly LineModel[];
  /**
   * Called with the whole list of lines after a change of the model, not with the difference.
   */
  readonly onLinesChanged: (lines: readonly LineModel[]) => void;
  /** Opens a larger editor with what this one holds. */
  readonly requestFullView?: (model: EditorModel) => void;
}

/** Edits what stands above or below the text of the pages. Its tools show once it is in use. */
export class HeaderFooterEditor extends Component<
  HeaderFooterEditorProps,
  { readonly isUsed: boolean }
> {
  /**
   * Without `requestFullView` the tools show from the start. In the small form the first focus
   * sets this to true, and nothing here sets it back, so the tools stay after the focus has left.
   */
  override state = { isUsed: !this.props.requestFullView };
  private readonly editor = createRef<MathEditor>();
  private readonly toolbar = createRef<ToolbarOutlet>();
  /**
   * Kept in a field so that each render passes the same object. Made in `render`, it would have a
   * new id and the old lines each time.
   */
  private readonly model = createHeaderFooterModel(
    this.props.lines,
    this.props.fixedContextHandler.getMtFuncs().getPageSettings(),
  );

  /**
   * Replaces what the editor holds, for a parent that has newer lines. Before mounting and after
   * unmounting there is no editor, and the call does nothing.
   */
  setNewModel = (model: EditorModel): void => this.editor.current?.setModel(model);

  /**
   * The command is looked up again on selection, and an unknown one inserts nothing.
   */
  private readonly requestAddItem = (command: string): void => {
    const info = symbolRegistry.getByName(command);
    if (info) this.editor.current?.insertBySymbolInfo(info);
  };

  /** Around the text the paper is as white as in it. */
  private readonly pressPaper = (event: MouseEvent): void => {
    // Presses inside the editor bubble up to the paper too, with an inner element as target. They
    // are left to the editor, which places its own caret.
    if (event.target !== event.currentTarget) return;
    // The browser's default for a press would move the focus away from the editor just as the next
    // line puts it there.
    event.preventDefault();
    this.editor.current?.requestFocusWithoutScroll();
  };

  /** The editor asks for its toolbar while it is drawn itself. */
  private readonly requestRenderToolbar = (element: ReactElement): void =>
    scheduler.next(() => this.toolbar.current?.setState({ element }));

  /**
   * The toolbar is hidden rather than left out while unused, so that `ToolbarOutlet` is mounted
   * and can take the element the editor sends during its first render. The focus handler waits a
   * little before it shows the tools, as they change the layout above the editor. The small form
   * doesn't take the focus on creation; otherwise a header and a footer side by side would compete
   * for it.
   */
  override render(): ReactNode {
    const { fixedContextHandler, type, pageWidth, requestFullView } = this.props;
    const funcs = fixedContextHandler.getMtFuncs();
    const { isUsed } = this.state;
    return (
      <div
        className="header-footer-editor"
        role="group"
        aria-label={titles[type]}
        onFocus={() => scheduler.waitALitteWhile(() => this.setState({ isUsed: true }))}
      >
        <div className="header-footer-tools role-toolbar-wrapper">
          {!isUsed && <span className="header-footer-title">{titles[type]}</span>}
          <div className="header-footer-toolbar" hidden={!isUsed}>
            <MenuButton<string>
              label="Page ..."
              ariaLabel={`Insert into the ${type}`}
              items={insertItems.filter(({ value }) => symbolRegistry.getByName(value))}
              onItemSelect={this.requestAddItem}
            />
            <ToolbarOutlet ref={this.toolbar} />
          </div>
        </div>
        <div className="header-footer-page" onMouseDown={this.pressPaper}>
          <MathEditor
            ref={this.editor}
            model={this.model}
            settings={funcs.getMtSettings() as MathEditorProps["settings"]}
            requestLocalFonts={funcs.requestLocalFonts}
            onUserSettingsChange={funcs.onUserSettingsChange}
            onRequestMsgBox={(show, text, kind, option) =>
              show && funcs.showMessage(text ?? "", kind ?? "info", option)
            }
            onModelChanged={({ lines }) => this.props.onLinesChanged(lines)}
            style={{
              ...printInfoDefaults.mathtypeStyleForHeaderFooter,
              width: pageWidth,
              // A press anywhere in the full view puts the caret.
              ...(!requestFullView && { minHeight: "100%" }),
            }}
            // A click below the last line counts as one into it.
            mathEditContainerStyle={{ minHeight: "inherit" }}
            // Paper is light.
            darkMode={false}
            restrictedView
            toolbarEnabled
            toolbarExportOptionsHide
            hideUndoRedo
            mathTemplatesDisable
            enableContextMenu
            shouldFocusOnCreated={!requestFullView}
            cursorHiddenOnLostFocus
            textModeAdditionalSymbolSupports={requestFullView && pageCommands}
            requestRenderToolbar={this.requestRenderToolbar}
          />
        </div>
        {requestFullView && (
          <Button
            compact
            className="header-footer-expand"
            title={`Edit the ${type} in a larger view`}
            aria-label={`Edit the ${type} in a larger view`}
            onClick={() => this.editor.current && requestFullView(this.editor.current.getModel())}
          >
            <Icon name="full-view" />
          </Button>
        )}
      </div>
    );
  }
}

/**
 * Serves both as the visible title before first use and as the accessible name of the group, which
 * remains when the title gives way to the tools.
 */
const titles: Readonly<Record<PageSide, string>> = { header: "Header", footer: "Footer" };

/** Redraws without the editor when a button lights up. */
class ToolbarOutlet extends Component<object, { readonly element?: ReactElement }> {
  /**
   * Empty until the editor has sent its toolbar. The element is set from outside through the ref,
   * so a new one redraws this component and not `HeaderFooterEditor`.
   */
  override state: { readonly element?: ReactElement } = {};

  override render(): ReactNode {
    return this.state.element;
  }
}
