/*
 * Routes each request of the page by its host and path, and turns whatever is thrown on the way
 * into a response. The checks run in a fixed order and the first match wins: the chart editor's
 * host, dictionaries, host commands, stored images, recognition files, the store's routes, and
 * last the files on disk. Images, forwarded routes and the host commands share one way to the
 * store, and the commands also share a set of chosen paths with the dictionary store.
 */
import { join } from "node:path";
import { detectTypeForImage } from "../renderer/model/records/imageType.ts";
import { appConfig } from "./appConfig.ts";
import { createHostCommands, type HostCommand } from "./hostCommands.ts";
import { HunspellDicStore } from "./hunspellDicStore.ts";
import { log } from "./log.ts";
import {
  createOkCbResult,
  createUnprocessEntityCbResult,
  diskFullMessage,
  RequestError,
} from "./protocolResponse.ts";
import { fetchRecognitionFile } from "./recognitionFiles.ts";
import type { ProtocolResponse, SchemeRequest } from "./shell/privateScheme.ts";
import type { Shell } from "./shell/types.ts";
import { serveFile } from "./staticFiles.ts";
import type { StoreService } from "./store/localService.ts";
import type { LocalServiceRequest } from "./types.ts";

export interface SchemeRequestHandlerOptions {
  readonly shell: Shell;
  readonly store: StoreService;
  /** Closes everything and starts the application anew. */
  relaunch(): void;
}

// What a stored image may do when somebody opens it by itself: an SVG is a document, and it may
// come from a stranger.
const imageHeaders = {
  "content-security-policy": "default-src 'none'; style-src 'unsafe-inline'; sandbox",
  // An id never gets other bytes.
  "cache-control": "max-age=31536000, immutable",
};

/** Folders beside the page's own, made by the set-up. */
const assetFolders = ["fonts", "resources", "dynamic-resources"];

/**
 * Answers every request of the page: a file of the application, a command of the host, or what
 * the document store says.
 */
export class SchemeRequestHandler {
  private readonly store: StoreService;
  private readonly dictionaries: HunspellDicStore;
  private readonly commands: ReadonlyMap<string, HostCommand>;

  constructor({ shell, store, relaunch }: SchemeRequestHandlerOptions) {
    this.store = store;
    // One set for both sides: the dictionary store looks into it at each check, so a path added
    // after construction counts at once. A copy for either side would break that link.
    const chosenPaths = new Set<string>();
    this.dictionaries = new HunspellDicStore({
      userDataPath: appConfig.getUserDataPath(),
      isChosenFile: (path) => chosenPaths.has(path),
    });
    this.commands = createHostCommands({
      shell,
      store,
      relaunch,
      chosenPaths,
      dictionaries: this.dictionaries,
      ask: (method, body, url) => this.ask(method, body, url),
    });
  }

  /**
   * An arrow property, so it keeps its `this` when handed over as a bare function. The `await`
   * inside matters: without it a rejection would pass the `catch` by.
   */
  schemeRequest = async (request: SchemeRequest): Promise<ProtocolResponse> => {
    try {
      return await this.innerSchemeRequest(request);
    } catch (error) {
      return answerFailure(request, error);
    }
  };

  private async innerSchemeRequest(request: SchemeRequest): Promise<ProtocolResponse> {
    // Splits at the first question mark only: "a?b=1?c" gives the path "a" and the query "b=1?c".
    // Without a question mark the query is empty.
    const [path = "", query = ""] = request.path.split(/\?(.*)/s);
    // Each way through this branch returns, so requests to this host reach neither the commands
    // nor the store.
    if (request.host === "plotlyserver") {
      if (path.startsWith("fonts/"))
        return this.handleStaticAssets(request, "fonts", path.slice(6));
      // The chart editor is built with the page, since both draw charts with the same engine.
      const file = path === "index.html" ? `chart-editor/${path}` : path;
      return this.handleStaticAssets(request, "dist/page", file);
    }
    if (path === "hunspell-dics") {
      return {
        statusCode: 200,
        headers: { "content-type": "binary/octet-stream" },
        data: await this.dictionaries.handleGetHunspellDic(new URLSearchParams(query)),
      };
    }
    // One slash at the end is dropped for the lookup, but the command gets the request unchanged.
    const command = this.commands.get(path.replace(/\/$/, ""));
    if (command) return command(request);
    if (path.startsWith("data-resources/")) {
      return this.handleImage(decodeURIComponent(path.slice("data-resources/".length)));
    }
    if (path.startsWith("recognition/")) {
      const folder = appConfig.getSetting("recognition-address");
      return fetchRecognitionFile(folder, path.slice("recognition/".length));
    }
    if (path.startsWith("api")) return this.forward(request);
    // The slash belongs to the comparison: "fonts/a.woff" is read as "a.woff" from "fonts", while
    // "fontsize.css" falls through to the page's own folder.
    const assets = assetFolders.find((folder) => path.startsWith(`${folder}/`));
    return assets
      ? this.handleStaticAssets(request, assets, path.slice(assets.length + 1))
      : this.handleStaticAssets(request, "dist/page", path);
  }

  private handleStaticAssets(request: SchemeRequest, folder: string, path: string) {
    if (request.method !== "GET" && request.method !== "HEAD") {
      throw new RequestError("Files can only be read.");
    }
    return serveFile(join(appConfig.appRootPath, folder), path);
  }

  private async handleImage(id: string): Promise<ProtocolResponse> {
    const data = await this.ask("get-resource", id);
    // This answer goes out without `imageHeaders`, whose year of caching would outlast a resource
    // that is stored later.
    if (!(data instanceof Uint8Array) || data.length === 0) {
      log.info("resource data is empty");
      return createOkCbResult({ handled: false });
    }
    // Bytes of no recognised image type are declared as SVG.
    const type = detectTypeForImage(data)?.type ?? "image/svg+xml";
    return { statusCode: 200, headers: { "content-type": type, ...imageHeaders }, data };
  }

  private async forward(request: SchemeRequest): Promise<ProtocolResponse> {
    // The list of route methods is in lower case, so "POST" has to become "post" first. HEAD and
    // PATCH aren't in it and are refused before the body is read.
    const method = request.method.toLowerCase();
    if (!isRouteMethod(method)) throw new RequestError("Route not found");
    const body = await request.readText();
    // The store gets the path with its query and a leading slash: "api/x?a=1" becomes
    // "/api/x?a=1".
    return createOkCbResult(await this.ask(method, body, `/${request.path}`));
  }

  private ask(method: LocalServiceRequest["method"], body: string, url?: string) {
    return this.store.send({ method, url, body });
  }
}

const routeMethods = ["get", "put", "post", "delete"] as const;

function isRouteMethod(method: string): method is (typeof routeMethods)[number] {
  return (routeMethods as readonly string[]).includes(method);
}

/**
 * A `RequestError` is an expected refusal and returns before anything is logged.
 */
function answerFailure(request: SchemeRequest, error: unknown): ProtocolResponse {
  if (error instanceof RequestError) {
    return createUnprocessEntityCbResult(error.message, error.errorCode);
  }
  // The query is cut off, so its values stay out of this log entry.
  log.error("Request failed: ", request.method, request.path.split("?")[0], error);
  const { name, message, isCritical } = error as Error & { isCritical?: boolean };
  // The status stands after the spread, else that of the OK result would win. The body keeps the
  // name and the critical mark for the page.
  if (isCritical) return { ...createOkCbResult({ name, isCritical, message }), statusCode: 422 };
  return createUnprocessEntityCbResult(message.includes("ENOSPC") ? diskFullMessage : message);
}
