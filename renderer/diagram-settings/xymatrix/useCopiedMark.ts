import { useEffect, useState } from "react";
import { systemClipboard } from "../../editor-input/clipboard/systemClipboard.ts";

const shownFor = 1200;

/** Copies the text, and tells for a moment that it did. */
export function useCopiedMark(text: string): readonly [isCopied: boolean, copy: () => void] {
  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return undefined;
    const timer = setTimeout(() => setCopied(false), shownFor);
    return () => clearTimeout(timer);
  }, [isCopied]);
  return [isCopied, () => setCopied(systemClipboard.writeTextNow(text))];
}
