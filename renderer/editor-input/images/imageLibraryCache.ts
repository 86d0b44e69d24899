import type { ImageList } from "../../services/uploadService.ts";

/** The user's online images as they were last seen; nothing after an upload elsewhere. */
export const imageLibraryCache: { lastImagesInfo: ImageList | undefined } = {
  lastImagesInfo: undefined,
};
