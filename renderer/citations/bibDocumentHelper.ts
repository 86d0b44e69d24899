import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import type { ViewElement } from "../editor-view/types.ts";
import type { BibDb, BibItem, BibSpacing, CslStyleRef } from "../model/records/citationRecords.ts";
import type { BibBibliography } from "./BibBibliography.tsx";

const defaultCslStyle: CslStyleRef = {
  key: "apa",
  display: "American Psychological Association 7th edition",
};
const defaultCslLocale = "en-US";

const defaultSpacing: BibSpacing = { before: 0.4, after: 0.4 };

export const bibLineStyleDefaults = { defaultSpacing, defulatLineHeight: 1.4 };

/** Finds the databases of a drawn document, and names what joins citations to their entries. */
export const bibDocumentHelper = {
  /** The same record when it is complete. */
  fillDefaultDb(db: Partial<BibDb> | undefined): BibDb {
    if (isComplete(db)) return db;
    return {
      ...db,
      name: db?.name || "",
      items: db?.items ?? [],
      cslStyle: db?.cslStyle ?? defaultCslStyle,
      cslLocale: db?.cslLocale || defaultCslLocale,
    };
  },

  findBibInstance: (root: HTMLElement, name: string): BibBibliography | undefined =>
    bibDocumentHelper.findBibInstances(root, name)[0],

  findBibInstances: (root: HTMLElement, name: string): readonly BibBibliography[] =>
    findBibliographies(root).filter((view) => view.getModel().bibDb?.name === name),

  findAllBibliography(root: HTMLElement, namedOnly: boolean): readonly BibDb[] {
    const databases = findBibliographies(root).map((view) =>
      bibDocumentHelper.fillDefaultDb(view.getModel().bibDb),
    );
    return namedOnly ? databases.filter(({ name }) => name) : databases;
  },

  /** What LaTeX and the citation processor call the item. */
  getCitationKey: ({ cslObj, id }: BibItem): string => String(cslObj.id || id),

  /** Of the items with these keys; nothing unless the database has them all. */
  findIds({ items }: Pick<BibDb, "items">, keys: readonly string[]): readonly string[] | undefined {
    const wanted = new Set(keys.map((key) => key.trim()));
    const found = items.filter((item) => wanted.has(bibDocumentHelper.getCitationKey(item)));
    return found.length === wanted.size ? found.map(({ id }) => id) : undefined;
  },

  /** The item under that key, or a similar one where it is taken. */
  withFreeKey(item: BibItem, key: string, taken: ReadonlySet<string>): BibItem {
    let id = key;
    for (let count = 0; taken.has(id); count++) {
      id = key + (count < 26 ? String.fromCharCode(97 + count) : `-${count}`);
    }
    return id === item.cslObj.id ? item : { ...item, cslObj: { ...item.cslObj, id } };
  },

  constructLinkId: (itemId: string | undefined, prefix: string | undefined): string =>
    `bib-${prefix ?? ""}-${itemId ?? ""}`,
};

function isComplete(db: Partial<BibDb> | undefined): db is BibDb {
  return Boolean(db?.name && db.items && db.cslStyle && db.cslLocale);
}

/**
 * In the order of the document. An editor in a dialog, such as that of a footnote, writes a part of
 * the document behind it.
 */
function findBibliographies(root: HTMLElement): readonly BibBibliography[] {
  const isInDialog = root.closest(".modal-dialog-layer") !== null;
  const place = isInDialog ? document : root;
  drawWholePage(place);
  const blocks = place.querySelectorAll<ViewElement<BibBibliography>>(
    "compositeblock.bib-bibliography",
  );
  return Array.from(blocks).flatMap((block) => {
    const isOther = isInDialog && !block.checkVisibility();
    return isOther || !block.componentInstance ? [] : [block.componentInstance];
  });
}
