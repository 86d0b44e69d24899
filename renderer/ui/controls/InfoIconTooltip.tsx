/*
 * Draws an info icon that shows `msg` in a tooltip.
 */
import type { CSSProperties, ReactNode } from "react";
import { Icon } from "../icons/icons.tsx";
import { Tooltip } from "./Tooltip.tsx";

interface InfoIconTooltipProps {
  msg: ReactNode;
  label?: string;
  className?: string;
  popupStyle?: CSSProperties;
}

export function InfoIconTooltip({ msg, ...rest }: InfoIconTooltipProps) {
  // `rest` comes after the default label, so a label from the owner replaces it, even one passed
  // as undefined.
  return (
    <Tooltip content={msg} label="More information" {...rest}>
      <span className="ui-info-icon">
        <Icon name="info" size={14} />
      </span>
    </Tooltip>
  );
}
