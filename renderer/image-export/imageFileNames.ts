import type { ImageExportState } from "./types.ts";

/** Names the moment of the export, so that files don't replace each other. */
export function getFileName(
  kind: "math" | "diagram",
  imageType: ImageExportState["imageType"] | "ZIP",
): string {
  const now = new Date();
  const parts = [
    now.getFullYear(),
    now.getMonth() + 1,
    now.getDate(),
    now.getHours(),
    now.getMinutes(),
    now.getSeconds(),
  ];
  const time = parts.map((part) => String(part).padStart(2, "0")).join("-");
  return `${kind}-${time}.${imageType.toLowerCase()}`;
}
