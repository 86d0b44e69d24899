import { getController } from "../editor-input/editorContainerController.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import type { MathTypeFuncs, ViewElement } from "../editor-view/types.ts";
import { logService } from "../model/environment/logService.ts";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibItem, BibliographyBlock } from "../model/records/citationRecords.ts";
import { type CitedSources, citedSources } from "../model/records/citedSources.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import type { Block, EditorModel } from "../model/records/types.ts";
import type { BibCite } from "./BibCite.tsx";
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
  override readonly forBlocks: Partial<MathTypeFuncs> = {
    // The caret stands behind it since it came.
    removeNewCitation: (id) => {
      const { target } = this;
      const [, before] = this.findBesideCaret();
      if (before?.id !== id) return;
      target.handleResult(getController(target).handleBackspace(target.getContainerModel()));
    },
  };

  /** Opens the settings of a citation beside the caret that cites nothing yet: it needs no second. */
  finishCitation(): (() => void) | undefined {
    const unfinished = this.findBesideCaret().find(
      (block) => citedSources.isCitation(block) && !block.cslInfo?.bibIds?.length,
    );
    const root = this.target.getMathTypeHtmlElement();
    if (!unfinished || !root) return undefined;
    const elements = root.querySelectorAll<ViewElement<BibCite>>("compositeblock.bib-cite");
    const view = Array.from(elements, ({ componentInstance }) => componentInstance).find(
      (each) => each?.getModel().id === unfinished.id,
    );
    return view && (() => view.openSettings());
  }

  /** Behind it, and before it. */
  private findBesideCaret(): readonly (Block | undefined)[] {
    const { cursorSelected: route, model } = this.target.getContainerModel();
    const line = route && modelQueries.getSelectedLineFromRoot(model, route);
    if (!line) return [];
    const { charIndex } = modelQueries.findLeafSelected(route);
    return [charIndex, charIndex - 1].map(
      (index) => modelQueries.blockFromIndex(line, index)?.block,
    );
  }

  async takeIn(pasted: readonly CitedSources[]): Promise<void> {
    try {
      for (const sources of pasted) await this.takeInto(sources);
    } catch (error) {
      // They keep their texts.
      logService.error(error);
    }
  }

  private async takeInto({ items, look, name }: CitedSources): Promise<void> {
    // The list of a footnote's citations stands in the document, which its editor can't change.
    if (this.target.getMathTypeHtmlElement()?.closest(".modal-dialog-layer")) return;
    const { bibDb } = findHome(this.target.getModel(), name) ?? {};
    if (!bibDb) return;
    const known = new Set(bibDb.items?.map(({ id }) => id));
    const isRight = bibDb.name === name && citedSources.describeLook(bibDb) === look;
    if (isRight && items.every(({ id }) => known.has(id))) return;

    const { citationEngine } = await bibManagerLoader.import(
      bibDocumentHelper.fillDefaultDb(bibDb),
    );
    await citationEngine.loadStyle(bibDocumentHelper.fillDefaultDb(bibDb).cslStyle);
    // Meanwhile the paste may have been undone, or the list changed.
    const model = this.target.getModel();
    const block = findHome(model, name);
    const cited = citedSources.findCitedIds(model).get(name);
    const wanted = items.filter(({ id }) => cited?.has(id));
    if (!block || wanted.length === 0) return;
    const db = bibDocumentHelper.fillDefaultDb(block.bibDb);
    const { added, ids } = compare(db.items, wanted);
    const editor = {
      getCurrentRootModel: () => relink(this.target.getModel(), name, db.name, ids),
      // Undo takes the works away with the text that has brought them.
      setCurrentRootModel: (changed: EditorModel) =>
        this.target.setMainModel(changed, undefined, { undo: "taken-back" }),
    };
    const changed = { ...block, bibDb: { ...db, items: [...db.items, ...added] } };
    await bibUpdateProcessor.process(editor, block, changed);
  }
}

/** The list that they had, or the document's own. */
const findHome = (document: EditorModel, name: string): BibliographyBlock | undefined =>
  citedSources.findList(document, name) ??
  citedSources.findLists(document).find(({ bibDb }) => bibDb?.name);

/** Two documents may have got the same work from one file. */
function compare(items: readonly BibItem[], pasted: readonly BibItem[]) {
  const known = new Set(items.map(({ id }) => id));
  const keys = new Set(items.map(bibDocumentHelper.getCitationKey));
  const works = new Map(items.map((item) => [describeWork(item), item.id]));
  /** What each is in the list. */
  const ids = new Map<string, string>();
  const added: BibItem[] = [];
  for (const item of pasted) {
    const same = known.has(item.id) ? item.id : works.get(describeWork(item));
    ids.set(item.id, same ?? item.id);
    if (same) continue;
    const free = bibDocumentHelper.withFreeKey(item, bibDocumentHelper.getCitationKey(item), keys);
    keys.add(bibDocumentHelper.getCitationKey(free));
    added.push(free);
  }
  return { added, ids };
}

const describeWork = ({ cslObj: { id: _key, ...work } }: BibItem) => JSON.stringify(work);

function relink(
  model: EditorModel,
  oldName: string,
  name: string,
  ids: ReadonlyMap<string, string>,
): EditorModel {
  return blockContents.mapBlocks(model, (block) => {
    if (!citedSources.isCitation(block)) return block;
    const { cslInfo } = block;
    const isPasted = cslInfo?.bibIds?.some((id) => ids.has(id));
    if (!isPasted || citedSources.getListName(cslInfo) !== oldName) return block;
    const bibIds = cslInfo?.bibIds?.map((id) => ids.get(id) ?? id);
    return { ...block, cslInfo: { ...cslInfo, bibDbName: name, bibIds } };
  });
}

export const citationHandlers = {
  citationHandler: (editor) => new CitationHandler(editor),
} satisfies FloorHandlers;

declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof citationHandlers> {}
}

declare module "../editor-view/types.ts" {
  interface MathTypeFuncs {
    removeNewCitation?(id: string): void;
  }
}
