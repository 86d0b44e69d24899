import type { SelectBoxItem } from "../ui/controls/SelectBox.tsx";

export const smallestFontSize = 7;
export const largestFontSize = 129;

/** The sizes in pixels that the document's fonts can have. */
export const fontSizePixelOptions: readonly SelectBoxItem<number>[] = Array.from(
  { length: largestFontSize - smallestFontSize + 1 },
  (_, index) => ({ key: smallestFontSize + index, value: `${smallestFontSize + index} px` }),
);
