import { blockContents } from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import type { BibliographyBlock } from "../model/records/citationRecords.ts";
import type { EditorModel, Mutable } from "../model/records/types.ts";

/**
 * Older documents keep one bibliography database in their page settings; each bibliography takes a
 * copy of its own. It writes into the records, so the document must be freshly read.
 */
export function upgradeBibliographies(root: EditorModel): void {
  const { bibDatabase, lineStyle } = root.pageSettings?.cites ?? {};
  if (!bibDatabase && !lineStyle) return;
  blockContents.visitBlocks(root, (block) => {
    if (!blockKinds.isBibBibliography(block)) return;
    const bibliography = block as Mutable<BibliographyBlock>;
    // Citations of those documents name "main".
    bibliography.bibDb ??= { ...structuredClone(bibDatabase), name: bibDatabase?.name || "main" };
    bibliography.bibLineStyle ??= structuredClone(lineStyle);
  });
}
