import { laterPrintSettings } from "../../model/records/laterPrintSettings.ts";
import { measureHeight } from "../lazy/paintNearWindow.ts";
import { refreshCodeSectionLanguages } from "../lines/codeSectionLanguages.ts";
import type { CoreFuncs, MathTypeFuncs } from "../types.ts";
import { listFeatures } from "./handlers.ts";
import type { MathEditor } from "./MathEditor.tsx";

/** The editor's own callbacks for its blocks, and what its features give. */
export function buildMathTypeFuncs(editor: MathEditor): MathTypeFuncs {
  const funcs: CoreFuncs = coreFuncs(editor);
  for (const feature of listFeatures(editor.handlers)) Object.assign(funcs, feature.forBlocks);
  return funcs as MathTypeFuncs;
}

/** An entry whose handler is not there answers as if nobody had asked for anything. */
function coreFuncs(editor: MathEditor): CoreFuncs {
  const { handlers } = editor;
  const settings = () => editor.getPageSettings();
  return {
    // Toolbar, items bar, messages
    // An editor without the bars shows nothing of them; their handlers take these over.
    requestRenderToolBarComponent: () => {},
    requestRenderItemsBarComponent: () => {},
    showMessage: editor.showMessage,
    requestColorPickerSettings: () => ({
      presetColors: editor.props.settings?.complexObject?.presetColors,
      allowChangePresetColor: () =>
        Boolean(handlers.colorPresetHandler && editor.props.onUserSettingsChange),
      onChangePresetColor: () => handlers.colorPresetHandler?.showColorPresetManager(),
    }),

    // The editor
    getEditorInfo: () => ({
      scrollSelector: editor.getScrollSelector(),
      isReadOnly: editor.isReadOnly(),
      selectOnly: editor.isSelectOnly(),
    }),
    getMathTypeClss: editor.getEditorClass,
    getMathTypeHtmlElement: editor.getMathTypeHtmlElement,
    getDocumentEditor: editor.getDocumentEditor,
    getOneMode: editor.getOneMode,
    getDocZoomContainer: editor.getDocZoomContainer,
    getBatchUpdater: () => editor.rootBatchUpdater,
    isReadOnly: editor.isReadOnly,
    allowEdit: () => !editor.isNotEditable(),
    isMathTypeFocused: () => Boolean(handlers.editorCursorHandler?.isDocFocus()),
    requestMathTypeFocus: editor.requestFocusWithoutScroll,
    inColMode: editor.inColMode,
    getMtSettings: editor.getMathTypeSettings,
    requestSave: () => editor.props.requestSave?.(),
    raiseMtColEvent: (event) => editor.props.onColEvent?.(event),

    // Model and selection
    getCurrentRootModel: editor.getModel,
    setCurrentRootModel: (model) => editor.setMainModel(model),
    getJointSelected: () => editor.getContainerModel().getJointSelected(),
    selectFromPos: (element, event, info) =>
      editor.handleSelectFromPosition(element, event, false, info),
    requestDelete: editor.handleDelete,
    requestUndo: editor.handleUndo,
    canRedo: () => Boolean(handlers.editorContainerController?.canRedo()),

    // Settings of the document
    getPageSettings: settings,
    getTheoremInfo: editor.getTheoremInfo,
    setPrintedPageSize: (printedPageSize) => {
      const model = editor.getModel();
      laterPrintSettings.remember(model.pageSettings?.printedPageSize, printedPageSize);
      editor.change({
        model: { ...model, pageSettings: { ...model.pageSettings, printedPageSize } },
        // The user goes on in the print settings, which write each letter of a header here.
        focusAcquired: true,
        // A step would take back a sentence and a header at once.
        undo: "none",
      });
    },
    addRecentCslStyle: (style) => {
      const { pageSettings } = editor.getModel();
      const { recentCslStyles = [] } = pageSettings?.cites ?? {};
      const others = recentCslStyles.filter(({ key }) => key !== style.key);
      const cites = { ...pageSettings?.cites, recentCslStyles: [style, ...others].slice(0, 10) };
      // The dialog in which it was chosen goes on.
      editor.setPageSettings({ ...pageSettings, cites }, { focusAcquired: true });
    },
    getBracketSettings: () => settings().bracketSettings,
    getBaseTextModeFont: () => settings().fontName,
    getBaseTextModeFontSize: () => settings().fontSize,
    getSubMathFont: () => settings().subMathFontName,
    getbaseMathModeFontFamily: () => settings().mathFontName,

    // Diagrams and code sections
    registerDiagram: (diagram) => editor.diagrams.add(diagram),
    unregisterDiagram: (diagram) => editor.diagrams.delete(diagram),
    registerSelectDiagramInstance: editor.registerSelectDiagramInstance,
    getCodeSectionEventConnector: () => editor.props.codeSectionConnector,
    getCustomLanguageProvider: () => editor.props.customLanguageProvider,
    refreshCodeSectionLanguages: () => refreshCodeSectionLanguages(editor.getMathTypeHtmlElement()),
    // With the footnotes below the text.
    drawForPaper: editor.drawForPaper,
    requestDocumentActualHeight: () => {
      const page = editor.getEditorHtmlElement()?.parentElement;
      return page ? measureHeight(page) : 0;
    },

    // Lazy rendering
    shouldUseOpmEditArea: editor.deplayRenderEnabled,
    notifyLinesDrawn: editor.layoutWatcher.notify,

    ...hostFunctions(editor),
  };
}

/** Entries that the host may leave out; a block tests for them. */
function hostFunctions(editor: MathEditor) {
  const { props } = editor;
  return {
    onUserSettingsChange: props.onUserSettingsChange,
    requestLocalFonts: props.requestLocalFonts,
    requestPrintExercise: props.onRequestPrintExercise,
    requestDgExternalConnector: props.requestDgExternalConnector,
    requestRenderDiagramExtraControls: props.requestRenderDiagramExtraControls,
    requestDocumentInfoCompClss: props.requestDocumentInfoCompClss,
    requestColInfoCompClss: props.requestColInfoCompClss,
  };
}
