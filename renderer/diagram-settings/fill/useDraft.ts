import { useState } from "react";

/**
 * What a gesture has made of a value so far. The settings are drawn anew only when the document
 * changes, so a control that shows what is being dragged keeps it until then.
 */
export function useDraft<T>(value: T): readonly [T, (draft: T) => void] {
  const [state, setState] = useState({ value, draft: value });
  const current = state.value === value ? state : { value, draft: value };
  if (current !== state) setState(current);
  return [current.draft, (draft) => setState({ value, draft })];
}
