import type { FindInput } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";

interface MatchRange {
  readonly from: CursorRoute;
  readonly to: CursorRoute;
}

/** Where a search in small letters has found the beginning of a sentence, its replacement begins with
 * a capital, too. */
export function keepCapital(
  replacement: FindInput,
  search: FindInput,
  model: EditorModel,
  { from, to }: MatchRange,
): FindInput {
  if (typeof replacement !== "string" || typeof search !== "string") return replacement;
  if (!isSmall(search) || !isSmall(replacement)) return replacement;
  const [found] = insertRemoveOps.getSelectionData({
    model,
    cursorSelected: from,
    extendedCursorSelected: to,
    isInSelection: () => true,
  });
  const isCapital = /^\p{Lu}/u.test(found?.blocks[0]?.text ?? "");
  return isCapital ? replacement.replace(/^./u, (first) => first.toUpperCase()) : replacement;
}

const isSmall = (text: string): boolean => /^\p{Ll}/u.test(text);
