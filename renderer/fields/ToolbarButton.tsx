import type { ReactNode } from "react";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { classNames } from "../ui/dom/classNames.ts";

export interface ToolbarButtonProps {
  readonly title: string;
  /** The picture. */
  readonly children: ReactNode;
  readonly onPress: () => void;
  /** Of a button that is on or off. */
  readonly selected?: boolean;
  readonly disabled?: boolean;
  readonly className?: string;
  /** The letter that presses it while Alt is held. */
  readonly hotkey?: string;
}

/** An icon of the toolbar. It acts on the press and takes that from the browser, so that the editor
 * keeps its focus and its caret. */
export function ToolbarButton(props: ToolbarButtonProps) {
  const { title, children, onPress, selected, disabled, className, hotkey } = props;
  return (
    <button
      type="button"
      className={classNames("toolbar_svg-icon-wrapper", selected && "selected", className)}
      title={title}
      aria-label={title}
      aria-pressed={selected}
      aria-disabled={disabled || undefined}
      data-hotkey={hotkey}
      {...pressOrKey(disabled, onPress)}
    >
      {children}
    </button>
  );
}
