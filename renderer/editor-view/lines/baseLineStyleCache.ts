import type { CSSProperties } from "react";

/** Lines of equal height and spacing share one style record, so views compare it by identity. */
export const baseLineStyleCache = {
  getCacheBaseStyle(lineHeight: number, topEm = 0, bottomEm = 0): CSSProperties {
    const key = `${lineHeight}-${topEm}-${bottomEm}`;
    let style = baseLineStyleMap.get(key);
    if (!style) {
      const hasMargin = topEm !== 0 || bottomEm !== 0;
      style = {
        lineHeight,
        ...(hasMargin && { marginTop: `${topEm}em`, marginBottom: `${bottomEm}em` }),
      };
      baseLineStyleMap.set(key, style);
    }
    return style;
  },

  mergeStyle(
    a: CSSProperties | undefined,
    b: CSSProperties | undefined,
  ): CSSProperties | undefined {
    return a && b ? { ...a, ...b } : (a ?? b);
  },
};

const baseLineStyleMap = new Map<string, CSSProperties>();
