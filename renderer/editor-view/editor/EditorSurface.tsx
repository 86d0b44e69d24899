/*
 * Draws the element tree of one editor from the `MathEditor` instance, props and state that
 * `MathEditor.render` hands down. It keeps no state of its own: the edit area and the event
 * handlers report to the editor, whose next state comes back here as props. A read-only editor and
 * an editable one take separate paths that meet again in the same page container. A feature draws
 * its part through its handler, and where that handler is absent the optional call yields nothing.
 */
import "../editor.css";
import { Component, type ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { IncrementalEditArea } from "../lines/IncrementalEditArea.tsx";
import type { MathEditorProps, MathEditorState } from "./editorProps.ts";
import { HiddenInputs } from "./HiddenInputs.tsx";
import type { MathEditor } from "./MathEditor.tsx";

/**
 * `state` is what React draws in this pass, while getters of `editor` such as `getModel` read its
 * `editState`, which can already be one change ahead. Take the model and the routes from `state`
 * here, so that both belong together.
 */
interface EditorSurfaceProps {
  readonly editor: MathEditor;
  readonly props: MathEditorProps;
  readonly state: MathEditorState;
}

/** The elements of an editor: hidden inputs, the page, and what the handlers draw over it. */
export class EditorSurface extends Component<EditorSurfaceProps> {
  override render(): ReactNode {
    const { editor } = this.props;
    if (editor.isReadOnly()) return this.renderReadOnly();
    // What is said stands beside the text, which is copied and printed as a whole.
    return (
      <>
        {this.renderEditable()}
        {editor.handlers.caretSpeechHandler?.render()}
      </>
    );
  }

  /**
   * Leaves out the hidden inputs and the mouse, touch and focus listeners, so nothing here takes
   * typing. The root ref is the same as in the editable path, so `getMathTypeHtmlElement` works
   * for both.
   */
  private renderReadOnly(): ReactNode {
    const { editor } = this.props;
    return (
      <math-type
        ref={editor.getRootElementRef()}
        aria-label="Editor Content"
        className={this.getClassName("read-only")}
        style={editor.getMathTypeStyle()}
      >
        {this.renderMathEditContainer()}
        {editor.handlers.remoteCursorHandler?.render()}
        {editor.handlers.delayRenderHandler?.renderProcessingDialog()}
        {editor.handlers.documentNotesHandler?.render()}
      </math-type>
    );
  }

  /**
   * Select-only editors come through here too, since they still need a caret, a selection and
   * copying; their edits are turned down later, in `MathEditor.change`, unless forced.
   */
  private renderEditable(): ReactNode {
    const { editor, props } = this.props;
    // Methods of these two input handlers go to React bare, without an arrow around them, so they
    // must not depend on the object they are called on.
    const { focusHandler, handlers, mouseInputHandler } = editor;
    const toolbar = handlers.toolbarHandler?.renderToolBar();
    return (
      <math-type
        ref={editor.getRootElementRef()}
        aria-label="Editor Content"
        className={this.getClassName(
          props.selectOnly && "select-only",
          appEnvironment.isMobileOrTablet() && "mobile-tablet",
          appEnvironment.isIos() && "ios",
          editor.isMathOnly() && "math-only",
          editor.isCodeSectionOnly() && "code-section-only",
        )}
        style={editor.getMathTypeStyle()}
        tabIndex={-1}
        onContextMenu={(event) => handlers.contextMenuHandler?.onMathTypeContextMenu(event)}
        onDragEnter={(event) => handlers.imageLibraryHandler?.handleDragEnter(event)}
        onDragOver={(event) => handlers.imageLibraryHandler?.handleDragOver(event)}
        onDragLeave={(event) => handlers.imageLibraryHandler?.handleDragLeave(event)}
        onDrop={(event) => handlers.imageLibraryHandler?.handleDrop(event)}
        onMouseDown={mouseInputHandler.onMathTypeMouseDown}
        onTouchStart={(event) => handlers.mobileSupportHandler?.onMathTypeTouchStart(event)}
        onTouchEnd={(event) => handlers.mobileSupportHandler?.onMathTypeTouchEnd(event)}
        onTouchCancel={(event) => handlers.mobileSupportHandler?.onMathTypeTouchEnd(event)}
        onFocus={focusHandler.onMathTypeFocus}
        onBlur={focusHandler.onMathTypeBlur}
      >
        <HiddenInputs
          editor={editor}
          label={props.label ?? (props.primary ? "Document text" : "Text")}
          readOnly={editor.isSelectOnly() && appEnvironment.isMobileOrTablet()}
        />
        {toolbar}
        {this.renderMathEditContainer()}
        {handlers.selectionHandler?.renderSelection()}
        {handlers.editorCursorHandler?.renderCursor()}
        {handlers.autoCompleteHandler?.renderAutoComplete()}
        {handlers.latexIoHandler?.renderExportSettings()}
        {handlers.confirmDeleteHandler?.render()}
        {handlers.latexIoHandler?.renderImportLatexBox()}
        {handlers.keyboardInputHandler?.renderCompositionIndicator()}
        {handlers.itemsBarHandler?.renderItemsBar()}
        {handlers.contextMenuHandler?.renderContextMenu()}
        {handlers.mobileSupportHandler?.render()}
        {handlers.regionHighlightHandler?.render()}
        {editor.handlerRenderSelect.render()}
        {handlers.spellCheckHandler?.render()}
        {handlers.remoteCursorHandler?.render()}
        {handlers.delayRenderHandler?.renderProcessingDialog()}
        {handlers.casHandler?.renderCasDialog()}
        {handlers.documentNotesHandler?.render()}
      </math-type>
    );
  }

  /**
   * `getEditorHtmlElement` looks for `math-type > math-edit-container > editarea` as direct
   * children, so no element may be put between them.
   */
  private renderMathEditContainer(): ReactNode {
    const { editor, props, state } = this.props;
    const { mouseInputHandler: mouse } = editor;
    const isReadOnly = editor.isReadOnly();
    const mouseEvents = isReadOnly
      ? {}
      : {
          onMouseDown: mouse.onEditorMouseDown,
          onDoubleClick: mouse.onEditorDoubleClick,
        };
    // Only the edit area carries the key. When `mathTypeKey` goes from 0 to 1, React discards the
    // old area and mounts a new one with `isRebuilt` true, while the container stays the same
    // element, which `LayoutWatcher` looked up once and still observes. A read-only editor passes
    // no routes, even if its host gave a `selected` prop.
    return (
      <math-edit-container
        style={props.mathEditContainerStyle}
        data-key-station="2"
        {...mouseEvents}
      >
        <IncrementalEditArea
          key={editor.mathTypeKey}
          keyName="root-edit-area"
          className={classNames("root-editor", props.restrictedView && "restricted-view")}
          style={editor.getRootEditStyle()}
          data={state.mainModel}
          selected={isReadOnly ? undefined : state.mainSelected}
          extendedSelected={isReadOnly ? undefined : state.extendedMainSelected}
          onDataChanged={editor.onDataChanged}
          onSelectedChanged={editor.onSelectedChanged}
          pageSection={editor.getPageSettings().pageSection}
          showBorderOnSelected={false}
          fracLevel={0}
          fontSizeRatio={1}
          rootLevel
          isRebuilt={editor.mathTypeKey > 0}
          readOnly={isReadOnly}
          firstLinePrefix={props.firstLinePrefix}
        />
        {editor.handlers.footnoteHandler?.render()}
      </math-edit-container>
    );
  }

  /**
   * Dark mode is read from the context handler, not from the props, because `MathEditor` sets it
   * just before this draws and turns it off while drawing for paper.
   */
  private getClassName(...kinds: (string | false | undefined)[]) {
    const { props } = this.props;
    return classNames(
      "math-type-no-print",
      ...kinds,
      props.className,
      props.primary && "primary",
      this.props.editor.getFixedContextHandler().isDarkMode() && "dark-mode",
    );
  }
}
