/*
 * Builds the records of a document from the inside out: blocks go into a line, lines into an
 * editor, and what stands inside has drawn its id before the record around it. The helpers for
 * lines and editors only wrap what they are given, so blocks and lines handed in keep their own
 * ids and are not copied. A caller may fix the id of some editors; lines and blocks take the next
 * one from the generator.
 */
import { idGenerator } from "./idGenerator.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  LineStyle,
  SingleBlock,
  TextBlock,
} from "./types.ts";

const { nextId } = idGenerator;

/** Makes empty editors, lines and blocks, each with fresh ids. */
export const modelFactory = {
  createEmptyLine: (): LineModel => createLineFromBlocks([]),
  createLineFromBlock: (block: Block): LineModel => createLineFromBlocks([block]),
  createLineFromBlocks,

  /** A line never holds an empty text block. */
  createPureTextLine(text: string, style?: LineStyle): LineModel {
    const line = createLineFromBlocks(text ? [createTextBlock(text)] : []);
    return style ? { ...line, style } : line;
  },

  createEmptyEditor: (id?: string): EditorModel =>
    createEditorFromLines([createLineFromBlocks([])], id),
  createEditorWithSingleLineBlocks: (blocks: readonly Block[]): EditorModel =>
    createEditorFromLines([createLineFromBlocks(blocks)]),
  createOneTextEditor: (text: string, id?: string): EditorModel =>
    createEditorFromLines([createLineFromBlocks([createTextBlock(text)])], id),

  /** From a text, a block or lines; nothing and no lines give an empty editor. */
  createEditorWith(content?: string | Block | readonly LineModel[] | null): EditorModel {
    // An empty string ends here too, so no empty text block is made from it.
    if (!content || (Array.isArray(content) && content.length === 0)) {
      return modelFactory.createEmptyEditor();
    }
    if (typeof content === "string") return modelFactory.createOneTextEditor(content);
    // A list of lines has no `text` field, so this tells a single block from it.
    if ("text" in content) return modelFactory.createEditorWithSingleLineBlocks([content]);
    return createEditorFromLines(content);
  },

  createComposite: (command: string): CompositeBlock => ({
    id: nextId(),
    text: command,
    type: "composite",
    elements: {},
  }),
  createTextBlock,
  createSingleBlock: (command: string): SingleBlock => ({
    type: "single",
    id: nextId(),
    text: command,
  }),
};

function createLineFromBlocks(blocks: readonly Block[]): LineModel {
  return { id: nextId(), blocks };
}

function createEditorFromLines(lines: readonly LineModel[], id = nextId()): EditorModel {
  return { id, lines };
}

function createTextBlock(text: string, props?: Partial<TextBlock>): TextBlock {
  // The new id and the text come behind the spread: props taken from another block can't bring its
  // id along.
  return { ...props, id: nextId(), text };
}
