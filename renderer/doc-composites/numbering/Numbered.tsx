import { type ReactNode, useContext, useLayoutEffect, useRef, useSyncExternalStore } from "react";
import type { FindNumber } from "../../model/numbering/documentNumbers.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";

interface NumberedProps<Shown> {
  readonly find: (findNumber: FindNumber) => Shown;
  readonly children: (shown: Shown) => ReactNode;
  /** The page shows another one than before. */
  readonly onChanged?: (() => void) | undefined;
}

/**
 * Draws what shows a number, and again when that becomes another one, or the document's settings, which
 * say how numbers look.
 */
export function Numbered<Shown>({ children, find, onChanged }: NumberedProps<Shown>): ReactNode {
  const editor = useContext(EditorContext).fixedContextHandler.getMtFuncs();
  const last = useRef<readonly [Shown, ...unknown[]]>(undefined);
  const read = () => {
    const now = [
      find(editor.findNumber),
      editor.getPageSettings(),
      editor.getTheoremInfo(),
    ] as const;
    const isSame = last.current && now.every((part, index) => part === last.current?.[index]);
    if (!isSame) last.current = now;
    return last.current as typeof now;
  };
  const [shown] = useSyncExternalStore(editor.followNumbers, read);
  const before = useRef(shown);
  useLayoutEffect(() => {
    if (before.current !== shown) onChanged?.();
    before.current = shown;
  }, [shown, onChanged]);
  return children(shown);
}
