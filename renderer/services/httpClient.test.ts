/*
 * Checks the HTTP client against a fake transport that records requests and answers them on
 * demand. Each test installs its own transport, calls the client and then looks at the recorded
 * requests or at the error thrown. The client sends within the call itself, so a request can be
 * examined before its promise settles.
 */
import { afterEach, expect, test, vi } from "vitest";
import { CancellationToken } from "../model/environment/asyncUtils.ts";
import { envSettings } from "./envSettings.ts";
import { installFakeTransport } from "./fakeTransport.ts";
import { httpClient } from "./httpClient.ts";

// Startup answers and the service address are stubbed as globals and would otherwise reach the
// next test.
afterEach(() => vi.unstubAllGlobals());

test.each([
  [422, { message: "Cancelled", errorCode: 1 }, { message: "Cancelled", errorCode: 1 }],
  [422, "no JSON", { status: 0, isConnectionError: true }],
  [401, "", { message: "Your session has expired, please refresh page and login again" }],
  [500, "", { message: "The request failed with status 500" }],
])("status %i with %j fails with a message for the user", async (status, body, error) => {
  const transport = installFakeTransport();
  const failure = httpClient.httpPost("/api/x", { a: 1 }).catch((thrown) => thrown);
  const request = transport.find("/api/x", "POST");
  expect(request.body).toBe('{"a":1}');
  await request.answer(body, status);
  // The fields of `error` are spread last, so the row with "no JSON" expects status 0 in place of
  // 422: its body can't be parsed, and that counts as a connection error.
  expect(await failure).toMatchObject({ isManaged: true, status, ...error });
});

test("a cancelled operation ends its request, or never begins it", async () => {
  const transport = installFakeTransport();
  const operation = new CancellationToken();
  const get = () => httpClient.httpGet("/api/x", undefined, operation).catch(({ name }) => name);
  const early = get();
  // The first request is already out and is ended through its signal. The second call finds the
  // operation cancelled and throws before sending, hence one recorded request.
  operation.cancel();
  expect(await early).toBe("AbortError");
  expect(await get()).toBe("AbortError");
  expect(transport.requests).toHaveLength(1);
});

test("an answer asked for before the start is used once, and only by a plain request", async () => {
  const transport = installFakeTransport();
  vi.stubGlobal("tolvaneStartupRequests", { "/api/x": new Response("early") });
  // Its own headers keep this call from taking the early answer, which stays for the next one.
  httpClient.httpGet("/api/x", { Accept: "text/plain" });
  expect(await (await httpClient.httpGet("/api/x")).text()).toBe("early");
  // The early answer was removed when it was taken, so this call goes to the transport with the
  // default headers.
  httpClient.httpGet("/api/x");
  expect(transport.requests.map(({ headers }) => headers.Accept)).toEqual([
    "text/plain",
    "application/json, text/plain, */*",
  ]);
});

test.each([
  [false, "https://service.example/", "https://service.example/api/x"],
  [false, "javascript:alert(1)", "/api/x"],
  [true, "https://service.example/", "/api/x"],
])("desktop %s, service at %s: the request goes to %s", (isDesktop, onlineServiceUrl, address) => {
  const transport = installFakeTransport();
  vi.stubGlobal("mathGlobal", { onlineServiceUrl });
  const environment = vi.spyOn(envSettings, "isDesktopEnv").mockReturnValue(isDesktop);
  httpClient.httpGet("/api/x");
  expect(transport.requests.map(({ url }) => url)).toEqual([address]);
  // The hook after each test restores globals only, so the spy is undone here.
  environment.mockRestore();
});
