// The part of opentype.js that the font build uses; the package brings no types.
declare module "opentype.js" {
  // Which coordinates a command has depends on its type: M and L have only x and y, Q adds x1 and
  // y1, C adds x2 and y2 as well, and Z has none. commandPoints in outlines.mjs therefore drops
  // the undefined pairs.
  export interface PathCommand {
    type: "M" | "L" | "C" | "Q" | "Z";
    x?: number;
    y?: number;
    x1?: number;
    y1?: number;
    x2?: number;
    y2?: number;
  }

  export class Path {
    /**
     * Must stay assignable: transformed in outlines.mjs fills a new path by setting the mapped
     * list instead of drawing it again.
     */
    commands: PathCommand[];
    moveTo(x: number, y: number): void;
    lineTo(x: number, y: number): void;
    quadTo(x1: number, y1: number, x: number, y: number): void;
    curveTo(x1: number, y1: number, x2: number, y2: number, x: number, y: number): void;
    close(): void;
    getBoundingBox(): { x1: number; y1: number; x2: number; y2: number };
  }

  export class Glyph {
    constructor(options: { name: string; unicode: number; advanceWidth: number; path: Path });
    name: string | null;
    path: Path;
    advanceWidth: number;
  }

  export class Font {
    constructor(options: Record<string, unknown>);
    unitsPerEm: number;
    ascender: number;
    descender: number;
    glyphs: { get(index: number): Glyph; length: number };
    names: Record<string, Record<string, Record<string, string>> | undefined>;
    tables: {
      /**
       * Glyph indices by character code. Object.keys gives the codes as strings, so sansFaces
       * turns them into numbers first.
       */
      cmap: { glyphIndexMap: Record<number, number> };
      gsub?: { scripts: { tag: string }[] };
    };
    substitution: {
      getFeature(feature: string, script: string): { sub: number; by: number | number[] }[] | null;
    };
    charToGlyphIndex(char: string): number;
    toArrayBuffer(): ArrayBuffer;
  }

  const opentype: {
    Font: typeof Font;
    Glyph: typeof Glyph;
    Path: typeof Path;
    parse(data: ArrayBuffer): Font;
  };
  export default opentype;
}
