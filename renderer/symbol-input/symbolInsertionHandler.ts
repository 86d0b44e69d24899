import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { getController } from "../editor-input/editorContainerController.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { EditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import type { CaptionKind } from "../model/records/captionRecords.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import { placeRules } from "../model/records/placeRules.ts";
import { settingsOnMount } from "../symbols/settingsOnMount.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { autoCompleteSymbolProvider } from "./autoCompleteSymbolProvider.ts";
import { findCompletedEntry } from "./findCompletedEntry.ts";
import { createLatexEntry } from "./latexEntries.ts";
import { mathFontEntries, unitEntry } from "./suggestionEntries.tsx";
import { countDoubled, getTextBefore, getTextBehind } from "./textBeforeCaret.ts";

type Action = (() => void) | undefined;

/** What commands do that insert nothing themselves. One whose feature the editor doesn't have gives
 * no action, and isn't offered. */
const actions: Readonly<Record<string, (editor: MathEditor) => Action>> = {
  "\\from-latex": ({ handlers }) => handlers.latexIoHandler?.showImportFromLatex,
  "\\latex-table": ({ handlers }) => handlers.latexTableTemplateHandler?.showLatexTemplateDialog,
  "\\special-char": ({ handlers: { specialSymbolDialogHandler: handler } }) =>
    handler && (() => handler.showSpecialSymbolDialog()),
  "\\define-shortcuts": ({ handlers, props }) =>
    props.onUserSettingsChange && handlers.shortcutManagerHandler?.showShortcutManager,
  "Manage Custom Math": ({ handlers, props }) =>
    props.mathTemplateProvider && !props.mathTemplatesDisable
      ? handlers.mathTemplateHandler?.showMathTemplate
      : undefined,
  "\\theorem-options": ({ handlers }) => handlers.theoremManagementHandler?.showTheoremManagement,
  "\\tag-select": ({ handlers }) => handlers.mathTagHandler?.buildTagSelection,
  "\\ref": ({ handlers }) => handlers.mathTagHandler?.selectTarget,
  "\\tag": findTagButton,
  "\\plot": ({ handlers: { plotSelectionHandler: handler } }) =>
    handler && (() => handler.showPlotSelection()),
  "\\xymatrix": ({ handlers: { plotSelectionHandler: handler } }) =>
    handler && compositeShapeRegistry.hasType("xymatrix")
      ? () => handler.showPlotSelection("xymatrix", true)
      : undefined,
  "\\cas-dialog": ({ handlers, props }) =>
    props.casEnable ? handlers.casHandler?.requestCasDialog : undefined,
};

/** What takes the place of an insertion: references are to something that the user chooses first. */
const targetSelections: Readonly<Record<string, (editor: MathEditor) => Action>> = {
  "\\image-caption-ref": ({ handlers }) => chooseCaption(handlers, "image"),
  "\\table-caption-ref": ({ handlers }) => chooseCaption(handlers, "table"),
  "\\diagram-caption-ref": ({ handlers }) => chooseCaption(handlers, "diagram"),
  "\\section-ref": ({ handlers }) => handlers.sectionRefHandler?.showSectionRefDialog,
  "\\theorem-ref": ({ handlers }) => handlers.theoremManagementHandler?.showTheoremRefSelect,
  "\\cite": ({ handlers }) => handlers.citationHandler?.finishCitation(),
};

const chooseCaption = ({ captionNumberingHandler: captions }: EditorHandlers, kind: CaptionKind) =>
  captions && (() => captions.showCaptionRefDialog(kind));

/** An equation with the caret in it has one, also while it isn't numbered. */
function findTagButton(editor: MathEditor): Action {
  const button = editor
    .getMathTypeHtmlElement()
    ?.querySelector<HTMLElement>("ref-tag[tabindex='0']");
  return button ? () => button.click() : undefined;
}

const opensSettings = new Set([
  "\\footnote",
  "\\anchor-tag",
  "\\anchor-tag-ref",
  "\\video-container",
  "\\cite",
  "\\bibliography",
]);

const commandTypes = new Set<SymbolInfo["type"]>(["action", "settings"]);
const mathFonts = new Set([...mathFontEntries, unitEntry].map(({ names }) => names[0]));

/** Puts a chosen symbol into the document, or runs the command that the entry stands for. */
export class SymbolInsertionHandler extends EditorHandler {
  /** False for a command whose feature the editor doesn't have. */
  canInsert = (info: SymbolInfo): boolean =>
    !commandTypes.has(info.type) ||
    mathFonts.has(info.names[0]) ||
    this.findAction(info) !== undefined;

