import type { BlockStyle, CursorRoute } from "../../model/records/types.ts";

/** The style that was chosen without a selection and waits for the next text. */
export class BlockStyleCapture {
  private style: BlockStyle | undefined;
  private typedTo: CursorRoute | undefined;

  setStyle<K extends keyof BlockStyle>(name: K, value: BlockStyle[K]): BlockStyle {
    this.style = { ...this.style, [name]: value };
    return this.style;
  }

  getStyleObj = (): BlockStyle | undefined => this.style;

  /** Where the caret stands behind what was typed. */
  goOnAt(route: CursorRoute | undefined): void {
    this.typedTo = route;
  }

  /** The caret has moved. Text goes on in the format before it, but for the font of mathematics, which
   * ends with its letters unless it was chosen here. */
  clear(route?: CursorRoute): void {
    const mathType = route && route === this.typedTo ? this.style?.mathType : undefined;
    this.style = mathType ? { mathType } : undefined;
  }
}
