import type { BlockStyle } from "../../model/records/types.ts";

/** The style that was chosen without a selection and waits for the next text. */
export class BlockStyleCapture {
  private style: BlockStyle | undefined;

  setStyle<K extends keyof BlockStyle>(name: K, value: BlockStyle[K]): BlockStyle {
    this.style = { ...this.style, [name]: value };
    return this.style;
  }

  getStyleObj = (): BlockStyle | undefined => this.style;

  clear(): void {
    this.style = undefined;
  }
}
