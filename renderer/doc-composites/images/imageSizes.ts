/*
 * Computes block sizes from a requested size, the leading side and the picture's natural size. All
 * functions are pure and return a block or size without changing their input. The natural sides
 * must not be zero, as they are divided by.
 */
import { rounding } from "../../model/geometry/rounding.ts";
import type { ImageBlock, ImageSize, ScaleOption } from "./imageRecords.ts";

const { round2 } = rounding;

/** The size of an image, with its picture's proportions where they hold. */
export const imageSizes = {
  /** The size as the option allows it: the side that doesn't lead follows. */
  fit(size: ImageSize, option: ScaleOption, natural: ImageSize): ImageSize {
    const { height, width } = size;
    // Height 50 of a 400 by 100 picture gives width 200.
    if (option === "height") {
      return { width: round2((height * natural.width) / natural.height), height };
    }
    if (option === "width") {
      return { width, height: round2((width * natural.height) / natural.width) };
    }
    return size;
  },

  /** The same block when nothing changes. */
  fitBlock(
    block: ImageBlock,
    size: ImageSize,
    option: ScaleOption,
    natural: ImageSize,
  ): ImageBlock {
    const imageSize = imageSizes.fit(size, option, natural);
    const { imageSize: old, scaleOption } = block;
    // A block without a size or option is never the same, so both get written.
    const isSame =
      option === scaleOption &&
      old &&
      round2(old.width) === round2(imageSize.width) &&
      round2(old.height) === round2(imageSize.height);
    return isSame ? block : { ...block, scaleOption: option, imageSize };
  },

  withWidth(block: ImageBlock, width: number, shown: ImageSize, natural: ImageSize): ImageBlock {
    // Not rounded here. fitBlock rounds both sides before comparing, so the extra digits cause no
    // later rewrite.
    const height =
      getOption(block) === "both" ? shown.height : (width * natural.height) / natural.width;
    return { ...block, imageSize: { width, height } };
  },

  withHeight(block: ImageBlock, height: number, shown: ImageSize, natural: ImageSize): ImageBlock {
    const width =
      getOption(block) === "both" ? shown.width : (height * natural.width) / natural.height;
    return { ...block, imageSize: { width, height } };
  },

  getOption,
};

function getOption({ scaleOption = "width" }: ImageBlock): ScaleOption {
  // A missing option leads by width; an unknown one counts as "both".
  return scaleOption === "width" || scaleOption === "height" ? scaleOption : "both";
}
