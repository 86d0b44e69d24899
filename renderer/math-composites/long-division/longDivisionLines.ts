import { rounding } from "../../model/geometry/rounding.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type { CompositeBlock, EditorModel } from "../../model/records/types.ts";
import { leadingSpaces } from "./leadingSpaces.ts";

/** A working line as LaTeX and MathML write it: blanks are room, and a subtraction has a rule. */
export interface WrittenLine {
  readonly isUnderlined: boolean;
  /** In em, in front of the rule. */
  readonly outerSpace: number;
  /** In em, over the rule and in front of the digits. */
  readonly innerSpace: number;
  readonly digits: EditorModel;
}

/** In a formula. */
export const blanksPerEm = 3.8;

/** The product that is taken away has an even index, what is left of it the next odd one. */
export function getWorkingLines({ elements }: CompositeBlock): readonly WrittenLine[] {
  let spacesAbove = 0;
  return remainderKeys.getRemaindersSortedKeys1(Object.keys(elements)).flatMap((key) => {
    const editor = elements[key];
    if (!editor) return [];
    const spaces = leadingSpaces.countStartWhiteSpace(editor);
    const isUnderlined = remainderKeys.parseRemainderIndex(key) % 2 === 0;
    // The rule reaches as far to the left as the number above it.
    const outside = isUnderlined ? Math.min(spaces, spacesAbove) : 0;
    if (!isUnderlined) spacesAbove = spaces;
    return {
      isUnderlined,
      outerSpace: rounding.round2(outside / blanksPerEm),
      innerSpace: rounding.round2((spaces - outside) / blanksPerEm),
      digits: leadingSpaces.removeSpaceFirstBlock(editor, spaces),
    };
  });
}
