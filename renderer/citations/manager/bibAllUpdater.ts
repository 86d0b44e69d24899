import { citationCommands } from "../../conversion/reading/keptLatex.ts";
import { LatexParser } from "../../conversion/reading/LatexParser.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { BibliographyBlock, CiteBlock } from "../../model/records/citationRecords.ts";
import { citedSources } from "../../model/records/citedSources.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";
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
    const owner = citedSources.findList(model, citedName);
    const isOwner = !owner || owner.id === changed.id;
    const works = new Set([...(owner?.bibDb?.items ?? []), ...db.items].map(({ id }) => id));
    const updateCite = (block: CiteBlock): CiteBlock => {
      const { cslInfo } = block;
      if (!isOwner || citedSources.getListName(cslInfo) !== citedName) return block;
      const { bibIds = [], nodes: shown = [] } = cslInfo ?? {};
      // Of works that never were in the list, only the names tell what is meant; a number would lie
      const isForeign = bibIds.length > 0 && !bibIds.some((id) => works.has(id));
      const isKept = isForeign && shown[0]?.meta?.citationFormat !== "numeric";
      const nodes = isKept ? shown : renderer.toCite(bibIds);
      return { ...block, cslInfo: { ...cslInfo, nodes, bibDbName: db.name } };
    };
    const inFormulas = findInFormulas(model);
    /** Its source had not come in yet when an import kept it as LaTeX. */
    const readCite = (block: Block): Block | readonly Block[] => {
      if (!citationCommands.test(block.text)) return block;
      let isFound = false;
      const findCitation = (keys: readonly string[]): Block | undefined => {
        const bibIds = bibDocumentHelper.findIds(db, keys);
        if (!bibIds) return undefined;
        isFound = true;
        const cslInfo = { bibIds, bibDbName: db.name, nodes: renderer.toCite(bibIds) };
        return { ...modelFactory.createComposite("\\cite"), cslInfo } as Block;
      };
      const [line] = new LatexParser().parse(block.text, "Expression", { findCitation });
      if (!line || !isFound) return block;
      const { style } = block;
      return style ? line.blocks.map((part) => ({ ...part, style })) : line.blocks;
    };
    return blockContents.mapBlocks(model, (block) => {
      if (block.type === "unknown-command" && !inFormulas.has(block.id)) return readCite(block);
      if (citedSources.isCitation(block)) return updateCite(block);
      if (block.id !== changed.id) return block;
      const { bibDb, cslInfo } = block as BibliographyBlock;
      // One that never had items may name the file that an import didn't bring
      if (db.items.length === 0 && !bibDb?.items?.length) return { ...changed, cslInfo };
      return { ...changed, cslInfo: { nodes: renderer.toBibliography(changed.bibLineStyle) } };
    });
  },
};

function findInFormulas(model: EditorModel): ReadonlySet<string> {
  const ids = new Set<string>();
  blockContents.visitBlocks(model, (block) => {
    if (!blockKinds.isMathContainer(block)) return;
    for (const { editor } of blockContents.list(block)) {
      blockContents.visitBlocks(editor, ({ id }) => ids.add(id));
    }
  });
  return ids;
}
