import type { ReactNode } from "react";
import "./elements.ts";

interface CoveredSettingsProps {
  readonly isCovered: boolean;
  readonly children: ReactNode;
}

/** Settings that don't apply at the caret keep their place, and neither pointer nor keyboard gets there. */
export const CoveredSettings = ({ isCovered, children }: CoveredSettingsProps) => (
  <>
    <div style={{ display: "contents" }} inert={isCovered}>
      {children}
    </div>
    {isCovered && <disabled-layer />}
  </>
);
