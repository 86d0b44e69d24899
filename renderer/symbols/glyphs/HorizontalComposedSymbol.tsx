import type { ReactElement, ReactNode } from "react";
import { type ComposedSize, ComposedSymbol, type ComposedSymbolProps } from "./ComposedSymbol.tsx";

export interface HorizontalComposedSymbolProps extends ComposedSymbolProps {
  readonly repeatChar: string;
  /** In pixels; the element's own when absent. */
  readonly fontSize?: number | undefined;
  readonly topEm?: number | undefined;
}

/** Over-lines, and the long arrows of families that don't draw them from their glyphs. */
export class HorizontalComposedSymbol extends ComposedSymbol<HorizontalComposedSymbolProps> {
  protected override lengthOf({ width }: { width: number }): number {
    return width;
  }

  protected override drawWith(content: ReactNode, size: ComposedSize | undefined): ReactElement {
    const { fontSize, topEm, middleChar } = this.props;
    const top = topEm !== undefined && !middleChar ? `${topEm}em` : undefined;
    return (
      <hcomposed-symbol
        ref={this.setRoot}
        style={size && { ...this.pieceStyle(), fontSize: fontSize ?? size.fontSize, top }}
      >
        {content}
      </hcomposed-symbol>
    );
  }
}
