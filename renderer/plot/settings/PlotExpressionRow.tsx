/*
 * Draws one plot item as a row with a drag grip, its formula, an optional style panel and a remove
 * button. The props come from two sides: the list gives the item and its handlers, the item's kind
 * gives texts and render functions that replace or extend parts of the row. Edits of formula,
 * style and visibility run through `change`, which sends a copied item to the list, and the row
 * shows them when the item comes back. Only the open style panel and the question before removal
 * are state of the row.
 */
import {
  Component,
  type ComponentClass,
  type CSSProperties,
  createRef,
  type MouseEvent,
  type ReactNode,
  type TouchEvent,
} from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { PlotModelInput } from "../../fields/PlotModelInput.tsx";
import type { EditorModel } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { Tooltip } from "../../ui/controls/Tooltip.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import type { PlotError, PlotExpressionStyle, PlotItem } from "../types.ts";
import { PlotItemStylePanel } from "./PlotItemStylePanel.tsx";
import "./plotItems.css";

/** What the list gives each row. */
export interface PlotRowProps<Item extends PlotItem> {
  readonly expression: Item;
  readonly plotError?: PlotError | undefined;
  /** While the row is dragged: its top in the list. */
  readonly flyY?: number | undefined;
  /** The user has just asked for the item, and types its formula next. */
  readonly startsSelected?: boolean | undefined;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onExpressionChange: (expression: Item) => void;
  readonly onMoveRegionMouseDown: (event: MouseEvent | TouchEvent) => void;
  readonly onRemove: () => void;
}

/** What the item's kind gives it. */
interface PlotRowKind<Item extends PlotItem> {
  /** Shown when the item can't be drawn. */
  readonly genericErrorMessage: string;
  readonly prefixText?: string | undefined;
  readonly renderPrefix?: (() => ReactNode) | undefined;
  /** In place of the one math field of `model`. */
  readonly renderMathInput?:
    | ((expression: Item, onModelChange: (model: EditorModel) => void) => ReactNode)
    | undefined;
  /** Below the inputs. */
  readonly renderSettings?: (() => ReactNode) | undefined;
  /** At the end of the style panel. */
  readonly renderMoreStyleInput?: (() => ReactNode) | undefined;
  /** In place of the style panel. */
  readonly renderStylesInput?: (() => ReactNode) | undefined;
  /** The fill of the dot; the stroke colour otherwise. */
  readonly overrideIndicatorStyle?: CSSProperties | undefined;
  readonly showFillColor?: boolean | undefined;
}

interface PlotRowState {
  readonly isStyleOpen: boolean;
  readonly isRemoving: boolean;
}

/** One item in the settings of a plot, in the plane or in space. */
export class PlotExpressionRow<Item extends PlotItem> extends Component<
  PlotRowProps<Item> & PlotRowKind<Item>,
  PlotRowState
