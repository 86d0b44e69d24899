/*
 * Sends an image and a small picture of it to the host for online images and reports their joint
 * progress. The small picture is made first, since its size counts towards the total; one request
 * then brings the shared name, the folder and the form fields of each upload. A second token,
 * linked to the caller's, ends both uploads without cancelling the caller's own operation.
 */
import { AbortError, CancellationToken } from "../model/environment/asyncUtils.ts";
import { createThumbnail } from "./thumbnailResizer.ts";
import { type LibraryImage, uploadService } from "./uploadService.ts";

export interface UploadedImage extends LibraryImage {
  readonly folderName: string;
}

/**
 * Must stay without a hyphen: the display name of a stored image is what follows the first one.
 */
const letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
const prefixLength = 10;

/** Puts an image into the user's library on the online host, with a small picture of it. */
export const imageUploader = {
  async uploadImage(
    file: File,
    onProgress: (fraction: number) => void,
    operation = new CancellationToken(),
  ): Promise<UploadedImage> {
    // When one of the two uploads fails, the other one is ended too.
    const uploads = new CancellationToken();
    const unlink = operation.onCancel(() => uploads.cancel());
    try {
      const thumbnail = await operation.wait(createThumbnail(file));
      const info = await uploadService.requestUploadInfo(createName(file.name), uploads);
      operation.check();
      const { folderName, imagePolicy, newFileName: key, thumbnailPolicy } = info;
      const total = file.size + thumbnail.size;
      const sent = { image: 0, thumbnail: 0 };
      const report = (part: keyof typeof sent, size: number) => (fraction: number) => {
        sent[part] = fraction * size;
        // With an image of 900 bytes and a thumbnail of 100, half the image and the whole
        // thumbnail give (450 + 100) / 1000 = 0.55.
        if (!uploads.cancelled) onProgress((sent.image + sent.thumbnail) / total);
      };
      const { uploadFile } = uploadService;
      await Promise.all([
        uploadFile(thumbnail, key, thumbnailPolicy, report("thumbnail", thumbnail.size), uploads),
        uploadFile(file, key, imagePolicy, report("image", file.size), uploads),
      ]);
      operation.check();
      return { key, size: file.size, lastModified: Date.now(), folderName };
    } catch (error) {
      uploads.cancel();
      // A cancelled caller gets an AbortError whatever failed underneath; otherwise the first
      // failure is passed on.
      throw operation.cancelled ? new AbortError() : error;
    } finally {
      unlink();
    }
  },
};

function createName(fileName: string): string {
  const random = crypto.getRandomValues(new Uint8Array(prefixLength));
  return `${Array.from(random, (value) => letters[value % letters.length]).join("")}-${fileName}`;
}
