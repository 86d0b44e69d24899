import {
  type ChangeEvent,
  Component,
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type SyntheticEvent,
  type TouchEvent,
} from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { isNumericInput, parseNumberOr, roundTo } from "../../model/environment/numericText.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { batchedUpdates } from "../dom/batchedUpdates.ts";
import { classNames } from "../dom/classNames.ts";
import { ElementMovingHandler } from "../dom/ElementMovingHandler.ts";
import { inputWrapper } from "./inputWrapper.ts";
import "./NumericInput.css";
import { pointerEvents } from "../dom/pointerEvents.ts";

type Modifiers = Pick<globalThis.MouseEvent, "metaKey" | "ctrlKey" | "shiftKey" | "altKey">;

export interface NumericInputProps {
  value?: number | undefined;
  min?: number;
  max?: number;
  /** Digits after the point. */
  decimals?: number;
  /** The change for a pixel of dragging and for an arrow key. */
  step?: number;
  /** Shift multiplies the step by it, Ctrl and Cmd divide it. */
  stepModifier?: number;
  /** A further factor for dragging. */
  velocity?: number;
  defaultUnableToParseValue?: number;
  /** A selection of several values: the field is empty. */
  showEmpty?: boolean;
  disabled?: boolean;
  /** For typing only. */
  disableSlider?: boolean;
  /** Typing reports once, at its end: half a number would be a value of its own. */
  reportsTypedAtEnd?: boolean;
  /** Keeps what is being typed although the owner's value changes. */
  ignorePropValueInFocusMode?: boolean;
  textAlign?: CSSProperties["textAlign"];
  style?: CSSProperties;
  className?: string;
  ariaLabel?: string;
  id?: string;
  "aria-describedby"?: string;
  /** A final value. `typed` is true while the user is typing, so that the field keeps the focus. */
  onValueChanged?: (value: number | undefined, typed?: boolean) => void;
  /** A value on the way to the final one; goes to `onValueChanged` when left out. */
  onValueChanging?: (value: number) => void;
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
  onMouseDown?: (event: SyntheticEvent<HTMLInputElement>) => void;
}

interface NumericInputState {
  /** Typing instead of dragging. */
  startManualInput: boolean;
  focused: boolean;
  /** Shown while focused: a number, or the very text typed when that says more. */
  currentValue: number | string;
  /** Values on the way were reported, and no final one since. */
  inChangingState: boolean;
}

/**
 * A number that is changed by dragging across it, by the arrow keys or by typing. Whatever the
 * gesture, `changeValue` reports it: any number of values on the way, then one final value.
 */
export class NumericInput extends Component<NumericInputProps, NumericInputState> {
  /** Touch has no double click to begin typing with. */
  private readonly typesAtRest = appEnvironment.isMobileOrTablet();

  override state: NumericInputState = {
    startManualInput: this.typesAtRest,
    focused: false,
    currentValue: this.safeNumber(this.props.value, true),
    inChangingState: false,
  };

  private input: HTMLInputElement | null = null;
  private doubleClickSelectionRevision = 0;
  /** What typing reported, from the owner's value on. When one comes back as that, the text stays:
   * more may have been typed meanwhile. */
  private reported: readonly number[] = [];
  private dragStartValue: number | undefined;
  private hadModifier = false;
  private readonly drag = this.createDrag();

  private createDrag() {
    // The press keeps its default action, so that the field takes the focus.
    const drag = new ElementMovingHandler({ noPreventDefault: true });
    drag.onMovingStarted = () => {
      this.dragStartValue = this.props.value;
      this.hadModifier = false;
    };
    drag.onMoving = ({ x }, _point, _info, event) => {
      event.stopPropagation();
      event.preventDefault();
      this.handleDragMove(x, event as globalThis.MouseEvent);
    };
    drag.onMoved = ({ didMove }) => {
      // The arrow keys may have left a value on its way: a click doesn't end that.
      if (didMove && this.state.inChangingState) this.changeValue(this.state.currentValue, false);
    };
    return drag;
  }

  // Numbers

  bounds({ min, max } = this.props): readonly [number, number] {
    const low = Number.isFinite(min) ? (min as number) : -Number.MAX_VALUE;
    const high = Number.isFinite(max) ? (max as number) : Number.MAX_VALUE;
    return low > high ? [high, low] : [low, high];
  }

