/*
 * Receives the page's messages, passes them one after the other to a request processor and posts
 * what comes out. The processor exists only once a context has been sent; until then, requests to
 * compute are answered with an error. Failures of a computation become answers, too, and after
 * each computation the page learns if Python has stopped for good.
 */
import type {
  CasContext,
  CasRequest,
  CasWorkerAnswer,
  CasWorkerRequest,
} from "../../renderer/cas/types.ts";
import type { WorkerPort } from "../WorkerPort.ts";
import { type CasPython, CasRequestProcessor } from "./CasRequestProcessor.ts";
import type { CasConverter } from "./casConverter.ts";

type CasPort = WorkerPort<CasWorkerRequest, CasWorkerAnswer>;
type RawRequest = Extract<CasWorkerRequest, { readonly type: "run-raw-request" }>;

/** The worker's side of the exchange, once Python is ready. */
export function answerCasRequests(
  port: CasPort,
  python: CasPython,
  createConverter: (context: CasContext) => CasConverter,
) {
  let processor: CasRequestProcessor | undefined;
  // Answers carry no id, so none may overtake another.
  let last = Promise.resolve();
  port.onmessage = ({ data }) => {
    // A rejected promise would skip every request queued behind it, so failures of a computation
    // have to become answers inside run and runRaw.
    last = last.then(() => answer(data));
  };
  // Posted after the handler is set, so the page may send as soon as it reads this.
  port.postMessage({ type: "init-done-response" });

  async function answer(request: CasWorkerRequest) {
    switch (request.type) {
      case "set-ctx-request":
        // A new context replaces the whole processor. Requests that came before it have been
        // answered by then, with the old one.
        processor = new CasRequestProcessor(python, createConverter(request.ctx));
        port.postMessage({ type: "init-ctx-done-response" });
        return;
      case "run-request":
        port.postMessage(await run(request.action));
        break;
      case "run-raw-request":
        port.postMessage(await runRaw(request));
        break;
      default:
        return;
    }
    // Checked after the answer is posted, so the page gets the result or error of its request
    // first.
    if (python.hasStopped) {
      port.postMessage({ type: "init-error-response", message: "Python has stopped" });
    }
  }

  async function run(request: CasRequest): Promise<CasWorkerAnswer> {
    try {
      const writeLog = (log: string) => port.postMessage({ type: "run-log-response", log });
      return { type: "run-response", blocks: await getProcessor().process(request, writeLog) };
    } catch (error) {
      console.error(error);
      return { type: "run-response-error", message: messageOf(error) };
    }
  }

  async function runRaw({ code, dump }: RawRequest): Promise<CasWorkerAnswer> {
    // Success and failure share this type; a failure is its text with no blocks beside it.
    const type = "run-raw-command-response";
    try {
      // What the user computed step by step keeps the order that SymPy gave it.
      const options = { add: { order: false }, mul: { order: false } };
      return { type, message: await getProcessor().processRaw(code, dump, options) };
    } catch (error) {
      console.error(error);
      return { type, message: [messageOf(error), undefined] };
    }
  }

  function getProcessor(): CasRequestProcessor {
    if (!processor) throw new Error("The editor's context is missing");
    return processor;
  }
}

export function messageOf(error: unknown): string {
  // An error with an empty message falls back to its text form, as does a thrown value that is no
  // Error.
  return (error instanceof Error && error.message) || String(error);
}
