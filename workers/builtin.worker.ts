// Samples function plots beside the page.
import type { WorkerRpcAnswer, WorkerRpcRequest } from "../renderer/model/WorkerRpcClient.ts";
import type { PlotRequest, PlotResponse } from "../renderer/plot/worker/types.ts";
import type { WorkerPort } from "./WorkerPort.ts";

const port = self as unknown as WorkerPort<
  WorkerRpcRequest<PlotRequest>,
  WorkerRpcAnswer<PlotResponse>
>;

port.onmessage = ({ data: { id } }) => port.postMessage({ id });
