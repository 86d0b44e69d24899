/*
 * Shows the style at the caret in the toolbar's selection slot and carries out the choices made
 * there. A trigger schedules one render, which gathers the look into an info object and hands it
 * to the slot, where equal info draws nothing. Choices come back through one actions object: most
 * run on the controller through apply, which then returns the focus to the text, while colours,
 * export and dialogs take their own paths. The slot's root element is kept in a ref, because the
 * hotkeys are shown and found by attributes on the drawn controls.
 */
import { createRef } from "react";
import { getController } from "../editor-input/editorContainerController.ts";
import { renderedEditorFinder } from "../editor-input/selection/renderedEditorFinder.ts";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { HandledResults } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { LocalFontsDialog } from "../format/LocalFontsDialog.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { placeRules } from "../model/records/placeRules.ts";
import type { ColorValue, CompositeBlock, CursorRoute } from "../model/records/types.ts";
import { fontSizeResolver } from "../model/styles/fontSizeResolver.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { createSlotContent } from "./createSlotContent.ts";
import {
  type SelectionSettingActions,
  type SelectionSettingInfo,
  SelectionSettings,
} from "./SelectionSettings.tsx";
import { StyleBrush } from "./StyleBrush.ts";

/** Milliseconds that a drag through the colours may rest. */
const dragPause = 1000;
const FontsLayer = modalService.getModalDialog();

/**
 * Shows the style at the caret in the toolbar, and carries out what is chosen there. A change after
 * which the toolbar looks the same, as nearly every typed letter, draws nothing.
 */
export class SelectionSettingsHandler extends EditorHandler {
  /** Right after the change: a timer of its own would cost each letter more than the look does. */
  private readonly refresh = scheduler.createPromiseLaterRubObject();
  private readonly brush: StyleBrush;
  private readonly root = createRef<HTMLElement>();
  /**
   * Made at the first draw and then kept, so the controls get the same object each time. The local
   * fonts request and the notes handler are read at that moment, and whether their actions exist
   * is settled then.
   */
  private actions: SelectionSettingActions | undefined;
  /**
   * Minus infinity makes the first gap infinite, so the first colour is never taken for part of a
   * drag.
   */
  private lastColorTime = Number.NEGATIVE_INFINITY;
  private readonly show = createSlotContent(
    this.target,
    "SelectionSettings",
    (info: SelectionSettingInfo) => {
      this.actions ??= this.createActions();
      return <SelectionSettings ref={this.root} info={info} actions={this.actions} />;
    },
  );

  constructor(target: MathEditor) {
    super(target);
    // Whether the brush is loaded is part of the info, so the brush needs a way to ask for a new
    // draw when that changes.
    this.brush = new StyleBrush(target, () => this.triggerRenderSelectionSetting());
  }

  triggerRenderSelectionSetting(): void {
    // Without a host that draws a toolbar, the style at the caret need not be worked out at all.
    if (!this.target.props.requestRenderToolbar) return;
    this.refresh.later(() => this.render());
  }

  private render(): void {
    const { target } = this;
    if (target.unMounted) return;
    const containerModel = target.getContainerModel();
    // A selected diagram has the toolbar for itself.
    if (containerModel.isDiagramSelected) return;
    // The info is compared as JSON, so a new property that affects the look must be added in
    // getInfo, and it must survive being turned into text.
    this.show(this.getInfo(containerModel));
  }

  private getInfo(cm: ContainerModel): SelectionSettingInfo {
    const { fontSize, mathFontName } = this.target.getPageSettings();
    const isBulletSelected = cm.isListBulletSelected();
    // Used only outside math: a selection in math mode is "math" even if a bullet is selected too.
    const textKind = isBulletSelected ? "list-bullets" : "text";
    return {
      kind: cm.isMathModeSelected() ? "math" : textKind,
      style: getController(this.target).getShownStyle(cm),
      isDisabled: !cm.isSelected() || cm.selectOnly() || placeRules.placeKind(cm) === "plain",
      isInsideLatexTable: cm.isInsideLatexTable(),
      canExport: !this.target.props.toolbarExportOptionsHide,
      styleCopiedSelected: this.brush.isLoaded(),
      fontBaseSize: fontSize,
      fontSizeRatio: getFontSizeRatio(cm, fontSize),
      baseMathModeFontFamily: mathFontName,
    };
  }

