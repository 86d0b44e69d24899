/*
 * Gathers the picture addresses of a copied document, fetches them with at most five requests at a
 * time and hands back the blobs with their paths for the zip. Elements are grouped by absolute
 * address first, so a shared picture is fetched once. The copy is changed in place while the
 * fetches end, so it may be written out only after the promise has settled.
 */
import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import type { PackedFile } from "../writeZip.ts";

const folder = "images";
const atOnce = 5;
const endings: Readonly<Record<string, string>> = {
  "image/png": "png",
  "image/jpeg": "jpg",
  "image/gif": "gif",
  "image/bmp": "bmp",
  "image/tiff": "tiff",
  "image/webp": "webp",
  // Browsers know this one by the name of its file alone.
  "image/svg+xml": "svg",
};

interface PackedImages {
  readonly files: readonly PackedFile[];
  readonly hasFailed: boolean;
}

/** Loads the pictures of the copied document and points it to their files; each is packed once. */
export async function packImages(copy: HTMLElement): Promise<PackedImages> {
  const users = new Map<string, (path: string) => void>();
  for (const element of copy.querySelectorAll("img, image")) {
    const name = ["src", "href", "xlink:href"].find((one) => element.hasAttribute(one));
    const source = name && element.getAttribute(name);
    if (!source || source.startsWith("data:image")) continue;
    const address = new URL(source, document.baseURI).href;
    const setOthers = users.get(address);
    // Each further element with the same address wraps the setter before it, so one call reaches
    // them all.
    users.set(address, (path) => {
      setOthers?.(path);
      element.setAttribute(name, path);
    });
  }
  const files = await asyncUtils.mapWithConcurrency(
    [...users],
    async ([address, setPath], index) => {
      const response = await fetch(address).catch(() => undefined);
      const data = response?.ok ? await response.blob() : undefined;
      const ending = endings[data?.type.split(";")[0] ?? ""];
      // Numbers follow the order of the addresses: the second one, a PNG, becomes images/2.png. An
      // unlisted type gives a name without ending.
      const path = `${folder}/${index + 1}${ending ? `.${ending}` : ""}`;
      setPath(path);
      return data && { path, data };
    },
    { concurrency: atOnce },
  );
  const packed = files.filter((file) => file !== undefined);
  return { files: packed, hasFailed: packed.length < files.length };
}
