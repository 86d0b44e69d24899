/*
 * Adapts the composed symbol to grow sideways: the width of a size counts as its length, and the
 * finished pieces go into one element that holds the root ref.
 */
import type { ReactElement, ReactNode } from "react";
import { type ComposedSize, ComposedSymbol, type ComposedSymbolProps } from "./ComposedSymbol.tsx";

export interface HorizontalComposedSymbolProps extends ComposedSymbolProps {
  readonly repeatChar: string;
}

/** The long arrows of families that don't draw them from their glyphs. */
export class HorizontalComposedSymbol extends ComposedSymbol<HorizontalComposedSymbolProps> {
  protected override lengthOf({ width }: { width: number }): number {
    return width;
  }

  /**
   * While size is undefined, the element gets no inline style at all.
   */
  protected override drawWith(content: ReactNode, size: ComposedSize | undefined): ReactElement {
    return (
      <hcomposed-symbol
        ref={this.setRoot}
        style={size && { ...this.pieceStyle(), fontSize: size.fontSize }}
      >
        {content}
      </hcomposed-symbol>
    );
  }
}
