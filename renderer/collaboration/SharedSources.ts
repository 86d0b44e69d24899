import { bibDocumentHelper } from "../citations/bibDocumentHelper.ts";
import { bibManagerLoader } from "../citations/bibManagerLoader.ts";
import { bibMerger } from "../citations/bibMerger.ts";
import { logService } from "../model/environment/logService.ts";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibDb, BibItem, BibliographyBlock } from "../model/records/citationRecords.ts";
import { citedSources } from "../model/records/citedSources.ts";
import type { EditorModel } from "../model/records/types.ts";
import type { Followers } from "./crdt/followLines.ts";
import type { LatePut } from "./crdt/StructureMs.ts";
import type { SiteOperation } from "./crdt/types.ts";
import type { ChangeMessage } from "./types.ts";

/** Renders a list and its citations anew. */
type Update = (editor: EditorModel) => EditorModel;

/** A source of this site in a list that somebody else has saved without knowing it. */
interface Displaced {
  readonly listId: string;
  readonly item: BibItem;
  readonly siteId: number;
  readonly time: number;
}

/** By then whoever has displaced a source has taken it over, or is gone. */
const longestAnswer = 10_000;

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
  /** The changes by which this site has added its sources. */
  readonly #added = new Map<string, SiteOperation>();
  #displaced: readonly Displaced[] = [];
  readonly #late: LatePut[] = [];
  readonly #updates: Update[] = [];

  constructor(siteId: number, editor: EditorModel) {
    this.#siteId = siteId;
    this.#notice(everybody, editor);
  }

  /** To be told of every change, when it is in the document. */
  notice({ lamport, operations, siteId }: ChangeMessage): void {
    const made: SiteOperation = [lamport, siteId];
    for (const item of siteId === this.#siteId ? findItems(operations) : []) {
      if (!this.#seen.has(JSON.stringify(item))) this.#added.set(item.id, made);
    }
    this.#notice(siteId, operations);
  }

  /** To be told of what a merge leaves out because something newer stands there. */
  keepLate = (put: LatePut): void => {
    if (put.key === "bibDb") this.#late.push(put);
  };

  /** The document after a change of somebody else, with what is new in a list that came too late. */
  takeOver(
    { operations, siteId }: ChangeMessage,
    before: EditorModel,
    editor: EditorModel,
    isUnseen: Followers["isUnseen"],
  ): EditorModel {
    const late = this.#late.splice(0);
    if (findItems(operations).length > 0) {
      this.#noticeDisplaced(siteId, before, editor, isUnseen);
    }
    const next = late
      .filter(({ winner }) => winner === this.#siteId)
      .reduce((document, put) => this.#merge(siteId, put, document), editor);
    // They are about to lose that list, so what is missing in their next one isn't deleted.
    if (late.length === 0) this.#notice(siteId, operations);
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

  /** The document with what was displaced by somebody who has left since. */
  restore(editor: EditorModel, isPresent: (siteId: number) => boolean): EditorModel {
    const isDue = ({ time }: Displaced) => Date.now() - time >= longestAnswer;
    const due = this.#displaced.filter((each) => isDue(each) && !isPresent(each.siteId));
    this.#displaced = this.#displaced.filter((each) => !isDue(each));
    if (due.length === 0) return editor;
    return mapLists(editor, (list, now) => {
      const isMissing = ({ item, listId }: Displaced) =>
        listId === list.id && now.items.every(({ id }) => id !== item.id);
      const items = due.filter(isMissing).map(({ item }) => item);
      return items.length > 0 ? this.#change({ ...now, items: [...now.items, ...items] }) : now;
    });
  }

  /** Whoever never had a source hasn't deleted it: it is to come back with a list that still has it. */
  #noticeDisplaced(
    siteId: number,
    before: EditorModel,
    editor: EditorModel,
    isUnseen: Followers["isUnseen"],
  ): void {
    const left = new Set(citedSources.findLists(editor).flatMap(toItemKeys));
    this.#displaced = this.#displaced.filter(
      ({ item, listId }) => !left.has(toItemKey(listId, item)),
    );
    for (const { bibDb, id: listId } of citedSources.findLists(before)) {
      for (const item of bibDb?.items ?? []) {
        if (left.has(toItemKey(listId, item)) || this.#hasOwned(siteId, item)) continue;
        this.#seen.delete(JSON.stringify(item));
        const added = this.#added.get(item.id);
        if (!added || !isUnseen(added)) continue;
        this.#displaced = [...this.#displaced, { listId, item, siteId, time: Date.now() }];
      }
    }
  }

  #hasOwned = (siteId: number, { id }: BibItem): boolean =>
    [everybody, siteId].some((owner) => this.#owned.has(`${owner} ${id}`));

  #notice(siteId: number, content: unknown): void {
    for (const item of findItems(content)) {
      this.#seen.add(JSON.stringify(item));
      this.#owned.add(`${siteId} ${item.id}`);
    }
  }

  #merge(siteId: number, { record, value }: LatePut, editor: EditorModel): EditorModel {
    return mapLists(editor, (list, now) => {
      if (list.id !== record.id) return now;
      const bibDb = this.#mergeSources(siteId, value as BibliographyBlock["bibDb"], now);
      return bibDb === now ? now : this.#change(bibDb);
    });
  }

  #change(bibDb: BibDb): BibDb {
    void this.#prepareUpdate(bibDb);
    return bibDb;
  }

  #mergeSources(siteId: number, late: BibliographyBlock["bibDb"], now: BibDb): BibDb {
    if (!late?.items) return now;
    const theirs = bibDocumentHelper.fillDefaultDb(late);
    const wasTheirs = (item: BibItem) => this.#hasOwned(siteId, item);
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
        const list = citedSources.findLists(editor).find((each) => each.bibDb === bibDb);
        return list ? bibAllUpdater.updateAll(editor, list, bibDb.name) : editor;
      });
    } catch (error) {
      logService.error(error);
    }
  }
}

/** Whoever is there has the document that this site began with. */
const everybody = 0;

const toItemKey = (listId: string, { id }: BibItem): string => `${listId} ${id}`;

const toItemKeys = ({ bibDb, id }: BibliographyBlock): readonly string[] =>
  (bibDb?.items ?? []).map((item) => toItemKey(id, item));

function mapLists(
  editor: EditorModel,
  change: (list: BibliographyBlock, now: BibDb) => BibDb,
): EditorModel {
  return blockContents.mapBlocks(editor, (block) => {
    if (!citedSources.isBibliography(block)) return block;
    const now = bibDocumentHelper.fillDefaultDb(block.bibDb);
    const bibDb = change(block, now);
    return bibDb === now ? block : { ...block, bibDb };
  });
}

/** The sources in a document or in a change. */
function findItems(content: unknown): readonly BibItem[] {
  if (typeof content !== "object" || !content) return [];
  if ("cslObj" in content) return [content as BibItem];
  return Object.values(content).flatMap(findItems);
}
