/*
 * Answers the page's requests for documents, kept versions, start-up data and settings. Handlers
 * check a body with the readers of `requestBodies.ts` before they write, and refuse by throwing.
 * New and duplicated documents share one path that adds the row and its place in the tree
 * together. Settings are stored as texts under a key, so what a route writes here must suit what
 * `createInitAnswer` reads back at the next start. Two of them, `lastEditingDocumentId` and
 * `shortStarts`, work together to decide which document opens by itself.
 */
import {
  type ActiveDocumentAnswer,
  type DocumentHistoryAnswer,
  type DocumentNode,
  type DocumentRecord,
  type InitAnswer,
  type StoredGeneralSettings,
  storePaths,
} from "../../renderer/model/records/storeTypes.ts";
import { log } from "../log.ts";
import { checkDocumentText, createEmptyDocumentText } from "./documentText.ts";
import type { DocumentRow, LocalDb } from "./localDb.ts";
import type { LocalRequestRouter } from "./localRequestRouter.ts";
import { buildRendererTree } from "./rendererTree.ts";
import {
  readDirectoryId,
  readFields,
  readGeneralSettings,
  readName,
  readText,
} from "./requestBodies.ts";
import { findTarget } from "./treeRoutes.ts";

/** So often in a row a start may end before its document has stood for a while. */
const mostShortStarts = 3;

const missingMessage = "The document is no longer in the store";

/** Documents, their histories, the start-up data and the user's settings. */
export function addStoreRoutes(router: LocalRequestRouter, db: LocalDb) {
  router.get(storePaths.init, () => createInitAnswer(db));

  router.get(storePaths.activeDocument, (): ActiveDocumentAnswer => {
    const row = db.showDocument(getLastDocumentId());
    return row
      ? { status: "found-document", documentResponse: toRecord(row, db) }
      : { status: "not-found" };
  });

  router.get(storePaths.document(":id"), ({ params: { id = "" } }) => {
    const row = db.showDocument(id);
    if (!row) throw new Error(missingMessage);
    return toRecord(row, db);
  });

  router.put(storePaths.documentContent(":id"), ({ params, body }) => {
    const text = readText(body);
    // Stands before the update, so that a text on which the check throws never replaces the stored
    // one.
    checkDocumentText(text);
    db.updateDocumentContent(params.id ?? "", text);
    return {};
  });

  router.put(storePaths.documentEditing(":id"), ({ params }) => {
    // The look-up throws for a document that is gone, so the setting isn't pointed at a missing
    // one. The count of short starts begins anew here.
    db.updateSetting("lastEditingDocumentId", findDocument(params.id).id);
    db.updateSetting("shortStarts", "0");
    return {};
  });

  // Somebody may only have had a look, so one start that ends at once is no sign yet.
  router.delete(storePaths.documentEditing(":id"), ({ params }) => {
    // A document other than the remembered one has no say in the count.
    if (getLastDocumentId() !== params.id) return {};
    // Without a stored count the first short start gives 0 + 1 = 1 and the second 2, and the
    // document stays remembered. The third gives 3, which reaches `mostShortStarts`, and the
    // document is forgotten. The count itself goes back to 0 when an editing request is put.
    const starts = Number(db.getSettings().get("shortStarts") ?? 0) + 1;
    db.updateSetting("shortStarts", String(starts));
    if (starts >= mostShortStarts) db.updateSetting("lastEditingDocumentId", "");
    return {};
  });

  router.put(storePaths.documentRename(":id"), ({ params, body }) => {
    db.renameDocument(params.id ?? "", readName(readFields(body)));
    return {};
  });

  router.post(storePaths.newDocument, ({ body }) =>
    addDocument(body, { data: createEmptyDocumentText(), settings: null }),
  );

  // Text and settings come from the found row, the name and the directory from the request.
  router.post(storePaths.documentDuplicate(":id"), ({ params, body }) =>
    addDocument(body, findDocument(params.id)),
  );

  router.get(
    storePaths.documentHistory(":id"),
    ({ params }): DocumentHistoryAnswer => ({
      docs: db
        .getDocumentHistories(params.id ?? "")
        .map(({ id, updatedDate }) => ({ docKey: id, lastUpdated: updatedDate })),
    }),
  );

  router.post(
    storePaths.historyContent(":id", ":docKey"),
    ({ params: { id = "", docKey = "" }, body }): DocumentRecord => {
      const { docName, createDate } = readFields(body);
      const snapshot = db.getSnapshot(docKey);
      // Refuses both a version that doesn't exist, where the left side is undefined, and one that
      // belongs to another document.
      if (snapshot?.documentId !== id) {
        throw new Error("This version of the document is no longer kept");
      }
      const { data } = snapshot;
      const name = readName({ name: docName });
      // The record carries the key of the version as its id, not the id of the document.
      return { id: docKey, name, data, historyInfo: { createDate: createDate as string | number } };
    },
  );

  router.put(storePaths.sidebarWidth(":width"), ({ params: { width = "" } }) => {
    // Digits with an optional fraction: "240" and "240.5" pass, while "-5", "1e3" and ".5" don't.
    // `createInitAnswer` can therefore turn the stored text into a number.
    if (!/^\d+(\.\d+)?$/.test(width)) throw new Error("The width of the sidebar is no number");
    db.updateSetting("sidebarWidth", width);
    return {};
  });

  router.put(storePaths.mathTemplates, ({ body }) => {
    const text = readText(body);
    // Called for its check alone: the text must parse to a record, but is stored just as it came.
    readFields(text);
    db.updateSetting("mathTemplates", text);
    return {};
  });

  router.put(storePaths.generalSettings, ({ body }) => {
    // Written as JSON again from the checked value, so a body that came as text isn't wrapped in a
    // second layer of quotes.
    db.updateSetting("generalSettings", JSON.stringify(readGeneralSettings(body)));
    return {};
  });

  router.put(storePaths.hideQuickToolBar, ({ body }) => {
    // Stored as "true" or "false", which `createInitAnswer` compares as text.
    db.updateSetting("hideQuickToolBar", String(readFields(body).hideQuickToolBar === true));
    return {};
  });

  function getLastDocumentId(): string {
    return db.getSettings().get("lastEditingDocumentId") ?? "";
  }

  function findDocument(id = ""): DocumentRow {
    const row = db.getDocument(id);
    if (!row) throw new Error(missingMessage);
    return row;
  }

  function addDocument(
    body: unknown,
    source: Pick<DocumentRow, "data" | "settings">,
  ): DocumentNode {
    const fields = readFields(body);
    // Name and body are checked before the transaction begins.
    const name = readName(fields);
    return db.transaction(() => {
      const tree = db.getTree();
      // Looked up before the row is added, so an unknown directory ends the request before
      // anything is written. The target is a node inside `tree`: pushing the id to it changes what
      // `saveTree` stores.
      const target = findTarget(tree, readDirectoryId(fields));
      const id = db.addDocument({ name, data: source.data, settings: source.settings });
      target.documentIds.push(id);
      db.saveTree(tree);
      return { id, name };
    });
  }
}

