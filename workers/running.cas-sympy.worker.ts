// Computer algebra with the Python of this machine, for whoever runs a service for it. It speaks as
// cas-sympy-module-worker does, but knows one operation: substitution.
import type {
  CasContext,
  CasRequest,
  CasWorkerAnswer,
  CasWorkerRequest,
} from "../renderer/cas/types.ts";
import { answerCasRequests } from "./cas/answerCasRequests.ts";
import { type CasConverter, createCasConverter } from "./cas/casConverter.ts";
import { PythonServiceRunner } from "./cas/PythonServiceRunner.ts";
import type { WorkerPort } from "./WorkerPort.ts";

answerCasRequests(
  self as unknown as WorkerPort<CasWorkerRequest, CasWorkerAnswer>,
  new PythonServiceRunner(),
  createSubstitutionConverter,
);

function createSubstitutionConverter(context: CasContext): CasConverter {
  const converter = createCasConverter(context);
  return {
    ...converter,
    toPythonCode(request: CasRequest) {
      if (!("from" in request && request.from && request.to)) {
        throw new Error("Substitute requires both From and To values.");
      }
      const { expr, from, to } = request;
      return converter.toPythonCode({ type: "substitute", expr, from, to });
    },
  };
}
