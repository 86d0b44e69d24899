import { WorkerRpcClient, type WorkerRpcResult } from "../../model/WorkerRpcClient.ts";
import type {
  Plot2dResponse,
  Plot3dRequestItem,
  Plot3dResponse,
  PlotRequest,
  PlotRequestItem,
  PlotResponse,
} from "./types.ts";

type PlotWall = WorkerRpcClient<PlotRequest, PlotResponse>;

/** No plot takes so long: the worker itself gives up much earlier and says why. */
const timeLimit = 30_000;

/**
 * Has the functions of one plot sampled beside the page. All plots share the worker, and each has an
 * id of its own, so that of a burst of changes only the newest is sampled.
 */
export class PlotWorkerClient {
  private static wall: PlotWall | undefined;
  private readonly id = String(Math.random());

  plot(items: readonly PlotRequestItem[]): Promise<WorkerRpcResult<Plot2dResponse>> {
    return this.request({ requestType: "plot", expressions: items }) as Promise<
      WorkerRpcResult<Plot2dResponse>
    >;
  }

  plot3d(items: readonly Plot3dRequestItem[]): Promise<WorkerRpcResult<Plot3dResponse>> {
    return this.request({ requestType: "plotly-3d-func", expressions: items }) as Promise<
      WorkerRpcResult<Plot3dResponse>
    >;
  }

  private getWall(): PlotWall {
    PlotWorkerClient.wall ??= new WorkerRpcClient(
      () =>
        new Worker(new URL("../../../workers/builtin.worker.ts", import.meta.url), {
          type: "module",
        }),
    );
    return PlotWorkerClient.wall;
  }

  private request(request: PlotRequest): Promise<WorkerRpcResult<PlotResponse>> {
    return this.getWall().request(request, this.id, timeLimit);
  }
}
