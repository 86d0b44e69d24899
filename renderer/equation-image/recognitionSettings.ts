import { httpClient } from "../services/httpClient.ts";

/** What the application's settings file names; without it no image can be read. */
export interface RecognitionSettings {
  /** The folder with the manifest and the worker's files, which the host passes on. */
  readonly baseUrl: string;
  /** SHA-256 of the only worker script that may run here, in hexadecimal digits. */
  readonly workerDigest: string;
}

let loading: Promise<RecognitionSettings | undefined> | undefined;

/** Asked for once; a failure counts as none, until the next time. */
export const recognitionSettings = {
  load(): Promise<RecognitionSettings | undefined> {
    loading ??= httpClient
      .httpGet("/api/commands/recognition-settings")
      .then((response) => response.json())
      .then(({ isSetUp, workerDigest }: { isSetUp?: boolean; workerDigest?: string }) =>
        isSetUp && workerDigest ? { baseUrl: recognitionBaseUrl(), workerDigest } : undefined,
      )
      .catch(() => {
        loading = undefined;
        return undefined;
      });
    return loading;
  },
};

const recognitionBaseUrl = (): string => new URL("/recognition/", location.href).href;
