import type { ReactNode } from "react";
import { classNames } from "../ui/classNames.ts";
import { pressOrKey } from "../ui/pressOrKey.ts";

interface ToolbarButtonProps {
  readonly title: string;
  readonly selected?: boolean;
  /** It looks as if it had no effect. */
  readonly dimmed?: boolean;
  readonly onPress: () => void;
  readonly children: ReactNode;
}

/** An icon of the toolbar. It acts on the press, so that the editor keeps its focus and caret. */
export function ToolbarButton({ title, selected, dimmed, onPress, children }: ToolbarButtonProps) {
  return (
    <button
      type="button"
      className={classNames("toolbar_svg-icon-wrapper", selected && "selected")}
      title={title}
      aria-label={title}
      aria-pressed={selected}
      aria-disabled={dimmed}
      tabIndex={-1}
      {...pressOrKey(false, onPress)}
    >
      {children}
    </button>
  );
}
