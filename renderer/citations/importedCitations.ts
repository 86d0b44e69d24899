import { replaceComposites } from "../doc-composites/replaceBlocks.ts";
import { logService } from "../model/logService.ts";
import { modelFactory } from "../model/modelFactory.ts";
import type { CompositeBlock, LineModel } from "../model/types.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibManagerLoader } from "./bibManagerLoader.ts";
import type { BibDb, CiteBlock } from "./types.ts";

/** Joins citations that come in under their keys to the items that the document has. */
export const importedCitations = {
  /** Nothing unless one bibliography has all of them. It shows the keys until it is rendered. */
  find(root: HTMLElement, keys: readonly string[]): CiteBlock | undefined {
    for (const { items, name } of bibDocumentHelper.findAllBibliography(root, true)) {
      const cited = items.filter((item) => keys.includes(bibDocumentHelper.getCitationKey(item)));
      if (cited.length !== new Set(keys).size) continue;
      const bibIds = cited.map(({ id }) => id);
      const nodes = [{ node: { type: "text", text: `[${keys.join(", ")}]` } }] as const;
      return {
        ...modelFactory.createComposite("\\cite"),
        cslInfo: { bibDbName: name, bibIds, nodes },
      };
    }
    return undefined;
  },

  /** As the styles of their bibliographies have them. Without a style they keep their keys. */
  async render(root: HTMLElement, lines: readonly LineModel[]): Promise<readonly LineModel[]> {
    const databases = bibDocumentHelper.findAllBibliography(root, true);
    const cited = databases.filter(({ name }) => findCited(lines).has(name));
    let rendered = lines;
    for (const db of cited) {
      try {
        rendered = await renderOf(db, rendered);
      } catch (error) {
        logService.error(error);
      }
    }
    return rendered;
  },
};

function findCited(lines: readonly LineModel[]): ReadonlySet<string | undefined> {
  const names = new Set<string | undefined>();
  replaceComposites(modelFactory.createEditorWith(lines), (block: CiteBlock) => {
    if (block.text === "\\cite") names.add(block.cslInfo?.bibDbName);
    return undefined;
  });
  return names;
}

async function renderOf(db: BibDb, lines: readonly LineModel[]): Promise<readonly LineModel[]> {
  const { BibRenderer } = await bibManagerLoader.import(db);
  const renderer = new BibRenderer(db);
  await renderer.load();
  const render = (block: CompositeBlock): CiteBlock | undefined => {
    const { cslInfo } = block as CiteBlock;
    if (block.text !== "\\cite" || cslInfo?.bibDbName !== db.name) return undefined;
    return { ...block, cslInfo: { ...cslInfo, nodes: renderer.toCite(cslInfo.bibIds ?? []) } };
  };
  return replaceComposites(modelFactory.createEditorWith(lines), render).lines;
}
