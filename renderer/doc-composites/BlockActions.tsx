import {
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  type RefCallback,
  useRef,
} from "react";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { Icon, type IconName } from "../ui/icons/icons.tsx";
import "./BlockActions.css";

export interface BlockAction {
  readonly icon: IconName;
  readonly title: string;
  readonly onPress: () => void;
}

interface BlockActionsProps {
  readonly actions: readonly BlockAction[];
  /** Its place beside the block. */
  readonly style?: CSSProperties | undefined;
  readonly elementRef?: RefCallback<HTMLElement> | undefined;
}

/** The small buttons beside a selected block. A press leaves the caret where it is. When they come up
 * under the pointer, a double click that has begun there isn't for them. */
export function BlockActions({ actions, elementRef, style }: BlockActionsProps): ReactNode {
  const isPressed = useRef(false);
  const takePress = (event: MouseEvent) => {
    if (event.detail < 2) isPressed.current = true;
    if (isPressed.current) return;
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    <span
      ref={elementRef}
      className="block-actions no-print"
      style={style}
      contentEditable={false}
      onMouseDownCapture={takePress}
    >
      {actions.map(({ icon, onPress, title }) => (
        <button
          key={title}
          type="button"
          className="setting-select"
          title={title}
          aria-label={title}
          {...pressOrKey(false, onPress)}
        >
          <Icon name={icon} size={12} />
        </button>
      ))}
    </span>
  );
}
