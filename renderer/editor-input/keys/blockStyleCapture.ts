import type { BlockStyle, CursorRoute } from "../../model/records/types.ts";

/** Others end a unit: a relation, "+" or "−", a comma, "&". */
const partOfUnit = /^[\p{L}\p{N}\s\\/·⋅×*^.()°∘%'{}]/u;

/** The style that waits at the caret for the next text: chosen without a selection, or left there by an
 * edit, as `typedFormat` has it. */
export class BlockStyleCapture {
  private style: BlockStyle | undefined;
  private isUnit = false;
  private typedTo: CursorRoute | undefined;
  /** By caret: the next letter may come before the page stands, and undo leads back. */
  private readonly waiting = new WeakMap<CursorRoute, BlockStyle>();

  setStyle<K extends keyof BlockStyle>(name: K, value: BlockStyle[K]): BlockStyle {
    this.style = { ...this.style, [name]: value };
    this.isUnit = false;
    return this.style;
  }

  /** The font that was just chosen holds for a unit only. */
  beginUnit(): void {
    this.isUnit = true;
  }

  endUnitBefore(typed: string): void {
    if (this.isUnit && !partOfUnit.test(typed)) this.clear();
  }

  getStyleObj(caret: CursorRoute | undefined): BlockStyle | undefined {
    const waiting = caret && this.waiting.get(caret);
    return waiting && this.style ? { ...waiting, ...this.style } : (this.style ?? waiting);
  }

  /** Where the caret stands behind what was typed. */
  goOnAt(route: CursorRoute | undefined): void {
    this.typedTo = route;
  }

  waitAt(route: CursorRoute, style: BlockStyle | undefined): void {
    if (style) this.waiting.set(route, style);
  }

  /** What an edit has left there, but not what was chosen since. */
  stopWaitingAt(route: CursorRoute): void {
    this.waiting.delete(route);
  }

  /** The caret has moved. Text goes on in the format before it, but for the font of mathematics, which
   * ends with its letters unless it was chosen here. */
  clear(route?: CursorRoute): void {
    const mathType = route && route === this.typedTo ? this.style?.mathType : undefined;
    this.style = mathType ? { mathType } : undefined;
    this.isUnit &&= mathType !== undefined;
  }
}
