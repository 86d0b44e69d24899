// Stretchy symbols made of text: an end piece, a middle piece that repeats as often as the length
// needs, another end piece. Every piece is a character of the family's math-mode face.
import type { CSSProperties, ReactElement, ReactNode } from "react";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { getComputedFontSize } from "../../ui/dom/elementGeometry.ts";
import { haveSameProps, MeasuredDrawing, type MeasuredDrawingProps } from "./MeasuredDrawing.ts";
import "./composedSymbols.css";
import "./elements.ts";

/** How long the repeated pieces are, as `scripts/fonts/glyphSlots.mjs` makes them. */
export const repeatedPieceEm = 20;

export interface ComposedSymbolProps extends MeasuredDrawingProps {
  readonly baseMathModeFontFamily: string;
  readonly startChar?: string | undefined;
  readonly repeatChar?: string | undefined;
  readonly endChar?: string | undefined;
  /** With a centre piece the repeated run stands on both sides of it. */
  readonly middleChar?: string | undefined;
  /** Shown until the symbol has been measured. */
  readonly heightChar?: string | undefined;
}

export interface ComposedSize {
  readonly length: number;
  readonly fontSize: number;
}

export abstract class ComposedSymbol<Props extends ComposedSymbolProps> extends MeasuredDrawing<
  Props,
  HTMLElement
> {
  #size: ComposedSize | undefined;
  #measuredProps: Readonly<Props> | undefined;

  protected abstract lengthOf(size: { width: number; height: number }): number;
  /** `size` is absent before the first measurement. */
  protected abstract drawWith(content: ReactNode, size: ComposedSize | undefined): ReactElement;
  protected override measure(root: HTMLElement): boolean {
    const size = { length: this.lengthOf(this.sizeOf(root)), fontSize: getComputedFontSize(root) };
    const isSame =
      this.#measuredProps !== undefined &&
      haveSameProps(this.#measuredProps, this.props) &&
      this.#size?.length === size.length &&
      this.#size.fontSize === size.fontSize;
    this.#measuredProps = this.props;
    this.#size = size;
    return !isSame;
  }

  protected override draw(): ReactElement {
    const { heightChar, repeatChar, startChar, middleChar, endChar } = this.props;
    const size = this.#size;
    if (!size) return this.drawWith(heightChar ?? repeatChar, undefined);
    const count = Math.floor(size.length / (repeatedPieceEm * size.fontSize)) + 1;
    const run = (
      <middle>
        <fixed>
          {Array.from({ length: repeatChar ? count : 0 }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the pieces are all the same
            <inside key={index}>{repeatChar}</inside>
          ))}
        </fixed>
      </middle>
    );
    const pieces = (
      <>
        {startChar && <start>{startChar}</start>}
        {run}
        {middleChar && <middle-center>{middleChar}</middle-center>}
        {middleChar && run}
        {endChar && <end>{endChar}</end>}
      </>
    );
    return this.drawWith(pieces, size);
  }

  protected pieceStyle(): CSSProperties {
    const { baseMathModeFontFamily } = this.props;
    return {
      fontFamily: mathFontTables.mathFontFamilyFromKey(
        "\\mathnormal",
        baseMathModeFontFamily,
        "use-custom-symbol",
      ),
      fontStyle: "normal",
      fontWeight: "normal",
    };
  }
}
