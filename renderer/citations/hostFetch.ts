import { httpClient } from "../services/httpClient.ts";

/**
 * The page reaches nothing but its own host, and the citation processor keeps the `fetch` that it
 * finds while it loads. So it is given one that has the host ask the services of DOIs, ISBNs and
 * the like; the host knows their addresses and asks no others.
 */
export async function withHostFetch<T>(load: () => Promise<T>): Promise<T> {
  const pageFetch = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const address = String(input instanceof Request ? input.url : input);
    const isForeign = new URL(address, location.href).origin !== location.origin;
    return isForeign ? lookUp(address, init) : pageFetch(input, init);
  };
  try {
    return await load();
  } finally {
    globalThis.fetch = pageFetch;
  }
}

async function lookUp(address: string, init: RequestInit | undefined): Promise<Response> {
  const accept = new Headers(init?.headers).get("accept") ?? undefined;
  const answer = await httpClient.httpPost("/api/commands/citation-look-up", { address, accept });
  const { text, contentType } = await answer.json();
  return new Response(text, { headers: { "content-type": contentType } });
}
