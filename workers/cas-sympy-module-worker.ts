// Computer algebra: holds Python with SymPy. `renderer/cas/types.ts` tells what is said.
import type { CasWorkerAnswer, CasWorkerRequest } from "../renderer/cas/types.ts";
import { answerCasRequests, messageOf } from "./cas/answerCasRequests.ts";
import { createCasConverter } from "./cas/casConverter.ts";
import { closeDoors } from "./cas/closeDoors.ts";
import { pythonRuntimeLoader } from "./cas/pythonRuntimeLoader.ts";
import type { WorkerPort } from "./WorkerPort.ts";

const port = self as unknown as WorkerPort<CasWorkerRequest, CasWorkerAnswer>;

try {
  const folder = new URL("/resources/python/", self.location.href).href;
  // The catch belongs to the import alone, so a missing or unreadable module gives this message,
  // while a failure of the later load keeps its own words.
  const { loadPyodide } = await import(/* @vite-ignore */ `${folder}pyodide.mjs`).catch(() => {
    throw new Error(
      "SymPy isn't on this machine yet. It is fetched behind the open window; where that fails, the " +
        "set-up tells why.",
    );
  });
  const runner = await pythonRuntimeLoader.load({ loadPyodide, folder }, (loaded, total) =>
    port.postMessage({ type: "init-progress-response", loaded, total }),
  );
  // This has to stay between the two steps around it: the runtime is loaded by now, and no request
  // can be handled until answerCasRequests sets the port's handler.
  closeDoors();
  answerCasRequests(port, runner, createCasConverter);
} catch (error) {
  console.error(error);
  port.postMessage({ type: "init-error-response", message: messageOf(error) });
}
