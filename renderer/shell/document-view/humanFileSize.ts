const units = ["KiB", "MiB", "GiB", "TiB"];
const base = 1024;

/** A number of bytes as people read it, with one decimal: "1.5 KiB". */
export function humanFileSize(bytes: number): string {
  if (Math.abs(bytes) < base) return `${bytes} B`;
  let value = bytes / base;
  let unit = 0;
  // What would round up to a whole larger unit is written in that one.
  while (Number(value.toFixed(1)) >= base && unit < units.length - 1) {
    value /= base;
    unit += 1;
  }
  return `${value.toFixed(1)} ${units[unit]}`;
}
