import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { logService } from "../model/environment/logService.ts";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibItem, CiteBlock } from "../model/records/citationRecords.ts";
import { type CitedSources, citedSources } from "../model/records/citedSources.ts";
import type { Block, EditorModel } from "../model/records/types.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibManagerLoader } from "./bibManagerLoader.ts";
import { bibUpdateProcessor } from "./bibUpdateProcessor.ts";

/**
 * Citations that come from another document, or from an older version, have the style and the
 * numbers of that one: "(3)" may be another work here. They get those of this document, and its list
 * gets the works that it lacks.
 */
class CitationHandler extends EditorHandler {
  override readonly isForReaders = false;

  async takeIn(pasted: readonly CitedSources[]): Promise<void> {
    try {
      for (const sources of pasted) await this.takeInto(sources);
    } catch (error) {
      // They keep their texts.
      logService.error(error);
    }
  }

  private async takeInto({ items, look, name }: CitedSources): Promise<void> {
    const root = this.target.getMathTypeHtmlElement();
    // The list of a footnote's citations stands in the document, which its editor can't change.
    if (!root || root.closest(".modal-dialog-layer")) return;
    const list = () => bibDocumentHelper.findBibInstance(root, name);
    const { bibDb } = list()?.getModel() ?? {};
    if (!bibDb) return;
    const known = new Set(bibDb.items?.map(({ id }) => id));
    const isLacking = items.some(({ id }) => !known.has(id));
    if (!isLacking && citedSources.describeLook(bibDb) === look) return;

    const { citationEngine } = await bibManagerLoader.import(
      bibDocumentHelper.fillDefaultDb(bibDb),
    );
    await citationEngine.loadStyle(bibDocumentHelper.fillDefaultDb(bibDb).cslStyle);
    // Meanwhile the paste may have been undone, or the list changed.
    const block = list()?.getModel();
    const cited = citedSources.findCitedIds(this.target.getModel());
    const wanted = items.filter(({ id }) => cited.has(id));
    if (!block || wanted.length === 0) return;
    const db = bibDocumentHelper.fillDefaultDb(block.bibDb);
    const { added, sameWorks } = compare(db.items, wanted);
    const editor = {
      getCurrentRootModel: () => relink(this.target.getModel(), sameWorks),
      setCurrentRootModel: (model: EditorModel) => this.target.setMainModel(model),
    };
    const changed = { ...block, bibDb: { ...db, items: [...db.items, ...added] } };
    await bibUpdateProcessor.process(editor, block, changed);
  }
}

/** Two documents may have got the same work from one file. */
function compare(items: readonly BibItem[], pasted: readonly BibItem[]) {
  const ids = new Set(items.map(({ id }) => id));
  const keys = new Set(items.map(bibDocumentHelper.getCitationKey));
  const works = new Map(items.map((item) => [describeWork(item), item.id]));
  const sameWorks = new Map<string, string>();
  const added: BibItem[] = [];
  for (const item of pasted.filter(({ id }) => !ids.has(id))) {
    const same = works.get(describeWork(item));
    if (same) {
      sameWorks.set(item.id, same);
      continue;
    }
    const free = bibDocumentHelper.withFreeKey(item, bibDocumentHelper.getCitationKey(item), keys);
    keys.add(bibDocumentHelper.getCitationKey(free));
    added.push(free);
  }
  return { added, sameWorks };
}

const describeWork = ({ cslObj: { id: _key, ...work } }: BibItem) => JSON.stringify(work);

function relink(model: EditorModel, ids: ReadonlyMap<string, string>): EditorModel {
  return blockContents.mapBlocks(model, (block) => {
    if (block.text !== "\\cite") return block;
    const { cslInfo, ...rest } = block as CiteBlock;
    if (!cslInfo?.bibIds?.some((id) => ids.has(id))) return block;
    const bibIds = cslInfo.bibIds.map((id) => ids.get(id) ?? id);
    return { ...rest, cslInfo: { ...cslInfo, bibIds } } as Block;
  });
}

export const citationHandlers = {
  citationHandler: (editor) => new CitationHandler(editor),
} satisfies FloorHandlers;

declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof citationHandlers> {}
}
