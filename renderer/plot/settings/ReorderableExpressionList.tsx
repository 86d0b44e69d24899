import { Component, createRef, type MouseEvent, type ReactNode, type TouchEvent } from "react";
import { ElementMovingHandler } from "../../ui/dom/ElementMovingHandler.ts";
import "./plotItems.css";

interface Size {
  readonly width: number;
  readonly height: number;
}

/** The row that is being dragged. */
interface FlyInfo<Item> {
  readonly selectedExp: Item;
  readonly selectedItemSize: Size;
  readonly restItemSizes: readonly Size[];
  /** The row's top in the scrolled content. */
  readonly y: number;
  /** From the row's top to the pointer. */
  readonly yDelta: number;
  /** Among the other rows. */
  readonly targetIndex: number;
  readonly originalIndex: number;
}

/** Rows are drawn only now and then, so what they report is about the list of that moment. */
interface ListedRow<Item> {
  readonly expression: Item;
  /** Where it is while it is dragged. */
  readonly flyY: number | undefined;
  onExpressionChange(changed: Item): void;
  onRemove(): void;
  /** A press on the strip by which it can be dragged. */
  onMoveRegionMouseDown(event: MouseEvent | TouchEvent): void;
}

interface ReorderableExpressionListProps<Item> {
  readonly expressions: readonly Item[];
  /** One element, whose key is the id of the item's model. */
  readonly renderExp: (row: ListedRow<Item>) => ReactNode;
  readonly onExpressionsChange: (expressions: readonly Item[]) => void;
}

interface ReorderableExpressionListState<Item> {
  readonly flyInfo?: FlyInfo<Item> | undefined;
}

/** Rows that the user puts into another order by dragging one of them. */
export class ReorderableExpressionList<
  Item extends { readonly model: { readonly id: string } },
> extends Component<ReorderableExpressionListProps<Item>, ReorderableExpressionListState<Item>> {
  override state: ReorderableExpressionListState<Item> = {};
  private readonly container = createRef<HTMLDivElement>();
  private readonly drag = this.createDrag();

  override componentWillUnmount() {
    this.drag.cancel();
  }

  private createDrag() {
    const drag = new ElementMovingHandler<FlyInfo<Item>>();
    drag.onMoving = (_delta, { y }, { customData }) => this.handleMoving(y, customData);
    drag.onMoved = () => this.handleMoved();
    return drag;
  }

  private describeRow(expression: Item): ListedRow<Item> {
    const { flyInfo } = this.state;
    const { id } = expression.model;
    const change = (edit: (items: readonly Item[], index: number) => readonly Item[]) => {
      const { expressions, onExpressionsChange } = this.props;
      const index = expressions.findIndex(({ model }) => model.id === id);
      if (index >= 0) onExpressionsChange(edit(expressions, index));
    };
    return {
      expression,
      flyY: flyInfo?.selectedExp === expression ? flyInfo.y : undefined,
      onExpressionChange: (changed) => change((items, index) => items.with(index, changed)),
      onRemove: () => change((items, index) => items.toSpliced(index, 1)),
      onMoveRegionMouseDown: (event) => this.startDrag(event, id),
    };
  }

  private startDrag(event: MouseEvent | TouchEvent, id: string): void {
    const { expressions } = this.props;
    const index = expressions.findIndex(({ model }) => model.id === id);
    const item = expressions[index];
    const container = this.container.current;
    const row = container?.children[index];
    if (!container || !row || !item) return;
    this.drag.setBaseElement(container);
    const info = initFlyInfo(container, item, index);
    const { y } = this.drag.mouseDown(event, info);
    const yDelta = y - (row.getBoundingClientRect().top - container.getBoundingClientRect().top);
    if (this.drag.movingInfo)
      Object.assign(this.drag.movingInfo, { customData: { ...info, yDelta } });
  }

  private handleMoving(pointerY: number, start: FlyInfo<Item>) {
    const y = pointerY + (this.container.current?.scrollTop ?? 0) - start.yDelta;
    const { height } = start.selectedItemSize;
    const targetIndex = calculateInsertIndex(
      start.restItemSizes,
      y + height / 2,
      height,
      start.originalIndex,
    );
    this.setState({ flyInfo: { ...start, y, targetIndex } });
  }

  private handleMoved() {
    const { flyInfo } = this.state;
    this.setState({ flyInfo: undefined });
    if (!flyInfo || flyInfo.targetIndex === flyInfo.originalIndex) return;
    const { expressions, onExpressionsChange } = this.props;
    const rest = expressions.filter((item) => item !== flyInfo.selectedExp);
    onExpressionsChange(rest.toSpliced(flyInfo.targetIndex, 0, flyInfo.selectedExp));
  }

  override render() {
    const { expressions, renderExp } = this.props;
    const { flyInfo } = this.state;
    const render = (item: Item) => renderExp(this.describeRow(item));
    return (
      <div ref={this.container} className="plot-item-list">
        {flyInfo ? this.renderExpMoving(flyInfo, render) : expressions.map(render)}
      </div>
    );
  }

  private renderExpMoving(flyInfo: FlyInfo<Item>, render: (item: Item) => ReactNode): ReactNode {
    const rest = this.props.expressions.filter((item) => item !== flyInfo.selectedExp).map(render);
    const { height } = flyInfo.selectedItemSize;
    const gap = <div key="plot-item-gap" style={{ width: 1, height, flex: "none" }} />;
    return [...rest.toSpliced(flyInfo.targetIndex, 0, gap), render(flyInfo.selectedExp)];
  }
}

function initFlyInfo<Item>(
  container: Element,
  selectedExp: Item,
  originalIndex: number,
): FlyInfo<Item> {
  const sizes = [...container.children].map((row) => {
    const { height, width } = row.getBoundingClientRect();
    return { height, width };
  });
  return {
    selectedExp,
    selectedItemSize: sizes[originalIndex] as Size,
    restItemSizes: sizes.toSpliced(originalIndex, 1),
    y: 0,
    yDelta: 0,
    targetIndex: originalIndex,
    originalIndex,
  };
}

/**
 * The slot in which the centre of the dragged row lies. The slots are those at the press: if they
 * followed the rows that make room, the row would flicker between two of them.
 */
export function calculateInsertIndex(
  sizes: readonly Pick<Size, "height">[],
  center: number,
  draggedHeight: number,
  slotIndex: number,
): number {
  const heights = sizes.map(({ height }) => height).toSpliced(slotIndex, 0, draggedHeight);
  let bottom = 0;
  const slot = heights.findIndex((height) => {
    bottom += height;
    return center < bottom;
  });
  return slot < 0 ? sizes.length : slot;
}
