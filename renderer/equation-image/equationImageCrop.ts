/*
 * Turns a slanted and turned part of an image into a straight PNG that is small enough for
 * recognition. The edits are first brought inside the image, then drawCrop maps the parallelogram
 * onto a canvas, again and again with a smaller limit until the file fits.
 */
import { cropGeometry, isCropEdited, normalizeCropEdits } from "./cropGeometry.ts";
import { largestRecognizable } from "./EquationRecognitionClient.ts";
import type { CropEdits } from "./types.ts";

const largestSource = 16_000_000;
const longestSide = 4096;

/** The cropped part as an upright image of its own, white where it reaches beyond the old one. */
export async function equationImageCrop(image: Blob, edits: CropEdits): Promise<Blob> {
  if (!isCropEdited(edits)) return image;
  const bitmap = await createImageBitmap(image);
  try {
    if (bitmap.width * bitmap.height > largestSource) {
      throw new Error("Use an image smaller than 16 megapixels for cropping.");
    }
    const crop = normalizeCropEdits(edits, bitmap);
    let side = Math.min(longestSide, Math.max(bitmap.width, bitmap.height));
    let result = await drawCrop(bitmap, crop, side);
    // A noisy photo grows when it becomes a PNG.
    while (result.size > largestRecognizable) {
      // Shrinking both sides to 0.7 leaves about half the pixels.
      side *= 0.7;
      result = await drawCrop(bitmap, crop, side);
    }
    return result;
  } finally {
    bitmap.close();
  }
}

async function drawCrop(bitmap: ImageBitmap, edits: CropEdits, largestSide: number): Promise<Blob> {
  const { corners, u, v } = cropGeometry(edits, bitmap);
  const width = edits.crop.width * bitmap.width;
  const height = edits.crop.height * bitmap.height;
  const scale = Math.min(1, largestSide / Math.max(width, height));
  const canvas = document.createElement("canvas");
  // A very thin crop could round to 0, and a canvas without pixels gives no blob.
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  const context = canvas.getContext("2d");
  if (context) {
    // Filled before the transform is set, which would otherwise move this rectangle too.
    context.fillStyle = "#ffffff";
    context.fillRect(0, 0, canvas.width, canvas.height);
    // The parallelogram's corners go to the canvas's.
    const area = u.x * v.y - u.y * v.x;
    // The inverse of u and v, stretched to the canvas. For u = (0, 40), v = (-20, 0) and a canvas
    // of 40 by 20, the area is 800 and a, b, c, d are 0, -1, 1, 0, so the top left corner (50, 0)
    // lands on (0, 0).
    const a = (canvas.width * v.y) / area;
    const b = (-canvas.height * u.y) / area;
    const c = (-canvas.width * v.x) / area;
    const d = (canvas.height * u.x) / area;
    const [{ x, y }] = corners;
    context.setTransform(a, b, c, d, -a * x - c * y, -b * x - d * y);
    context.drawImage(bitmap, 0, 0);
  }
  const result = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, "image/png"));
  if (!result || !context) throw new Error("Could not crop this image.");
  return result;
}
