/*
 * Switches in place between a small button and the panel given as its child, with one state flag
 * deciding which is drawn. Opening puts an Escape handler on the shared key stack, and the panel's
 * ref starts the watchers that keep it in the window and close it on outside presses; closing
 * undoes both. A bulb that unmounts can leave its state in a module-wide slot, from which the
 * constructor of a later bulb with the same key takes it.
 */
import {
  Component,
  type CSSProperties,
  cloneElement,
  type KeyboardEvent,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
} from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";
import { onPressOutside } from "../ui/dom/onPressOutside.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { markGroups } from "./lazy/paintNearWindow.ts";
import { keepInside } from "./lines/keepInside.ts";
import { reverseZoomStyles } from "./reverseZoomStyles.ts";
import type { DocZoomContainer } from "./types.ts";
import "./elements.ts";
import "./SettingsBulb.css";

export interface SettingsBulbProps {
  /** The settings panel. */
  readonly children: ReactElement<{ readonly onClose?: (() => void) | undefined }>;
  readonly icon?: ReactNode;
  readonly title?: string;
  readonly style?: CSSProperties | undefined;
  readonly smaller?: boolean | undefined;
  /** The bulb keeps its size on the screen, scaled about the origin. */
  readonly appliedDzContainer?: DocZoomContainer | undefined;
  readonly reversedScaleDZOrigin?: string | undefined;
  readonly closeOnClickOutside?: boolean | undefined;
  /** The panel gets an `onClose`. */
  readonly childHasOnClose?: boolean | undefined;
  /** An open panel stays open when the bulb is drawn anew within so many milliseconds. */
  readonly keepOpenKey?: string | undefined;
  /**
   * Missing or zero, it turns off both the keeping at unmount and the taking in the constructor.
   */
  readonly keepOpenTimeDuration?: number | undefined;
}

interface BulbState {
  readonly showChildren: boolean;
}

/** The small button beside a selected composite that opens its settings in its own place. */
export class SettingsBulb extends Component<SettingsBulbProps, BulbState> {
  override state: BulbState = { showChildren: false };
  private stopWatching: (() => void) | undefined;

  constructor(props: SettingsBulbProps) {
    super(props);
    // Taken before the first render, so a reopened panel is drawn at once, with no closed bulb in
    // between.
    const kept = props.keepOpenTimeDuration && keptOpen.take(props.keepOpenKey);
    if (kept) this.state = kept;
  }

  showChildren = (): void => this.setState({ showChildren: true });
  closeChildren = (): void => this.setState({ showChildren: false });

  /**
   * A zoom change need not come with new props, so the bulb redraws itself to work out its style
   * again. As a field it is the same function for adding and deleting.
   */
  private readonly followZoom = (): void => this.forceUpdate();

  override componentDidMount(): void {
    this.props.appliedDzContainer?.followers?.add(this.followZoom);
    // A bulb built open has no state change that componentDidUpdate could notice, so its handler
    // is stacked here.
    if (this.state.showChildren) keydownStack.stack(this.closeOnEscape);
  }

  override componentDidUpdate(_props: SettingsBulbProps, previous: BulbState): void {
    const { showChildren } = this.state;
    // Redraws for zoom or new props come through here too and must not stack the handler again.
    if (showChildren === previous.showChildren) return;
    if (showChildren) keydownStack.stack(this.closeOnEscape);
    else keydownStack.remove(this.closeOnEscape);
  }

  override componentWillUnmount(): void {
    this.props.appliedDzContainer?.followers?.delete(this.followZoom);
    keydownStack.remove(this.closeOnEscape);
    const { keepOpenKey, keepOpenTimeDuration } = this.props;
    // A closed state is kept as well and replaces whatever the slot held, so a panel closed before
    // the redraw does not reopen.
    if (keepOpenTimeDuration) keptOpen.keep(keepOpenKey, this.state, keepOpenTimeDuration);
  }

  override render(): ReactNode {
    return this.state.showChildren ? this.renderPanel() : this.renderBulb();
  }

  // The closed bulb

