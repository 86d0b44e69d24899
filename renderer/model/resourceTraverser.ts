import { idGenerator } from "./idGenerator.ts";
import type { CompositeBlock, EditorModel } from "./types.ts";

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

interface ResourceHolder extends CompositeBlock {
  readonly hiddenData?: EditorModel | undefined;
  readonly shapes?: readonly ResourceShape[] | undefined;
}

/**
 * Finds every image that a document refers to. The visitor may give a freshly parsed model other
 * addresses in place.
 */
export const resourceTraverser = { traverseResources, traverseShape };

function traverseResources(editor: Partial<EditorModel>, visit: ResourceVisitor) {
  for (const line of editor.lines ?? []) {
    for (const block of line.blocks ?? []) {
      if (block.type === "composite") traverseComposite(block, visit);
    }
  }
}

function traverseComposite(block: ResourceHolder, visit: ResourceVisitor) {
  if (block.text === "\\image-container" || block.text === "\\inline-image") {
    visit({ block: block as ImageReference, type: "image" });
  }
  for (const element of Object.values(block.elements ?? {})) {
    if (element) traverseResources(element, visit);
  }
  if (block.hiddenData) traverseResources(block.hiddenData, visit);
  if (block.text === "\\diagram") {
    for (const shape of block.shapes ?? []) traverseShape(shape, visit);
  }
}

function traverseShape(shape: ResourceShape, visit: ResourceVisitor) {
  if (idGenerator.isDiagramCompositeShapeId(shape.id) && shape.type === "image" && shape.data) {
    visit({ block: shape.data, type: "image" });
  }
  if (idGenerator.isDiagramGroupId(shape.id)) {
    for (const entity of shape.entities ?? []) traverseShape(entity, visit);
  }
}
