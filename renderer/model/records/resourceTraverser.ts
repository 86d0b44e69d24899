import { blockContents } from "./blockContents.ts";
import { idGenerator } from "./idGenerator.ts";
import type { EditorModel } from "./types.ts";

/** An image composite, or the data of an image shape. */
interface ImageReference {
  /** "data-resources/" and an id for an image of the store. */
  url?: string | undefined;
}

type ResourceVisitor = (resource: {
  readonly block: ImageReference;
  readonly type: "image";
}) => void;

interface ResourceShape {
  readonly id: string;
  readonly type?: string | undefined;
  readonly data?: ImageReference | undefined;
  readonly entities?: readonly ResourceShape[] | undefined;
}

/**
 * Finds every image that a document refers to. The visitor may give a freshly parsed model other
 * addresses in place.
 */
export const resourceTraverser = { traverseResources };

function traverseResources(editor: Partial<EditorModel>, visit: ResourceVisitor) {
  blockContents.visitBlocks(editor, (block) => {
    if (block.type !== "composite") return;
    if (block.text === "\\image-container" || block.text === "\\inline-image") {
      visit({ block: block as ImageReference, type: "image" });
    }
    const { shapes = [] } = block as { readonly shapes?: readonly ResourceShape[] };
    for (const shape of shapes) traverseShape(shape, visit);
  });
}

function traverseShape(shape: ResourceShape, visit: ResourceVisitor) {
  if (idGenerator.isDiagramCompositeShapeId(shape.id) && shape.type === "image" && shape.data) {
    visit({ block: shape.data, type: "image" });
  }
  if (idGenerator.isDiagramGroupId(shape.id)) {
    for (const entity of shape.entities ?? []) traverseShape(entity, visit);
  }
}
