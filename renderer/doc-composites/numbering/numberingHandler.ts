import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import {
  type FindNumber,
  findNumberIn,
  numberDocument,
} from "../../model/numbering/documentNumbers.ts";

interface NumberingCalls {
  /** The number of a part as the document has it now. */
  readonly findNumber: FindNumber;
  /** Calls back when a number may have become another one; returns what ends it. */
  followNumbers(onChange: () => void): () => void;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends NumberingCalls {}
}

/**
 * Gives the views of an editor the numbers of its record, and has them look again after an edit that
 * changed one. A footnote has an editor of its own, whose parts count with those of its document. Only
 * the document doesn't know what is new in a note that is being written.
 */
export class NumberingHandler extends EditorHandler {
  private readonly ofDocument: NumberingHandler | undefined =
    this.target.props.noteOf?.handlers.numberingHandler;
  private readonly followers = new Set<() => void>();
  /** Whose numbers the views show. */
  private shown = this.target.getModel();

  getNumbers = () => numberDocument(this.target.getModel(), this.shown);

  readonly findNumber: FindNumber = (kind, key) =>
    this.ofDocument?.findNumber(kind, key) ?? findNumberIn([this.getNumbers()])(kind, key);

  override readonly forBlocks: NumberingCalls = {
    findNumber: this.findNumber,
    followNumbers: (onChange) => this.follow(onChange),
  };

  private follow(onChange: () => void): () => void {
    this.followers.add(onChange);
    const stop = this.ofDocument?.follow(onChange);
    return () => {
      this.followers.delete(onChange);
      stop?.();
    };
  }

  /** After each render. */
  process(): void {
    const model = this.target.getModel();
    if (model === this.shown) return;
    const isSame = this.getNumbers() === numberDocument(this.shown);
    this.shown = model;
    if (!isSame) for (const tell of [...this.followers]) tell();
  }
}
