import { Component, type CSSProperties, type ReactNode } from "react";
import type { ScreenPoint } from "./ElementMovingHandler.ts";

export interface DialogFrameProps {
  show: boolean;
  title?: ReactNode;
  size?: "small" | "medium" | "large" | "wide" | "fullscreen";
  /** What scrolls when the dialog is taller than the window: its body, or all of it. */
  scroll?: "body" | "dialog";
  style?: CSSProperties;
  className?: string;

  headerHidden?: boolean;
  headerStyle?: CSSProperties;
  contentStyle?: CSSProperties;
  footerStyle?: CSSProperties;
  messageStyle?: CSSProperties;
  okStyle?: CSSProperties;
  cancelStyle?: CSSProperties;
  overlayStyle?: CSSProperties;
  thinLoaderStyle?: CSSProperties;

  /** In place of the title. */
  renderHeader?: () => ReactNode;
  /** Controls in front of the close mark. */
  renderHeaderActions?: () => ReactNode;
  hideCloseButton?: boolean;

  okLabel?: string;
  cancelLabel?: string;
  noLabel?: string;
  applyLabel?: string;
  showOk?: boolean;
  showCancel?: boolean;
  showApply?: boolean;
  okVariant?: "primary" | "danger";
  isOkDisabled?: boolean;
  isCancelDisabled?: boolean;
  btnLarge?: boolean;
  centerButtons?: boolean;
  onOk?: () => void;
  onCancel?: () => void;
  onClose?: () => void;
  onApply?: () => void;
  /** Accepted beside `onCancel`, whose handler it always is. */
  onNo?: () => void;

  message?: ReactNode;
  isMessageWarning?: boolean;
  isMessageOk?: boolean;
  /** True for work of unknown length, or the fraction that is done. */
  isProgressing?: boolean | { progress: number };
  preventDisableButtonOnProgressing?: boolean;
  busy?: boolean;
  footerProgressing?: boolean;
  contentDisabled?: boolean;
  /** In place of the message and the buttons; a footer without content isn't drawn. */
  renderFooterContent?: () => ReactNode;

  initialFocus?: "cancel";
  disableEscapeToClose?: boolean;
  preventCloseEscape?: boolean;
  /** A press beside the box closes the dialog. */
  backDrop?: boolean;
  /** The page behind stays usable: no backdrop, no focus trap. */
  noOverlay?: boolean;
  grayBackground?: boolean;

  /** Makes the frame a floating window; the owner keeps its place and size. */
  resizeAndMoveable?: { pos: ScreenPoint; size: ScreenPoint };
  onPosSizeChange?: (position: ScreenPoint, size: ScreenPoint) => void;

  children?: ReactNode;
}

export class DialogFrame extends Component<DialogFrameProps> {}
