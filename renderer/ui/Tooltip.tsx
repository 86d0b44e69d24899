import { Component, type CSSProperties, type ReactNode } from "react";

export interface TooltipProps {
  /** Nothing opens while this is empty. */
  content: ReactNode;
  /** The trigger's accessible name. */
  label?: string;
  className?: string;
  style?: CSSProperties;
  popupStyle?: CSSProperties;
  /** What the trigger shows, as a rule an icon. */
  children?: ReactNode;
}

export class Tooltip extends Component<TooltipProps> {}
