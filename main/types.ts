// What the window's request handler and the document store say to each other.

export interface LocalServiceRequest {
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
}

/** The document store with its routes and timers. */
export interface LocalService {
  /**
   * The answer. A refusal rejects with a `RequestError`, whose text is for the user. Requests sent
   * before the store is open wait for it.
   */
  send(request: LocalServiceRequest): Promise<unknown>;
  close(): Promise<void>;
}
