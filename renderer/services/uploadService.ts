import { appEnvironment } from "../model/appEnvironment.ts";
import { httpClient } from "./httpClient.ts";

/**
 * Images on their way between page and host. The host keeps every image of a document and answers
 * with its link ("data-resources/" and an id), which is all that the document stores.
 */
export const uploadService = {
  /** Without path and file the host lets the user choose one, and fails when they don't. */
  async requestFileUploadFromService(filePath?: string, file?: File): Promise<string> {
    const isDataOnly = file && !filePath;
    const answer = isDataOnly
      ? await httpClient.httpPost(
          "/api/images/upload-image",
          await uploadService.readFileToBase64(file),
        )
      : await httpClient.httpPost("/api/images/request-image", { filePath });
    const { link } = await answer.json();
    return link;
  },

  /** Whether the host has put the image itself on the system clipboard. */
  async copyImageToClipboardRequest(url: string): Promise<boolean> {
    if (!appEnvironment.isDesktopEnv()) return false;
    const answer = await httpClient.httpPost("/api/images/copy-image-to-clipboard", { url });
    const { handled } = await answer.json();
    return Boolean(handled);
  },

  /** The user chooses where the host saves it. */
  async downloadImageRequest(url: string): Promise<void> {
    if (appEnvironment.isDesktopEnv()) {
      await httpClient.httpPost("/api/images/download-image", { url });
    }
  },

  readFileToBase64: (file: Blob): Promise<string> =>
    new Promise((resolve, reject) => {
      const reader = new FileReader();
      reader.onload = () => resolve(reader.result as string);
      reader.onerror = () => reject(reader.error);
      reader.readAsDataURL(file);
    }),
};
