const units = ["Bytes", "KB", "MB", "GB", "TB"];

/** "1.5 KB": in the largest unit that keeps the number at least 1. */
export function formatBytes(bytes: number): string {
  const power = bytes < 1 ? 0 : Math.floor(Math.log(bytes) / Math.log(1024));
  const unit = Math.min(power, units.length - 1);
  return `${Number((bytes / 1024 ** unit).toFixed(2))} ${units[unit]}`;
}
