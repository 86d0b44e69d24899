// Computer algebra: holds Python with SymPy, and takes one message at a time. `renderer/cas/types.ts`
// tells what is said.
import type { CasRequest, CasWorkerAnswer, CasWorkerRequest } from "../renderer/cas/types.ts";
import { CasRequestProcessor } from "./cas/CasRequestProcessor.ts";
import { createCasConverter } from "./cas/casConverter.ts";
import { closeDoors } from "./cas/closeDoors.ts";
import type { PythonRunner } from "./cas/PythonRunner.ts";
import { pythonRuntimeLoader } from "./cas/pythonRuntimeLoader.ts";
import type { WorkerPort } from "./WorkerPort.ts";

type RawRequest = Extract<CasWorkerRequest, { readonly type: "run-raw-request" }>;

const port = self as unknown as WorkerPort<CasWorkerRequest, CasWorkerAnswer>;
let processor: CasRequestProcessor | undefined;

load().then(
  (runner) => {
    port.onmessage = ({ data }) => answer(data, runner);
    port.postMessage({ type: "init-done-response" });
  },
  (error) => {
    console.error(error);
    port.postMessage({ type: "init-error-response", message: messageOf(error) });
  },
);

async function load() {
  const folder = new URL("/resources/python/", self.location.href).href;
  const { loadPyodide } = await import(/* @vite-ignore */ `${folder}pyodide.mjs`).catch(() => {
    throw new Error("SymPy isn't on this machine yet. It is fetched while the program runs.");
  });
  const runner = await pythonRuntimeLoader.load({ loadPyodide, folder }, (loaded, total) =>
    port.postMessage({ type: "init-progress-response", loaded, total }),
  );
  closeDoors();
  return runner;
}

async function answer(request: CasWorkerRequest, runner: PythonRunner) {
  switch (request.type) {
    case "set-ctx-request":
      processor = new CasRequestProcessor(runner, createCasConverter(request.ctx));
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
  if (runner.hasStopped) {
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

function messageOf(error: unknown): string {
  return (error instanceof Error && error.message) || String(error);
}
