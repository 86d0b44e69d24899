import { modelQueries } from "../records/modelQueries.ts";
import type { LineModel } from "../records/types.ts";

export const endsProof = ({ blocks }: LineModel): boolean => blocks.at(-1)?.text === "\\qed";

/** Where a line of text ends for who goes on with it: before the sign that ends a proof. */
export const writtenEnd = (line: LineModel): number =>
  modelQueries.getTotalChar(line.blocks) - (endsProof(line) ? 1 : 0);
