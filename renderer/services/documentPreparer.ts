import { makeLawful } from "../model/edit/lawfulLines.ts";
import { logService } from "../model/environment/logService.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { corruptionRecovery } from "../model/records/corruptionRecovery.ts";
import { textModeVisitor } from "../model/records/textModeVisitor.ts";
import type { EditorModel } from "../model/records/types.ts";
import { documentFontsLoader } from "./fonts/documentFontsLoader.ts";
import { upgradeBibliographies } from "./legacyBibliographies.ts";
import { createLegacyListStyleRemover } from "./legacyListStyleRemover.ts";

/** A drawing, a group or a shape. */
interface ShapeHolder {
  readonly type?: string | undefined;
  readonly shapes?: readonly ShapeHolder[] | undefined;
  readonly entities?: readonly ShapeHolder[] | undefined;
}

/** Scripts that only some shapes of diagrams need, by the shape's type, until they are there. */
const shapeLoaders = new Map<string, () => Promise<unknown>>();

/** Makes a freshly read document fit to be laid out. */
export const documentPreparer = {
  /** `load` has to be done before a document with such a shape is drawn. */
  addShapeLoader(type: string, load: () => Promise<unknown>): void {
    shapeLoaders.set(type, load);
  },

  async loadShape(type: string): Promise<void> {
    await shapeLoaders.get(type)?.();
    shapeLoaders.delete(type);
  },

  /** Repairs and upgrades the document in place, loads its fonts, and gives their families. */
  async run(root: EditorModel): Promise<readonly string[]> {
    corruptionRecovery.repairDocument(root);
    const listStyleRemover = createLegacyListStyleRemover(root);
    if (listStyleRemover) textModeVisitor.visitTextModeFromRootEditor(root, listStyleRemover);
    upgradeBibliographies(root);
    Object.assign(root, makeLawful(root).model);
    logService.info(`doc version: ${root.version ?? 0}`);
    const [families] = await Promise.all([documentFontsLoader.fetch(root), loadShapes(root)]);
    return families;
  },
};

async function loadShapes(root: EditorModel): Promise<void> {
  if (shapeLoaders.size === 0) return;
  const types = new Set<string>();
  const addTypes = ({ shapes = [], entities = shapes }: ShapeHolder) => {
    for (const shape of entities) {
      if (shape.type) types.add(shape.type);
      addTypes(shape);
    }
  };
  blockContents.visitBlocks(root, addTypes);
  await Promise.all([...types].map(documentPreparer.loadShape));
}
