/*
 * Wraps content with a progress bar and an overlay while it loads, and with a message when
 * something failed.
 */
import type { ReactNode } from "react";
import { ProgressBar } from "../../ui/controls/ProgressBar.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import "./LoadableArea.css";

interface LoadableAreaProps {
  className?: string;
  isLoading: boolean;
  /**
   * Shown above the children and not instead of them. It doesn't depend on isLoading, so both can
   * show at once.
   */
  error?: string | undefined;
  children: ReactNode;
}

/** Content that stays in its place, out of reach, while something newer is on its way. */
export function LoadableArea({ className, isLoading, error, children }: LoadableAreaProps) {
  // The content keeps its position among the elements in each case, so React doesn't mount it anew
  // when loading starts or ends.
  return (
    <div className={classNames("loadable-area", className)} aria-busy={isLoading || undefined}>
      {isLoading && (
        <>
          <ProgressBar style={{ position: "absolute", zIndex: 2, height: 4 }} />
          <div className="loadable-overlay" />
        </>
      )}
      {error && (
        <div className="loadable-error" role="alert">
          <Icon name="warning" />
          <span>{error}</span>
        </div>
      )}
      <div className="loadable-content">{children}</div>
    </div>
  );
}
