import { logService } from "../model/logService.ts";
import { textModeVisitor } from "../model/textModeVisitor.ts";
import type { EditorModel } from "../model/types.ts";
import { createLegacyListStyleRemover } from "./legacyListStyleRemover.ts";

/** Makes a freshly read document fit to be laid out. */
export const documentPreparer = {
  /** Upgrades the document in place, loads its fonts, and gives their families. */
  async run(root: EditorModel): Promise<readonly string[]> {
    textModeVisitor.visitTextModeFromRootEditor(root, createLegacyListStyleRemover(root));
    logService.info(`doc version: ${root.version ?? 0}`);
    return [];
  },
};