  insertBySymbolInfo(info: SymbolInfo | undefined): void {
    if (!info) return;
    const { target } = this;
    // First, as the box that offered the symbol is gone: a dialog returns the focus to where it was.
    target.hidenInputFocus(appEnvironment.isIos());
    const containerModel = target.getContainerModel();
    const [command = ""] = info.names;
    const isInRoot = containerModel.isRootLineSelected();
    if (command === "\\exercise" && !isInRoot) return;
    if (commandTypes.has(info.type)) {
      if (mathFonts.has(command)) {
        target.setStyle("mathType", command === unitEntry.names[0] ? "\\mathrm" : command);
        getController(target).blockStyleCapture.beginName(command);
      } else this.findAction(info)?.();
      return;
    }
    const selectTarget = !info.tagId && targetSelections[command]?.(target);
    if (selectTarget) {
      selectTarget();
      return;
    }
    const { editorContainerController: controller } = target.handlers;
    const replaced = info.tagId ? countDoubled(containerModel, info) : info.replaced;
    const entry = { ...info, replaced, ...(!isInRoot && withoutExercises(info)) };
    const isSet = info.tagId || !opensSettings.has(command);
    const inserted = isSet ? entry : settingsOnMount.withRequest(entry);
    target.handleResult(controller?.handleBySymbolInfo(inserted, containerModel));
  }

  /** Makes the command of a name that stands before the caret in a formula, if the sign ends it. */
  insertTypedName(sign: string): boolean {
    const cm = this.target.getContainerModel();
    const isPlace = placeRules.placeKind(cm) === "math" && !this.target.props.insidePlotFunction;
    if (!isPlace) return false;
    if (/^\p{L}/u.test(sign)) return this.insertMendedName(sign, cm);
    // "G\H" is a quotient.
    const [typed] = /\\\p{L}{2,}$/u.exec(getTextBefore(cm)) ?? [];
    if (!typed) return false;
    autoCompleteSymbolProvider.initAll();
    const data = autoCompleteSymbolProvider.getForAll([]);
    // A blank in a formula describes nothing.
    const end = sign === " " ? "$" : sign;
    const info = findCompletedEntry(typed.slice(1), end, data, () => undefined);
    if (!info || !data.includes(info) || commandTypes.has(info.type)) return false;
    const replaced = typed.length;
    this.insertBySymbolInfo({ ...info, endedBy: sign, forceCreateModel: true, replaced });
    return true;
  }

  /** The letter that was missing in a name or before its groups: the "o" of "\epsiln", the "c" of
   * "\fra{1}{2}". Other names that may still come of it wait for the next sign. */
  private insertMendedName(letter: string, cm: ContainerModel): boolean {
    const { cursorSelected: route, leafCursorSelected: leaf } = cm;
    const [typed] = /\\\p{L}*$/u.exec(getTextBefore(cm)) ?? [];
    const [rest, end = "", groups] =
      (typed && /^(\p{L}*)((?:\{[^{}]*\})*)/u.exec(getTextBehind(cm))) || [];
    if (!typed || !rest || !route || !leaf) return false;
    const begun = typed + letter;
    autoCompleteSymbolProvider.initAll();
    const data = autoCompleteSymbolProvider.getForAll([]);
    const info = data.find(({ names }) => names.includes(begun + end));
    const isLeft = (name: string) => name.startsWith(begun) && name.endsWith(end);
    const mayGoOn = !groups && data.some((other) => other !== info && other.names.some(isLeft));
    if (!info || mayGoOn || commandTypes.has(info.type)) return false;
    const entry = groups ? createLatexEntry(begun + rest, "math") : info;
    if (!entry) return false;
    const behind = { charIndex: leaf.charIndex + rest.length };
    const result = this.target.handlers.editorContainerController?.handleBySymbolInfo(
      { ...entry, forceCreateModel: true, replaced: typed.length + rest.length },
      cm.withCaret(modelQueries.changeLeafSelected(route, behind)),
    );
    this.target.handleResult(result);
    return true;
  }

  private findAction({ names }: SymbolInfo): Action {
    const [command = ""] = names;
    return actions[command]?.(this.target);
  }
}

/** They stand on the document's own lines only, also those that come with other LaTeX. */
const withoutExercises = ({ insertedLines }: SymbolInfo): Partial<SymbolInfo> => ({
  insertedLines: insertedLines?.map((line) => ({
    ...line,
    blocks: line.blocks.filter((block) => !blockKinds.isExercise(block)),
  })),
});
