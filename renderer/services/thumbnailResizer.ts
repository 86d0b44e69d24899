const width = 150;

/** A small picture of an image file, in its proportions. Fails for a file that is no image. */
export async function createThumbnail(file: File): Promise<File> {
  const image = await createImageBitmap(file).catch(() => {
    throw new Error("Not an image!");
  });
  const height = Math.max(1, Math.round((image.height * width) / image.width));
  const canvas = new OffscreenCanvas(width, height);
  // Drawn by the processor: reading back from the graphics card takes longer than drawing.
  const options = { willReadFrequently: true };
  const context = canvas.getContext("2d", options) as OffscreenCanvasRenderingContext2D;
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, width, height);
  image.close();
  const picture = await canvas.convertToBlob({ type: "image/png" });
  return new File([picture], file.name, { type: picture.type });
}
