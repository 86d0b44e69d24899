import type { SelectBoxItem } from "../ui/controls/SelectBox.tsx";

const smallest = 7;
const largest = 129;

/** The sizes in pixels that the document's fonts can have. */
export const fontSizePixelOptions: readonly SelectBoxItem<number>[] = Array.from(
  { length: largest - smallest + 1 },
  (_, index) => ({ key: smallest + index, value: `${smallest + index} px` }),
);