  // What the user chooses

  private createActions(): SelectionSettingActions {
    const { target } = this;
    const { requestLocalFonts } = target.props;
    // Left out where the editor has no notes handler; requestAddNote is then undefined instead of
    // a function that does nothing.
    const { documentNotesHandler } = target.handlers;
    return {
      setStyle: (name, value) =>
        this.apply((controller, cm) => controller.setStyle(cm, name, value)),
      toggleStyle: (name, value) =>
        this.apply((controller, cm) => controller.toggleStyle(cm, name, value)),
      setColor: this.setColor,
      requestLinkInput: () => target.handlers.hyperlinkInputBoxHandler?.showLinkInput(),
      onCopyStyle: () => this.brush.toggle(),
      onRemoveFormat: () => this.apply((controller, cm) => controller.clearStyle(cm)),
      onLatexTableAddingCaption: this.addCaption,
      exportLatex: this.exportLatex,
      // Finds the element at the time of the call, since a redraw of the document may replace the
      // one found before.
      requestMathAreaElement: () => this.findAround(renderedEditorFinder.closestMathArea),
      fixedContextHandler: target.getFixedContextHandler(),
      requestColorPickerSettings: () =>
        target.getFixedContextHandler().getMtFuncs().requestColorPickerSettings(),
      requestLocalFont: requestLocalFonts && (() => this.selectLocalFont(requestLocalFonts)),
      requestAddNote: documentNotesHandler && (() => documentNotesHandler.addDocumentNote()),
    };
  }

  private selectLocalFont(requestLocalFonts: () => Promise<readonly string[]>): void {
    const { target } = this;
    // Called with a name when a font was chosen and without one when the dialog was just
    // dismissed; then the style stays as it is. It may refer to the dialog declared below it,
    // because it runs only after that is set.
    const close = (name?: string) => {
      target.closeRender(dialog);
      if (name) this.apply((controller, cm) => controller.setStyle(cm, "fontName", { name }));
      // The closed dialog first gives the focus back to the field that opened it.
      scheduler.next(target.requestFocusWithoutScroll);
    };
    // The same object must go to requestRender and closeRender: it is what the editor is given to
    // know this dialog by.
    const dialog = {
      render: () => (
        <FontsLayer show>
          <LocalFontsDialog requestLocalFonts={requestLocalFonts} onClose={close} />
        </FontsLayer>
      ),
    };
    target.requestRender(dialog);
  }

  private apply(
    act: (controller: ReturnType<typeof getController>, cm: ContainerModel) => HandledResults,
  ): void {
    const { target } = this;
    // The result is handled before the focus is asked for, so the focus request comes after the
    // change has been passed to the editor.
    target.handleResult(act(getController(target), target.getContainerModel()));
    // A choice for the next text changes no document, so nothing else gives the focus back.
    target.requestFocusWithoutScroll();
  }

  private readonly addCaption = (): void => {
    const { cursorPos } = this.target.getContainerModel();
    // Does nothing without a caret, without a table around it, or when the view found has no
    // addCaption.
    const table = cursorPos && editAreaDom.findTabularComponentInstance(cursorPos);
    (table as CaptionedTable | undefined)?.addCaption?.();
  };

  /**
   * Inside a LaTeX table the whole composite block is exported, elsewhere the closest formula. An
   * element with an editorId is a formula that is not a block of its own; getBlock wraps it, and
   * the flag tells the exporter so.
   */
  private readonly exportLatex = (isCopy: boolean): void => {
    const isInTable = this.target.getContainerModel().isInsideLatexTable();
    const element = this.findAround(
      renderedEditorFinder[isInTable ? "closestCompositeBlock" : "closestMathArea"],
    );
    const block = element && getBlock(element);
    const isLabel = Boolean(element?.dataset.editorId);
    if (block) this.target.handlers.latexIoHandler?.exportBlock(block, isCopy, isLabel);
  };

