/*
 * Registers the Z notation boxes as symbols and converts them between the editor's model, LaTeX
 * and MathML. A symbol's name picks the kind of a new block, and ZSchema draws it. Reading LaTeX
 * goes from the environment's name to a kind and turns the parsed sections into editors; writing
 * takes the same table of environments the other way. The sections keep the order name,
 * declarations, predicates in both directions and in MathML.
 */
import type { ReactNode } from "react";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../symbols/types.ts";
import { ZSchema } from "./ZSchema.tsx";
import { type ZSchemaBlock, type ZSchemaType, zSchemaSections } from "./zSchemaSections.ts";

type Lines = readonly LineModel[];

interface Entry {
  readonly type: ZSchemaType;
  readonly symbol: string;
  readonly description: string;
  /** On a grid of 24 by 16. */
  readonly picture: string;
}

/** What the user can insert; the settings have the other kinds. */
const entries: Readonly<Record<string, Entry>> = {
  "\\z-schema": {
    type: "schema",
    symbol: "Z Schema",
    description: "Z notation: schema",
    picture: "M6 2.5H1.5V13.5H22.5M12 2.5H22.5M1.5 8H14",
  },
  "\\z-axiom": {
    type: "axdef",
    symbol: "Z Axiom",
    description: "Z notation: axiomatic definition",
    picture: "M1.5 1.5V14.5M1.5 8H14",
  },
  "\\z-basic": {
    type: "basic",
    symbol: "Z Basic Type",
    description: "Z notation: basic types",
    picture: "M5 2.5H2.5V13.5H5M19 2.5H21.5V13.5H19M8 8H16",
  },
};

/**
 * Only "basic" has a different name in LaTeX, "zed". toLatex looks up by kind and toModel searches
 * by value, so two kinds must not share an environment.
 */
const environments = { schema: "schema", axdef: "axdef", gendef: "gendef", basic: "zed" } as const;

/** A box of Z notation. In LaTeX it is one of the environments of the usual styles for it. */
export class ZSchemaSc extends CustomSymbolComponent {
  /**
   * Each info has its key in entries as its first name, because getModel finds the entry again by
   * names[0].
   */
  private readonly infos = Object.entries(entries).map(([name, entry]) =>
    this.fillSymbolInfo<SymbolInfo>({
      type: "composite",
      names: [name],
      symbol: entry.symbol,
      description: entry.description,
      insertInTextModeOnly: true,
      renderSymbol: () => renderPicture(entry.picture),
    }),
  );

  getSymbolInfo = () => this.infos;
  getViewComponent = () => ZSchema;
  override getModelMeta = (): ModelMeta => ({
    text: "\\z-schema",
    keyInsertOnSelection: "symDec",
    elements: {
      name: { onRemove: "only" },
      symDec: { onRemove: "all" },
      conPre: { onRemove: "only" },
    },
  });

  /**
   * Without an info, or with a name that entries lacks, the lookup gives undefined and the block
   * becomes a schema.
   */
  override getModel = (info?: SymbolInfo): ZSchemaBlock =>
    zSchemaSections.create(entries[info?.names[0] ?? ""]?.type ?? "schema");

  /** From the content of the environment; a section that it lacks isn't there. */
  toModel(
    _command: string,
    _option?: unknown,
    environment?: Lines | string | boolean,
    ...sections: readonly (Lines | string | boolean | undefined)[]
  ): ZSchemaBlock {
    // Searches the table backwards: "zed" gives "basic". An unknown name or a boolean matches
    // nothing, and the block is then created as a schema.
    const type = Object.keys(environments).find(
      (key) => environments[key as ZSchemaType] === environment,
    ) as ZSchemaType | undefined;
    const block = zSchemaSections.create(type ?? "schema");
    // The sections are matched by position, so the caller must keep the order of these keys.
    // Whatever isn't an array of lines is dropped: with undefined first and lines second, only
    // symDec is read.
    const read = ["name", "symDec", "conPre"].flatMap((key, index) => {
      const lines = sections[index];
      return Array.isArray(lines) ? [[key, modelFactory.createEditorWith(lines as Lines)]] : [];
    });
    // Sections that were read replace the created elements as a whole; merging them would bring
    // back sections the source doesn't have. If none was read, the created block stays as it is.
    return read.length > 0 ? { ...block, elements: Object.fromEntries(read) } : block;
  }

  /** Its sections below each other. */
  toMathml({ elements }: ZSchemaBlock, generator: MathmlGenerator): MathmlNode {
    const { conPre, name, symDec } = elements;
    // An absent section is taken out here, so it leaves no empty row in the table.
    const sections = [name, symDec, conPre].filter((section) => section !== undefined);
    const rows = sections.map((section) => {
      const cell = { type: "mtd", element: generator.generateEditor(section) } as const;
      return { type: "mtr", cells: [cell] } as const;
    });
    const table = { type: "mtable", columnalign: "left", rows } as const;
    return { type: "math", display: "block", elements: [table] };
  }

  toLatex(block: ZSchemaBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { conPre, name, symDec } = block.elements;
    const write = (editor: typeof name) =>
      converter.toLatexFromEditor(
        editor,
        { ...options, inMathExpression: true },
        { ignoreWrapMultiline: true },
      );
    const type = zSchemaSections.getType(block);
    const environment = environments[type];
    // All four values are worked out before one is picked, so write(name) runs for each kind, even
    // when there is no name.
    const argument = {
      schema: `{${write(name)}}`,
      gendef: name ? `[${write(name)}]` : "",
      axdef: "",
      basic: "",
    }[type];
    const declarations = type === "basic" ? `[${write(symDec)}]` : write(symDec);
    const predicates = conPre ? `\n\\where\n${write(conPre)}` : "";
    // A schema named S with declarations x and predicates y gives "\begin{schema}{S}", "x",
    // "\where", "y" and "\end{schema}", each on its own line. A basic type with content A gives
    // "[A]" between the lines of "zed".
    return `\\begin{${environment}}${argument}\n${declarations}${predicates}\n\\end{${environment}}`;
  }
}

/**
 * There is no viewBox, so the units of the path are the pixels of the picture, and what lies
 * outside 24 by 16 is cut off. The lines take the colour of the surrounding text.
 */
function renderPicture(path: string): ReactNode {
  return (
    <svg width="24" height="16" fill="none" stroke="currentColor" aria-hidden="true">
      <path d={path} />
    </svg>
  );
}
