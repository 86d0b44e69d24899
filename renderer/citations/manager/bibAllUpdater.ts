import { blockContents } from "../../model/records/blockContents.ts";
import type { BibliographyBlock, CiteBlock } from "../../model/records/citationRecords.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { bibDocumentHelper } from "../bibDocumentHelper.ts";
import { BibRenderer } from "./BibRenderer.ts";

/** Renders a changed bibliography and every citation of it anew. */
export const bibAllUpdater = {
  /**
   * The document with the changed block in place of its older self. The style has to be loaded.
   * Citations keep the ids of items that are gone: undoing a deletion in the list brings them back.
   */
  updateAll(
    model: EditorModel,
    changed: BibliographyBlock,
    previousName: string | undefined,
  ): EditorModel {
    const db = bibDocumentHelper.fillDefaultDb(changed.bibDb);
    const renderer = new BibRenderer(db);
    const citedName = previousName || db.name;
    const updateCite = (block: CiteBlock): CiteBlock => {
      const { bibDbName = bibDocumentHelper.defaultDbName, bibIds = [] } = block.cslInfo ?? {};
      if (bibDbName !== citedName) return block;
      const nodes = renderer.toCite(bibIds);
      return { ...block, cslInfo: { ...block.cslInfo, nodes, bibDbName: db.name } };
    };
    return blockContents.mapBlocks(model, (block) => {
      if (block.text === "\\cite") return updateCite(block as CiteBlock);
      if (block.id !== changed.id) return block;
      return { ...changed, cslInfo: { nodes: renderer.toBibliography(changed.bibLineStyle) } };
    });
  },
};
