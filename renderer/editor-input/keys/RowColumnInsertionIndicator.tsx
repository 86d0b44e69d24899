import {
  Component,
  type CSSProperties,
  createRef,
  type KeyboardEvent,
  type ReactNode,
} from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import type { ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { isModifierKey } from "../../ui/dom/isModifierKey.ts";
import { writesSign } from "../../ui/dom/writesSign.ts";
import "./ConfirmDeleteOverlay.css";
import "../elements.ts";
import { renderedEditorFinder } from "../selection/renderedEditorFinder.ts";
import { hideSettingsBulb } from "./hideSettingsBulb.ts";
import { type KeyCommand, keyCommandMapper } from "./keyCommandMapper.ts";

export type InsertionSide = "left" | "right" | "top" | "bottom";

interface IndicatorProps {
  readonly editor: MathEditor;
  readonly rowOnly: boolean;
  readonly onSelect: (side: InsertionSide) => void;
  /** A sign, a paste or Tab follows right behind Enter: it belongs to the next row, which may be there. */
  readonly onWriteOn: (isInserted: boolean) => void;
  readonly onClose: () => void;
}

interface IndicatorState {
  readonly position: InsertionSide;
  /** Of the caret's cell. */
  readonly rect?: ZoomRect | undefined;
}

interface Side {
  readonly label: string;
  readonly isColumn: boolean;
  readonly style: CSSProperties;
  /** The point that stays at the cell when the label keeps its size in a zoomed document. */
  readonly origin: string;
}

const sides: Record<InsertionSide, Side> = {
  left: {
    label: "Left Column",
    isColumn: true,
    style: { right: "calc(100% + 4px)", top: "50%", transform: "translateY(-50%)" },
    origin: "right center",
  },
  right: {
    label: "Right Column",
    isColumn: true,
    style: { left: "calc(100% + 4px)", top: "50%", transform: "translateY(-50%)" },
    origin: "left center",
  },
  top: {
    label: "Row Above",
    isColumn: false,
    style: { bottom: "calc(100% + 4px)", left: "50%", transform: "translateX(-50%)" },
    origin: "center bottom",
  },
  bottom: {
    label: "Row Below",
    isColumn: false,
    style: { top: "calc(100% + 4px)", left: "50%", transform: "translateX(-50%)" },
    origin: "center top",
  },
};

const sideOfKey: Readonly<Record<string, InsertionSide>> = {
  ArrowLeft: "left",
  ArrowRight: "right",
  ArrowUp: "top",
  ArrowDown: "bottom",
};

/** Around the caret's cell: the arrow keys choose a side, Enter inserts a row or column there. */
export class RowColumnInsertionIndicator extends Component<IndicatorProps, IndicatorState> {
  override state: IndicatorState = { position: "bottom" };
  private readonly box = createRef<HTMLElement>();
  private showBulb = () => {};
  /** What the last key was: the Enter that opened the box, or one that has inserted a row. */
  private lastEnter: "opened" | "inserted row" | undefined = "opened";

  override componentDidMount(): void {
    this.measure();
    this.showBulb = hideSettingsBulb(this.findCell());
  }

  override componentDidUpdate(_props: IndicatorProps, { rect }: IndicatorState): void {
    // At once: the next key is already meant for the box.
    if (!rect) this.box.current?.focus({ preventScroll: true });
    this.measure();
  }

  override componentWillUnmount(): void {
    this.showBulb();
  }

  private findCell(): HTMLElement | null | undefined {
    const { editor } = this.props;
    const root = editor.getEditorHtmlElement();
    const route = editor.getSafeSelected();
    return root && route && renderedEditorFinder.getSelectedEditor(root, route)?.parentElement;
  }

  private measure(): void {
    const { editor, onClose } = this.props;
    const cell = this.findCell();
    const anchor = editor.getMathTypeHtmlElement();
    if (!cell || !anchor) {
      onClose();
      return;
    }
    const rect = zoomRectGeometry.getBCRectToElement(cell, anchor, editor.getDocZoomContainer());
    if (!isSameRect(rect, this.state.rect)) this.setState({ rect });
  }

  private readonly handleKey = (event: KeyboardEvent): void => {
    event.stopPropagation();
    if (isModifierKey(event)) return;
    const { rowOnly, onSelect } = this.props;
    const isCommand = isForText(event) || this.leadsToNextCell(event);
    const side = isCommand ? undefined : sideOfKey[event.key];
    // The browser types a letter, and pastes, where the focus is by then.
    if (!isCommand && !writesSign(event)) event.preventDefault();
    const { position } = this.state;
    const isEnter = event.key === "Enter" && !isCommand;
    if (side) {
      if (!rowOnly || !sides[side].isColumn) this.setState({ position: side });
    } else if (isEnter) onSelect(position);
    else {
      const action = this.leave(event);
      // The Enter that opened the box has changed nothing else.
      if (action === "undo" && this.lastEnter === "opened") event.preventDefault();
      else if (isCommand) this.props.editor.handlers.keyboardInputHandler?.onEditorKeyDown(event);
    }
    this.lastEnter = isEnter && !sides[position].isColumn ? "inserted row" : undefined;
  };

  /** Tab right behind Enter, unless the rows have one cell only. */
  private leadsToNextCell({ key, shiftKey }: KeyboardEvent): boolean {
    if (!this.lastEnter || key !== "Tab" || shiftKey) return false;
    const around = this.props.editor.getContainerModel().getStyleCascadeContext();
    return (around.findLast(blockKinds.isTabularCompositeBlock)?.column ?? 1) > 1;
  }

  private leave(event: KeyboardEvent): KeyCommand | null {
    const { editor, onClose, onWriteOn } = this.props;
    const { action } = keyCommandMapper.getCommandFrom(event, editor.getContainerModel());
    // "$" leads out of the formula, and a script belongs to what stands before it.
    const isContent = writesSign(event)
      ? !/[$^_]/.test(event.key)
      : action === "paste" || this.leadsToNextCell(event);
    if (this.lastEnter && isContent) onWriteOn(this.lastEnter === "inserted row");
    onClose();
    // At once: the next key is already meant for the text.
    editor.getHiddenInput()?.focus({ preventScroll: true });
    return action;
  }

  override render(): ReactNode {
    const { position, rect } = this.state;
    if (!rect) return null;
    const { editor, onClose, rowOnly } = this.props;
    const zoom = editor.getDocZoomContainer();
    return (
      <row-column-indicator
        ref={this.box}
        role="menu"
        aria-label="Insert"
        tabIndex={-1}
        onKeyDown={this.handleKey}
        onBlur={() => document.hasFocus() && onClose()}
        style={{
          left: rect.left,
          top: rect.top,
          width: zoomRectGeometry.widthOf(rect),
          height: zoomRectGeometry.heightOf(rect),
        }}
      >
        {Object.entries(sides)
          .filter(([, { isColumn }]) => !rowOnly || !isColumn)
          .map(([side, { label, origin, style }]) => (
            <span
              key={side}
              role="menuitemradio"
              tabIndex={-1}
              aria-checked={side === position}
              className={classNames(side === position && "chosen")}
              style={reverseZoomStyles.applyReverseZoomStyle(style, zoom, origin)}
            >
              {label}
            </span>
          ))}
      </row-column-indicator>
    );
  }
}

/** Such as Ctrl+Z or Shift+ArrowLeft, which mean there what they always mean. */
const isForText = (event: KeyboardEvent): boolean =>
  !writesSign(event) && (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey);

function isSameRect(a: ZoomRect, b: ZoomRect | undefined): boolean {
  return a.left === b?.left && a.top === b.top && a.right === b.right && a.bottom === b.bottom;
}
