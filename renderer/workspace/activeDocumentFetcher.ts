/*
 * Asks the server for the last open document and, if there is one, takes it through parsing,
 * preparation and a search for unsaved text before handing it over. Any other answer ends early
 * with just its status. The steps run one after another, since the later ones need the parsed
 * document.
 */
import { asyncUtils } from "../model/environment/asyncUtils.ts";
import {
  type ActiveDocumentAnswer,
  type LoadedDocument,
  storePaths,
} from "../model/records/storeTypes.ts";
import { documentPreparer } from "../services/documentPreparer.ts";
import { fetchedDocumentParser } from "../services/fetchedDocumentParser.ts";
import { httpClient } from "../services/httpClient.ts";
import { unsavedTexts } from "../services/unsavedTexts.ts";
import { lastDocument } from "./lastDocument.ts";

interface ActiveDocument {
  readonly status: ActiveDocumentAnswer["status"];
  /** Present when the status is "found-document". */
  readonly documentResponse?: LoadedDocument;
}

/** Fetches the document that was open last, ready to be shown. */
export const activeDocumentFetcher = {
  async fetch(sharedLink = ""): Promise<ActiveDocument> {
    const query = new URLSearchParams({ sharedLink });
    const response = await httpClient.httpGet(`${storePaths.activeDocument}?${query}&`);
    const answer: ActiveDocumentAnswer = await response.json();
    if (answer.status !== "found-document") {
      // The tree goes first: it shows what there is to open instead.
      await asyncUtils.delay(100);
      return { status: answer.status };
    }
    // Awaited before the document is parsed, so it is done even if a later step fails on the
    // content.
    await lastDocument.countStart(answer.documentResponse.id);
    const document = fetchedDocumentParser.handleDocumentResponse(answer.documentResponse);
    const fontFamilies = await documentPreparer.run(document.data);
    const unsavedText = await unsavedTexts.find(document);
    // Builds a new record with the two extra fields and leaves the parsed document as it was.
    return { status: answer.status, documentResponse: { ...document, fontFamilies, unsavedText } };
  },
};
