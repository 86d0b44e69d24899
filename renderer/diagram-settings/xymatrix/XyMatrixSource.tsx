/*
 * Shows the given source in a read-only field beside a copy button; `useCopiedMark` supplies both
 * the click handler and the flag that switches the button's icon and label while the copy is
 * marked as done.
 */
import type { ReactNode } from "react";
import { Icon } from "../../ui/icons/icons.tsx";
import { useCopiedMark } from "./useCopiedMark.ts";

/** What the diagram is in LaTeX, to be copied. */
export function XyMatrixSource({ source }: { readonly source: string }): ReactNode {
  const [isCopied, copy] = useCopiedMark(source);
  const title = isCopied ? "Copied" : "Copy XyMatrix source";
  return (
    <div className="xymatrix-source">
      <textarea readOnly spellCheck={false} aria-label="XyMatrix source" value={source} />
      <button type="button" title={title} aria-label={title} onClick={copy}>
        <Icon name={isCopied ? "check" : "copy"} size={14} />
      </button>
    </div>
  );
}
