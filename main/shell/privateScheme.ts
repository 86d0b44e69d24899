import { randomBytes, timingSafeEqual } from "node:crypto";
import http from "node:http";
import type { AddressInfo } from "node:net";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { log } from "../log.ts";

// The private scheme of the window. The host is the browser's http proxy, so these names need no
// port and no resolver, and the page keeps its origin (and its storage) over restarts. Both stand
// under one parent name: else the chart page would count as another site and get no cookie.
const hostNames = {
  fserver: "fserver.tolvane.localhost",
  plotlyserver: "plotlyserver.tolvane.localhost",
} as const;

export const hostPattern = "*.tolvane.localhost";
export const pageOrigin = `http://${hostNames.fserver}`;
const pagePath = "index.html";
export const pageAddress = `${pageOrigin}/${pagePath}`;
const chartOrigin = `http://${hostNames.plotlyserver}`;

export interface SchemeRequest {
  readonly host: keyof typeof hostNames;
  readonly method: string;
  /** Behind the host's slash, as it was sent: escaped and with its query. */
  readonly path: string;
  /** Fails for a body above the limit. */
  readText(): Promise<string>;
}

export interface ProtocolResponse {
  readonly statusCode: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly data?: Readable | Uint8Array | string | undefined;
}

export type AnswerRequest = (request: SchemeRequest) => Promise<ProtocolResponse>;

const largestBody = 256 * 1024 * 1024;
const cookieName = "key";

// Documents come from strangers, so whatever one of them smuggles in finds nothing to run with and
// nowhere to send anything, unless a service was set up.
const createPagePolicy = (services: string) =>
  [
    "default-src 'self'",
    "script-src 'self' 'wasm-unsafe-eval'",
    "style-src 'self' 'unsafe-inline'",
    "worker-src 'self' blob:",
    "img-src 'self' data: blob:",
    "font-src 'self' data: blob:",
    `connect-src 'self' data: blob: ${services}`.trimEnd(),
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
    `frame-src 'self' ${chartOrigin}`,
    "frame-ancestors 'self'",
  ].join("; ");

// A chart needs no more than its page's files; also its pictures must come with it.
const chartPolicy = [
  "default-src 'none'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "font-src 'self'",
  "connect-src 'self'",
  "base-uri 'none'",
  "form-action 'none'",
  `frame-ancestors ${pageOrigin}`,
].join("; ");

/** What the user's settings file turns on in the page, under the keys of the page's query. */
export interface PageSettings {
  /** The only places outside that the page may connect to. */
  readonly services: Readonly<Partial<Record<"collaboration-url" | "evaluation-api-url", URL>>>;
  readonly switches?: readonly "cas-support"[];
}

/**
 * Serves the private scheme to the window alone. Every program of the machine can reach the port,
 * so a request counts only with the secret that the window's cookie store got through the pipe.
 */
export class PrivateScheme {
  /** The browser has found its way here. */
  isAsked = false;
  /** A policy of the machine has the browser come without a proxy, so its requests name their path
   * only. Everything else is asked for all the same. */
  isPassedBy = false;
  private readonly secret = randomBytes(32).toString("hex");
  private readonly server = http.createServer((request, response) => {
    this.serve(request, response).catch((error) => {
      // The page went away while its answer was written, or a served file broke off.
      log.warn("Answer broke off: ", request.method, error);
      response.destroy();
    });
  });
  private readonly answer: AnswerRequest;
  private open: () => void = () => {};
  private readonly opened = new Promise<void>((resolve) => {
    this.open = resolve;
  });
  private readonly policies: Readonly<Record<SchemeRequest["host"], string>>;
  /** The page finds its settings in its query. */
  private readonly startPath: string;

  constructor(answer: AnswerRequest, { services, switches = [] }: PageSettings = { services: {} }) {
    this.answer = answer;
    this.policies = {
      fserver: createPagePolicy(
        Object.values(services)
          .map(({ origin }) => origin)
          .join(" "),
      ),
      plotlyserver: chartPolicy,
    };
    const query = [
      ...Object.entries(services).map(([key, { href }]) => `${key}=${encodeURIComponent(href)}`),
      ...switches.map((key) => `${key}=1`),
    ].join("&");
    this.startPath = `${pagePath}${query ? `?${query}` : ""}`;
    // Tunnels and sockets are never the page's.
    this.server.on("connect", (_request, socket) =>
      socket.end("HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n"),
    );
    this.server.on("upgrade", (_request, socket) => socket.destroy());
  }

  /** Gives the port on which the browser finds its proxy. */
  async listen(): Promise<number> {
    await new Promise<void>((resolve, reject) => {
      this.server.once("error", reject);
      this.server.listen(0, "127.0.0.1", resolve);
    });
    return (this.server.address() as AddressInfo).port;
  }

