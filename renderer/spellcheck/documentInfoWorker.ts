import { WorkerRpcClient } from "../model/environment/WorkerRpcClient.ts";
import type { DocumentInfoAnswer, DocumentInfoRequest } from "./types.ts";

let client: WorkerRpcClient<DocumentInfoRequest, DocumentInfoAnswer> | undefined;

/** The one worker that counts for all documents; it starts with the first question. */
export const documentInfoWorker = {
  async request<Answer extends DocumentInfoAnswer>(
    question: DocumentInfoRequest,
    requestId: string,
  ): Promise<Answer | null> {
    client ??= new WorkerRpcClient(
      () =>
        new Worker(new URL("../../workers/document-info.worker.ts", import.meta.url), {
          type: "module",
        }),
    );
    return (await client.request(question, requestId)).data as Answer | null;
  },
};
