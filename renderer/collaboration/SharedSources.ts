import { bibDocumentHelper } from "../citations/bibDocumentHelper.ts";
import { bibManagerLoader } from "../citations/bibManagerLoader.ts";
import { bibMerger } from "../citations/bibMerger.ts";
import { logService } from "../model/environment/logService.ts";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibDb, BibItem, BibliographyBlock } from "../model/records/citationRecords.ts";
import type { Block, EditorModel } from "../model/records/types.ts";
import type { LatePut } from "./crdt/StructureMs.ts";
import type { ChangeMessage } from "./types.ts";

/** Renders a list and its citations anew. */
type Update = (editor: EditorModel) => EditorModel;

/**
 * The sources of a bibliography are shared as one value, of which the latest stays. When two people
 * save theirs at once, the one whose list stays gets the other's too late, and takes over what is
 * new in it. Nothing is new twice, so two sites don't answer each other for ever.
 */
export class SharedSources {
  readonly #siteId: number;
  /** Each source as it has ever been. One that isn't in the list any more was deleted. */
  readonly #seen = new Set<string>();
  /** Who has had which source in their list. If it is missing there later, they have deleted it. */
  readonly #owned = new Set<string>();
  readonly #late: LatePut[] = [];
  readonly #updates: Update[] = [];

  constructor(siteId: number, editor: EditorModel) {
    this.#siteId = siteId;
    this.#notice(everybody, editor);
  }

  /** To be told of every change, when it is in the document. */
  notice = ({ operations, siteId }: ChangeMessage): void => this.#notice(siteId, operations);

  /** To be told of what a merge leaves out because something newer stands there. */
  keepLate = (put: LatePut): void => {
    if (put.key === "bibDb") this.#late.push(put);
  };

  /** The document after a change of somebody else, with what is new in a list that came too late. */
  takeOver({ operations, siteId }: ChangeMessage, editor: EditorModel): EditorModel {
    const late = this.#late.splice(0);
    const next = late
      .filter(({ winner }) => winner === this.#siteId)
      .reduce((document, put) => this.#merge(siteId, put, document), editor);
    // They are about to lose that list, so what is missing in their next one isn't deleted.
    this.#notice(late.length > 0 ? nobody : siteId, operations);
    return next;
  }

  /** The same document if no list has changed, or what renders it still loads. */
  renderLists(editor: EditorModel): EditorModel {
    try {
      return this.#updates.splice(0).reduce((updated, update) => update(updated), editor);
    } catch (error) {
      // The list is as it was, and the session goes on.
      logService.error(error);
      return editor;
    }
  }

  #notice(siteId: number, content: unknown): void {
    for (const item of findItems(content)) {
      this.#seen.add(JSON.stringify(item));
      this.#owned.add(`${siteId} ${item.id}`);
    }
  }

  #merge(siteId: number, { record, value }: LatePut, editor: EditorModel): EditorModel {
    return blockContents.mapBlocks(editor, (block) => {
      if (!isBibliography(block) || block.id !== record.id) return block;
      const now = bibDocumentHelper.fillDefaultDb(block.bibDb);
      const bibDb = this.#mergeSources(siteId, value as BibliographyBlock["bibDb"], now);
      if (bibDb === now) return block;
      void this.#prepareUpdate(bibDb);
      return { ...block, bibDb };
    });
  }

  #mergeSources(siteId: number, late: BibliographyBlock["bibDb"], now: BibDb): BibDb {
    if (!late?.items) return now;
    const theirs = bibDocumentHelper.fillDefaultDb(late);
    const wasTheirs = ({ id }: BibItem) =>
      [everybody, siteId].some((owner) => this.#owned.has(`${owner} ${id}`));
    const isOld = (item: BibItem) => this.#seen.has(JSON.stringify(item));
    const items = [...now.items.filter(wasTheirs), ...theirs.items.filter(isOld)];
    const merged = bibMerger.mergeDb({ ...theirs, items }, theirs, now);
    const isSame =
      merged.items.length === now.items.length &&
      merged.items.every((item) => now.items.includes(item));
    return isSame ? now : merged;
  }

  async #prepareUpdate(bibDb: BibDb): Promise<void> {
    try {
      const { bibAllUpdater, citationEngine } = await bibManagerLoader.import(bibDb);
      await citationEngine.loadStyle(bibDb.cslStyle);
      this.#updates.push((editor) => {
        // Whoever has saved the list since has rendered it.
        const list = findList(editor, bibDb);
        return list ? bibAllUpdater.updateAll(editor, list, bibDb.name) : editor;
      });
    } catch (error) {
      logService.error(error);
    }
  }
}

/** Whoever is there has the document that this site began with. */
const everybody = 0;
const nobody = -1;

const isBibliography = (block: Block): block is BibliographyBlock =>
  block.text === "\\bibliography";

function findList(editor: EditorModel, bibDb: BibDb): BibliographyBlock | undefined {
  let list: BibliographyBlock | undefined;
  blockContents.visitBlocks(editor, (block) => {
    if (isBibliography(block) && block.bibDb === bibDb) list = block;
  });
  return list;
}

/** The sources in a document or in a change. */
function findItems(content: unknown): readonly BibItem[] {
  if (typeof content !== "object" || !content) return [];
  if ("cslObj" in content) return [content as BibItem];
  return Object.values(content).flatMap(findItems);
}
