import { type BlockWithForms, showElements } from "../model/records/elementsAside.ts";
import { modelFactory } from "../model/records/modelFactory.ts";

export type ZSchemaType = "schema" | "axdef" | "gendef" | "basic";
export type ZSectionKey = "name" | "symDec" | "conPre";

export interface ZSchemaBlock extends BlockWithForms {
  readonly schemaType?: ZSchemaType | undefined;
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
    return showElements({ ...block, schemaType: type }, sections[type]);
  },

  isMissing: (block: ZSchemaBlock, key: ZSectionKey): boolean =>
    sections[zSchemaSections.getType(block)].includes(key) && !block.elements[key],

  add: (block: ZSchemaBlock, key: ZSectionKey): ZSchemaBlock =>
    showElements(
      block,
      sections[zSchemaSections.getType(block)].filter((one) => one === key || block.elements[one]),
    ),

  /** A section that the user had removed stays away. */
  setType(block: ZSchemaBlock, type: ZSchemaType): ZSchemaBlock {
    const keys = sections[type].filter((key) => !zSchemaSections.isMissing(block, key));
    return showElements({ ...block, schemaType: type }, keys);
  },
};
