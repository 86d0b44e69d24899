import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";

const patience = 30_000;

/** Has mathematics computed by the service that the page was given; the answer is mathematics. */
export async function evaluateLines(
  address: string,
  lines: readonly LineModel[],
  cancelled: AbortSignal,
): Promise<EditorModel> {
  const response = await fetch(address, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: modelSerializer.stringifyStripId({ lines }),
    signal: AbortSignal.any([cancelled, AbortSignal.timeout(patience)]),
  });
  if (!response.ok) throw new Error(`The evaluation service answered ${response.status}`);
  return modelSerializer.parseForeignEditor(await response.text());
}
