import { WorkerRpcClient, type WorkerRpcResult } from "../../model/environment/WorkerRpcClient.ts";
import type {
  Plot2dResponse,
  Plot3dRequestItem,
  Plot3dResponse,
  PlotRequest,
  PlotRequestItem,
  PlotResponse,
} from "./types.ts";

/** The worker gives up an expression long before and says so. Only if it can't, it is started anew. */
const timeLimit = 60_000;

let wall: WorkerRpcClient<PlotRequest, PlotResponse> | undefined;

/**
 * Has the functions of one plot sampled beside the page. All plots share the worker, and each has an
 * id of its own, so that of a burst of changes only the first and the newest are sampled.
 */
export class PlotWorkerClient {
  private readonly id = String(Math.random());

  plot(expressions: readonly PlotRequestItem[]): Promise<WorkerRpcResult<Plot2dResponse>> {
    return this.request({ requestType: "plot", expressions }, (type, message) => ({
      responseType: "plot",
      expressions: expressions.map((item) => ({ ...item, type, message })),
    }));
  }

  plot3d(expressions: readonly Plot3dRequestItem[]): Promise<WorkerRpcResult<Plot3dResponse>> {
    return this.request({ requestType: "plotly-3d-func", expressions }, (type, message) => ({
      responseType: "plotly-3d-func",
      expressions: expressions.map((item) => ({ ...item, type, message })),
    }));
  }

  private async request<Response extends PlotResponse>(
    request: PlotRequest,
    failAll: (type: "error", message: string) => Response,
  ): Promise<WorkerRpcResult<Response>> {
    try {
      return (await getWall().request(request, this.id, timeLimit)) as WorkerRpcResult<Response>;
    } catch (error) {
      if ((error as Error).name !== "DataCloneError") throw error;
      return { status: "result", data: failAll("error", "Error on serialization") };
    }
  }
}

/** The worker starts with the first plot: most documents have none. */
function getWall(): WorkerRpcClient<PlotRequest, PlotResponse> {
  wall ??= new WorkerRpcClient(
    () =>
      new Worker(new URL("../../../workers/builtin.worker.ts", import.meta.url), {
        type: "module",
      }),
  );
  return wall;
}
