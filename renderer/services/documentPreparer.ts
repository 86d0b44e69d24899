import { corruptionRecovery } from "../model/corruptionRecovery.ts";
import { logService } from "../model/logService.ts";
import { textModeVisitor } from "../model/textModeVisitor.ts";
import type { EditorModel } from "../model/types.ts";
import { documentFontsLoader } from "./fonts/documentFontsLoader.ts";
import { createBibliographyUpgrade } from "./legacyBibliographies.ts";
import { createLegacyListStyleRemover } from "./legacyListStyleRemover.ts";

/** Makes a freshly read document fit to be laid out. */
export const documentPreparer = {
  /** Repairs and upgrades the document in place, loads its fonts, and gives their families. */
  async run(root: EditorModel): Promise<readonly string[]> {
    corruptionRecovery.repairDocument(root);
    for (const upgrade of [createLegacyListStyleRemover(root), createBibliographyUpgrade(root)]) {
      if (upgrade) textModeVisitor.visitTextModeFromRootEditor(root, upgrade);
    }
    logService.info(`doc version: ${root.version ?? 0}`);
    return documentFontsLoader.fetch(root);
  },
};
