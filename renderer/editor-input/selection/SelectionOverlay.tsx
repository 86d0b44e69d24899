/*
 * Turns what is known about a selection into boxes, and hosts the button and the dialog for
 * evaluating selected mathematics. The two setters remember the information, have its boxes built
 * and put them into the state; refresh repeats this from the remembered information. A press of
 * the button goes to the CAS handler of the editor or opens the dialog here, which gets a function
 * for reading the selection rather than the data itself.
 */
import { Component, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { ZoomRect } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { EvaluationDialog } from "../context-menu/EvaluationDialog.tsx";
import "../elements.ts";
import { SelectionActionButtons } from "./SelectionActionButtons.tsx";
import "./SelectionOverlay.css";
import type { SelectionHighlightInfo } from "../types.ts";
import { selectionRectsBuilder } from "./selectionRectsBuilder.ts";

/**
 * Picks the variant of the union with the given type, so each public setter accepts only its own
 * kind.
 */
type InfoOf<Type> = Extract<SelectionHighlightInfo, { readonly type: Type }>;

interface SelectionOverlayProps {
  readonly editor: MathEditor;
}

interface SelectionOverlayState {
  readonly rects: readonly ZoomRect[];
  readonly active: boolean;
  readonly isEvaluating: boolean;
}

/**
 * One shared list: clearing a highlight that is already empty leaves the state field identical,
 * and nothing is drawn.
 */
const noRects: readonly ZoomRect[] = [];
/**
 * Taken once for the module, since React would mount the dialog afresh, losing its state, if the
 * component type changed between two renders.
 */
const EvaluationLayer = modalService.getModalDialog();

/** Draws the highlight of the selection over the page. */
export class SelectionOverlay extends Component<SelectionOverlayProps, SelectionOverlayState> {
  override state: SelectionOverlayState = { rects: noRects, active: true, isEvaluating: false };
  private info: SelectionHighlightInfo | undefined;
  private readonly activeTimer = scheduler.createLaterRunObject("latest", "a-little-while");

  setTextSelectionInfo = (info: InfoOf<"text-selection">): void => this.setInfo(info);
  setListTypeSelectionInfo = (info: InfoOf<"list-type-selection">): void => this.setInfo(info);

  private setInfo(info: SelectionHighlightInfo): void {
    this.info = info;
    this.setState({
      rects: selectionRectsBuilder.buildSelectionRectsFromEditor(info) ?? noRects,
    });
  }

  clearInfo(): void {
    this.setState({ rects: noRects });
  }

  /** The layout changed under the highlight. */
  refresh(): void {
    // clearInfo empties the boxes but leaves the information in place. Without the check on the
    // boxes, a layout change would bring a cleared highlight back.
    if (this.info && this.state.rects.length > 0) this.setInfo(this.info);
  }

  /** Late, since the focus leaves one field before it reaches the next. */
  setActive(active: boolean): void {
    this.activeTimer.later(() => this.setState({ active }));
  }

  override shouldComponentUpdate(
    _next: SelectionOverlayProps,
    next: SelectionOverlayState,
  ): boolean {
    const { active, isEvaluating, rects } = this.state;
    // Compared field by field, because setState makes a new state object even when the values stay
    // the same.
    return next.rects !== rects || next.active !== active || next.isEvaluating !== isEvaluating;
  }

  override componentWillUnmount(): void {
    this.activeTimer.cancel();
  }

  private canEvaluate(): boolean {
    const { editor } = this.props;
    // Either way is enough: an address for evaluation, or CAS support together with the setting of
    // this editor. An editor that cannot be edited offers neither.
    const isOffered =
      appEnvironment.getEvaluationApiUrl() !== undefined ||
      (appEnvironment.casSupport() && editor.props.casEnable);
    return Boolean(isOffered) && !editor.isNotEditable();
  }

  private readonly evaluate = (): void => {
    // CAS support goes first, even when an evaluation address exists too; the dialog of this
    // overlay opens only without that support.
    if (appEnvironment.casSupport()) this.props.editor.handlers.casHandler?.requestCasDialog();
    else this.setState({ isEvaluating: true });
  };

  private readonly closeEvaluation = (): void => this.setState({ isEvaluating: false });

  private readonly getSelectionData = () => {
    const { editor } = this.props;
    const { editorContainerController: controller } = editor.handlers;
    // Reads the selection at the time of the call. Without a controller the dialog gets an empty
    // list.
    return controller?.getSelectionData(editor.getContainerModel()) ?? [];
  };

  override render(): ReactNode {
    const { active, isEvaluating, rects } = this.state;
    return (
      <selection-wrapper className={classNames(!active && "inactive")}>
        {this.canEvaluate() && (
          <SelectionActionButtons
            editor={this.props.editor}
            rects={rects}
            onEvaluate={this.evaluate}
          />
        )}
        {isEvaluating && (
          <EvaluationLayer show>
            <EvaluationDialog
              getSelectionData={this.getSelectionData}
              onClose={this.closeEvaluation}
            />
          </EvaluationLayer>
        )}
        {rects.map((rect, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a box has no identity but its place.
          <selection key={index} style={{ transform: getBoxTransform(rect) }} />
        ))}
      </selection-wrapper>
    );
  }
}

/** From a box of 100 by 100 pixels: moving and scaling one costs no layout. Edges are whole pixels,
 * so that neighbours neither overlap nor leave a gap. */
export function getBoxTransform(rect: ZoomRect): string {
  const left = Math.round(rect.left);
  const top = Math.round(rect.top);
  // The width comes from the rounded edges, not from rounding the width itself. Edges at 10.4 and
  // 20.6 become 10 and 21, which gives a width of 11 and a scale of 0.11; a neighbour that begins
  // at 20.6 starts at 21 as well.
  const width = Math.round(rect.right) - left;
  const height = Math.round(rect.bottom) - top;
  return `translate(${left}px, ${top}px) scale(${width / 100}, ${height / 100})`;
}
