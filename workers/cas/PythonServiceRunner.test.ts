/*
 * Drives the worker that computes through a Python service from outside, by messages alone. A fake
 * port takes the place of "self" and a mocked fetch that of the service, so neither a browser nor
 * Python is needed. The one test runs its requests in order on the same worker, and the context
 * sent first serves those after it.
 */
import { beforeAll, expect, test, vi } from "vitest";
import type { CasWorkerAnswer, CasWorkerRequest } from "../../renderer/cas/types.ts";
import { math } from "./mathFixture.ts";

const answers: CasWorkerAnswer[] = [];
const port = {
  onmessage: undefined as ((event: { data: CasWorkerRequest }) => void) | undefined,
  postMessage: (answer: CasWorkerAnswer) => answers.push(answer),
};

// The stub must be in place before the import, since the worker puts its handler on this object
// while it loads.
beforeAll(async () => {
  vi.stubGlobal("self", port);
  await import("../running.cas-sympy.worker.ts");
});

/**
 * Sends one request and waits for its final answer. Log messages don't end the wait, and an empty
 * list counts as a log, so the wait goes on until something else arrives. Clearing the list first
 * makes indexes count from this request.
 */
async function ask(request: CasWorkerRequest): Promise<CasWorkerAnswer | undefined> {
  answers.length = 0;
  port.onmessage?.({ data: request });
  await vi.waitFor(() => expect(answers.at(-1)?.type ?? "log").not.toMatch("log"));
  return answers.at(-1);
}

test("the worker substitutes through a Python service and passes on its failures", async () => {
  const service = vi.fn<(address: string, init: { body: string }) => Promise<Response>>();
  vi.stubGlobal("fetch", service);
  await ask({ type: "set-ctx-request", ctx: { constantTextFuncs: [], symbolLatexNames: {} } });
  const substitute: CasWorkerRequest = {
    type: "run-request",
    action: { type: "substitute", expr: math("x+1"), from: math("x"), to: math("2") },
  };

  const json = '{"func":"Integer","value":"3"}';
  service.mockResolvedValueOnce(Response.json({ json, log: "printed" }));
  expect(await ask(substitute)).toMatchObject({ blocks: [{ text: "3" }] });
  // The log with the program is answer 0, the one with the output is answer 1, and the result
  // follows them.
  expect(answers[1]).toMatchObject({ log: expect.stringContaining(`printed\n${json}\n---`) });
  const [address, { body }] = service.mock.lastCall ?? ["", { body: "{}" }];
  expect(address).toBe("http://127.0.0.1:4892/run");
  expect(JSON.parse(body).code).toMatch(
    /from sympy import[\s\S]*\nexpr = __realRoots\(___tvSubstitute\(oriExpr, x, 2\)\)\n/,
  );

  const failure = { type: "error", log: "printed", errorMessage: "ValueError" };
  service.mockResolvedValueOnce(Response.json(failure));
  expect(await ask(substitute)).toMatchObject({ message: "printed\nValueError" });

  // For raw code a refused connection is no error answer: the runner returns the message as text,
  // and without a dump the second place stays undefined.
  service.mockRejectedValueOnce(new TypeError("refused"));
  expect(await ask({ type: "run-raw-request", code: "1", dump: false })).toMatchObject({
    message: ["NetworkError for: ", undefined],
  });

  const simplify = { type: "simplify", expr: math("x") } as const;
  expect(await ask({ type: "run-request", action: simplify })).toMatchObject({
    message: "Substitute requires both From and To values.",
  });
});
