import { logService } from "../model/environment/logService.ts";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibDb, CiteBlock } from "../model/records/citationRecords.ts";
import { citedSources } from "../model/records/citedSources.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, LineModel } from "../model/records/types.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibManagerLoader } from "./bibManagerLoader.ts";

/** Joins citations that come in under their keys to the items that the document has. */
export const importedCitations = {
  /** Nothing unless one bibliography has all of them. It shows the keys until it is rendered. */
  find(root: HTMLElement, keys: readonly string[]): CiteBlock | undefined {
    for (const db of bibDocumentHelper.findAllBibliography(root, true)) {
      const bibIds = bibDocumentHelper.findIds(db, keys);
      if (!bibIds) continue;
      const nodes = [{ node: { type: "text", text: `[${keys.join(", ")}]` } }] as const;
      return {
        ...modelFactory.createComposite("\\cite"),
        cslInfo: { bibDbName: db.name, bibIds, nodes },
      };
    }
    return undefined;
  },

  /** The same for one that is typed. Its view renders it once it stands in the document. */
  findUnrendered(root: HTMLElement, keys: readonly string[]): CiteBlock | undefined {
    const cite = importedCitations.find(root, keys);
    return cite && { ...cite, cslInfo: { ...cite.cslInfo, nodes: undefined } };
  },

  async renderTyped(root: HTMLElement, cite: CiteBlock): Promise<CiteBlock["cslInfo"]> {
    const { bibDbName, bibIds = [] } = cite.cslInfo ?? {};
    const databases = bibDocumentHelper.findAllBibliography(root, true);
    const items = databases.find(({ name }) => name === bibDbName)?.items ?? [];
    const cited = items.filter(({ id }) => bibIds.includes(id));
    const found = importedCitations.find(root, cited.map(bibDocumentHelper.getCitationKey));
    if (!found) return undefined;
    const line = modelFactory.createLineFromBlock(found);
    const [rendered] = await importedCitations.render(root, [line]);
    return (rendered?.blocks[0] as CiteBlock | undefined)?.cslInfo;
  },

  /** As the styles of their bibliographies have them. Without a style they keep their keys. */
  async render(root: HTMLElement, lines: readonly LineModel[]): Promise<readonly LineModel[]> {
    const names = new Set<string | undefined>();
    blockContents.visitBlocks({ lines }, (block) => {
      if (citedSources.isCitation(block)) names.add(block.cslInfo?.bibDbName);
    });
    const databases = bibDocumentHelper.findAllBibliography(root, true);
    let rendered = lines;
    for (const db of databases.filter(({ name }) => names.has(name))) {
      try {
        rendered = await renderOf(db, rendered);
      } catch (error) {
        logService.error(error);
      }
    }
    return rendered;
  },
};

async function renderOf(db: BibDb, lines: readonly LineModel[]): Promise<readonly LineModel[]> {
  const { BibRenderer } = await bibManagerLoader.import(db);
  const renderer = new BibRenderer(db);
  await renderer.load();
  return blockContents.mapBlocks({ lines }, (block) => {
    if (!citedSources.isCitation(block) || block.cslInfo?.bibDbName !== db.name) return block;
    const nodes = renderer.toCite(block.cslInfo.bibIds ?? []);
    return { ...block, cslInfo: { ...block.cslInfo, nodes } } as Block;
  }).lines;
}
