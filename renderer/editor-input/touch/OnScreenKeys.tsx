/*
 * Draws a toolbar of keys for touch use and reports each press through callbacks; it changes no
 * document itself. What it shows depends on two sources: the props, and a mode that the owner sets
 * from outside through setEditMode. The mode picks the symbols to insert, and "unknown" hides the
 * whole pad. TouchKey and keyRegionClass also serve the selection buttons of the mobile support
 * handler.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import type { MoveDirection } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { TouchOrMouseDownListener } from "../../ui/dom/TouchOrMouseDownListener.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import "../elements.ts";
import "./touchSupport.css";

/** "unknown" without a caret. */
export type KeyPadMode = "unknown" | "text" | "math";

interface OnScreenKeysProps {
  show: boolean;
  selectOnly: boolean;
  /**
   * The pad reads no more of it than whether `controlled` is set.
   */
  mainSelected: CursorRoute | undefined;
  /** The pad stays as large as it is when the document is zoomed. */
  zoomRatio: number;
  requestPaste: () => void;
  requestCopy: () => void;
  /**
   * Without it the key for suggestions is left out.
   */
  requestSuggestionBox?: (() => void) | undefined;
  handleArrowMove: (direction: MoveDirection) => void;
  /**
   * Ends the repetition that handleArrowMove starts, so it has to follow every arrow press.
   */
  endArrowMoveHold: () => void;
  handleInsertMathOrTextSymbolFromKey: (name: string) => void;
}

/**
 * Direction, spoken label and the path of the drawing in a view box of 16 by 16.
 */
const arrows: readonly (readonly [MoveDirection, string, string])[] = [
  ["left", "Left", "M10 4L6 8l4 4"],
  ["right", "Right", "M6 4l4 4-4 4"],
  ["up", "Up", "M4 10l4-4 4 4"],
  ["down", "Down", "M4 6l4 4 4-4"],
];

/**
 * Names with a backslash are looked up in the symbol registry; the others are typed as they stand.
 */
const insertedKeys = {
  unknown: [],
  text: ["\\inline-math", "\\math-container"],
  math: ["\\sqrt", "\\frac", "\\power", "\\index", "=", "+", "-", "\\vec", "\\int", "\\sum"],
};

/** The key pad of the touch view: what the on-screen keyboard of the system lacks. */
export class OnScreenKeys extends Component<OnScreenKeysProps, { readonly mode: KeyPadMode }> {
  /**
   * Nothing is drawn before the first setEditMode with another mode, even when `show` is true.
   */
  override state = { mode: "unknown" as KeyPadMode };

  /**
   * Called through a ref, possibly after each caret move, so an unchanged mode must not start an
   * update.
   */
  setEditMode = (mode: KeyPadMode): void => {
    if (mode !== this.state.mode) this.setState({ mode });
  };

  /**
   * The caret route counts only by whether it is controlled, so plain caret moves do not redraw
   * the pad. The callbacks are not compared: the keys keep those of the last drawing, which
   * therefore have to go on working after the owner has rendered again.
   */
  override shouldComponentUpdate(next: OnScreenKeysProps, state: { mode: KeyPadMode }): boolean {
    const { props } = this;
    return (
      state.mode !== this.state.mode ||
      next.show !== props.show ||
      next.selectOnly !== props.selectOnly ||
      next.zoomRatio !== props.zoomRatio ||
      Boolean(next.mainSelected?.controlled) !== Boolean(props.mainSelected?.controlled)
    );
  }

  override render(): ReactNode {
    const { mode } = this.state;
    const { props } = this;
    if (!props.show || mode === "unknown") return null;
    // A controlled selection adds the Copy key and sets the pad 35 pixels from the left.
    const isBlockSelected = Boolean(props.mainSelected?.controlled);
    return (
      <arrows-key-support
        className={keyRegionClass(props.selectOnly)}
        style={{ zoom: 1 / props.zoomRatio, ...(isBlockSelected && { left: 35 }) }}
        role="toolbar"
        aria-label="Keys"
      >
        {props.requestSuggestionBox && (
          <TouchKey
            className="btn-suggestion-box-mobile"
            label="Suggestions"
            width={37}
            style={{ marginRight: 17 }}
            onPress={props.requestSuggestionBox}
          >
            <Icon name="suggestion-box" size={20} />
          </TouchKey>
        )}
        {arrows.map(([direction, label, path]) => (
          <TouchKey
            key={direction}
            label={label}
            width={37}
            onPress={() => props.handleArrowMove(direction)}
            onRelease={props.endArrowMoveHold}
          >
            <svg width="20" height="20" viewBox="0 0 16 16" fill="none" stroke="currentColor">
              <title>{label}</title>
              <path d={path} strokeWidth="1.6" />
            </svg>
          </TouchKey>
        ))}
        {isBlockSelected && <TouchKey label="Copy" width={48} onPress={props.requestCopy} />}
        <TouchKey label="Paste" width={53} onPress={props.requestPaste} />
        {insertedKeys[mode].filter(isThere).map((name) => (
          <TouchKey
            key={name}
            className={mode === "math" ? "math-symbol" : "text-to-math-symbol"}
            label={name}
            width={37}
            onPress={() => props.handleInsertMathOrTextSymbolFromKey(name)}
          >
            {drawKey(name)}
          </TouchKey>
        ))}
      </arrows-key-support>
    );
  }
}

/**
 * The registered drawing comes first, then the registered character, then the name. A sign such as
 * "+" needs no entry to be shown.
 */
function drawKey(name: string): ReactNode {
  const info = symbolRegistry.getByName(name);
  return info?.renderSymbol?.() ?? info?.symbol ?? name;
}

/**
 * "+" passes without a lookup, while "\\vec" is dropped when the registry does not know it.
 */
function isThere(name: string): boolean {
  return !name.startsWith("\\") || symbolRegistry.getByName(name) !== undefined;
}

export function keyRegionClass(selectOnly: boolean): string | undefined {
  return classNames(
    "mobile-keys-support-region",
    selectOnly && "select-only",
    appEnvironment.isAndroid() && "is-android",
  );
}

interface TouchKeyProps {
  label: string;
  width: number;
  className?: string;
  /**
   * Spread after `width`, so a width given here wins.
   */
  style?: CSSProperties;
  children?: ReactNode;
  onPress: () => void;
  /**
   * Called on touch end, touch cancel, mouse up and mouse leave. It can thus come twice, or with
   * no press before it, when a mouse merely passes over the key; it must bear both.
   */
  onRelease?: () => void;
}

/** Acts when the finger comes down, and leaves the focus where it is. */
export function TouchKey(props: TouchKeyProps) {
  const { children, className, label, onPress, onRelease, style, width } = props;
  // Cancelling the default of a mouse press keeps the browser from focusing the button. The press
  // also stops here, so that the elements above do not take it for a press of their own.
  const press = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    onPress();
  };
  return (
    <TouchOrMouseDownListener onTouchOrMouseDown={press}>
      <button
        type="button"
        tabIndex={-1}
        className={classNames("btn-ripple", className)}
        aria-label={label}
        style={{ width, ...style }}
        onTouchEnd={onRelease}
        onTouchCancel={onRelease}
        onMouseUp={onRelease}
        onMouseLeave={onRelease}
      >
        {children ?? label}
      </button>
    </TouchOrMouseDownListener>
  );
}