  /** What the window's cookie store has to hold before `letIn`. */
  get cookies() {
    return Object.values(hostNames).map((host) => ({
      name: cookieName,
      value: this.secret,
      url: `http://${host}/`,
      httpOnly: true,
      sameSite: "Strict",
    }));
  }

  /** Answers the page's first request, which waited for the cookie. */
  letIn() {
    this.open();
  }

  close() {
    this.server.close();
    this.server.closeAllConnections();
  }

  private async serve(request: http.IncomingMessage, response: http.ServerResponse) {
    const address = readAddress(request, this.isPassedBy);
    if (!address) {
      refuse(request, response);
      return;
    }
    if (!this.hasSecret(request)) {
      if (!isPageItself(request, address)) {
        refuse(request, response);
        return;
      }
      this.isAsked = true;
      // The browser asks for the page as soon as it starts, before its cookie can be set, and on a
      // busy machine that question arrives late. The way back to the same address brings the cookie
      // along; nobody else gets further there.
      await this.opened;
      redirect(response, pagePath);
      return;
    }
    if (!isFromOwnPage(request, address)) {
      refuse(request, response);
      return;
    }
    if (address.host === "fserver" && address.path === pagePath && this.startPath !== pagePath) {
      redirect(response, this.startPath);
      return;
    }
    await this.opened;
    const answer = await this.answer({
      host: address.host,
      method: request.method ?? "GET",
      path: address.path,
      readText: () => readText(request),
    });
    const etag = answer.headers?.etag;
    const isCached = etag !== undefined && request.headers["if-none-match"] === etag;
    response.writeHead(isCached ? 304 : answer.statusCode, {
      "content-security-policy": this.policies[address.host],
      "x-content-type-options": "nosniff",
      "referrer-policy": "no-referrer",
      "cache-control": "no-cache",
      ...answer.headers,
    });
    if (isCached) {
      if (answer.data instanceof Readable) answer.data.destroy();
      response.end();
    } else if (answer.data instanceof Readable) await pipeline(answer.data, response);
    else response.end(answer.data);
  }

  private hasSecret(request: http.IncomingMessage): boolean {
    const pairs = (request.headers.cookie ?? "").split("; ");
    const given = pairs.find((pair) => pair.startsWith(`${cookieName}=`));
    const value = Buffer.from(given?.slice(cookieName.length + 1) ?? "");
    const secret = Buffer.from(this.secret);
    return value.length === secret.length && timingSafeEqual(value, secret);
  }
}

interface Address {
  readonly host: SchemeRequest["host"];
  readonly path: string;
}

// A proxied request carries the whole address; one sent straight to the port doesn't. What another
// browser sends there has the port in its host's name.
function readAddress(request: http.IncomingMessage, isPassedBy: boolean): Address | undefined {
  for (const host of ["fserver", "plotlyserver"] as const) {
    const start = isPassedBy ? "/" : `http://${hostNames[host]}/`;
    if (request.url?.startsWith(start) && request.headers.host === hostNames[host]) {
      return { host, path: request.url.slice(start.length) };
    }
  }
  return undefined;
}

function isPageItself(request: http.IncomingMessage, address: Address): boolean {
  return (
    request.method === "GET" &&
    request.headers["sec-fetch-dest"] === "document" &&
    address.host === "fserver" &&
    address.path === pagePath
  );
}

// The cookie also travels with what the chart page's frame asks of the page's host, and a frame
// that shows a stranger's data must not reach the store. Nor must a picture, a style or a file that
// the page loads because a document names it: only what the page's code itself asks of the store or
// as a command says what it sends.
function isFromOwnPage(request: http.IncomingMessage, { host, path }: Address): boolean {
  if (host === "fserver" && path.startsWith("api") && !request.headers["content-type"])
    return false;
  const { origin, "sec-fetch-site": site, "sec-fetch-dest": destination } = request.headers;
  if (origin !== undefined && origin !== `http://${hostNames[host]}`) return false;
  if (site === "same-origin") return true;
  if (host === "plotlyserver") return site === "same-site" && destination === "iframe";
  return site === "none" && destination === "document";
}

function redirect(response: http.ServerResponse, path: string) {
  response.writeHead(307, { location: `${pageOrigin}/${path}`, "cache-control": "no-store" }).end();
}

function refuse(request: http.IncomingMessage, response: http.ServerResponse) {
  log.verbose("Refused a request from outside the window: ", request.method);
  request.resume();
  response.writeHead(403).end();
}

// The rest of an oversized body is read and dropped, or the page would see a broken connection
// in place of the message.
async function readText(request: http.IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= largestBody) chunks.push(chunk);
    else chunks.length = 0;
  }
  if (size > largestBody) throw new Error("The request is too large.");
  return Buffer.concat(chunks).toString();
}
