import { parseForeignJson } from "../../model/records/savedDocument.ts";
import type { ColInfo, TreeNodeType } from "../../model/records/storeTypes.ts";
import { httpClient } from "../../services/httpClient.ts";
import { answerReader } from "../answerReader.ts";

/** What the link of a shared document leads to. */
export type ShareKind = "snapshot" | "readonly-realtime" | "full-realtime";

export interface DocumentShareRequest {
  readonly docId: string;
  /** The link that the document had before; it never gets another. */
  readonly link: string | undefined;
  /** Others edit it too, so the service has its text already. */
  readonly inSynced: boolean;
  readonly editorInfo:
    | "inactive"
    | { readonly isSaving: (id: string) => boolean; readonly save: (id: string) => Promise<void> };
}

/** The service's words for each kind in its addresses, and for the link in its answer. */
const shareWords: Readonly<Record<ShareKind, { prefix: string; linkField: string }>> = {
  snapshot: { prefix: "", linkField: "generatedLink" },
  "readonly-realtime": { prefix: "readonly-", linkField: "readonlyRealtimeLink" },
  "full-realtime": { prefix: "full-access-", linkField: "fullAccessRealtimeLink" },
};

/** Makes links to documents and directories, and opens and closes what they lead to. */
export const shareService = {
  /** How to join the others who edit the document; nothing when nobody can. */
  async getColInfo(docId: string): Promise<ColInfo | undefined> {
    const answer = await httpClient.httpGet(`/api/documents/col-info/${docId}`);
    const text = await answer.text();
    if (!text) return undefined;
    const info = parseForeignJson(text) as ColInfo | null;
    if (typeof info?.docUniqId !== "string" || typeof info.token !== "string") {
      throw new Error("The service gave an answer that can't be read");
    }
    return info;
  },

  /** Gives the link. The document is saved before anybody can follow it. */
  async enableDocumentShare(request: DocumentShareRequest, kind: ShareKind): Promise<string> {
    const { docId, editorInfo, inSynced } = request;
    const link = await generateAccessLink(request.link, "document", docId, kind);
    if (editorInfo !== "inactive" && !inSynced) {
      if (editorInfo.isSaving(docId)) {
        throw new Error("Document is saving, please try again after saved is finished");
      }
      await editorInfo.save(docId);
    }
    await setShared("document", docId, kind, true);
    return link;
  },

  /** The link stays and leads nowhere until the document is shared again. */
  disableDocumentShare: (docId: string, kind: ShareKind) =>
    setShared("document", docId, kind, false),

  async enableReadonlyDirectoryShare(dirId: string, known: string | undefined): Promise<string> {
    const link = await generateAccessLink(known, "directory", dirId, "snapshot");
    await setShared("directory", dirId, "snapshot", true);
    return link;
  },

  disableReadonlyDirectoryShare: (dirId: string) =>
    setShared("directory", dirId, "snapshot", false),
};

const addressOf = (type: TreeNodeType, id: string) =>
  `/api/${type === "document" ? "documents" : "directories"}/${id}`;

async function generateAccessLink(
  known: string | undefined,
  type: TreeNodeType,
  id: string,
  kind: ShareKind,
): Promise<string> {
  if (known) return answerReader.link(known);
  const { prefix, linkField } = shareWords[kind];
  const answer = await httpClient.httpGet(`${addressOf(type, id)}/${prefix}generate-link`);
  const links = (await answer.json()) as Readonly<Record<string, unknown>> | null;
  return answerReader.link(links?.[linkField]);
}

async function setShared(type: TreeNodeType, id: string, kind: ShareKind, shared: boolean) {
  await httpClient.httpPut(`${addressOf(type, id)}/${shareWords[kind].prefix}share`, { shared });
}
