// What nobody can read stays in the document as LaTeX, and leaves it as it came.
import { layoutConstants } from "../../editor-view/layoutConstants.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, CompositeBlock } from "../../model/records/types.ts";

/** Citations that the program has a block for, by the names of several packages. */
export const citationCommands = /^\\(?:cite[pt]?|(?:paren|text|auto)cite|citeonline)(?![a-zA-Z*])/;

/** Those that name a label. */
export const referenceCommands = /^\\(?:eq|auto|c|C)?ref(?![a-zA-Z*])/;

/** A command without what follows it. */
export function createUnknown(text: string): Block {
  return { type: "unknown-command", id: idGenerator.nextId(), text };
}

/** Its arguments may stand behind it. */
export const isCommandAlone = (source: string): boolean => /^\\[a-zA-Z]+ ?$/.test(source);

/** As it was kept at first: halves and braces stand alone, pieces as a whole. */
export function restoreKept(source: string): Block {
  return /^(?:\\(?:begin|end)\{[^{}]*\}|[{}])$/.test(source)
    ? createUnknown(source)
    : createRawLatex(source);
}

/** A whole piece of source, which the user can mend in its place. */
export function createRawLatex(source: string): CompositeBlock {
  const lines = source.split("\n").map((line) => modelFactory.createPureTextLine(line));
  const editor = modelFactory.createEditorWith(lines);
  return {
    ...modelFactory.createComposite("\\raw-latex"),
    elements: { [layoutConstants.rawLatexSymbolElementName]: editor },
  };
}
