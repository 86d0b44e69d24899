/*
 * Draws a 50 by 50 spinner, announced as an image named "Loading", in a div that passes presses on
 * to the handler its owner gives, if there is one.
 */
import type { MouseEvent, ReactNode } from "react";
import { SvgSpinner } from "./SvgSpinner.tsx";
import "./LoadingOverlay.css";

interface LoadingOverlayProps {
  readonly onMouseDown?: ((event: MouseEvent) => void) | undefined;
}

/** Over a picture that is still on its way. */
export function LoadingOverlay({ onMouseDown }: LoadingOverlayProps): ReactNode {
  return (
    <div className="image-loading no-print" onMouseDown={onMouseDown}>
      <svg width="50" height="50" role="img" aria-label="Loading">
        <SvgSpinner width={50} height={50} noOverlay />
      </svg>
    </div>
  );
}
