type Style = Readonly<Record<string, unknown>>;

/** A dialog shows a style merged with its defaults. Only what the user changed there becomes the
 * thing's own; the rest goes on following the defaults. */
export const baseStyleChangeExtractor = {
  extractBaseChanged(edited: Style, { base, merged }: { base: Style; merged: Style }): Style {
    const keys = new Set([...Object.keys(edited), ...Object.keys(merged)]);
    const changed = [...keys].filter((key) => edited[key] !== merged[key]);
    if (changed.length === 0) return base;
    return { ...base, ...Object.fromEntries(changed.map((key) => [key, edited[key]])) };
  },
};
