/*
 * Sets, clears, toggles and reads text styles, and picks the target by what is selected. Setting
 * and clearing look for selected bullets first, then for a selection; with neither, the value goes
 * into the shared capture and the document stays as it is. Reading mirrors this: at a bare caret
 * the captured values lie over the style found there, and the surrounding blocks are merged in
 * last. Toggling joins the two sides, as it compares the shown style and then goes through the
 * normal setter.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { selectionOps } from "../../model/edit/selectionOps.ts";
import { typedFormat } from "../../model/edit/typedFormat.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { BlockStyle } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBulletService } from "../../model/styles/listBulletService.ts";
import { StyleAccumulator } from "../../model/styles/StyleAccumulator.ts";
import {
  addStyleAction,
  clearStyleAction,
  overrideStyleAction,
  type StyleAction,
} from "../../model/styles/styleActions.ts";
import type { BlockStyleCapture } from "./blockStyleCapture.ts";
import { keyHandledResults } from "./keyHandledResults.ts";
import { lineStyleHandler } from "./lineStyleHandler.ts";
import { relatedListLines } from "./relatedListLines.ts";

type StyleName = keyof BlockStyle;

/**
 * What clearStyle resets at a bare caret. A format missing here would keep its captured value
 * there, while a selection is cleared through clearStyleAction and doesn't use this list.
 */
const formatNames = [
  "isBold",
  "isItalic",
  "textDecoration",
  "fontName",
  "fontSize",
  "color",
  "bgColor",
  "mathType",
  "mathModeType",
] as const;

/** Formats what is selected: text, bullets, or without either what is typed next. */
export class SetStyleHandler {
  private readonly capture: BlockStyleCapture;

  constructor(capture: BlockStyleCapture) {
    this.capture = capture;
  }

  setStyle<K extends StyleName>(cm: ContainerModel, name: K, chosen: BlockStyle[K]) {
    // Who chooses no font wants that of the document, also in a table that has another.
    const value = name === "fontName" ? (chosen ?? this.getOffValue(cm, name)) : chosen;
    // Bullets are asked for before the selection, so they win if both tests hold.
    if (cm.isListBulletSelected()) return setStyleForBullets(cm, name, value);
    if (!cm.isInSelection()) {
      const style = this.capture.setStyle(name, value);
      return keyHandledResults.setTemporarySelectedBlockStyle(style);
    }
    return applyToSelection(cm, addStyleAction(name, value));
  }

  /** Gives the selection the look of another place. */
  overrideStyle(cm: ContainerModel, style: BlockStyle): KeyHandledResult {
    // Has no branch for bullets or a bare caret: when the visited editor has no selection, the
    // result is empty and the capture isn't touched.
    return applyToSelection(cm, overrideStyleAction(style));
  }

  /** Without a selection the next text starts plain. */
  clearStyle(cm: ContainerModel): KeyHandledResult {
    if (cm.isListBulletSelected()) {
      return lineStyleHandler.callSetStyleForSelectedBullets(cm, clearStyleAction.modifyPrefix);
    }
    if (cm.isInSelection()) return applyToSelection(cm, clearStyleAction);
    let plain: BlockStyle = {};
    // Each format gets its own off value, since one may be inherited and another not. The style
    // returned by the last call is what the result carries.
    for (const name of formatNames) {
      plain = this.capture.setStyle(name, this.getOffValue(cm, name));
    }
    return keyHandledResults.setTemporarySelectedBlockStyle(plain);
  }

  /** What a toolbar shows as the style of the selection, its bullets or the caret. */
  getShownStyle(cm: ContainerModel): BlockStyle {
    return cm.isListBulletSelected()
      ? getIntersectStyleForBullets(cm)
      : this.getIntersectStyleInner(cm);
  }

  /** Off when all that is selected has the value, otherwise on. */
  toggleSetStyle<K extends StyleName>(
    cm: ContainerModel,
    name: K,
    value: BlockStyle[K],
  ): KeyHandledResult {
    // Compares with ===, so it suits plain values. With isBold shown as true and true asked for,
    // the off value is set; with isBold shown as false or undefined, true is set.
    const isOn = this.getShownStyle(cm)[name] === value;
    return this.setStyle(cm, name, isOn ? this.getOffValue(cm, name) : value);
  }

