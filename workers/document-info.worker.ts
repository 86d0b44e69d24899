// Counts words and mathematics beside the page.
import type {
  WorkerRpcAnswer,
  WorkerRpcRequest,
} from "../renderer/model/environment/WorkerRpcClient.ts";
import type { DocumentInfoAnswer, DocumentInfoRequest } from "../renderer/spellcheck/types.ts";
import { DocumentInfoCollector } from "./document-info/DocumentInfoCollector.ts";
import type { WorkerPort } from "./WorkerPort.ts";

const port = self as unknown as WorkerPort<
  WorkerRpcRequest<DocumentInfoRequest>,
  WorkerRpcAnswer<DocumentInfoAnswer>
>;
/**
 * One collector serves all requests, because an incremental edit builds on the counts that an
 * earlier request left in it.
 */
const collector = new DocumentInfoCollector();

port.onmessage = ({ data: { id, data } }) => {
  try {
    port.postMessage({ id, data: collector.answer(data) });
  } catch (error) {
    // Failures go back as text under the same id, so the sender can match them to its request.
    port.postMessage({ id, errorMsg: String(error) });
  }
};
