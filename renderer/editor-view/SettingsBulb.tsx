import {
  Component,
  type CSSProperties,
  cloneElement,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
} from "react";
import { appEnvironment } from "../model/appEnvironment.ts";
import { classNames } from "../ui/classNames.ts";
import { Icon } from "../ui/icons.tsx";
import { onPressOutside } from "../ui/onPressOutside.ts";
import { reverseZoomStyles } from "./reverseZoomStyles.ts";
import type { DocZoomContainer } from "./types.ts";
import "./elements.ts";
import "./SettingsBulb.css";

interface PanelProps {
  readonly style?: CSSProperties | undefined;
  readonly onClose?: (() => void) | undefined;
}

export interface SettingsBulbProps {
  /** The settings panel. */
  readonly children: ReactElement<PanelProps>;
  readonly icon?: ReactNode;
  readonly style?: CSSProperties | undefined;
  readonly left?: number | undefined;
  readonly smaller?: boolean | undefined;
  /** The bulb keeps its size on the screen, scaled about the origin. */
  readonly appliedDzContainer?: DocZoomContainer | undefined;
  readonly reversedScaleDZOrigin?: string | undefined;
  /** `setPosition` places the bulb. */
  readonly manuallyUpdate?: boolean | undefined;
  readonly closeOnClickOutside?: boolean | undefined;
  /** The panel gets an `onClose`. */
  readonly childHasOnClose?: boolean | undefined;
  /** The panel stands where the bulb stood when it was pressed. */
  readonly childPositionByBulbOriginalPos?: boolean | undefined;
  /** An open panel stays open when the bulb is drawn anew within so many milliseconds. */
  readonly keepOpenKey?: string | undefined;
  readonly keepOpenTimeDuration?: number | undefined;
  readonly onBulbMouseEnter?: ((bulb: HTMLElement) => void) | undefined;
  readonly onBulbMouseLeave?: ((bulb: HTMLElement) => void) | undefined;
  readonly onExpandDetail?: (() => void) | undefined;
  readonly onCloseDetail?: (() => void) | undefined;
}

interface BulbState {
  readonly showChildren: boolean;
  readonly left?: number | undefined;
  readonly top?: number | undefined;
}

/** The small button beside a selected composite that opens its settings in its own place. */
export class SettingsBulb extends Component<SettingsBulbProps, BulbState> {
  override state: BulbState = { showChildren: false };
  private originalLeft: number | undefined;
  private hovered: HTMLElement | undefined;
  private stopWatching: (() => void) | undefined;

  constructor(props: SettingsBulbProps) {
    super(props);
    const kept = props.keepOpenTimeDuration && keptOpen.take(props.keepOpenKey);
    if (kept) this.state = kept;
  }

  isExpandedDetail = (): boolean => this.state.showChildren;

  showChildren = (): void => {
    this.setState({ showChildren: true });
    this.props.onExpandDetail?.();
  };

  closeChildren = (): void => {
    if (!this.state.showChildren) return;
    this.setState({ showChildren: false });
    this.props.onCloseDetail?.();
  };

  override componentDidMount(): void {
    this.rememberLeft();
  }

  override componentDidUpdate(): void {
    this.rememberLeft();
  }

  private rememberLeft(): void {
    if (!this.state.showChildren) this.originalLeft = this.props.left;
  }

  override componentWillUnmount(): void {
    const { keepOpenKey, keepOpenTimeDuration, onBulbMouseLeave, onCloseDetail } = this.props;
    if (this.hovered) onBulbMouseLeave?.(this.hovered);
    if (keepOpenTimeDuration) keptOpen.keep(keepOpenKey, this.state, keepOpenTimeDuration);
    if (this.state.showChildren) onCloseDetail?.();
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
        aria-label="Settings"
        onMouseEnter={this.onMouseEnter}
        onMouseLeave={this.onMouseLeave}
        onMouseDown={this.onMouseDown}
      >
        {this.props.icon ?? <Icon name="settings" />}
      </bulb>
    );
  }

  private getBulbStyle(): CSSProperties | undefined {
    const { appliedDzContainer, left, manuallyUpdate, reversedScaleDZOrigin } = this.props;
    let { style } = this.props;
    if (left !== undefined) style = { ...style, left };
    if (manuallyUpdate && this.state.left !== undefined) {
      style = { ...style, left: this.state.left, top: this.state.top };
    }
    return appliedDzContainer
      ? reverseZoomStyles.applyReverseZoomStyle(style, appliedDzContainer, reversedScaleDZOrigin)
      : style;
  }

  private readonly onMouseEnter = ({ currentTarget }: MouseEvent<HTMLElement>): void => {
    this.hovered = currentTarget;
    this.props.onBulbMouseEnter?.(currentTarget);
  };

  private readonly onMouseLeave = ({ currentTarget }: MouseEvent<HTMLElement>): void => {
    this.hovered = undefined;
    this.props.onBulbMouseLeave?.(currentTarget);
  };

  /** The caret stays where it is, or the bulb would go with the selection. */
  private readonly onMouseDown = (event: MouseEvent<HTMLElement>): void => {
    event.preventDefault();
    event.stopPropagation();
    this.showChildren();
    this.onMouseLeave(event);
  };

  // The open panel

  private renderPanel(): ReactNode {
    const { childHasOnClose, childPositionByBulbOriginalPos, children, closeOnClickOutside } =
      this.props;
    const panel = cloneElement(children, {
      ...(childPositionByBulbOriginalPos && {
        style: { ...children.props.style, left: this.originalLeft },
      }),
      ...(childHasOnClose && { onClose: this.closeChildren }),
    });
    return closeOnClickOutside ? <bulb-panel ref={this.watchPresses}>{panel}</bulb-panel> : panel;
  }

  private readonly watchPresses = (element: HTMLElement | null): void => {
    this.stopWatching?.();
    this.stopWatching = element ? onPressOutside(element, this.closeChildren) : undefined;
  };
}

/** The last bulb that went while it may come back: an edit can draw its composite anew. */
const keptOpen = {
  key: undefined as string | undefined,
  state: undefined as BulbState | undefined,
  timer: undefined as ReturnType<typeof setTimeout> | undefined,

  keep(key: string | undefined, state: BulbState, duration: number): void {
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
