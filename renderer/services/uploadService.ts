import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { AbortError, CancellationToken } from "../model/environment/asyncUtils.ts";
import { httpClient } from "./httpClient.ts";

/** What the online host says before an upload: the fields that allow it, and the final name. */
export interface UploadInfo {
  readonly imagePolicy: FormFields;
  readonly thumbnailPolicy: FormFields;
  readonly newFileName: string;
  readonly folderName: string;
}

type FormFields = Readonly<Record<string, string>>;

export interface ImageList {
  readonly images: readonly LibraryImage[];
  readonly folder: string;
}

export interface LibraryImage {
  /** The stored file name. */
  readonly key: string;
  /** Milliseconds since 1970. */
  readonly lastModified: number;
  /** Bytes. */
  readonly size: number;
}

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

  /** For the user: why the image wasn't stored, where that is known. */
  describeFailure: (error: unknown): string =>
    `Upload Image Failed!${httpClient.isManagedError(error) ? ` ${error.message}` : ""}`,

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

  // The user's images on the online host, for a page without a host of its own

  async requestUploadInfo(fileName: string, operation?: CancellationToken): Promise<UploadInfo> {
    const url = "/api/images/request-upload-info";
    const answer = await httpClient.httpPost(url, { fileName }, undefined, operation);
    return answer.json();
  },

  async getImageList(): Promise<ImageList> {
    const answer = await httpClient.httpGet("/api/images/list");
    return answer.json();
  },

  async deleteImages(imageNames: readonly string[]): Promise<void> {
    await httpClient.httpDelete("/api/images/list", { imageNames });
  },

  /** A request of its own kind, since only this one tells how far it is. */
  uploadFile(
    file: Blob,
    name: string,
    fields: FormFields,
    onProgress: (fraction: number) => void,
    operation = new CancellationToken(),
  ): Promise<void> {
    return new Promise<void>((resolve, reject) => {
      const host = appEnvironment.getUserImageUrl();
      if (!host) throw new Error("No host for online images is set up.");
      operation.check();
      const form = new FormData();
      for (const [field, value] of Object.entries(fields)) {
        if (value) form.append(field === "contentType" ? "Content-Type" : field, value);
      }
      form.append("file", file, name);
      const request = new XMLHttpRequest();
      const unregister = operation.onCancel(() => request.abort());
      request.upload.onprogress = ({ lengthComputable, loaded, total }) =>
        onProgress(lengthComputable ? loaded / total : 0.5);
      request.onabort = () => reject(new AbortError());
      request.onerror = () => reject(new Error("Upload Failed, please try again "));
      request.onload = () => {
        if ([200, 201, 204].includes(request.status)) resolve();
        else reject(new Error(`Upload Error, status code: ${request.status}`));
      };
      request.onloadend = unregister;
      request.open("POST", `${host}/`);
      request.send(form);
    });
  },

  readFileToBase64: (file: Blob): Promise<string> =>
    new Promise((resolve, reject) => {
      const reader = new FileReader();
      reader.onload = () => resolve(reader.result as string);
      reader.onerror = () => reject(reader.error);
      reader.readAsDataURL(file);
    }),
};
