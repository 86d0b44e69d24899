import type { ReactElement, ReactNode } from "react";
import { type ComposedSize, ComposedSymbol, type ComposedSymbolProps } from "./ComposedSymbol.tsx";

export interface VerticalComposedSymbolProps extends ComposedSymbolProps {
  readonly zIndex?: number | undefined;
  /** Font-size factor of the pieces, or a function of the measured height. */
  readonly fontSizeEm?: number | ((height: number) => number) | undefined;
  /** The math font size in pixels. */
  readonly fontSize: number;
  /** The delimiter's name, by which the style sheet sizes the pieces. */
  readonly className: string;
  readonly stretchToParent?: boolean | undefined;
}

/** A column of pieces for the delimiters that have no outline: double bars, floors, arrows. */
export class VerticalComposedSymbol extends ComposedSymbol<VerticalComposedSymbolProps> {
  protected override lengthOf({ height }: { height: number }): number {
    return height;
  }

  protected override drawWith(content: ReactNode, size: ComposedSize | undefined): ReactElement {
    const { className, zIndex, fontSizeEm, stretchToParent } = this.props;
    const factor = typeof fontSizeEm === "function" && size ? fontSizeEm(size.length) : fontSizeEm;
    const stretched = stretchToParent && ({ height: "auto", alignSelf: "stretch" } as const);
    const built = size && {
      lineHeight: "1.2",
      ...(typeof factor === "number" && { fontSize: `${factor}em` }),
    };
    return (
      <vcomposed-symbol
        ref={this.setRoot}
        className={`${className} non-safari`}
        style={{ ...this.pieceStyle(), zIndex, ...stretched, ...built }}
      >
        {content}
      </vcomposed-symbol>
    );
  }
}
