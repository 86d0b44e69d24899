/** What a document that travels to others should hold of a picture, in bytes. */
const mostBytes = 300_000;

/** A smaller picture of the same kind; what is small, or isn't made of pixels, stays as it is. */
export async function shrinkPicture(picture: Blob): Promise<Blob> {
  if (picture.size <= mostBytes || picture.type === "image/svg+xml") return picture;
  const bitmap = await createImageBitmap(picture);
  const type = picture.type === "image/png" ? picture.type : "image/jpeg";
  let smaller = picture;
  // A photograph gets small enough by its compression alone, a picture of the screen doesn't.
  for (let scale = 1; smaller.size > mostBytes && scale > 0.05; scale *= 0.75) {
    const canvas = new OffscreenCanvas(bitmap.width * scale, bitmap.height * scale);
    canvas.getContext("2d")?.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
    smaller = await canvas.convertToBlob({ type, quality: 0.8 });
  }
  return smaller;
}