> {
  override state: PlotRowState = { isStyleOpen: false, isRemoving: false };
  private readonly row = createRef<HTMLDivElement>();

  override componentDidMount(): void {
    // Runs on mounting only, so a row selected later doesn't scroll. "nearest" moves the list just
    // far enough and leaves it still if the row is already in view.
    if (this.props.startsSelected) this.row.current?.scrollIntoView({ block: "nearest" });
  }

  /** Its math fields are whole editors, and the list is drawn with every letter typed in one. */
  override shouldComponentUpdate(props: Readonly<PlotRowProps<Item>>, state: PlotRowState) {
    return (
      props.expression !== this.props.expression ||
      props.flyY !== this.props.flyY ||
      props.plotError !== this.props.plotError ||
      state !== this.state
    );
  }

  /**
   * Lays the given fields over the item as it is in the props at the time of the call, so two
   * parts sent in turn don't undo each other once the first has come back. `part` is a plain
   * `object`: the compiler doesn't check that its fields belong to the item.
   */
  private change(part: object): void {
    this.props.onExpressionChange({ ...this.props.expression, ...part });
  }

  /**
   * An arrow field, so it keeps both its `this` and its identity when handed to the inputs on each
   * render.
   */
  private readonly changeModel = (model: EditorModel) => this.change({ model });

  override render() {
    const { flyY } = this.props;
    const { isRemoving, isStyleOpen } = this.state;
    return (
      <div
        ref={this.row}
        className={classNames(
          "plot-item-row",
          flyY !== undefined && "flying",
          isStyleOpen && "style-open",
        )}
        style={flyY === undefined ? undefined : { top: flyY }}
      >
        {isRemoving ? this.renderConfirmation() : this.renderItem()}
      </div>
    );
  }

  private renderConfirmation(): ReactNode {
    return (
      <div className="plot-item-confirmation">
        <Icon name="warning" />
        <span>Remove?</span>
        <Button compact onClick={() => this.setState({ isRemoving: false })}>
          Cancel
        </Button>
        <Button compact variant="danger" onClick={() => this.props.onRemove()}>
          Ok
        </Button>
      </div>
    );
  }

  private renderItem(): ReactNode {
    const { props } = this;
    const { expression, MathTypeClss, renderMathInput } = props;
    const { isStyleOpen } = this.state;
    // Looks the handler up at the press. The row may have skipped the render in which the list
    // passed a new one, and a handler taken during render would then be outdated.
    const press = (event: MouseEvent | TouchEvent) => this.props.onMoveRegionMouseDown(event);
    return (
      <>
        <div className="plot-item-grip" onMouseDown={press} onTouchStart={press}>
          {this.renderIndicator()}
        </div>
        <div className="plot-item-content">
          <div className="plot-item-inputs">
            <span className="plot-item-prefix">
              {props.renderPrefix ? props.renderPrefix() : props.prefixText}
            </span>
            {renderMathInput ? (
              renderMathInput(expression, this.changeModel)
            ) : (
              <PlotModelInput
                label={props.prefixText ?? "Formula"}
                model={expression.model}
                MathTypeClss={MathTypeClss}
                onModelChange={this.changeModel}
                startsSelected={props.startsSelected}
              />
            )}
          </div>
          {isStyleOpen && this.renderStyles()}
          {props.renderSettings?.()}
        </div>
        <div className="plot-item-actions">
          <button
            type="button"
            title="Remove"
            aria-label="Remove"
            onClick={() => this.setState({ isRemoving: true })}
          >
            <Icon name="close" size={12} />
          </button>
          <button
            type="button"
            title="Style"
            aria-label="Style"
            aria-expanded={isStyleOpen}
            onClick={() => this.setState({ isStyleOpen: !isStyleOpen })}
          >
            <Icon name="settings" size={14} />
          </button>
        </div>
      </>
    );
  }

  private renderStyles(): ReactNode {
    const { expression, renderStylesInput, showFillColor } = this.props;
    // A kind with its own style input replaces the panel entirely, so `showFillColor` and
    // `renderMoreStyleInput` then count for nothing.
    if (renderStylesInput) return renderStylesInput();
    return (
      <PlotItemStylePanel
        expanded
        styles={getStyle(expression)}
        fillColorEnabled={showFillColor}
        requestPickerSettings={this.props.requestPickerSettings}
        renderMoreStyleInput={this.props.renderMoreStyleInput}
        onStylesChange={(style) => this.change({ style })}
      />
    );
  }

  private renderIndicator(): ReactNode {
    const { expression, genericErrorMessage, overrideIndicatorStyle, plotError } = this.props;
    // The warning stands in for the dot, so the item can't be shown or hidden from here as long as
    // it has an error.
    if (plotError) {
      return (
        <Tooltip
          content={
            <>
              {genericErrorMessage}
              <br />
              {plotError.message}
            </>
          }
          label="Problem"
          className="plot-item-warning"
        >
          <Icon name="warning" size={16} />
        </Tooltip>
      );
    }
    // An item without a stroke colour gets a black dot. Hidden items get no inline style, which
    // leaves their look to the style sheet. The dot must stop both the mouse and the touch press,
    // since either would bubble to the grip and start a drag; the click still arrives and flips
    // `hidden`.
    const color = colorUtils.getHtmlColor(getStyle(expression)?.strokeColor ?? "#000");
    const fill = overrideIndicatorStyle ?? { backgroundColor: color };
    const label = expression.hidden ? "Show" : "Hide";
    return (
      <button
        type="button"
        className="plot-item-dot"
        title={label}
        aria-label={label}
        style={expression.hidden ? undefined : fill}
        onMouseDown={stopPress}
        onTouchStart={stopPress}
        onClick={() => this.change({ hidden: !expression.hidden })}
      />
    );
  }
}

/** The dot lies on the strip by which the row is dragged. */
const stopPress = (event: MouseEvent | TouchEvent) => event.stopPropagation();

/**
 * The cast is needed because `PlotItem` doesn't offer `style` on all its kinds; where it is absent
 * the result is undefined and callers fall back.
 */
const getStyle = (item: PlotItem): PlotExpressionStyle | undefined =>
  (item as { readonly style?: PlotExpressionStyle }).style;
