import { logService } from "../model/logService.ts";
import { newDocumentVersion } from "../model/savedDocument.ts";
import type { TextModeVisits } from "../model/textModeVisitor.ts";
import type { EditorModel, LineModel, LineStyle } from "../model/types.ts";

type WriteableStyle = { -readonly [key in keyof LineStyle]: LineStyle[key] };

const listKeys = [
  "listType",
  "indentIndex",
  "listBulletStyle",
  "listItemResetIndex",
  "listTypeSkip",
] as const;

/**
 * Documents from before version 2 carry list styles that were never drawn: alignment of root list
 * lines, and lists inside theorems and cells. It writes into the records, so the document must be
 * freshly read and nobody else's yet. Later documents get no visits.
 */
export function createLegacyListStyleRemover(root: EditorModel): TextModeVisits {
  if ((root.version ?? 0) >= newDocumentVersion) return {};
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

function change({ style }: LineModel, update: (style: WriteableStyle) => void) {
  if (!style) return;
  try {
    update(style);
  } catch (error) {
    // A damaged line is repaired when it is shown.
    logService.error(error);
  }
}
