// What the window's request handler and the document store say to each other.

export interface LocalServiceRequest {
  /** "rq" and a random text; the reply carries the same. */
  readonly requestId: string;
  /** A lowercase HTTP method, or a command of the host. */
  readonly method:
    | "get"
    | "put"
    | "post"
    | "delete"
    | "save-resource"
    | "save-resource-raw"
    | "get-resource"
    | "db-backup";
  readonly url?: string | undefined;
  readonly body?: unknown;
  readonly rawBody?: Uint8Array | undefined;
}

export interface LocalServiceReply {
  readonly requestId: string;
  readonly status: "ok" | "error";
  readonly data: unknown;
}

/** The document store with its routes and timers. */
export interface LocalService {
  /** Requests sent before the store is open wait for it; only a failed start fails them. */
  send(request: LocalServiceRequest): Promise<LocalServiceReply>;
  close(): Promise<void>;
}
