import { stat } from "node:fs/promises";
import { log } from "../log.ts";
import type { LocalServiceReply, LocalServiceRequest } from "../types.ts";
import type { LocalDb } from "./localDb.ts";
import { readText } from "./requestBodies.ts";
import { toStoreError } from "./storeError.ts";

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
  readonly matchUrl: string;
  readonly handler: RouteHandler;
  readonly routeParser: RegExp;
}

const readonlyMessage = [
  "Error: Document database (SQLite Database) is in readonly mode. You many need to check your database file permission",
  "or database file is read by other applications (for example is in sync to cloud storage).",
  "Please fix this problem and restart the app",
].join(`\n${" ".repeat(28)}`);

/** Answers each request with one reply; the first route that matches takes it. */
export class LocalRequestRouter {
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

  async messageRequest(request: LocalServiceRequest): Promise<LocalServiceReply> {
    const { requestId } = request;
    try {
      return { requestId, status: "ok", data: await this.handle(request) };
    } catch (thrown) {
      const error = toStoreError(thrown);
      log.error("Request failed: ", request.method, request.url ?? "", error);
      const isReadonly = error.message.includes("SQLITE_READONLY");
      return {
        requestId,
        status: "error",
        data: isReadonly ? readonlyMessage : failureText(error),
      };
    }
  }

  private handle(request: LocalServiceRequest): unknown {
    switch (request.method) {
      case "save-resource":
        return this.saveResource(String(request.body));
      case "save-resource-raw":
        return { link: this.db.insertResourceFromBase64(readText(bodyOf(request)), "image") };
      case "get-resource":
        return this.db.getResourceData(String(request.body));
      case "db-backup":
        return this.db.backup(String(request.body)).then(() => ({}));
      default:
        return this.handleByRoute(request);
    }
  }

  private async saveResource(filePath: string) {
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
      if (match) return route.handler({ params: match.groups ?? {}, body: bodyOf(request) });
    }
    throw new RequestError("Route not found");
  }

  private add(method: Method, matchUrl: string, handler: RouteHandler) {
    const routeParser = new RegExp(`^${matchUrl.replace(/:(\w+)/g, "(?<$1>[^/]+)")}$`);
    this.routes.push({ method, matchUrl, handler, routeParser });
  }
}

/** A failure whose text reaches the page as it stands. */
class RequestError extends Error {}

function failureText(error: Error): string {
  return error instanceof RequestError ? error.message : String(error);
}

function bodyOf({ body, rawBody }: LocalServiceRequest): unknown {
  // A text that was cut inside a character is refused, not mended.
  return rawBody ? new TextDecoder("utf-8", { fatal: true }).decode(rawBody) : body;
}
