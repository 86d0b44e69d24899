import { logService } from "../model/environment/logService.ts";
import { envSettings } from "./envSettings.ts";
import { getPageFetch } from "./httpClient.ts";

interface CorruptedDocumentReport {
  readonly documentId: string;
  readonly userAgent: string;
  readonly documentData: string;
}

export const corruptedDocumentReporter = {
  /** Keeps a document that could not be shown for whoever looks into it. Never fails. */
  async report({ documentId, userAgent, documentData }: CorruptedDocumentReport): Promise<void> {
    const body = [documentId, userAgent, documentData].join("-");
    // Documents of the desktop never leave the machine by themselves.
    if (envSettings.isDesktopEnv()) {
      console.log(body);
      return;
    }
    const collector = envSettings.getCorruptedDocumentCollector();
    if (!collector) return;
    try {
      await getPageFetch()(`${collector}/logs/doc-corrupted`, {
        method: "POST",
        headers: { "Content-Type": "text/plain" },
        mode: "cors",
        credentials: "omit",
        body,
      });
    } catch (error) {
      logService.error(error);
    }
  },
};
