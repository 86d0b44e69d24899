import { AbortError, asyncUtils, type CancellationToken } from "../model/environment/asyncUtils.ts";
import { envSettings } from "./envSettings.ts";

/** A failure with a text for the user. A plain record, which also passes through workers. */
export interface ManagedError {
  readonly isManaged: true;
  /** The status of the answer, 0 when none came. */
  readonly status: number;
  readonly message: string;
  /** Given by a command of the host. */
  readonly errorCode?: number | undefined;
  readonly isConnectionError?: boolean | undefined;
  readonly notLoggedIn?: boolean | undefined;
  readonly saveConflict?: boolean | undefined;
}

type Body = string | object | null | undefined | false;
type ExtraHeaders = Readonly<Record<string, string>>;

/** What a page around this one may provide. */
interface HostingPage {
  readonly customFetch?: typeof fetch | undefined;
  /** Answers asked for before this program was there, each good for one request. */
  readonly tolvaneStartupRequests?: Record<string, Response | Promise<Response>> | undefined;
}

const defaultHeaders = {
  Accept: "application/json, text/plain, */*",
  "Content-Type": "application/json",
};

export const sessionExpiredMessage =
  "Your session has expired, please refresh page and login again";

/**
 * Requests to the host. Every failure is a `ManagedError`, or an `AbortError` after the operation
 * was cancelled; nothing is tried again.
 */
export const httpClient = {
  async httpGet(
    url: string,
    extraHeaders?: ExtraHeaders,
    operation?: CancellationToken,
  ): Promise<Response> {
    const early = extraHeaders || operation ? undefined : takeStartupRequest(url);
    return early ? settle(early) : send("GET", url, undefined, extraHeaders, operation);
  },

  httpPost: (
    url: string,
    body?: Body,
    extraHeaders?: ExtraHeaders,
    operation?: CancellationToken,
  ): Promise<Response> => send("POST", url, body, extraHeaders, operation),

  httpPut: (url: string, body?: Body): Promise<Response> => send("PUT", url, body),

  httpDelete: (url: string, body?: Body): Promise<Response> => send("DELETE", url, body),

  isManagedError: (error: unknown): error is ManagedError =>
    !!(error as ManagedError | null | undefined)?.isManaged,
};

export function createConnectionError(): ManagedError {
  return {
    isManaged: true,
    status: 0,
    isConnectionError: true,
    message: "Connection error, could not perform this action",
  };
}

export const getPageFetch = (): typeof fetch => (globalThis as HostingPage).customFetch ?? fetch;

/** Where a request to a path goes, and whether the session travels with it. */
export function addressRequest(path: string): {
  readonly address: string;
  readonly credentials: RequestCredentials;
} {
  const service = path.startsWith("/") && envSettings.getOnlineServiceUrl();
  return service
    ? { address: service + path, credentials: "include" }
    : { address: path, credentials: "same-origin" };
}

/** The answer's own word for its status; some servers send none. */
export function describeStatus({ status, statusText }: Response): string {
  return statusText || `The request failed with status ${status}`;
}

async function send(
  method: string,
  url: string,
  body?: Body,
  extraHeaders?: ExtraHeaders,
  operation?: CancellationToken,
): Promise<Response> {
  if (operation?.cancelled) throw new AbortError();
  const { address, credentials } = addressRequest(url);
  return settle(
    getPageFetch()(address, {
      method,
      headers: { ...defaultHeaders, ...extraHeaders },
      credentials,
      ...(body && { body: typeof body === "string" ? body : JSON.stringify(body) }),
      ...(operation && { signal: operation.signal }),
    }),
  );
}

function takeStartupRequest(url: string): Response | Promise<Response> | undefined {
  const { customFetch, tolvaneStartupRequests: requests } = globalThis as HostingPage;
  if (customFetch || !requests || !Object.hasOwn(requests, url)) return undefined;
  const answer = requests[url];
  delete requests[url];
  return answer;
}

async function settle(answer: Response | Promise<Response>): Promise<Response> {
  try {
    const response = await answer;
    if (response.ok) return response;
    throw await readRefusal(response);
  } catch (error) {
    if (httpClient.isManagedError(error) || asyncUtils.isAbortError(error)) throw error;
    throw createConnectionError();
  }
}

async function readRefusal(response: Response): Promise<ManagedError> {
  const { status } = response;
  switch (status) {
    case 401:
    case 403:
      return { isManaged: true, status, message: sessionExpiredMessage };
    case 413:
      return { isManaged: true, status, message: "Your doucment has exceeded content limit" };
    case 422: {
      const { message, errorCode } = await response.json();
      return { isManaged: true, status, message, errorCode };
    }
    default:
      return { isManaged: true, status, message: describeStatus(response) };
  }
}
