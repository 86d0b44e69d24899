/*
 * Draws a worksheet row as a block of the document: the formula, a draggable edge and the
 * operation side. Lasting changes, such as the column width, the operation and the result, go
 * through change, which sends a new block to onDataChanged; the state holds just the hover and the
 * width during a drag. A result comes back from CasItemOperationSide into showResult, where it
 * replaces the second line of the "value" editor. The fields at the right are edit areas of this
 * same block, which is why renderEditArea is handed down.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import { renewIds } from "../model/records/idRenewal.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { ElementMovingHandler } from "../ui/dom/ElementMovingHandler.ts";
import { CasItemOperationSide } from "./CasItemOperationSide.tsx";
import "./casItem.css";
import type { CasItemBlock } from "./casItemBlock.ts";
import { casOperations } from "./casOperations.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

interface CasItemState {
  readonly isHovered: boolean;
  /** While the user drags the edge of the column. */
  readonly draggedWidth?: number | undefined;
}

/**
 * In document units, before zoom. It limits dragging only; a stored width is used as it is.
 */
const minColumnWidth = 360;

/** The expression at the left, its operation at the right. A result is the second line of the
 * expression, of which only the first is computed with. */
export class CasItemView extends CompositeBlockView<CasItemBlock, CasItemState> {
  override state: CasItemState = { isHovered: false };
  protected override readonly containerClassName = "cas-item";
  private readonly mover = new ElementMovingHandler<{ readonly width: number }>();

  constructor(...args: ConstructorParameters<typeof CompositeBlockView<CasItemBlock>>) {
    super(...args);
    this.mover.onMoving = ({ x }, _point, { customData }) => {
      // The mouse moves in screen pixels and the width is in document units: at a zoom of 2,
      // dragging by 100 widens the column by 50.
      const zoom = this.getDzContainer().zoomRatio;
      // The width goes into the state, so a drag doesn't change the document with each move. From
      // 380, dragging by -100 at zoom 1 would give 280 and is held at 360.
      this.setState({ draggedWidth: Math.max(minColumnWidth, customData.width + x / zoom) });
    };
    this.mover.onMoved = () => {
      const { draggedWidth } = this.state;
      // Undefined when the edge was pressed but not moved; then the document is left unchanged.
      if (draggedWidth !== undefined) this.change({ mathColumnWidth: draggedWidth });
      // Once this is dropped, the width comes from the block again. If it stayed, it would hide
      // later changes of mathColumnWidth, such as an undo.
      this.setState({ draggedWidth: undefined });
    };
  }

  override isInlineMode = (): boolean => false;

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.mover.cancel();
  }

  private getMathColumnWidth(): number {
    // The running drag wins over the stored width, and 420 serves blocks that have none yet.
    return this.state.draggedWidth ?? this.props.data.mathColumnWidth ?? 420;
  }

  /**
   * Builds on the block in the props, so two calls before the next drawing would start from the
   * same data and the second would undo the first. Put everything that belongs together into one
   * call, as changeOperation does.
   */
  private readonly change = (change: Partial<CasItemBlock>): void =>
    this.props.onDataChanged({ ...this.props.data, ...change }, { preventScroll: true });

  /** Typing reaches only elements that the block has. */
  private readonly changeOperation = (operation: CasOperationType): void => {
    // An operation without fields gives an empty list, and then the elements stay as they are.
    const { fields = [] } = casOperations.find(({ type }) => type === operation) ?? {};
    const empty = fields.map((_, index) => [`vl${index + 1}`, modelFactory.createEmptyEditor()]);
    // The existing elements are spread last, so they win over the empty editors. What the user
    // typed into vl1 stays when the operation changes, and fields that the new operation doesn't
    // show are kept for a later switch back.
    const elements = { ...Object.fromEntries(empty), ...this.props.data.elements };
    this.change({ operation, elements });
  };

  private readonly showResult = (result: CasBlocks): void => {
    // The engine answers later, and the row may have been deleted in the meantime.
    if (this.willComponentUnmount) return;
    const { elements } = this.props.data;
    const value = elements.value ?? modelFactory.createEmptyEditor();
    const line = modelFactory.createLineFromBlocks(result);
    // It may repeat parts of the formula.
    renewIds(line);
    // Keeps the expression and drops whatever followed it, so a second run replaces the earlier
    // result instead of adding a third line.
    const lines = [...value.lines.slice(0, 1), line];
    this.change({ elements: { ...elements, value: { ...value, lines } } });
  };

  private readonly delete = (): void => {
    this.props.onSelectedChanged({ controlled: true });
    this.getMtFuncs().requestDelete();
  };

  /**
   * Used for the formula and, through the operation side, for the fields vl1 to vl3, which a block
   * may lack. The given style is spread last, so a field's own padding replaces the wide one of
   * the formula.
   */
  private readonly renderEditArea = (
    key: string,
    fontRatio = 1,
    style?: CSSProperties,
  ): ReactNode => (
    <EditArea
      {...(key === "value"
        ? this.buildMetaDataFromName(key)
        : this.buildMetaDataDirectChildOrEmpty(key))}
      className="math-mode-font"
      displayMode
      isFirstMathModeLevel
      noAreaContainer={false}
      showBorder={false}
      showBorderOnSelected={false}
      fontSizeRatio={fontRatio}
      style={{
        ...this.getMathFont(),
        padding: "8px 12px",
        fontSize: Number((17 * fontRatio).toFixed(2)),
        ...style,
      }}
    />
  );

  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    const { isHovered } = this.state;
    // Only a placeholder at the given position is drawn in this case, so neither the edit areas
    // nor the operation side are mounted.
    if (data.viewSizeOnly) {
      const { x, y } = data.viewSizeOnly;
      return <div className="cas-item-placeholder" style={{ left: x, top: y }} />;
    }
    const isEditable = this.getMtFuncs().allowEdit();
    return (
      <div
        className={classNames("cas-item-row", isHovered && "hovered")}
        onMouseEnter={() => this.setState({ isHovered: true })}
        onMouseLeave={() => this.setState({ isHovered: false })}
      >
        <div
          className="cas-item-math role-scrolled-formula"
          style={{ width: this.getMathColumnWidth() }}
          onScroll={this.getMtFuncs().notifyLinesDrawn}
        >
          <div className="cas-item-formula" data-editor-id="value">
            {this.renderEditArea("value")}
          </div>
        </div>
        <div
          className="cas-item-resizer no-print"
          title="Resize math area"
          onMouseDown={(event) => {
            // Keeps the browser from selecting text during the drag, and the press from reaching
            // the handlers of the elements around. Both happen even if the row can't be edited;
            // only the drag itself needs that right.
            event.preventDefault();
            event.stopPropagation();
            if (isEditable) this.mover.mouseDown(event, { width: this.getMathColumnWidth() });
          }}
        />
        <CasItemOperationSide
          mainBlock={data}
          isEditable={isEditable}
          showDelete={isEditable && isHovered}
          onRenderEditArea={this.renderEditArea}
          onOperationChange={this.changeOperation}
          onResult={this.showResult}
          onDelete={this.delete}
        />
      </div>
    );
  }
}
