import type { ProtocolResponse } from "./shell/privateScheme.ts";

/** The browser would keep a copy of every document in its cache. */
const json = { "content-type": "application/json", "cache-control": "no-store" };

export function createOkCbResult(value: unknown): ProtocolResponse {
  return { statusCode: 200, headers: json, data: JSON.stringify(value) ?? "null" };
}

export function createUnprocessEntityCbResult(
  message: string,
  errorCode?: number,
): ProtocolResponse {
  return { statusCode: 422, headers: json, data: JSON.stringify({ message, errorCode }) };
}

export const diskFullMessage = "The disk is full. Please make some space on it and try again";

/** A failure with a text for the user; the page gets it with status 422. */
export class RequestError extends Error {
  readonly errorCode: number | undefined;

  constructor(message: string, errorCode?: number) {
    super(message);
    this.errorCode = errorCode;
  }
}
