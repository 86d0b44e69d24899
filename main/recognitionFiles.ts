import { Readable } from "node:stream";
import type { ReadableStream } from "node:stream/web";
import { RequestError } from "./protocolResponse.ts";
import type { ProtocolResponse } from "./shell/privateScheme.ts";

const passedHeaders = ["content-type", "content-length", "etag"];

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
  // The length is that of the packed bytes when they were sent packed.
  const isPacked = response.headers.has("content-encoding");
  const headers = passedHeaders.flatMap((name) => {
    const value = response.headers.get(name);
    return value === null || (isPacked && name === "content-length") ? [] : [[name, value]];
  });
  return {
    statusCode: response.status,
    headers: Object.fromEntries(headers),
    data: response.body ? Readable.fromWeb(response.body as ReadableStream) : undefined,
  };
}
