import { RequestError } from "./protocolResponse.ts";

/**
 * The services that know what a DOI, an ISBN, a PubMed or a Wikidata id stands for. The page names
 * the whole address, so whatever doesn't begin like one of these is refused.
 */
const services = [
  "https://doi.org/10.",
  "https://www.googleapis.com/books/v1/volumes?q=isbn:",
  "https://openlibrary.org/api/books?bibkeys=ISBN:",
  "https://api.ncbi.nlm.nih.gov/lit/ctxp/v1/",
  "https://www.wikidata.org/w/api.php?action=wbgetentities&",
];

/** Where doi.org sends those who ask for data. Others are sent to the page of the publisher. */
const agencies = ["doi.org", "crossref.org", "datacite.org", "crosscite.org", "medra.org"];

const timeLimit = 20_000;
const sizeLimit = 16 * 1024 * 1024;
const redirectLimit = 5;

const notReached = new RequestError(
  "The service could not be reached. Please check the connection to the internet.",
);
const notFound = new RequestError("The service does not know this identifier.");

export interface LookUpAnswer {
  readonly text: string;
  readonly contentType: string;
}

/** Asks one of the services above, and nobody else. */
export async function lookUpCitation(
  address: string,
  accept: string,
  request: typeof fetch = fetch,
): Promise<LookUpAnswer> {
  const { href } = new URL(address);
  if (!services.some((start) => href.startsWith(start))) {
    throw new RequestError("This address is no service for citations.");
  }
  const signal = AbortSignal.timeout(timeLimit);
  const answer = await followRedirects(href, (url) =>
    request(url, { headers: { accept }, redirect: "manual", signal }).catch(() => {
      throw notReached;
    }),
  );
  if (answer.status === 404) throw notFound;
  if (!answer.ok) throw new RequestError(`The service answered with status ${answer.status}.`);
  return {
    text: await readLimited(answer),
    contentType: answer.headers.get("content-type") ?? "text/plain",
  };
}

async function followRedirects(
  address: string,
  request: (url: string) => Promise<Response>,
): Promise<Response> {
  let url = new URL(address);
  for (let count = 0; count <= redirectLimit; count++) {
    const answer = await request(url.href);
    const target = answer.headers.get("location");
    if (answer.status < 300 || answer.status >= 400 || !target) return answer;
    url = new URL(target, url);
    const { hostname, protocol } = url;
    const isAgency = agencies.some((name) => hostname === name || hostname.endsWith(`.${name}`));
    if (protocol !== "https:" || !isAgency) throw notFound;
  }
  throw notFound;
}

async function readLimited({ body }: Response): Promise<string> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  try {
    for await (const chunk of body ?? []) {
      size += chunk.length;
      if (size > sizeLimit) break;
      chunks.push(chunk);
    }
  } catch {
    throw notReached;
  }
  if (size > sizeLimit) throw new RequestError("The answer of the service is too large.");
  return Buffer.concat(chunks).toString("utf8");
}
