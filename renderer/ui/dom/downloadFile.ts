/** Saves made content as a file, the way the browser saves downloads. */
export function downloadFile(content: Blob, name: string): void {
  const url = URL.createObjectURL(content);
  const link = document.createElement("a");
  link.href = url;
  link.download = name;
  link.click();
  // The browser has begun to read it by then
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}
