import { modelQueries } from "../records/modelQueries.ts";
import { placeRules } from "../records/placeRules.ts";
import type { LineModel, VisitContext } from "../records/types.ts";

export const endsProof = ({ blocks }: LineModel): boolean => blocks.at(-1)?.text === "\\qed";

/** Where a line of text ends for who goes on with it: before the sign that ends a proof. */
export const writtenEnd = (line: LineModel): number =>
  modelQueries.getTotalChar(line.blocks) - (endsProof(line) ? 1 : 0);

/** That of the caret's line. In a formula the sign is one among others. */
export function findWrittenEnd(context: VisitContext): number {
  const { compositeKey = "", compositeParent, editorModel, editorSelected } = context;
  const line = editorModel.lines[editorSelected.lineIndex] as LineModel;
  const isMath = compositeParent && placeRules.kindInside(compositeParent, compositeKey) === "math";
  return isMath ? modelQueries.getTotalChar(line.blocks) : writtenEnd(line);
}
