import { vi } from "vitest";

interface FakeRequest {
  readonly method: string;
  readonly url: string;
  readonly body: string | undefined;
  readonly headers: Readonly<Record<string, string>>;
  readonly isAborted: () => boolean;
  /** Lets the answer arrive, and everything that follows from it happen. */
  answer(body: unknown, status?: number): Promise<void>;
  /** The store can't be reached. */
  drop(): Promise<void>;
}

/** Takes the place of the store: a test looks at each request and decides when it is answered. */
export function installFakeTransport() {
  const requests: FakeRequest[] = [];
  vi.stubGlobal("fetch", (url: string, init: RequestInit = {}) => {
    return new Promise<Response>((resolve, reject) => {
      init.signal?.addEventListener("abort", () => reject(new DOMException("", "AbortError")));
      requests.push({
        method: init.method ?? "GET",
        url,
        body: init.body as string | undefined,
        headers: init.headers as Record<string, string>,
        isAborted: () => !!init.signal?.aborted,
        async answer(body, status = 200) {
          const text = typeof body === "string" ? body : JSON.stringify(body);
          resolve(new Response(text, { status }));
          await settle();
        },
        async drop() {
          reject(new TypeError("Failed to fetch"));
          await settle();
        },
      });
    });
  });
  return {
    requests,
    /** The newest request whose address ends so. */
    find(ending: string, method?: string): FakeRequest {
      const found = requests.findLast(
        (request) => request.url.endsWith(ending) && (!method || request.method === method),
      );
      if (!found) throw new Error(`No request for ${ending}`);
      return found;
    },
  };
}

/** Runs everything that waits for nothing but its turn; timers stay where they are. */
export async function settle() {
  for (let turn = 0; turn < 50; turn++) await Promise.resolve();
}
