/*
 * Turns the store's answer into the record that the page works with. The text is parsed once for
 * the record, and then its content, settings and colInfo are parsed again, since they can arrive
 * as JSON strings within it. Missing content stops the loading, whereas unreadable settings are
 * logged and replaced by empty ones.
 */
import { logService } from "../model/environment/logService.ts";
import { parseForeignJson, parseFromSavedModel } from "../model/records/savedDocument.ts";
import type {
  ColInfo,
  DocumentRecord,
  DocumentSettings,
  LoadedDocument,
} from "../model/records/storeTypes.ts";
import { anonymousPageStorage } from "./anonymousPageStorage.ts";

/** Makes the record that a tab holds of what the store answered. */
export const fetchedDocumentParser = {
  parseFullFetchedDocumentData: (text: string): LoadedDocument =>
    fetchedDocumentParser.handleDocumentResponse(parseForeignJson(text) as DocumentRecord),

  handleDocumentResponse(answer: DocumentRecord): LoadedDocument {
    // Taken out of the spread below because both are put back in parsed form.
    const { settings, colInfo, ...fields } = answer;
    // For an anonymous document the page's storage supplies the content, and answer.data is not
    // parsed.
    const { model: data, raw } = answer.isAnonymous
      ? anonymousPageStorage.loadPageContent()
      : { model: parseFromSavedModel(answer.data), raw: answer.data };
    if (!data) throw new Error("The document has no content");
    return {
      ...fields,
      data,
      originalFetchedDataJson: raw,
      settings: fetchedDocumentParser.parseDocumentSettings(settings),
      colInfo: fetchedDocumentParser.parseColInfo(colInfo),
      requestRandomKey: createRequestKey(),
    };
  },

  /** Settings that can't be read don't keep the document from its reader. */
  parseDocumentSettings(settings: DocumentRecord["settings"]): DocumentSettings {
    if (!settings) return {};
    if (typeof settings !== "string") return settings;
    const parsed = readRecord(settings);
    // The print part may be encoded once more: the text "{\"scale\":2}" becomes an object with
    // scale 2. If it can't be read, only print becomes empty and the other settings stay.
    return typeof parsed.print === "string"
      ? { ...parsed, print: readRecord(parsed.print) }
      : parsed;
  },

  parseColInfo(text: string | null | undefined): ColInfo | undefined {
    if (!text) return undefined;
    const colInfo = parseForeignJson(text) as ColInfo;
    return { ...colInfo, colModelLoaded: false, emptyModelAttachedToColInfo: true };
  },
};

export function createRequestKey(): string {
  return `reqr-${Math.random()}`;
}

function readRecord(text: string): DocumentSettings {
  try {
    const value = parseForeignJson(text);
    // The second test is for null, whose typeof is "object" too. Numbers, strings and null all end
    // as an empty record.
    if (typeof value === "object" && value) return value as DocumentSettings;
  } catch (error) {
    logService.warn(error);
  }
  return {};
}