  private renderBulb(): ReactNode {
    return (
      <bulb
        className={classNames(
          "no-print",
          appEnvironment.isMobileOrTablet() && "mobile-tablet",
          this.props.smaller && "smaller",
        )}
        style={this.getBulbStyle()}
        role="button"
        title={this.props.title ?? "Settings"}
        tabIndex={0}
        onMouseDown={this.onMouseDown}
        onKeyDown={this.onKeyDown}
      >
        {this.props.icon ?? <Icon name="settings" />}
      </bulb>
    );
  }

  private getBulbStyle(): CSSProperties | undefined {
    const { appliedDzContainer, reversedScaleDZOrigin, style } = this.props;
    return appliedDzContainer
      ? reverseZoomStyles.applyReverseZoomStyle(style, appliedDzContainer, reversedScaleDZOrigin)
      : style;
  }

  /** The caret stays where it is, or the bulb would go with the selection. */
  private readonly onMouseDown = (event: MouseEvent<HTMLElement>): void => {
    event.preventDefault();
    event.stopPropagation();
    this.showChildren();
  };

  private readonly onKeyDown = (event: KeyboardEvent<HTMLElement>): void => {
    if (event.key !== "Enter" && event.key !== " ") return;
    event.preventDefault();
    // Read now because the bulb element is gone once the panel is drawn. The neighbours remain:
    // the panel is what stands before the next sibling, or the parent's last child if there was
    // none.
    const { nextElementSibling: next, parentElement: parent } = event.currentTarget;
    // The callback runs after the panel is in the page; before that there would be nothing to
    // focus.
    this.setState({ showChildren: true }, () => {
      const panel = next ? next.previousElementSibling : parent?.lastElementChild;
      panel?.querySelector<HTMLElement>("button, input, [tabindex]")?.focus();
    });
  };

  // The open panel

  private renderPanel(): ReactNode {
    const { childHasOnClose, children } = this.props;
    const panel = childHasOnClose
      ? cloneElement(children, { onClose: this.closeChildren })
      : children;
    // The ref is a fixed field, so React calls it when the panel comes and goes, not on each
    // redraw.
    return <bulb-panel ref={this.watchPanel}>{panel}</bulb-panel>;
  }

  private readonly closeOnEscape = (info: KeyInfo): void => {
    if (info.event.key !== "Escape") return;
    // Set for Escape alone; other keys leave the info as it came.
    info.stopOther = true;
    this.closeChildren();
  };

  private readonly watchPanel = (element: HTMLElement | null): void => {
    // React passes null when the panel goes, so this line is also the cleanup on closing and
    // unmounting.
    this.stopWatching?.();
    this.stopWatching = undefined;
    if (!element) return;
    // The child has to render an element, as its first one is what gets measured and moved.
    const panel = element.firstElementChild as HTMLElement;
    // Both props are read when the panel opens; a later closeOnClickOutside takes effect at the
    // next opening.
    const { appliedDzContainer, closeOnClickOutside } = this.props;
    // An observer also reports once when it starts, so this places the panel at first and again
    // whenever it grows or shrinks. The zoom ratio is read anew each time.
    const size = new ResizeObserver(() => keepInside(panel, appliedDzContainer?.zoomRatio));
    size.observe(panel);
    const ignorePresses = closeOnClickOutside && onPressOutside(element, this.closeChildren);
    const lowerGroups = markGroups(element, "with-panel");
    this.stopWatching = () => {
      size.disconnect();
      if (ignorePresses) ignorePresses();
      lowerGroups();
    };
  };
}

/** The last bulb that went while it may come back: an edit can draw its composite anew. */
const keptOpen = {
  key: undefined as string | undefined,
  state: undefined as BulbState | undefined,
  timer: undefined as ReturnType<typeof setTimeout> | undefined,

  keep(key: string | undefined, state: BulbState, duration: number): void {
    // Without this, the timer of an earlier bulb would empty the slot too soon: kept at 0 for 200
    // ms and replaced at 150, the new state would last only 50 ms.
    clearTimeout(keptOpen.timer);
    keptOpen.key = key;
    keptOpen.state = state;
    keptOpen.timer = setTimeout(() => {
      keptOpen.key = keptOpen.state = undefined;
    }, duration);
  },

  /** What was kept stays for a bulb that is made once more, until another one takes its place. */
  take(key: string | undefined): BulbState | undefined {
    if (!keptOpen.state || keptOpen.key !== key) return undefined;
    clearTimeout(keptOpen.timer);
    return keptOpen.state;
  },
};
