/*
 * Builds a ZIP from a TeX document, its images and a short README. Images are downloaded a few at
 * a time, checked or converted to PNG, and written only once all of them are there. The token is
 * consulted between the steps, so a cancelled export stops early, and a single failing image
 * rejects the whole archive.
 */
import { asyncUtils, type CancellationToken } from "../model/environment/asyncUtils.ts";
import { imageUrlResolver } from "../services/imageUrlResolver.ts";
import type { TikzArchiveAsset } from "../tikz/types.ts";
import { buildTexFileName } from "./tikzDocument.ts";

const atOnce = 4;

const readme = `Extract this ZIP, then compile the .tex file with pdfLaTeX. Keep the images folder beside it.
The standalone class and packages listed in the .tex preamble must be installed. Omitted plots are not included.
`;

/** A TikZ document with the images that it refers to. Fails as a whole when one can't be had. */
export async function createTikzArchive(
  document: string,
  assets: readonly TikzArchiveAsset[],
  title: string,
  token: CancellationToken,
): Promise<Blob> {
  const { BlobReader, BlobWriter, TextReader, ZipWriter } = await token.wait(
    import("@zip.js/zip.js"),
  );
  const zip = new ZipWriter(new BlobWriter("application/zip"), { useWebWorkers: false });
  await token.wait(zip.add(buildTexFileName(title, true), new TextReader(document)));
  // A picture that is used several times is fetched once.
  const pending = new Map<string | undefined, Promise<Blob>>();
  const images = await asyncUtils.mapWithConcurrency(
    assets,
    ({ filename, url }) => {
      token.check();
      // The map holds promises, not finished blobs: a second asset with the same URL joins a
      // download that is still running.
      const image = pending.get(url) ?? fetchImage(url, filename, token);
      pending.set(url, image);
      return token.wait(image);
    },
    { concurrency: atOnce },
  );
  // Entries are added one after another in the order of the assets, whichever download ended
  // first. The index ties each image to its asset's file name.
  for (const [index, image] of images.entries()) {
    await token.wait(zip.add(assets[index]?.filename ?? "", new BlobReader(image)));
  }
  token.check();
  await token.wait(zip.add("README.txt", new TextReader(readme)));
  return token.wait(zip.close());
}

async function fetchImage(
  url: string | undefined,
  filename: string,
  token: CancellationToken,
): Promise<Blob> {
  const address = imageUrlResolver.getComponentUrlToRawUrl(url);
  if (!address) throw new Error("An image has no source file.");
  // Here `document` is the page's own, whose base resolves relative addresses; in
  // createTikzArchive a parameter of that name hides it. A network error and an abort both become
  // undefined.
  const answer = await fetch(new URL(address, document.baseURI), { signal: token.signal }).catch(
    () => undefined,
  );
  // Checked before the answer, or else a cancelled download would be reported as a failed one.
  token.check();
  if (!answer?.ok) throw new Error("Unable to download image.");
  const image = await answer.blob();
  if (!filename.endsWith(".pdf")) return convertToPng(image);
  // The first five bytes decide, not the type that the blob declares.
  const start = await image.slice(0, 5).text();
  if (start !== "%PDF-") throw new Error("Image is not a PDF file.");
  return image;
}

/** LaTeX knows few kinds of pictures; this one it does. */
async function convertToPng(image: Blob): Promise<Blob> {
  const url = URL.createObjectURL(image);
  const picture = new Image();
  try {
    picture.src = url;
    // Decoding comes before the shortcut for PNG, so a damaged PNG is refused as well.
    await picture.decode().catch(() => {
      throw new Error("Image format could not be converted to PNG.");
    });
    if (image.type === "image/png") return image;
    const canvas = document.createElement("canvas");
    canvas.width = picture.naturalWidth;
    canvas.height = picture.naturalHeight;
    const context = canvas.getContext("2d");
    // A picture without a size of its own can report 0, and an empty canvas has nothing to export.
    if (!context || !canvas.width || !canvas.height) {
      throw new Error("Image could not be rendered.");
    }
    context.drawImage(picture, 0, 0);
    const converted = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
    if (!converted) throw new Error("Image could not be converted to PNG.");
    return converted;
  } finally {
    // Runs after success and failure alike; until it is revoked, the URL keeps the blob in memory.
    picture.src = "";
    URL.revokeObjectURL(url);
  }
}
