import { graphemeText } from "../model/records/graphemeText.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import type { Block, CompositeBlock, EditorModel, ModelMeta } from "../model/records/types.ts";
import type { SymbolDefinition, SymbolInfo } from "./types.ts";

/** The base of the symbol definitions. One shared instance describes a command; it knows nothing
 * of any block. */
export abstract class CustomSymbolComponent implements SymbolDefinition {
  abstract getSymbolInfo(): SymbolInfo | readonly SymbolInfo[];
  /** Composite commands declare it; the others override `getModel`. */
  getModelMeta?(): ModelMeta;

  /** A fresh block. Elements that are hidden at first come only with an expanded info, or when
   * there is none. */
  getModel(info?: SymbolInfo): Block {
    const meta = this.getModelMeta?.();
    if (!meta) throw new Error("A command without elements has to make its own block");
    const isShown = (key: string) => !info || info.isExpanded || !meta.elements[key]?.defaultHide;
    return createComposite(meta.text, Object.keys(meta.elements).filter(isShown));
  }

  getModelFromStructure(structure: { readonly [key: string]: "editor" }, text: string) {
    return createComposite(text, Object.keys(structure));
  }

  /** Completes the record in place. A search text that is there is kept, also an empty one. */
  fillSymbolInfo<Info extends SymbolInfo>(info: Info): Info {
    const { names, description } = info;
    info.searchText ??= [...names, ...(description ? [description] : [])].join(" ");
    return info;
  }

  /** A missing editor counts as empty. */
  isEmptyEditor(editor: EditorModel | null | undefined): boolean {
    return !editor || modelQueries.isEditorEmpty(editor);
  }

  isOneCharacterEditor(editor: EditorModel): boolean {
    const [line, ...otherLines] = editor.lines;
    const [block, ...otherBlocks] = line?.blocks ?? [];
    return (
      otherLines.length + otherBlocks.length === 0 &&
      !!block &&
      !block.type &&
      graphemeText.isSingleChar(block.text)
    );
  }

  isEmptyOrOneCharEditor(editor: EditorModel | null | undefined): boolean {
    return !editor || this.isEmptyEditor(editor) || this.isOneCharacterEditor(editor);
  }
}

function createComposite(text: string, elementKeys: readonly string[]): CompositeBlock {
  const elements = elementKeys.map((key) => [key, modelFactory.createEmptyEditor()]);
  return { ...modelFactory.createComposite(text), elements: Object.fromEntries(elements) };
}
