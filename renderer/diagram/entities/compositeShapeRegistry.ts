import type { CompositeShapeEntity, ShapeManagement } from "../types.ts";

// Each type has its own kind of record, which it alone looks into.
// biome-ignore lint/suspicious/noExplicitAny: a management only ever gets shapes of its own type
type AnyShapeManagement = ShapeManagement<any>;

const managements = new Map<string, ShapeManagement>();
let notFound: ShapeManagement | undefined;

/** The shape library hands over its types once at start. */
export function registerShapes(
  types: readonly AnyShapeManagement[],
  notFoundManagement: AnyShapeManagement,
): void {
  for (const management of types) managements.set(management.getType(), management);
  notFound = notFoundManagement;
}

/** From a composite shape's type to the object that knows all about it. */
export const compositeShapeRegistry = {
  getShapeManagement: ({ type }: Pick<CompositeShapeEntity, "type">): ShapeManagement =>
    compositeShapeRegistry.getCompositeShapeManagementFromType(type),

  /** An unknown type, as in a document of a later version, has the one that draws a placeholder. */
  getCompositeShapeManagementFromType(type: string): ShapeManagement {
    const management = managements.get(type) ?? notFound;
    if (!management) throw new Error("The shape library has not been registered");
    return management;
  },

  /** Before the library is there, nothing offers its types. */
  hasType: (type: string): boolean => managements.has(type),

  getCompositesMts: (): readonly ShapeManagement[] => [...managements.values()],
};
