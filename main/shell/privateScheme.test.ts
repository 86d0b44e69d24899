/*
 * Runs real PrivateScheme servers on local ports and checks which requests they answer, redirect
 * or refuse. Most tests share one server, opened before them and closed after; those that need
 * other settings start their own. The requests are built by hand, with the cookie and fetch
 * metadata that a browser would send, and only status and headers are compared.
 */
import http from "node:http";
import { connect } from "node:net";
import { afterAll, beforeAll, expect, test } from "vitest";
import { PrivateScheme } from "./privateScheme.ts";

const page = "http://fserver.tolvane.localhost";
const chart = "http://plotlyserver.tolvane.localhost";

let port: number;
const scheme = new PrivateScheme(async ({ path }) => ({ statusCode: 200, data: `got ${path}` }));
/**
 * The cookies of both hosts hold the same secret, so the first will do. The other pair in front
 * shows that the key is found among several.
 */
const cookie = `other=1; key=${scheme.cookies[0]?.value}`;

beforeAll(async () => {
  port = await scheme.listen();
  // Without this, requests that pass the checks would wait forever, and so would the redirect of
  // the page itself.
  scheme.letIn();
});
afterAll(() => scheme.close());

const pageItself = { "sec-fetch-site": "none", "sec-fetch-dest": "document" };
const fromPage = {
  cookie,
  "sec-fetch-site": "same-origin",
  "content-type": "application/json",
};
/**
 * Without a content type, as when a document names a picture: enough for a resource, but refused
 * for a path that starts with "api".
 */
const named = { cookie, "sec-fetch-site": "same-origin" };

test.each([
  ["the page's own request", `${page}/api/init2`, fromPage, 200],
  ["a picture that a document names", `${page}/data-resources/a`, named, 200],
  ["a command that a document names", `${page}/api/commands/window-close`, named, 403],
  ["the chart page in its frame", `${chart}/index.html`, frameOf("same-site"), 200],
  ["no secret", `${page}/api/init2`, { "sec-fetch-site": "same-origin" }, 403],
  ["a wrong secret", `${page}/api/init2`, { ...fromPage, cookie: "key=abc" }, 403],
  [
    "the page asked for by another program: only its way back",
    `${page}/index.html`,
    frameOf("none", ""),
    307,
  ],
  ["another host", "http://example.com/", fromPage, 403],
  ["another host's name in the header", `${page}/x`, { ...fromPage, host: "example.com" }, 403],
  ["sent straight to the port", "/api/init2", fromPage, 403],
  ["another origin", `${page}/api/init2`, { ...fromPage, origin: "http://evil.example" }, 403],
  ["the chart page, asking for the store", `${page}/api/init2`, siteOf("same-site"), 403],
  ["another site's frame", `${page}/index.html`, frameOf("cross-site"), 403],
  ["a program without fetch metadata", `${page}/api/init2`, { cookie }, 403],
])("%s", async (_name, path, headers, status) => {
  expect(await statusOf(path, headers)).toBe(status);
});

test("past a policy's proxy requests name their path only, and all else is asked for as ever", async () => {
  const direct = new PrivateScheme(async () => ({ statusCode: 200 }));
  // Addresses are now expected to start with a slash, while the Host header must still be the bare
  // name without a port.
  direct.isPassedBy = true;
  const ownPort = await direct.listen();
  direct.letIn();
  const headers = { ...fromPage, cookie: `key=${direct.cookies[0]?.value}` };
  // The first request is right and each of the others spoils one thing: a port in the host's name,
  // the secret of the shared server, which differs as each instance draws its own, and a foreign
  // site.
  const statuses = await Promise.all(
    [
      headers,
      { ...headers, host: `fserver.tolvane.localhost:${ownPort}` },
      { ...headers, cookie },
      { ...headers, "sec-fetch-site": "cross-site" },
    ].map(async (sent) => (await ask("/api/init2", sent, ownPort)).statusCode),
  );
  direct.close();
  expect(statuses).toEqual([200, 403, 403, 403]);
});

test("tunnels are refused", async () => {
  const answer = await new Promise<string>((resolve) => {
    // A CONNECT request reaches the server's own connect handler and not its usual path, so the
    // raw reply is read from the socket.
    const socket = connect(port, "127.0.0.1", () =>
      socket.write(`CONNECT example.com:443 HTTP/1.1\r\nHost: example.com\r\n\r\n`),
    );
    socket.on("data", (data) => resolve(data.toString()));
  });
  expect(answer).toMatch(/^HTTP\/1.1 403/);
});

test("the page learns of the user's services and may connect to them alone", async () => {
  const service = new URL("wss://together.example:8443/live");
  const evaluation = new URL("https://compute.example/run");
  const together = new PrivateScheme(async () => ({ statusCode: 200 }), {
    services: { "collaboration-url": service, "evaluation-api-url": evaluation },
    switches: ["cas-support"],
  });
  const ownPort = await together.listen();
  together.letIn();
  const headers = { cookie: `key=${together.cookies[0]?.value}`, ...pageItself };
  const first = await ask(`${page}/index.html`, headers, ownPort);
  expect(first.headers.location).toBe(
    `${page}/index.html?collaboration-url=${encodeURIComponent(service.href)}` +
      `&evaluation-api-url=${encodeURIComponent(evaluation.href)}&cas-support=1`,
  );
  // With its query the path no longer equals the bare page path, so this request is answered and
  // not redirected again.
  const opened = await ask(first.headers.location as string, headers, ownPort);
  together.close();
  // The policy names origins only, so "/live" and "/run" are gone while port 8443 stays.
  expect(opened.headers["content-security-policy"]).toContain(
    "connect-src 'self' data: blob: wss://together.example:8443 https://compute.example;",
  );
  // The shared server has no services, so it answers the plain address at once, and its list ends
  // right after "blob:".
  const plain = await ask(`${page}/index.html`, { cookie, ...pageItself });
  expect(plain.headers["content-security-policy"]).toContain("connect-src 'self' data: blob:;");
});

function siteOf(site: string) {
  return { cookie, "sec-fetch-site": site };
}

function frameOf(site: string, cookies = cookie) {
  return {
    cookie: cookies,
    "sec-fetch-site": site,
    "sec-fetch-dest": site === "none" ? "document" : "iframe",
  };
}

const statusOf = async (path: string, headers: Record<string, string>) =>
  (await ask(path, headers)).statusCode;

function ask(
  path: string,
  headers: Record<string, string>,
  proxyPort = port,
): Promise<http.IncomingMessage> {
  // An address with a host goes out whole, as to a proxy, and a bare path as if sent straight to
  // the port. The caller's headers are spread later, so a test can replace this host.
  const host = path.startsWith("/") ? new URL(page).host : new URL(path).host;
  return new Promise((resolve, reject) => {
    http
      .get({ port: proxyPort, path, headers: { host, ...headers } }, (response) => {
        // The body is dropped unread, or the response would never end and would hold its
        // connection.
        response.resume();
        resolve(response);
      })
      .on("error", reject);
  });
}