  /** Where a surrounding block sets the style, only an explicit "no" switches it off. */
  private getOffValue<K extends StyleName>(cm: ContainerModel, name: K): BlockStyle[K] {
    // Merging an empty style leaves just what the surroundings give. An inherited isBold of true
    // asks for the unset value of "inherit"; false or nothing inherited asks for that of
    // undefined. An inherited font is replaced by the base text font instead.
    const inherited = withAncestors(cm, {})[name];
    const off =
      name === "fontName" && inherited
        ? cm.fixedContextHandler.getMtFuncs().getBaseTextModeFont()
        : blockStyles.getUnsetValue(inherited ? "inherit" : undefined);
    return off as BlockStyle[K];
  }

  /**
   * The order of the spread matters: a captured value must replace the one at the caret, or a
   * style chosen before typing wouldn't show. With an extended selection the capture is left out.
   */
  getIntersectStyleInner(cm: ContainerModel): BlockStyle {
    const { cursorSelected: main, extendedCursorSelected: extended } = cm;
    if (!main) return {};
    return withAncestors(
      cm,
      extended
        ? getStyleOfSelection(cm)
        : { ...getStyleAtCaret(cm), ...this.capture.getStyleObj(main) },
    );
  }
}

/** Folds the styles of the selected bullets. */
function getIntersectStyleForBullets(cm: ContainerModel): BlockStyle {
  const { cursorSelected: route, leafCursorSelected: leaf } = cm;
  const editor = route && modelQueries.getSelectedEditor(cm.model, route);
  if (!editor || !leaf) return {};
  const accumulator = new StyleAccumulator(["fontSize"]);
  const { selectedLines } = relatedListLines.findRelatedListItemLinesByAction(
    editor.lines,
    leaf.lineIndex,
    leaf.listTypeSelect,
  );
  for (const line of selectedLines) {
    // A line without a bullet style is passed on as undefined instead of being skipped, so it
    // takes part in the fold too. "stop" ends the loop early.
    if (accumulator.next(line.style?.listBulletStyle) === "stop") break;
  }
  return accumulator.end() as BlockStyle;
}

function setStyleForBullets<K extends StyleName>(
  cm: ContainerModel,
  name: K,
  value: BlockStyle[K],
): KeyHandledResult {
  // A format that bullets don't support changes nothing, and the text of the line isn't styled in
  // its place.
  if (!listBulletService.getSupportedStyleNames().includes(name)) {
    return keyHandledResults.emptyResult();
  }
  return lineStyleHandler.callSetStyleForSelectedBullets(cm, (line) =>
    blockStyles.addStyleForBulletLine(line, name, value),
  );
}

function applyToSelection(cm: ContainerModel, action: StyleAction): KeyHandledResult {
  const isTextMode = cm.isTextModeSelected();
  const edit = editorVisitor.handleEditor(
    cm,
    ({ editorModel, editorSelected, selection }) => {
      if (!selection) return undefined;
      const lines = selectionOps.actionOnStyleForSelection(
        editorModel.lines,
        selection,
        action,
        isTextMode,
      );
      // The editor is copied with its new lines, and the caret route is handed back as it came.
      // Whether one line alone is concerned travels in customData to the result below.
      return {
        editorModel: { ...editorModel, lines },
        editorSelected,
        customData: { isOneLineChanged: selection.isCurrentLevelSameLine() },
      };
    },
    false,
  );
  return edit
    ? keyHandledResults.setStyle(edit.editorModel, Boolean(edit.customData?.isOneLineChanged))
    : keyHandledResults.emptyResult();
}

function getStyleOfSelection(cm: ContainerModel): BlockStyle {
  let style: BlockStyle = {};
  // The visitor serves for reading here: the style leaves through the outer variable, and
  // returning undefined means that there is no edit. Without a selection the style stays empty.
  editorVisitor.handleEditor(
    cm,
    ({ editorModel, selection }) => {
      if (selection) {
        const isTextMode = cm.isTextModeSelected();
        style = blockStyles.getIntersectStyle(
          editorModel.lines,
          selection,
          isTextMode,
        ) as BlockStyle;
      }
      return undefined;
    },
    false,
  );
  return style;
}

function getStyleAtCaret(cm: ContainerModel) {
  const { cursorSelected: caret, model } = cm;
  return caret ? typedFormat.atCaret(model, caret, cm.isTextModeSelected()) : {};
}

function withAncestors(cm: ContainerModel, style: BlockStyle): BlockStyle {
  const ancestors = cm.getStyleCascadeContext();
  const theoremInfo = cm.fixedContextHandler.getMtFuncs().getTheoremInfo();
  return blockStyles.mergeWithAncestorBlockStyles(style, ancestors, theoremInfo);
}
