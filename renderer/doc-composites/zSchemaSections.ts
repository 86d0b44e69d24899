import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, ElementMap } from "../model/records/types.ts";

export type ZSchemaType = "schema" | "axdef" | "gendef" | "basic";
export type ZSectionKey = "name" | "symDec" | "conPre";

export interface ZSchemaBlock extends CompositeBlock {
  readonly schemaType?: ZSchemaType | undefined;
  /** Sections that are out of view until they are asked for again. */
  readonly ___tempElements?: ElementMap | undefined;
}

/** From top to bottom. */
const sections: Readonly<Record<ZSchemaType, readonly ZSectionKey[]>> = {
  schema: ["name", "symDec", "conPre"],
  axdef: ["symDec", "conPre"],
  gendef: ["name", "symDec", "conPre"],
  basic: ["symDec"],
};

/** What a box of Z notation consists of: a name, declarations, and what holds for them. */
export const zSchemaSections = {
  getType: ({ schemaType = "schema" }: ZSchemaBlock): ZSchemaType =>
    // A document of a stranger may say anything.
    Object.hasOwn(sections, schemaType) ? schemaType : "schema",

  create(type: ZSchemaType): ZSchemaBlock {
    const block = modelFactory.createComposite("\\z-schema");
    return show({ ...block, schemaType: type }, sections[type]);
  },

  isMissing: (block: ZSchemaBlock, key: ZSectionKey): boolean =>
    sections[zSchemaSections.getType(block)].includes(key) && !block.elements[key],

  add: (block: ZSchemaBlock, key: ZSectionKey): ZSchemaBlock =>
    show(
      block,
      sections[zSchemaSections.getType(block)].filter((one) => one === key || block.elements[one]),
    ),

  /** A section that the user had removed stays away. */
  setType(block: ZSchemaBlock, type: ZSchemaType): ZSchemaBlock {
    const keys = sections[type].filter((key) => !zSchemaSections.isMissing(block, key));
    return show({ ...block, schemaType: type }, keys);
  },
};

function show(block: ZSchemaBlock, keys: readonly ZSectionKey[]): ZSchemaBlock {
  const known = { ...block.___tempElements, ...block.elements };
  const shown = keys.map((key) => [key, known[key] ?? modelFactory.createEmptyEditor()]);
  const others = Object.entries(known).filter(([key]) => !keys.includes(key as ZSectionKey));
  return {
    ...block,
    elements: Object.fromEntries(shown),
    ___tempElements: others.length > 0 ? Object.fromEntries(others) : undefined,
  };
}
