import type {
  BibDb,
  BibItem,
  BibLineStyle,
  CslNode,
  CslObject,
} from "../../model/records/citationRecords.ts";
import { bibDocumentHelper } from "../bibDocumentHelper.ts";
import { citationEngine } from "./citationEngine.ts";
import { cslHtmlNodeParser } from "./cslHtmlNodeParser.ts";

/** What has to be known of a database to render from it. */
type RenderedDb = Pick<BibDb, "cslStyle" | "cslLocale" | "items">;

/** The engine knows by the list itself that it need not sort the same items again. */
let last: { readonly items: readonly BibItem[]; readonly cslObjs: readonly CslObject[] } = {
  items: [],
  cslObjs: [],
};

function toCslObjs(items: readonly BibItem[]): readonly CslObject[] {
  const isSame =
    items.length === last.items.length && items.every((item, index) => item === last.items[index]);
  if (!isSame) {
    const cslObjs = items.map((item) => ({
      ...item.cslObj,
      id: bibDocumentHelper.getCitationKey(item),
    }));
    last = { items, cslObjs };
  }
  return last.cslObjs;
}

/** Renders the citations and the list of one database. */
export class BibRenderer {
  private readonly db: RenderedDb;
  private readonly cslObjs: readonly CslObject[];

  constructor(db: RenderedDb) {
    this.db = db;
    this.cslObjs = toCslObjs(db.items);
  }

  /** Before anything is rendered. Fails when the style can't be had. */
  load = () => citationEngine.loadStyle(this.db.cslStyle);

  /** The items are cited in the order of the database. */
  toCite(itemIds: readonly string[]): readonly CslNode[] {
    const { cslLocale, cslStyle, items } = this.db;
    const cited = items.filter(({ id }: BibItem) => itemIds.includes(id));
    const keys = cited.map(bibDocumentHelper.getCitationKey);
    return cslHtmlNodeParser.toCite(
      citationEngine.toCiteAssumeStyleLoaded(cslStyle, cslLocale, this.cslObjs, keys),
    );
  }

  toBibliography(lineStyle: BibLineStyle | undefined): readonly CslNode[] {
    const { cslLocale, cslStyle, items } = this.db;
    return cslHtmlNodeParser.toBibliography(
      citationEngine.toBibliographyAssumeStyleLoaded(cslStyle, cslLocale, this.cslObjs),
      items,
      lineStyle,
    );
  }
}
