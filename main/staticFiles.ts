import { open, realpath } from "node:fs/promises";
import { extname, join, sep } from "node:path";
import { RequestError } from "./protocolResponse.ts";
import type { ProtocolResponse } from "./shell/privateScheme.ts";

const contentTypes: Readonly<Record<string, string>> = {
  ".css": "text/css; charset=utf-8",
  ".gif": "image/gif",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".map": "application/json",
  ".mjs": "text/javascript; charset=utf-8",
  ".otf": "font/otf",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".ttf": "font/ttf",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".webp": "image/webp",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".xml": "application/xml",
  ".zip": "application/zip",
};

/** A file of the folder for an escaped path without its query; whatever lies outside is missing. */
export async function serveFile(folder: string, path: string): Promise<ProtocolResponse> {
  const missing = new RequestError(`There is no file ${path}`);
  const served = await realpath(folder).catch(() => undefined);
  const file =
    served && (await realpath(join(served, decodeURIComponent(path))).catch(() => undefined));
  if (!file?.startsWith(served + sep)) throw missing;
  const handle = await open(file);
  const stats = await handle.stat();
  if (!stats.isFile()) {
    await handle.close();
    throw missing;
  }
  return {
    statusCode: 200,
    headers: {
      "content-type": contentTypes[extname(file).toLowerCase()] ?? "application/octet-stream",
      "content-length": String(stats.size),
      // The fonts alone are 10 MB, and nearly all of them are read before the page shows.
      etag: `"${stats.size}-${stats.mtimeMs}"`,
      // The build puts a hash of the content into these names.
      ...(path.startsWith("assets/") && { "cache-control": "max-age=31536000, immutable" }),
    },
    data: handle.createReadStream(),
  };
}