function createInitAnswer(db: LocalDb): InitAnswer {
  const settings = db.getSettings();
  const sidebarWidth = settings.get("sidebarWidth");
  const generalSettings = settings.get("generalSettings");
  return {
    user: {
      isAnonymous: false,
      isFirstLogin: false,
      settings: {
        sidebarWidth: sidebarWidth === undefined ? undefined : Number(sidebarWidth),
        hideQuickToolBar: settings.get("hideQuickToolBar") === "true",
        mathTemplates: settings.get("mathTemplates"),
        generalSettings: generalSettings === undefined ? undefined : parseSettings(generalSettings),
      },
    },
    tree: buildRendererTree(db),
    store: db.getIdentity(),
    sharedTree: { id: null, documents: [], directories: [] },
  };
}

/** Damaged ones count as absent: they must not keep the documents away. */
function parseSettings(text: string): StoredGeneralSettings | undefined {
  try {
    // The same check as on writing, so a stored text that the route would refuse today ends in the
    // catch.
    return readGeneralSettings(text);
  } catch (error) {
    log.error("The general settings can't be read: ", error);
    return undefined;
  }
}

/**
 * Adds the id of the store to the row's fields, so the page can tell which store a record came
 * from.
 */
function toRecord(row: DocumentRow, db: LocalDb): DocumentRecord {
  const { id, name, data, settings, updatedDate } = row;
  return { id, name, data, settings, updatedDate, storeId: db.getIdentity().id };
}
