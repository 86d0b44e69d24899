import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { placeOf, removeBefore } from "./caretSteps.ts";
import { textToCaret } from "./scriptContent.ts";

const writtenSign = /\\(?:[%&#_]|([`'^"~=.]|[Hcdkruv](?=[ {]))\s*(?:\{\\?(\p{L})\}|\\?(\p{L})))$/u;

/**
 * The sign whose LaTeX the typed character completes, as an accent with its letter, and the place
 * without that. The words of a formula have no suggestion box, which reads it elsewhere.
 */
export function findSignInWords(
  typed: string,
  cm: ContainerModel,
): { readonly sign: string; readonly place: ContainerModel } | undefined {
  if (typed.length !== 1 || cm.isInSelection() || !cm.isInsideTextSymbol()) return undefined;
  const [latex = "", accent, braced, bare] = writtenSign.exec(textToCaret(cm) + typed) ?? [];
  const name = accent ? `\\${accent}{${braced ?? bare}}` : latex;
  const sign = symbolRegistry.getByName(name)?.symbol;
  if (!sign) return undefined;
  let place = cm;
  for (let count = latex.length - 1; count > 0; count--) {
    const edit = removeBefore(place);
    if (edit) place = placeOf(place, edit);
  }
  return { sign, place };
}
