/*
 * Shows a download state as a progress bar with text, as an alert after an error, or as nothing
 * when there is no download or it is ready.
 */
import type { ReactElement } from "react";
import { ProgressIndicator } from "../ui/controls/ProgressIndicator.tsx";
import type { RecognitionDownloadState } from "./RecognitionAssetsDownload.ts";

interface RecognitionDownloadProgressProps {
  readonly download: RecognitionDownloadState | undefined;
}

export function RecognitionDownloadProgress({
  download,
}: RecognitionDownloadProgressProps): ReactElement | null {
  if (!download || download.status === "ready") return null;
  if (download.status === "error") return <p role="alert">{download.message}</p>;
  return (
    <ProgressIndicator
      strokeWidth={1}
      progress={download.progress ?? 0}
      text={describeDownload(download)}
    />
  );
}

/**
 * Uses what is known: 0.5 alone gives "Downloading… 50%", and byte counts are added only when both
 * are there. A progress of 0 still shows, because "0%" is a non-empty string.
 */
export function describeDownload({
  loadedBytes,
  progress,
  totalBytes,
}: Pick<RecognitionDownloadState, "loadedBytes" | "progress" | "totalBytes">): string {
  const percentage = progress === undefined ? undefined : `${Math.round(100 * progress)}%`;
  if (loadedBytes !== undefined && totalBytes !== undefined) {
    const text = `Downloading ${toMegabytes(loadedBytes)} / ${toMegabytes(totalBytes)}`;
    return percentage ? `${text} (${percentage})` : text;
  }
  return percentage ? `Downloading… ${percentage}` : "Downloading…";
}

/**
 * Megabytes are decimal here: 12,345,678 bytes become "12.3 MB".
 */
const toMegabytes = (bytes: number): string => `${(bytes / 1_000_000).toFixed(1)} MB`;
