import type { CSSProperties, ReactNode } from "react";
import { Icon } from "../icons/icons.tsx";
import { Tooltip } from "./Tooltip.tsx";

interface InfoIconTooltipProps {
  msg: ReactNode;
  label?: string;
  className?: string;
  style?: CSSProperties;
  popupStyle?: CSSProperties;
  iconStyle?: CSSProperties;
}

export function InfoIconTooltip({ msg, iconStyle, ...rest }: InfoIconTooltipProps) {
  return (
    <Tooltip content={msg} label="More information" {...rest}>
      <span className="ui-info-icon" style={iconStyle}>
        <Icon name="info" size={14} />
      </span>
    </Tooltip>
  );
}
