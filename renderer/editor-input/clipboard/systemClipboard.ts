/** Copied content: for other programs, and as the editor pastes it back. */
export interface ClipboardPayload {
  readonly text: string;
  readonly json: string;
  readonly html: string;
}

/**
 * What any editor of the page copied last, and the plain text that other programs got of it. As long
 * as they still have that text, pasting brings back the content with its structure.
 */
const internalClipboard = { copyText: "", systemText: "" };

/** The host leaves a copied picture alone on the clipboard, without its caption and size. Its file is
 * known again by the length. */
let copiedPicture: { readonly copyText: string; readonly fileSize: number } | undefined;

/** The system's clipboard where no clipboard event is at hand. */
export const systemClipboard = {
  keep,

  /** Once the picture is there. */
  async keepPicture(copyText: string): Promise<void> {
    const [item] = await navigator.clipboard.read();
    const file = await item?.getType("image/png");
    copiedPicture = file && { copyText, fileSize: file.size };
  },
  findPicture: (file: File): string | undefined =>
    file.size === copiedPicture?.fileSize ? copiedPicture.copyText : undefined,

  async write({ json, text }: ClipboardPayload): Promise<void> {
    keep(json, text);
    try {
      await navigator.clipboard?.writeText(text);
    } catch (error) {
      console.warn("Could not write to system clipboard; using internal clipboard", error);
    }
  },

  /** As a clipboard event brings it. */
  async read(): Promise<DataTransfer> {
    const { copyText, systemText } = internalClipboard;
    const data = new DataTransfer();
    data.setData("text/plain", copyText);
    try {
      const text = await navigator.clipboard.readText();
      if (copyText && withPlainBreaks(text) === systemText) return data;
      data.setData("text/plain", text);
      for (const item of await navigator.clipboard.read()) await take(item, data);
    } catch (error) {
      console.warn("Could not read all of the system clipboard", error);
    }
    return data;
  },

  /** At once, but only shortly after a click or a key press; false when the browser refuses. */
  writeNow(fill: (data: DataTransfer) => void): boolean {
    let isWritten = false;
    const write = (event: ClipboardEvent) => {
      event.preventDefault();
      // The editor would write its selection.
      event.stopImmediatePropagation();
      if (!event.clipboardData) return;
      fill(event.clipboardData);
      isWritten = true;
    };
    document.addEventListener("copy", write, true);
    try {
      document.execCommand("copy");
    } finally {
      document.removeEventListener("copy", write, true);
    }
    return isWritten;
  },

  /** The same for a text, which the paste button knows even where it can't read the clipboard. */
  writeTextNow(text: string): boolean {
    keep(text, text);
    return systemClipboard.writeNow((data) => data.setData("text/plain", text));
  },
};

async function take(item: ClipboardItem, data: DataTransfer): Promise<void> {
  for (const type of item.types) {
    const content = await item.getType(type);
    if (type.startsWith("text/")) data.setData(type, await content.text());
    else if (type.startsWith("image/")) data.items.add(new File([content], "image", { type }));
  }
}

function keep(copyText: string, systemText: string): void {
  internalClipboard.copyText = copyText;
  internalClipboard.systemText = withPlainBreaks(systemText);
}

/** Windows hands texts back with line breaks of its own. */
function withPlainBreaks(text: string): string {
  return text.replaceAll("\r\n", "\n");
}