  private findAround(
    find: (root: HTMLElement, route: CursorRoute) => HTMLElement | undefined,
  ): HTMLElement | undefined {
    const root = this.target.getEditorHtmlElement();
    const route = this.target.getSafeSelected();
    // Both the editor's element and a selected route are needed; if either is missing, nothing is
    // searched and the caller gets undefined.
    return root && route ? find(root, route) : undefined;
  }

  private readonly setColor = (name: "color" | "bgColor", value: ColorValue): void => {
    // A drag through the colours is one step of undo, not one for each second.
    if (performance.now() - this.lastColorTime < dragPause) {
      // The pause counts from the last colour, not from the start of the drag. Colours at 0, 600
      // and 1400 ms have gaps of 600 and 800, so the second and third prolong the step; one at
      // 2500 ms comes 1100 later and does not.
      getController(this.target).historyHandler.prolongStep();
    }
    this.lastColorTime = performance.now();
    // Bypasses apply on purpose of focus: apply would pull the focus back into the text, while
    // here the colour control keeps it during a drag.
    this.target.setStyle(name, value, { focusAcquired: true });
  };

  // Letters on the controls while Alt is held. On macOS that key types characters.

  showHotkeys(): void {
    // The attribute is both the sign for showing the letters and the switch that selectHotKey
    // checks, so where it is not set the letters do nothing either.
    if (!appEnvironment.isMac()) this.root.current?.setAttribute("data-hotkeys", "");
  }

  hideHotkeys(): void {
    this.root.current?.removeAttribute("data-hotkeys");
  }

  /**
   * Answers "handled" only when a control was pressed. In the other cases, such as hidden letters,
   * a disabled layer or an unknown letter, undefined leaves the key to the caller.
   */
  selectHotKey(keyCode: number): "handled" | undefined {
    const root = this.root.current;
    if (!root?.hasAttribute("data-hotkeys") || root.querySelector("disabled-layer")) {
      return undefined;
    }
    // Key codes of letters give capitals, 65 becoming "A", so a data-hotkey must be written as a
    // capital to match.
    const letter = String.fromCharCode(keyCode);
    const control = [...root.querySelectorAll<HTMLElement>("[data-hotkey]")].find(
      ({ dataset }) => dataset.hotkey === letter,
    );
    if (!control) return undefined;
    // A control with an input container gets the press there, the others on themselves. The event
    // is a mousedown, so a control that listens for click alone would not react.
    pointerEvents.triggerMouseEvent(
      control.querySelector<HTMLElement>(".input-container") ?? control,
      "mousedown",
    );
    return "handled";
  }
}

/** What the element draws. The label of a diagram and the formula of a worksheet row are no blocks. */
function getBlock(element: HTMLElement): CompositeBlock | undefined {
  const { editorId } = element.dataset;
  // With an editorId the element is just one formula within a larger block, so the view is looked
  // up on the enclosing compositeblock; otherwise the element has its own view.
  const drawn = editorId ? element.closest("compositeblock") : element;
  const block = editAreaDom.viewOf(drawn)?.getModel?.() as CompositeBlock | undefined;
  if (!editorId) return block;
  // Puts the formula, found in the enclosing block's elements under its editorId, into a fresh
  // inline formula, so the exporter gets a block in both cases. If no enclosing block was found,
  // mathValue is undefined.
  return {
    ...modelFactory.createComposite("\\inline-math"),
    elements: { mathValue: block?.elements[editorId] },
  };
}

/** A rendered table. */
interface CaptionedTable {
  addCaption?(): void;
}

/** What the text around the caret is larger than the document's: a heading, a footnote. */
function getFontSizeRatio({ cursorPos }: ContainerModel, base: number): number {
  // A line that is no longer on the page has no computed font size to measure, so the ratio falls
  // back to 1.
  if (!cursorPos?.line.isConnected) return 1;
  const pixels = Number.parseFloat(getComputedStyle(cursorPos.line).fontSize);
  // With a base of 16, a heading computed at "24px" parses to 24 and gives 24 / 16 = 1.5. A size
  // that can't be parsed gives NaN, and NaN or 0 ends as 1.
  return fontSizeResolver.r2(pixels / base) || 1;
}
