import { Readable } from "node:stream";
import type { ReadableStream } from "node:stream/web";
import { RequestError } from "./protocolResponse.ts";
import type { ProtocolResponse } from "./shell/privateScheme.ts";

/**
 * A file of the program that reads equations, from the folder that the settings name. The page itself
 * reaches no other address, and through this it reaches nothing outside that folder.
 */
export async function fetchRecognitionFile(
  folder: string | undefined,
  path: string,
): Promise<ProtocolResponse> {
  if (!folder) throw new RequestError("No address is set for recognition files.");
  const base = new URL(folder.endsWith("/") ? folder : `${folder}/`);
  const address = new URL(path, base);
  if (!address.href.startsWith(base.href)) {
    throw new RequestError("This is no recognition file.");
  }
  const response = await fetch(address).catch(() => {
    throw new RequestError("The server of the recognition files could not be reached.");
  });
  const type = response.headers.get("content-type") ?? "";
  if (type.includes("text/html"))
    throw new RequestError("The server has no such recognition file.");
  const length = response.headers.get("content-length");
  const etag = response.headers.get("etag");
  return {
    statusCode: response.status,
    headers: {
      // Never as a script: those of the page's own address may run, and nobody has checked this one.
      "content-type": type.startsWith("application/wasm") ? type : "application/octet-stream",
      // What was sent packed is longer by now.
      ...(length && !response.headers.has("content-encoding") && { "content-length": length }),
      ...(etag && { etag }),
    },
    data: response.body ? Readable.fromWeb(response.body as ReadableStream) : undefined,
  };
}
