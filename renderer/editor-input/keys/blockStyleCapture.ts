import type { BlockStyle, CursorRoute } from "../../model/records/types.ts";
import { depthOf, isInScript } from "./caretSteps.ts";

/** What a name goes on with, by the font that was chosen for it: "RP" but "Lu", and in upright letters
 * also words and units, "for all", "m/s", "Ca(OH)_2". */
const partsByFont: Readonly<Record<string, RegExp>> = {
  "\\mathbb": /^\p{Lu}/u,
  "\\mathcal": /^\p{Lu}/u,
  "\\mathscr": /^\p{Lu}/u,
  "\\mathrm": /^(?:[\p{L}\p{N}\s/·⋅×*.°∘%'()-]|\\(?:power|index))/u,
  "\\unit": /^[\p{L}\p{N}\s\\/·⋅×*^.()°∘%'{}]/u,
};
const partOfName = /^[\p{L}\p{N}]/u;
const isScript = /^\\(?:power|index)$/;

/** The style that waits at the caret for the next text: chosen without a selection, or left there by an
 * edit, as `typedFormat` has it. */
export class BlockStyleCapture {
  private style: BlockStyle | undefined;
  /** The name that the font was chosen for, with the depth of its first letter. */
  private name: { readonly parts: RegExp; readonly depth?: number } | undefined;
  private typedTo: CursorRoute | undefined;
  /** By caret: the next letter may come before the page stands, and undo leads back. */
  private readonly waiting = new WeakMap<CursorRoute, BlockStyle>();

  setStyle<K extends keyof BlockStyle>(name: K, value: BlockStyle[K]): BlockStyle {
    this.style = { ...this.style, [name]: value };
    this.name = undefined;
    return this.style;
  }

  /** The font that was just chosen holds for a name or a unit only. */
  beginName(font: string): void {
    this.name = { parts: partsByFont[font] ?? partOfName };
  }

  /** Whether the chosen font holds for what is typed there. It ends behind its name. */
  holdsFor(typed: string, caret: CursorRoute | undefined): boolean {
    if (!this.name || !caret) return true;
    const depth = depthOf(caret);
    const { parts, depth: first } = this.name;
    if (first === undefined) {
      // An accent or a brace takes the name in.
      if (!/^[\\{]/.test(typed)) this.name = { parts, depth };
      return true;
    }
    // Scripts stand beside the name. It goes on behind numbers: "m^{-1}s", but "e^{-x}y".
    const isBeside = depth > first && isInScript(caret);
    const goesOn = isBeside ? !/^\p{L}/u.test(typed) : depth >= first && parts.test(typed);
    if (!goesOn) this.clear();
    return !isBeside && !isScript.test(typed);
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
    if (!mathType) this.name = undefined;
  }
}
