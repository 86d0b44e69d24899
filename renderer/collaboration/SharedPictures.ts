import { logService } from "../model/environment/logService.ts";
import { immutableUpdate } from "../model/records/immutableUpdate.ts";
import type { EditorModel } from "../model/records/types.ts";
import { shrinkPicture } from "../services/shrinkPicture.ts";
import { uploadService } from "../services/uploadService.ts";
import type { RootOperations } from "./crdt/types.ts";

/**
 * The pictures that the user puts into a shared document, or has put there before it was shared. The
 * host keeps them in the user's own store, where nobody else gets them, so the document is given the
 * pictures themselves.
 */
export class SharedPictures {
  /** What stands in the document in place of each address; nothing while it is being read. */
  readonly #contents = new Map<string, string | undefined>();
  #isDue = false;

  /** To be told what the document holds at first, and then what the user changes. */
  notice(content: EditorModel | RootOperations): void {
    const found = JSON.stringify(content).matchAll(/"(data-resources\/[\w.-]+)"/g);
    for (const [, address = ""] of found) {
      if (this.#contents.has(address)) this.#isDue = true;
      else void this.#read(address);
    }
  }

  /** The same document if no picture has been read since the last time. */
  embed(editor: EditorModel): EditorModel {
    if (!this.#isDue) return editor;
    this.#isDue = false;
    return this.#replace(editor) as EditorModel;
  }

  async #read(address: string): Promise<void> {
    this.#contents.set(address, undefined);
    try {
      const response = await fetch(address);
      // It lies in somebody else's store.
      if (!response.ok) return;
      const picture = await shrinkPicture(await response.blob());
      this.#contents.set(address, await uploadService.readFileToBase64(picture));
      this.#isDue = true;
    } catch (error) {
      logService.error(error);
    }
  }

  /** Addresses stand in blocks, and in the shapes of diagrams. */
  #replace(value: unknown): unknown {
    if (typeof value === "string") return this.#contents.get(value) ?? value;
    if (typeof value !== "object" || !value) return value;
    if (Array.isArray(value)) {
      return immutableUpdate.mapItems(value, (item) => this.#replace(item));
    }
    const fields = Object.entries(value).map(([key, each]) => [key, this.#replace(each)]);
    return immutableUpdate.merge(value, Object.fromEntries(fields));
  }
}
