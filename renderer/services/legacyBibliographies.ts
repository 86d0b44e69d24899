import { blockContents } from "../model/records/blockContents.ts";
import type { BibliographyBlock } from "../model/records/citationRecords.ts";
import { citedSources } from "../model/records/citedSources.ts";
import type { EditorModel, Mutable } from "../model/records/types.ts";

/**
 * Older documents keep one bibliography database in their page settings; each bibliography takes a
 * copy of its own. It writes into the records, so the document must be freshly read.
 */
export function upgradeBibliographies(root: EditorModel): void {
  const { bibDatabase, lineStyle } = root.pageSettings?.cites ?? {};
  if (!bibDatabase && !lineStyle) return;
  blockContents.visitBlocks(root, (block) => {
    if (!citedSources.isBibliography(block)) return;
    const bibliography: Mutable<BibliographyBlock> = block;
    const name = bibDatabase?.name || citedSources.defaultListName;
    bibliography.bibDb ??= { ...structuredClone(bibDatabase), name };
    bibliography.bibLineStyle ??= structuredClone(lineStyle);
  });
}
