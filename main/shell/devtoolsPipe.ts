import type { Readable, Writable } from "node:stream";

export interface DevtoolsEvent {
  readonly method: string;
  readonly params: Record<string, unknown>;
  readonly sessionId?: string;
}

type Answer = Record<string, unknown>;

interface Waiting {
  resolve(answer: Answer): void;
  reject(error: Error): void;
}

/**
 * The browser's own protocol over two pipes: JSON texts, each ended by a zero byte. No port is
 * open for it, so no other program can steer the window.
 */
export class DevtoolsPipe {
  private lastId = 0;
  private readonly waiting = new Map<number, Waiting>();
  private readonly listeners = new Set<(event: DevtoolsEvent) => void>();
  private readonly input: Writable;

  constructor(input: Writable, output: Readable) {
    this.input = input;
    let unfinished: Buffer[] = [];
    output.on("data", (chunk: Buffer) => {
      let start = 0;
      for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
        this.receive(Buffer.concat([...unfinished, chunk.subarray(start, end)]).toString());
        unfinished = [];
        start = end + 1;
      }
      unfinished.push(chunk.subarray(start));
    });
    // The browser's end is told by its process; here only what still waits has to know.
    input.on("error", () => this.close());
    output.on("error", () => this.close());
    output.on("close", () => this.close());
  }

  call(method: string, params: object = {}, sessionId?: string): Promise<Answer> {
    return new Promise((resolve, reject) => {
      if (!this.input.writable) {
        reject(new Error(`${method}: the window is closed`));
        return;
      }
      const id = ++this.lastId;
      this.waiting.set(id, {
        resolve,
        reject: (error) => reject(new Error(`${method}: ${error.message}`)),
      });
      this.input.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  /** Returns the function that ends the listening. */
  listen(listener: (event: DevtoolsEvent) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private receive(text: string) {
    const message = JSON.parse(text);
    if (message.id === undefined) {
      for (const listener of this.listeners) listener(message);
      return;
    }
    const waiting = this.waiting.get(message.id);
    this.waiting.delete(message.id);
    if (message.error) waiting?.reject(new Error(message.error.message));
    else waiting?.resolve(message.result);
  }

  private close() {
    for (const { reject } of this.waiting.values()) reject(new Error("the window is closed"));
    this.waiting.clear();
  }
}
