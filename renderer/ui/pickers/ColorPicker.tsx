/*
 * Draws the popup of a colour swatch, with an entry for no colour, the preset colours and a button
 * for changing the presets, and reports each choice through `onItemSelect`. Subclasses draw the
 * swatch itself, while opening, closing and the suggested position come from the base class. The
 * chosen colour isn't kept in state: it arrives as `value` and changes only when the owner passes
 * a new one. The state here holds just the place to which the user has dragged the popup.
 */
import type { CSSProperties, KeyboardEvent, MouseEvent, ReactNode, TouchEvent } from "react";
import type { ColorValue } from "../../model/records/types.ts";
import { Button } from "../controls/Button.tsx";
import "./ColorPicker.css";
import { ElementMovingHandler, type ScreenPoint } from "../dom/ElementMovingHandler.ts";
import "../dom/elements.ts";
import {
  ExpandableComponent,
  type ExpandableProps,
  type ExpandableState,
} from "../controls/ExpandableComponent.tsx";
import { pointerEvents } from "../dom/pointerEvents.ts";
import { type ColorPickerSettings, PresetColorPicker } from "./PresetColorPicker.tsx";

/** The user may go on choosing, so the picker keeps the focus. */
type KeepFocus = boolean;

export interface ColorPickerProps extends ExpandableProps<ColorValue | null, KeepFocus> {
  value?: ColorValue | null | undefined;
  /**
   * Handed on to the list of presets, and asked again when the button for changing them is drawn.
   */
  requestPickerSettings?: (() => ColorPickerSettings) | undefined;
  disableNoColor?: boolean;
  /** What "No Color" reports in place of "none". */
  noColorValue?: ColorValue | null;
  showChangingPresetColorBtn?: boolean;
  /** Shows a bar by which the popup can be moved aside. */
  enableMoving?: boolean;
  /** Keeps presses in the popup from everything around it. */
  stopPropagation?: boolean;
  /** A selection of several colours: none is drawn. */
  showEmpty?: boolean;
}

/**
 * Both fields stay undefined until the first drag, and until then the suggested position applies.
 * A drag sets them together.
 */
interface ColorPickerState extends ExpandableState {
  /** Where the user has moved the popup to. */
  containerLeft?: number;
  containerTop?: number;
}

/** The base of the colour swatches: a popup that stays open while the user tries colours. */
export abstract class ColorPicker<
  Props extends ColorPickerProps = ColorPickerProps,
> extends ExpandableComponent<Props, ColorPickerState> {
  override closedOnEscape = true;
  /**
   * For subclasses that never offer "No Color"; the prop of the same name does this for a single
   * use. Either one is enough to hide the entry.
   */
  disableNoColor = false;

  /**
   * The popup's position when the current drag began.
   */
  private lastPos: ScreenPoint = { x: 0, y: 0 };
  private readonly movingHandler = this.createMovingHandler();

  private createMovingHandler() {
    const handler = new ElementMovingHandler({ cacheBaseRect: true });
    // The reported point is an offset from the start of the drag, so it is added to `lastPos`:
    // from 100, 40 an offset of 15, -5 leads to 115, 35.
    handler.onMoving = ({ x, y }) =>
      this.setState({ containerLeft: this.lastPos.x + x, containerTop: this.lastPos.y + y });
    return handler;
  }

  override getComponentClassName(): string {
    return "color-picker";
  }

  override shouldComponentUpdate(
    props: Readonly<Props>,
    state: Readonly<ColorPickerState>,
  ): boolean {
    // A new prop or state field that affects the drawing must be compared here unless the base
    // class does so, or its change may not show.
    return (
      super.shouldComponentUpdate(props, state) ||
      props.showEmpty !== this.props.showEmpty ||
      props.value !== this.props.value ||
      state.containerLeft !== this.state.containerLeft ||
      state.containerTop !== this.state.containerTop
    );
  }

  override componentWillUnmount() {
    super.componentWillUnmount();
    // The handler's callback sets state, so a drag mustn't outlive the component.
    this.movingHandler.cancel();
  }

  override renderExpandComponent(): ReactNode {
    return this.innerRenderExpandComponent(this.getSuggestExpandStyle());
  }

  innerRenderExpandComponent(style: CSSProperties): ReactNode {
    const { enableMoving, stopPropagation } = this.props;
    const { containerLeft: left, containerTop: top } = this.state;
    // Compared with undefined because 0 is a valid position at the left edge.
    const isMoved = enableMoving && left !== undefined;
    return (
      <color-select
        ref={this.registerExpandContainer}
        style={isMoved ? { ...style, left, top } : style}
        onMouseDown={stopPropagation ? pointerEvents.onMouseDownStopPropagation : undefined}
        onTouchStart={markTouch}
      >
        {enableMoving && <movable-bar onMouseDown={this.handleMovableBarMouseDown} />}
        {this.renderChoices()}
      </color-select>
    );
  }

  renderChoices(): ReactNode {
    const { disableNoColor, requestPickerSettings, value } = this.props;
    return (
      <>
        {!this.disableNoColor && !disableNoColor && this.renderNoColorSelect()}
        <PresetColorPicker
          requestPickerSettings={requestPickerSettings}
          color={value ?? undefined}
          onChange={this.handleColorChange}
        />
        {this.renderManageColorPresetBtn()}
      </>
    );
  }

  private renderNoColorSelect(): ReactNode {
    const choose = () => {
      // The default replaces only undefined: an owner that passes null gets null reported.
      const { noColorValue = "none" } = this.props;
      // No second argument is passed, unlike in `handleColorChange`, so this choice doesn't ask to
      // keep the focus.
      this.props.onItemSelect?.(noColorValue);
    };
    // The element isn't a native button, so Enter and Space have to be handled here for it to work
    // from the keyboard.
    const handleKey = (event: KeyboardEvent) => {
      if (event.key === "Enter" || event.key === " ") choose();
    };
    return (
      <no-color-select role="button" tabIndex={0} onMouseDown={choose} onKeyDown={handleKey}>
        No Color
      </no-color-select>
    );
  }

  private renderManageColorPresetBtn(): ReactNode {
    const { showChangingPresetColorBtn, requestPickerSettings } = this.props;
    const settings = showChangingPresetColorBtn && requestPickerSettings?.();
    if (!settings?.allowChangePresetColor()) return null;
    const change = () => {
      // The popup is closed before control passes to whatever changes the presets.
      this.closeExpand();
      settings.onChangePresetColor();
    };
    return (
      <Button className="btn-large" onClick={change}>
        Change Preset Colors
      </Button>
    );
  }

  handleColorChange = (color: ColorValue) => {
    // True tells the owner that the user may go on trying colours.
    this.props.onItemSelect?.(color, true);
  };

  private handleMovableBarMouseDown = (event: MouseEvent) => {
    const { left = 0, top = 0 } = this.getSuggestExpandStyle();
    const { containerLeft, containerTop } = this.state;
    // A later drag goes on from where the last one ended; the first starts at the suggested
    // position. That position has to be a plain number or numeric text, as `Number("12px")` is
    // NaN.
    this.lastPos = { x: containerLeft ?? Number(left), y: containerTop ?? Number(top) };
    // The handler needs its base element before `mouseDown` starts the drag.
    if (this.component) this.movingHandler.setBaseElement(this.component);
    this.movingHandler.mouseDown(event, undefined);
  };
}

function markTouch(event: TouchEvent) {
  // The mark is put on the native event because that object also reaches listeners outside React,
  // which never see React's own wrapper.
  (event.nativeEvent as { handledTouchStart?: boolean }).handledTouchStart = true;
}
