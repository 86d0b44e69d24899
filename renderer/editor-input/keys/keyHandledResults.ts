import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { EditorChangeInfo, KeyHandledResult, KeyInfo } from "../../editor-view/types.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  BlockStyle,
  CursorRoute,
  EditorModel,
  EditResult,
  LineModel,
} from "../../model/records/types.ts";

/**
 * Builds the records by which the input side tells the editor what to do. Nothing instead of a
 * record leaves a key to the browser; a record without action swallows it.
 */
export const keyHandledResults = {
  emptyResult: (): KeyHandledResult => ({}),
  isEmptyResult: (result: KeyHandledResult | null | undefined): boolean => !result?.action,

  /** The result of a model operation. When that changed nothing, the key still counts as taken. */
  toKeyHandledResult(edit: EditResult | null | undefined, keyInfo?: KeyInfo): KeyHandledResult {
    if (!edit) return { keyInfo };
    const { asTyped, isOneLineChanged, message } = edit.customData ?? {};
    return {
      action: "DataOrCursorSelectedInfoChanged",
      editorChangeInfo: {
        model: edit.editorModel,
        selected: edit.editorSelected,
        extendedSelected: edit.editorExtendedSelected,
      },
      keyInfo,
      message,
      isOneLineChanged: Boolean(isOneLineChanged),
      changeInfo: {
        asTyped: asTyped && {
          mainModel: asTyped.editorModel,
          mainSelected: asTyped.editorSelected,
        },
      },
    };
  },
  fromDataOrCursorSelectedInfoChanged: (
    editorChangeInfo: EditorChangeInfo,
    keyInfo?: KeyInfo,
  ): KeyHandledResult => ({
    action: "DataOrCursorSelectedInfoChanged",
    editorChangeInfo,
    keyInfo,
  }),

  // Caret and selection
  cursorPosition: (toSelected: CursorRoute, selection: boolean): KeyHandledResult => ({
    action: "ModelCursorPosition",
    data: { toSelected, selection },
  }),
  selection: (fromSelected: CursorRoute, toSelected: CursorRoute): KeyHandledResult => ({
    action: "Selection",
    data: { fromSelected, toSelected },
  }),
  selectAll,
  selectCode,
  setSelected: (route: CursorRoute): KeyHandledResult => ({ action: "SetSelected", data: route }),
  stepOut: (model: EditorModel, selected: CursorRoute): KeyHandledResult => ({
    action: "StepOut",
    editorChangeInfo: { model, selected },
  }),

  // Styles
  setStyle: (model: EditorModel, isOneLineChanged: boolean): KeyHandledResult => ({
    action: "SetStyle",
    data: model,
    isOneLineChanged,
  }),
  setLineStyle: (model: EditorModel, clearSelectedBullets = false): KeyHandledResult => ({
    action: "SetLineStyle",
    data: model,
    clearSelectedBullets,
  }),
  setTemporarySelectedBlockStyle: (style: BlockStyle): KeyHandledResult => ({
    action: "SetTemporarySelectedBlockStyle",
    data: style,
  }),

  // Requests
  confirmDelete: (route: CursorRoute): KeyHandledResult => ({
    action: "ConfirmDelete",
    data: route,
  }),
  stopComposition: (): KeyHandledResult => ({ action: "StopComposition" }),
  externalUndoRedo: (action: "ExternalUndoRequest" | "ExternalRedoRequest"): KeyHandledResult => ({
    action,
  }),
  requestImageLibrary: (isInlineImage: boolean): KeyHandledResult => ({
    action: "RequestImageLibrary",
    data: { isInlineImage },
  }),
  insertRowColumnIndication: (): KeyHandledResult => ({ action: "InsertRowColumnIndication" }),
};

/** The page doesn't scroll to the end of what was selected. */
function selectAll(cm: ContainerModel): KeyHandledResult {
  const { start, end } = getEndsOfEditor(cm);
  if (end.leaf.lineIndex === 0 && end.leaf.charIndex === 0) return keyHandledResults.emptyResult();
  return {
    ...keyHandledResults.selection(start.route, end.route),
    changeInfo: { preventScroll: true },
  };
}

/** The code that the caret is in. Nothing when that is selected already. */
function selectCode(cm: ContainerModel): KeyHandledResult | undefined {
  const { cursorSelected: route, extendedCursorSelected: other, model } = cm;
  const isInCode = blockKinds.isCodeSection(cm.getStyleCascadeContext().at(-1));
  const code = isInCode && route && modelQueries.getSelectedEditor(model, route);
  if (!code || modelQueries.isEditorEmpty(code)) return undefined;
  const [start, end] = [{ lineIndex: 0, charIndex: 0 }, modelQueries.getEndOfEditor(code)];
  const isAt = (caret: CursorRoute | undefined, place: CursorRoute) => {
    const leaf = caret && modelQueries.findLeafSelected(caret);
    return leaf?.lineIndex === place.lineIndex && leaf.charIndex === place.charIndex;
  };
  if (isAt(other, start) && isAt(route, end)) return undefined;
  return keyHandledResults.selection(
    modelQueries.changeLeafSelected(route, start),
    modelQueries.changeLeafSelected(route, end),
  );
}

/**
 * The first and the last place of the root. In an editor for one formula or one piece of code they
 * lie inside that block, which itself has to stay.
 */
export function getEndsOfEditor({ model, target: { oneMode } }: ContainerModel) {
  const only = model.lines[0]?.blocks[0];
  const key = oneMode && { "math-mode": "mathValue", "code-section": "rawCode" }[oneMode];
  const content = key && only?.type === "composite" ? only.elements[key] : undefined;
  const place = (leaf: CursorRoute) => ({
    leaf,
    route: content ? { lineIndex: 0, charIndex: 0, key, selected: leaf } : leaf,
  });
  const { lines } = content ?? model;
  const last = lines.at(-1) as LineModel;
  return {
    start: place({ lineIndex: 0, charIndex: 0 }),
    end: place({
      lineIndex: lines.length - 1,
      charIndex: modelQueries.getTotalChar(last.blocks),
    }),
  };
}
