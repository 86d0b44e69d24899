// The chart editor is a page of its own in a frame, on a host of its own. Each side takes messages
// only from the other one's window and host, and only such as it knows.

import { isRecord } from "../../model/records/isRecord.ts";
import { chartRecords } from "./chartRecords.ts";
import type { ChartEditorMessage } from "./types.ts";

const pageHost = "fserver.";
const chartHost = "plotlyserver.";

/** Outside the application, on a development server, both are served from one host. */
const isApplication = [pageHost, chartHost].some((host) => location.hostname.startsWith(host));
const originOf = (host: string): string =>
  isApplication
    ? location.origin.replace(new RegExp(`//(${pageHost}|${chartHost})`), `//${host}`)
    : location.origin;

export const notebookOrigin = originOf(pageHost);
export const chartEditorOrigin = originOf(chartHost);
export const chartEditorAddress = `${chartEditorOrigin}${isApplication ? "" : "/chart-editor"}/index.html`;

/** Nothing for a message that isn't the other side's. */
export function readMessage<Message extends ChartEditorMessage>(
  event: MessageEvent,
  sender: { readonly window: Window | null | undefined; readonly origin: string },
  actions: readonly Message["action"][],
): Message | undefined {
  if (!event.source || event.source !== sender.window || event.origin !== sender.origin) return;
  const message = parseRecord(event.data);
  if (!message || !(actions as readonly unknown[]).includes(message.action)) return;
  const hasChart =
    message.action === "plotly_set_data" || message.action === "plotly_data_received";
  return hasChart && !chartRecords.isDataChart(message)
    ? undefined
    : (message as unknown as Message);
}

function parseRecord(text: unknown): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(String(text));
    return isRecord(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
