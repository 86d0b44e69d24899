import { corruptionRecovery } from "../model/corruptionRecovery.ts";
import { logService } from "../model/logService.ts";
import { textModeVisitor } from "../model/textModeVisitor.ts";
import type { EditorModel } from "../model/types.ts";
import { documentFontsLoader } from "./fonts/documentFontsLoader.ts";
import { createBibliographyUpgrade } from "./legacyBibliographies.ts";
import { createLegacyListStyleRemover } from "./legacyListStyleRemover.ts";

/** Scripts that only some shapes of diagrams need, by the shape's type. */
const shapeLoaders = new Map<string, () => Promise<unknown>>();

/** Makes a freshly read document fit to be laid out. */
export const documentPreparer = {
  /** `load` has to be done before a document with such a shape is drawn. */
  addShapeLoader(type: string, load: () => Promise<unknown>): void {
    shapeLoaders.set(type, load);
  },

  /** Repairs and upgrades the document in place, loads its fonts, and gives their families. */
  async run(root: EditorModel): Promise<readonly string[]> {
    corruptionRecovery.repairDocument(root);
    for (const upgrade of [createLegacyListStyleRemover(root), createBibliographyUpgrade(root)]) {
      if (upgrade) textModeVisitor.visitTextModeFromRootEditor(root, upgrade);
    }
    logService.info(`doc version: ${root.version ?? 0}`);
    const [families] = await Promise.all([documentFontsLoader.fetch(root), loadShapes(root)]);
    return families;
  },
};

async function loadShapes(root: EditorModel): Promise<void> {
  const types = new Set<string>();
  textModeVisitor.visitTextModeFromRootEditor(root, {
    visitBlock(block) {
      const { shapes } = block as { readonly shapes?: readonly { readonly type: string }[] };
      for (const { type } of shapes ?? []) types.add(type);
    },
  });
  await Promise.all([...types].map((type) => shapeLoaders.get(type)?.()));
}
