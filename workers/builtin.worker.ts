// Samples function plots beside the page.
import type {
  WorkerRpcAnswer,
  WorkerRpcRequest,
} from "../renderer/model/environment/WorkerRpcClient.ts";
import type { PlotRequest, PlotResponse } from "../renderer/plot/worker/types.ts";
import { Plot2dProcessor } from "./plot/Plot2dProcessor.ts";
import { Plot3dProcessor } from "./plot/Plot3dProcessor.ts";
import type { WorkerPort } from "./WorkerPort.ts";

const port = self as unknown as WorkerPort<
  WorkerRpcRequest<PlotRequest>,
  WorkerRpcAnswer<PlotResponse>
>;

// The id goes back unchanged beside the result, which is what ties an answer to its request.
port.onmessage = ({ data: { id, data } }) => port.postMessage({ id, data: answer(data) });

/**
 * There is no default case: a request type other than these two falls out of the switch, and the
 * undefined result is posted like any other, so the asker still hears back.
 */
function answer(request: PlotRequest): PlotResponse | undefined {
  switch (request.requestType) {
    case "plot":
      return Plot2dProcessor.handleMessageData(request.expressions);
    case "plotly-3d-func":
      return Plot3dProcessor.handleMessageData(request.expressions);
  }
}
