import type { BibInputType, BibItem } from "../../model/records/citationRecords.ts";

const identifierTypes: ReadonlySet<BibInputType> = new Set(["doi", "wiki", "isbn", "pubmed"]);

/** What a service has answered can be viewed, not edited. */
export const isFetchedById = (item: BibItem | undefined): boolean =>
  item?.meta !== undefined && identifierTypes.has(item.meta.type);
