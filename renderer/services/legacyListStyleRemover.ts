import { logService } from "../model/environment/logService.ts";
import { newDocumentVersion } from "../model/records/savedDocument.ts";
import type { TextModeVisits } from "../model/records/textModeVisitor.ts";
import type { EditorModel, LineModel, LineStyle, Mutable } from "../model/records/types.ts";

const listKeys = [
  "listType",
  "indentIndex",
  "listBulletStyle",
  "listItemResetIndex",
  "listTypeSkip",
] as const;

/**
 * Documents from before version 2 may hold list styles where lists no longer take them: alignment
 * in root lines, and any in lines inside theorems and cells. It writes into the records, so the document must be
 * freshly read and nobody else's yet. Later documents need nothing.
 */
export function createLegacyListStyleRemover(root: EditorModel): TextModeVisits | undefined {
  if ((root.version ?? 0) >= newDocumentVersion) return undefined;
  return {
    visitRootLine: (line) =>
      change(line, (style) => {
        const isList = style.listType && style.listType !== "none";
        if (isList && style.align && style.align !== "left") delete style.align;
      }),
    visitLine: (line) =>
      change(line, (style) => {
        for (const key of listKeys) {
          if (!(key in style)) continue;
          delete style[key];
          logService.info(`removed ${key} of a nested line`);
        }
      }),
  };
}

function change({ style }: LineModel, update: (style: Mutable<LineStyle>) => void) {
  if (!style) return;
  try {
    update(style);
  } catch (error) {
    // A damaged line is repaired when it is shown.
    logService.error(error);
  }
}
