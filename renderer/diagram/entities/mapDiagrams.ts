import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { EditorModel } from "../../model/records/types.ts";
import type { DiagramBlock } from "../types.ts";

/** Changes every diagram of a document, wherever it stands. */
export const mapDiagrams = (
  document: EditorModel,
  change: (diagram: DiagramBlock) => DiagramBlock,
): EditorModel =>
  blockContents.mapBlocks(document, (block) =>
    blockKinds.isDiagramBlock(block) ? change(block as DiagramBlock) : block,
  );
