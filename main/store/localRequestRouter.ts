/*
 * Turns a request into a call on the store and its failure into an error for the user. A few
 * methods are handled by name; the others go through the routes that were registered with `get`,
 * `put`, `post` and `delete`, compared by method and path. A failure that points to a lost
 * database file makes the store open it anew, and the request runs once more.
 */
import { stat } from "node:fs/promises";
import { log } from "../log.ts";
import { RequestError } from "../protocolResponse.ts";
import type { LocalServiceRequest } from "../types.ts";
import type { LocalDb } from "./localDb.ts";
import { readText } from "./requestBodies.ts";
import { toRequestError, toStoreError } from "./storeError.ts";

type Method = "get" | "put" | "post" | "delete";

type RouteHandler = (context: RouteContext) => unknown;

interface RouteContext {
  /** The values of the pattern's ":name" segments. */
  readonly params: Readonly<Record<string, string>>;
  /** Text, or a record that the host made itself. */
  readonly body: unknown;
}

interface Route {
  readonly method: Method;
  readonly handler: RouteHandler;
  readonly routeParser: RegExp;
}

/** After these a new connection may do what the old one never will again. */
const lostFile = /SQLITE_(READONLY|CANTOPEN|IOERR)/;

/** Answers each request or throws a text for the user; the first route that matches takes it. */
export class LocalRequestRouter {
  /**
   * In the order of registration: a fixed path has to be added before a pattern that would match
   * it too.
   */
  private readonly routes: Route[] = [];
  private readonly db: LocalDb;

  constructor(db: LocalDb) {
    this.db = db;
  }

  get(pattern: string, handler: RouteHandler) {
    this.add("get", pattern, handler);
  }

  put(pattern: string, handler: RouteHandler) {
    this.add("put", pattern, handler);
  }

  post(pattern: string, handler: RouteHandler) {
    this.add("post", pattern, handler);
  }

  delete(pattern: string, handler: RouteHandler) {
    this.add("delete", pattern, handler);
  }

  async messageRequest(request: LocalServiceRequest): Promise<unknown> {
    try {
      // Without the `await`, a promise that fails later would slip past this `catch`.
      return await this.handleAgain(request);
    } catch (thrown) {
      const error = toStoreError(thrown);
      log.error("Request failed: ", request.method, request.url ?? "", error);
      throw toRequestError(error);
    }
  }

  private async handleAgain(request: LocalServiceRequest): Promise<unknown> {
    try {
      return await this.handle(request);
    } catch (thrown) {
      // Other errors are passed on at once, since a new connection wouldn't change them.
      if (!lostFile.test(toStoreError(thrown).message)) throw thrown;
      this.db.reopen();
      // There is no third attempt: a second failure goes to `messageRequest`, as does one of
      // `reopen`.
      return this.handle(request);
    }
  }

  private handle(request: LocalServiceRequest): unknown {
    switch (request.method) {
      case "save-resource":
        return this.saveResource(String(request.body));
      case "save-resource-raw":
        return { link: this.db.insertResourceFromBase64(readText(request.body), "image") };
      case "get-resource":
        return this.db.getResourceData(String(request.body));
      case "db-backup":
        return this.db.backup(String(request.body)).then(() => ({}));
      default:
        return this.handleByRoute(request);
    }
  }

  private async saveResource(filePath: string) {
    // A path that can't be looked up counts as no file, so it gets the same answer as a folder.
    const isFile = await stat(filePath).then(
      (file) => file.isFile(),
      () => false,
    );
    if (!isFile) throw new RequestError("File Location is not valid");
    return { link: await this.db.insertResource(filePath, "image") };
  }

  private handleByRoute(request: LocalServiceRequest): unknown {
    const path = (request.url ?? "").replace(/\?.*$/s, "");
    log.verbose("Request: #", request.method, path);
    for (const route of this.routes) {
      const match = route.method === request.method.toLowerCase() && route.routeParser.exec(path);
      if (match) return route.handler({ params: match.groups ?? {}, body: request.body });
    }
    throw new RequestError("Route not found");
  }

  private add(method: Method, matchUrl: string, handler: RouteHandler) {
    // "/api/documents/:id/content" becomes "^/api/documents/(?<id>[^/]+)/content$". A value is at
    // least one character long and holds no slash, and the handler finds it as `params.id`.
    const routeParser = new RegExp(`^${matchUrl.replace(/:(\w+)/g, "(?<$1>[^/]+)")}$`);
    this.routes.push({ method, handler, routeParser });
  }
}
