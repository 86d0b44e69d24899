// What the store knows of the saved text of a document. It never rewrites one that the page sent.
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import { newDocumentVersion } from "../../renderer/model/records/savedDocument.ts";

const imageLinkStart = "data-resources/";

export function createEmptyDocumentText(): string {
  return JSON.stringify({ ...modelFactory.createEmptyEditor(), version: newDocumentVersion });
}

/** Throws unless the text is a whole document: half a text must never replace a good one. */
export function checkDocumentText(text: string) {
  let model: unknown;
  try {
    model = JSON.parse(text);
  } catch {
    throw new Error("The text of the document is incomplete, so it was not saved");
  }
  if (typeof model !== "object" || !model || !Array.isArray((model as { lines?: unknown }).lines)) {
    throw new Error("The text is not a document, so it was not saved");
  }
}

/**
 * The ids of all stored images that a text mentions, wherever in the document they stand. Ids hold
 * no character that JSON escapes, so nothing needs to be parsed.
 */
export function findImageIds(text: string): string[] {
  return Array.from(text.matchAll(/data-resources\/([\w.-]+)/g), (match) => match[1] as string);
}

/** The text with other image ids; ids that the map lacks stay. */
export function replaceImageIds(text: string, newIds: ReadonlyMap<string, string>): string {
  if (newIds.size === 0) return text;
  return JSON.stringify(
    JSON.parse(text, (key, value) => {
      if (key === "text" || typeof value !== "string" || !value.startsWith(imageLinkStart)) {
        return value;
      }
      const newId = newIds.get(value.slice(imageLinkStart.length));
      return newId === undefined ? value : imageLinkStart + newId;
    }),
  );
}
