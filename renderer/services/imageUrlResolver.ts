import { appEnvironment } from "../model/environment/appEnvironment.ts";

const scheme = "tv://";
const contents = "contents/";
/** Folders of the image host have at least seven characters. */
const shortestFolderEnd = scheme.length + 7;

interface ImageInfo {
  /** The stored name of an image of the host, or the whole address of any other. */
  readonly key: string;
  readonly imageFolder?: string | undefined;
  readonly imageDisplayName: string;
  readonly type: "internal" | "external";
}

/**
 * What documents refer to an image by, and where it is loaded from. Only images of the online host
 * have a reference that is no address: "tv://", their folder, "/contents/" and their name.
 */
export const imageUrlResolver = {
  getComponentUrl: (fileName: string, folder: string): string =>
    `${scheme}${folder}/${contents}${fileName}`,

  /** Without the online host its images have no address. */
  getComponentUrlToRawUrl(reference = ""): string | undefined {
    if (!reference.startsWith(scheme)) return reference || undefined;
    return getHostAddress(reference.slice(scheme.length));
  },

  getThumbnailUrl: (fileName: string, folder: string): string | undefined =>
    getHostAddress(`${folder}/thumbnails/${fileName}`),

  /** Behind the random prefix that keeps stored names apart. */
  getImageDisplayName: (fileName: string): string => fileName.slice(fileName.indexOf("-") + 1),

  parseUrlToImageInfo(reference = ""): ImageInfo {
    if (!reference.startsWith(scheme)) {
      return { key: reference, imageDisplayName: reference, type: "external" };
    }
    const folderEnd = reference.indexOf("/", shortestFolderEnd);
    const key = reference.slice(folderEnd + 1 + contents.length);
    return {
      key,
      imageFolder: reference.slice(scheme.length, folderEnd),
      imageDisplayName: imageUrlResolver.getImageDisplayName(key),
      type: "internal",
    };
  },
};

function getHostAddress(path: string): string | undefined {
  const host = appEnvironment.getUserImageUrl();
  return host && `${host}/${path}`;
}