  /** Always a number within the bounds, whatever was given. */
  safeNumber(value: unknown, isRounded: boolean, props = this.props): number {
    const { defaultUnableToParseValue: given = 0, decimals = 2 } = props;
    const fallback = Number.isFinite(given) ? given : 0;
    const parsed = parseNumberOr(value, fallback);
    const number = Number.isFinite(parsed) ? parsed : fallback;
    const digits = Math.min(Math.max(Math.floor(Number(decimals)) || 0, 0), 100);
    const [low, high] = this.bounds(props);
    return Math.min(Math.max(isRounded ? roundTo(number, digits) : number, low), high);
  }

  getStepValue(modifiers: Modifiers): number {
    const { step = 1, stepModifier } = this.props;
    const factor = stepModifier || 10;
    if (modifiers.metaKey || modifiers.ctrlKey) return step / factor;
    return modifiers.shiftKey ? step * factor : step;
  }

  // Reports

  /** Shows a value and reports it, on the way (`isChanging`) or as the final one. */
  changeValue(value: unknown, isChanging: boolean) {
    const { disabled, value: ownValue, onValueChanged, onValueChanging } = this.props;
    if (disabled) return;
    const next = this.safeNumber(value, true);
    const wasChanging = this.state.inChangingState;
    this.setState({ currentValue: next, inChangingState: isChanging });
    if (!isChanging) {
      if (next !== ownValue || wasChanging) onValueChanged?.(next);
    } else if (next !== this.safeNumber(ownValue, true)) {
      if (onValueChanging) onValueChanging(next);
      else onValueChanged?.(next);
    }
  }

  setAndStopEditing(text: string) {
    this.changeValue(this.safeNumber(text, false), false);
    this.setState({ startManualInput: this.typesAtRest });
  }

  // Dragging

  private handlePress = (event: MouseEvent<HTMLInputElement> | TouchEvent<HTMLInputElement>) => {
    if (!pointerEvents.isLeftButtonOrTouch(event)) return;
    this.props.onMouseDown?.(event);
    // A mouse that drags across a text being typed selects it; a finger has no other use there.
    const isSelecting = this.state.startManualInput && !pointerEvents.isTouchEvent(event);
    if (!this.props.disableSlider && !isSelecting) this.drag.mouseDown(event, undefined);
  };

  private handleDragMove(distance: number, event: globalThis.MouseEvent) {
    // Pressing or releasing a modifier changes the step; the next move applies it.
    const hasModifier = event.metaKey || event.ctrlKey || event.shiftKey || event.altKey;
    if (hasModifier !== this.hadModifier) {
      this.hadModifier = hasModifier;
      return;
    }
    const { velocity = 1 } = this.props;
    const change = distance * velocity * this.getStepValue(event);
    this.changeValue((this.dragStartValue ?? Number.NaN) + change, true);
  }

  // Keys and typing

