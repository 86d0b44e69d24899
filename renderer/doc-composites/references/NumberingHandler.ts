import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";

/**
 * Numbers the parts of one kind, and tells the references what these are called. A footnote has an
 * editor of its own: its references are to what it holds itself, or else to parts of its document.
 */
export abstract class NumberingHandler<Name> extends EditorHandler {
  /** In a footnote: the document's handler of the same kind. */
  protected abstract readonly ofDocument: NumberingHandler<Name> | undefined;
  private readonly ofNotes = new Set<NumberingHandler<Name>>();
  /** What the last pass has found, by the ids of the parts. */
  protected names: ReadonlyMap<string, Name> = new Map();

  protected abstract showNamesInReferences(): void;

  protected readonly findName = (id = ""): Name | undefined =>
    this.names.get(id) ?? this.ofDocument?.findName(id);

  protected updateReferences(): void {
    this.ofDocument?.ofNotes.add(this);
    this.showNamesInReferences();
    for (const note of this.ofNotes) note.showNamesInReferences();
  }

  override cleanUp(): void {
    this.ofDocument?.ofNotes.delete(this);
  }
}
