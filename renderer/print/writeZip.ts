export interface PackedFile {
  /** Its name in the ZIP, with folders. */
  readonly path: string;
  readonly data: Blob;
}

/** The code that packs is loaded when somebody needs it. */
export async function writeZip(files: readonly PackedFile[]): Promise<Blob> {
  const { BlobReader, BlobWriter, ZipWriter } = await import("@zip.js/zip.js");
  const zip = new ZipWriter(new BlobWriter("application/zip"), { useWebWorkers: false });
  for (const { path, data } of files) await zip.add(path, new BlobReader(data));
  return zip.close();
}
