export interface ImageType {
  readonly extension: string;
  readonly type: string;
}

/** How much of a file `detectTypeForImage` looks at: SVG may begin with long comments. */
export const imageStartLength = 10_000;

// The first bytes in hexadecimal.
const signatures: readonly (ImageType & { readonly start: RegExp })[] = [
  { extension: "png", type: "image/png", start: /^89504e470d0a1a0a/ },
  { extension: "jpg", type: "image/jpeg", start: /^ffd8ff/ },
  { extension: "gif", type: "image/gif", start: /^474946383[79]61/ },
  { extension: "webp", type: "image/webp", start: /^52494646.{8}57454250/ },
  { extension: "avif", type: "image/avif", start: /^.{8}6674797061766966/ },
  { extension: "bmp", type: "image/bmp", start: /^424d.{8}00000000/ },
  { extension: "ico", type: "image/x-icon", start: /^00000100/ },
  { extension: "tif", type: "image/tiff", start: /^(49492a00|4d4d002a)/ },
];

// Behind an XML declaration, comments and a document type with its entities.
const svgStart =
  /^\s*((<\?xml[^>]*>|<!--.*?-->|<!DOCTYPE\s+svg[^>[]*(\[[^\]]*\]\s*)?>)\s*)*<svg[\s>]/is;

/** Told by the bytes alone: names and declared types come from strangers. */
export function detectTypeForImage(data: Uint8Array): ImageType | undefined {
  const start = data.subarray(0, imageStartLength);
  const hexStart = Array.from(start.subarray(0, 20), toHex).join("");
  const found = signatures.find((signature) => signature.start.test(hexStart));
  if (found) return { extension: found.extension, type: found.type };
  const isSvg = svgStart.test(new TextDecoder().decode(start));
  return isSvg ? { extension: "svg", type: "image/svg+xml" } : undefined;
}

const toHex = (byte: number) => byte.toString(16).padStart(2, "0");