  private handleKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    this.handleOwnKey(event);
    this.props.onKeyDown?.(event);
  };

  private handleOwnKey(event: KeyboardEvent<HTMLInputElement>) {
    const isStep = event.key === "ArrowUp" || event.key === "ArrowDown";
    if ((event.ctrlKey || event.metaKey) && !isStep) return;
    if (isStep) {
      event.preventDefault();
      const step = this.getStepValue(event) * (event.key === "ArrowUp" ? 1 : -1);
      this.changeValue(this.safeNumber(this.state.currentValue, false) + step, true);
    } else if (event.key === "Enter") {
      event.preventDefault();
      this.setAndStopEditing(event.currentTarget.value);
    } else if (typingKeys.test(event.key)) {
      if (!this.noSliderMode()) this.startTypingByKey(event.currentTarget);
    } else if (event.key.length === 1) event.preventDefault();
  }

  /** The key that is on its way replaces the number, so the field must take text before it. */
  private startTypingByKey(input: HTMLInputElement) {
    batchedUpdates.in(() => this.setState({ startManualInput: true }));
    input.select();
  }

  private handleChange = (event: ChangeEvent<HTMLInputElement>) => {
    this.doubleClickSelectionRevision++;
    const text = event.target.value;
    if (!isNumericInput(text)) {
      this.setState({ currentValue: text });
      if (this.props.showEmpty && !text.trim()) this.props.onValueChanged?.(undefined, true);
      return;
    }
    const number = parseNumberOr(text, this.props.defaultUnableToParseValue);
    this.setState({ currentValue: String(number) === text ? number : text });
    const [low, high] = this.bounds();
    // More digits may bring a small number inside. One that is too large counts as the bound.
    const isOnItsWay = number < 0 ? number > high : number < low;
    if (isOnItsWay || this.props.reportsTypedAtEnd) {
      this.setState({ inChangingState: true });
      return;
    }
    const value = this.safeNumber(number, true);
    this.reported = [...this.reported, value];
    this.setState({ inChangingState: false });
    this.props.onValueChanged?.(value, true);
  };

  private handleDoubleClick = (event: MouseEvent) => {
    event.stopPropagation();
    this.setState({ startManualInput: true });
    const revision = ++this.doubleClickSelectionRevision;
    scheduler.waitALitteWhile(() => {
      const isUntouched = revision === this.doubleClickSelectionRevision;
      const { focused, startManualInput } = this.state;
      if (isUntouched && focused && startManualInput && !this.props.disabled) this.input?.select();
    });
  };

  // Focus

  private handleFocus = () => {
    if (this.state.focused) return;
    const { showEmpty, value } = this.props;
    this.reported = [];
    this.setState({ focused: true, currentValue: showEmpty ? "" : this.safeNumber(value, true) });
  };

  private handleBlur = () => {
    const { focused, inChangingState, currentValue } = this.state;
    const { showEmpty, value = Number.NaN } = this.props;
    const isLeftEmpty = showEmpty && currentValue === "";
    // What is no number changes nothing.
    if (focused && inChangingState && !isLeftEmpty)
      this.changeValue(parseNumberOr(currentValue, value), false);
    this.setState((_state, props) => ({
      focused: false,
      currentValue: this.safeNumber(props.value, true, props),
      startManualInput: this.typesAtRest,
    }));
  };

  noSliderMode(): boolean {
    return this.state.startManualInput || Boolean(this.props.disableSlider);
  }

  getCursor(): string {
    return this.noSliderMode() ? "auto" : "ew-resize";
  }

  // The owner's changes

  override componentDidUpdate(previous: Readonly<NumericInputProps>) {
    const { props } = this;
    if (props.disabled || props.disableSlider) this.drag.cancel();
    if (props.disabled) {
      if (!previous.disabled) this.reset();
      return;
    }
    if (!this.state.focused || props.ignorePropValueInFocusMode) return;
    const isSame = (["value", "min", "max", "decimals"] as const).every(
      (name) => props[name] === previous[name],
    );
    if (isSame || (props.showEmpty && props.value === undefined)) return;
    const returned = this.reported.indexOf(props.value ?? Number.NaN);
    this.reported = returned < 0 ? [] : this.reported.slice(returned);
    if (returned >= 0) return;
    const next = this.safeNumber(props.value, true);
    if (next !== this.state.currentValue) this.setState({ currentValue: next });
  }

  override componentWillUnmount() {
    this.drag.cancel();
  }

  private reset() {
    this.setState({
      focused: false,
      startManualInput: this.typesAtRest,
      inChangingState: false,
      currentValue: this.safeNumber(this.props.value, true),
    });
  }

  private attach = (input: HTMLInputElement | null) => {
    this.input = input;
    if (input) this.drag.setBaseElement(input);
  };

  override render() {
    const { showEmpty, disabled, style, className, ariaLabel, id, value } = this.props;
    const ownText = showEmpty ? "" : this.safeNumber(value, true);
    const text = this.state.focused && !disabled ? this.state.currentValue : ownText;
    const [low, high] = this.bounds();
    const shared = {
      id,
      type: "text",
      role: "spinbutton",
      "aria-label": ariaLabel,
      "aria-describedby": this.props["aria-describedby"],
      "aria-valuenow": showEmpty ? undefined : this.safeNumber(value, true),
      "aria-valuemin": low === -Number.MAX_VALUE ? undefined : low,
      "aria-valuemax": high === Number.MAX_VALUE ? undefined : high,
      value: text,
    };
    const field = disabled ? (
      <input {...shared} readOnly disabled />
    ) : (
      <input
        {...shared}
        ref={this.attach}
        inputMode="decimal"
        autoComplete="off"
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        readOnly={!this.noSliderMode()}
        onChange={this.handleChange}
        onKeyDown={this.handleKeyDown}
        onMouseDown={this.handlePress}
        onTouchStart={this.handlePress}
        onDoubleClick={this.handleDoubleClick}
        onFocus={this.handleFocus}
        onBlur={this.handleBlur}
      />
    );
    return inputWrapper.wrapInput(
      field,
      {
        textAlign: this.props.textAlign,
        ...style,
        cursor: disabled ? "default" : this.getCursor(),
      },
      classNames("ui-numeric-input", className),
    );
  }
}

/** The keys that write a number; others of one letter are kept out. */
const typingKeys = /^([-\d.,]|Backspace|Delete)$/;
