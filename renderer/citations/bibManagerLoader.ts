import type { BibDb } from "../model/records/citationRecords.ts";
import { withHostFetch } from "./hostFetch.ts";
import type * as manager from "./manager/index.ts";

type BibManagerModule = typeof manager;

let loading: Promise<BibManagerModule> | undefined;

/**
 * Documents show their citations as they are stored. Only a change needs the citation processor,
 * which is larger than all the rest of the editor's text code, so it comes with the first dialog.
 */
export const bibManagerLoader = {
  /** After a failure the next call tries again. */
  async import(db?: BibDb): Promise<BibManagerModule> {
    loading ??= withHostFetch(() => import("./manager/index.ts")).catch((error) => {
      loading = undefined;
      throw error;
    });
    const loaded = await loading;
    if (db?.cslXml) loaded.cslLoader.addStyleToCache(db.cslStyle, db.cslXml);
    return loaded;
  },
};
