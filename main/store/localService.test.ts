/*
 * Checks the store through the requests that a page would send, from the first start to the move
 * into another folder. `openTestStore` gives a service on a folder of its own or on a given one,
 * `ask` sends a request and `readTree` shows the resulting tree. Several tests go behind the
 * service's back, with SQL or by replacing files, and then ask it again. Where a folder is opened
 * a second time, the first service has to be closed before, unless the refusal itself is what is
 * tested.
 */
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import Database from "better-sqlite3";
import { describe, expect, it, vi } from "vitest";
import type {
  ActiveDocumentAnswer,
  DirectoryNode,
  DocumentHistoryAnswer,
  DocumentNode,
  DocumentRecord,
  InitAnswer,
  TreeNodeRef,
} from "../../renderer/model/records/storeTypes.ts";
import { documentText, makeFolder, openTestStore } from "./testStore.ts";

describe("start", () => {
  it("makes a store with a welcome document once, and opens it again", async () => {
    const first = openTestStore();
    const tree = await first.readTree();
    expect(tree.documents).toEqual([{ id: expect.any(String), name: "Welcome Document" }]);
    // The router cuts off everything from the question mark on, so this is matched like the plain
    // address.
    const active = await first.ask<ActiveDocumentAnswer>("get", "/api/documents/active2?x=&");
    expect(active.documentResponse?.id).toBe(tree.documents[0]?.id);
    await first.service.close();

    const second = openTestStore(first.folder);
    expect(await second.readTree()).toEqual(tree);
  });

  it("begins anew after a first start that was cut off", async () => {
    const folder = makeFolder();
    // Neither file can be read as a database, and there is no `database.sqlite` beside them. The
    // folder therefore still counts as one without a store, and the single welcome document shows
    // that a complete one was made.
    writeFileSync(join(folder, "database.sqlite.new"), "SQLite format 3");
    writeFileSync(join(folder, "database.sqlite.new-journal"), "half a journal");
    expect((await openTestStore(folder).readTree()).documents).toHaveLength(1);
  });

  // A sound SQLite file that merely lacks the store's tables: it can be opened, and fails only
  // when those are looked for.
  const foreignDatabase = (path: string) => new Database(path).exec("CREATE TABLE a (b)").close();
  // The last value is the detail expected in the message. "SQLITE_CANTOPEN" also picks the case in
  // which no store may be created, and with it the other sentence for the user.
  it.each<[string, (path: string) => void, string]>([
    ["text", (path) => writeFileSync(path, "no database at all".repeat(99)), "SQLITE_NOTADB"],
    ["an empty file", (path) => writeFileSync(path, ""), "no such table"],
    ["another program's database", foreignDatabase, "no such table"],
    ["a missing file of a known store", () => {}, "SQLITE_CANTOPEN"],
  ])("never puts an empty store in the place of %s", async (_name, write, details) => {
    const folder = makeFolder();
    const path = join(folder, "database.sqlite");
    write(path);
    // The bytes of the file, or `false` where there is none. The same expression at the end thus
    // shows both that a file was left as it was and that no new one has appeared.
    const before = existsSync(path) && readFileSync(path);
    // In the first three cases a new store would be allowed. The file that is already there has to
    // prevent it, even when it is empty.
    const { service, ask } = openTestStore(folder, {
      mayCreateStore: details !== "SQLITE_CANTOPEN",
    });
    // `[^]*` also matches line breaks, so the sentence for the user and the detail from SQLite may
    // stand on different lines.
    const failure = expect.objectContaining({
      isCritical: true,
      message: expect.stringMatching(
        `${details === "SQLITE_CANTOPEN" ? "not where they were" : "has been corrupted"}[^]*${details}`,
      ),
    });
    await expect(service.started).rejects.toEqual(failure);
    // A request after the failed start gets the same error, not a vaguer one that comes from the
    // missing connection.
    await expect(ask("get", "/api/init2")).rejects.toEqual(failure);
    expect(existsSync(path) && readFileSync(path)).toEqual(before);
  });

  it("leaves the store to the program that has it, and opens it when that has ended", async () => {
    const first = openTestStore();
    await first.readTree();
    const second = openTestStore(first.folder);
    // The dot doesn't match a line break, so the promise about the documents has to begin the
    // second line.
    const refusal = /^Another program.*\nYour documents are safe/;
    await expect(second.service.started).rejects.toThrow(refusal);
    // The same lock counts for a move: a service with a store of its own can't take over a folder
    // that another one has open.
    await expect(openTestStore().service.moveDataFolder(first.folder)).rejects.toThrow(
      "Another program is using your documents. Please close it",
    );
    await first.service.close();
    // The spy calls the real clock until it is given a value, so the argument is the true time
    // plus ten seconds. After that the clock stands still there, until the mocks are restored. The
    // second service, which has failed once, is then asked again without a real wait.
    vi.spyOn(Date, "now").mockReturnValue(Date.now() + 10_000);
    expect((await second.readTree()).documents).toHaveLength(1);
    vi.restoreAllMocks();
  });

  it("leaves a store alone that a newer version has changed", async () => {
    const first = openTestStore();
    await first.service.close();
    // A migration that this program doesn't know marks the store as changed by a newer version.
    // The entry is made after the service has closed, so it is found at the next start.
    first.runSql("INSERT INTO Migration VALUES ('999-later', 0)");
    const { service } = openTestStore(first.folder);
    await expect(service.started).rejects.toThrow(/newer version.*\nNothing was changed/);
  });

  it("has a place for every document, whatever became of the tree", async () => {
    const first = openTestStore();
    const post = (url: string, name: string, directoryId?: string) =>
      first.ask<DocumentNode>("post", url, { name, directoryId });
    // "lost" holds the directory "kept" and the document "outer"; "kept" holds "inner". The steps
    // below damage first the rows, then the text of the tree, then its depth.
    const lost = await post("/api/directories", "lost");
    const kept = await post("/api/directories", "kept", lost.id);
    const inner = await post("/api/document", "inner", kept.id);
    const outer = await post("/api/document", "outer", lost.id);
    const before = await first.readTree();

    // Only the row goes, while the tree's text still names the directory. What lay directly in it
    // comes to the top: "outer" after the documents that were there, and "kept" with "inner" still
    // inside.
    first.runSql("DELETE FROM Directory WHERE name = 'lost'");
    const tree = await first.readTree();
    expect(tree.documents).toEqual([...before.documents, outer]);
    expect(tree.directories).toMatchObject([{ id: kept.id, documents: [inner] }]);

    // Fifty characters of the tree are no valid JSON. The nesting is lost with it, but the rows
    // still tell which documents and directories exist, so they all appear at the top.
    first.runSql("UPDATE DocumentTree SET data = substr(data, 1, 50)");
    const { directories, documents } = await first.readTree();
    // Sorting makes the check independent of the order in which the documents are found. It goes
    // by character codes, which puts the capital W before the small letters.
    expect(documents.map(({ name }) => name).sort()).toEqual([
      "Welcome Document",
      "inner",
      "outer",
    ]);
    expect(directories).toMatchObject([{ id: kept.id, documents: [] }]);

    first.runSql(
      `WITH RECURSIVE Number (id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM Number WHERE id < 2000)
       INSERT INTO Directory (id, name, createdDate, updatedDate) SELECT id, id, 0, 0 FROM Number`,
    );
    // Directory 1 holds 2, which holds 3, and so on down to 2000. The 2001 closings are one for
    // each of these and one for the root.
    const deep = Array.from({ length: 2000 }, (_, index) => `{"id":"${index + 1}","directories":[`);
    const data = `{"directories":[${deep.join("")}${"]}".repeat(2001)}`;
    first.runSql("UPDATE DocumentTree SET data = $data", { data });
    // The store now has 2001 directories: the 2000 new ones and "kept". With 1502 at the top, 499
    // are still nested. So a tree that is too deep is cut, and what lies below the cut moves up
    // and isn't lost.
    expect((await first.readTree()).directories).toHaveLength(1502);
  });

  it("saves again when a folder that was moved away is back", async () => {
    const { ask, folder, readTree } = openTestStore();
    const id = (await readTree()).documents[0]?.id;
    const save = (text: string) => ask("put", `/api/documents/${id}/content`, documentText(text));
    // The service keeps its connection while the path is gone. The save fails, and so does the
    // attempt to open the file again, which leaves the old connection in place for later.
    renameSync(folder, `${folder}-moved`);
    await expect(save("lost")).rejects.toThrow("folder of your documents");
    renameSync(`${folder}-moved`, folder);
    // The same service goes on without a restart, because the file can be opened under its path
    // again.
    await save("kept");
    expect(await ask("get", `/api/documents/${id}`)).toMatchObject({ data: documentText("kept") });
  });

  it("reads from a read-only file and says why it can't save", async () => {
    const first = openTestStore();
    await first.service.close();
    const path = join(first.folder, "database.sqlite");
    const file = readFileSync(path);
    // A file with a newer write version is read-only for SQLite, whoever runs this test.
    file[18] = 3;
    writeFileSync(path, file);
    const { ask, readTree } = openTestStore(first.folder);
    // Opening and reading have to work first; only the save may fail.
    const id = (await readTree()).documents[0]?.id;
    await expect(ask("put", `/api/documents/${id}/content`, documentText("x"))).rejects.toThrow(
      "is in readonly mode",
    );
  });
});

describe("documents", () => {
  it("keeps a saved text and the one that it replaced", async () => {
    const { ask, readTree } = openTestStore();
    const { id } = await ask<DocumentNode>("post", "/api/document", { name: "Waves" });
    expect((await readTree()).documents.at(-1)).toEqual({ id, name: "Waves" });
    const empty = await ask<DocumentRecord>("get", `/api/documents/${id}?`);
    expect(await ask("get", `/api/doc-history/${id}`)).toEqual({ docs: [] });

    await ask("put", `/api/documents/${id}/content`, documentText("a"));
    // The same text again is no change, so it adds nothing to the history. The one entry expected
    // below holds the text of the new document, which the first save replaced.
    await ask("put", `/api/documents/${id}/content`, documentText("a"));
    const saved = await ask<DocumentRecord>("get", `/api/documents/${id}`);
    expect(saved.data).toBe(documentText("a"));

    const { docs } = await ask<DocumentHistoryAnswer>("get", `/api/doc-history/${id}`);
    expect(docs).toHaveLength(1);
    const docKey = docs[0]?.docKey;
    const body = { docName: "Waves", createDate: 5 };
    // The date comes back from the request as `historyInfo`, while the text comes from the history
    // entry.
    expect(await ask("post", `/api/doc-history/${id}/${docKey}/content`, body)).toEqual({
      id: docKey,
      name: "Waves",
      data: empty.data,
      historyInfo: { createDate: 5 },
    });
  });

  it("replaces a text that a cloud folder brought only after saying so", async () => {
    const { ask, folder, readTree } = openTestStore();
    const id = (await readTree()).documents[0]?.id;
    const read = () => ask<DocumentRecord>("get", `/api/documents/${id}`);
    const save = (text: string) => ask("put", `/api/documents/${id}/content`, documentText(text));
    const path = join(folder, "database.sqlite");
    // Reading and saving both note the date of the stored text as the one that the page has seen.
    // Without a noted date, the first save would accept whatever text is there.
    await read();
    await save("home");
    const elsewhere = join(makeFolder(), "database.sqlite");
    // The rename puts a different file under the path while the store has the old one open. The
    // write keeps the file and changes its bytes under the open connection. The store has to
    // notice the other text both times.
    const replaceFile = {
      "another file": () => renameSync(elsewhere, path),
      "the same file, written anew": () => writeFileSync(path, readFileSync(elsewhere)),
    };
    for (const [way, replace] of Object.entries(replaceFile)) {
      writeFileSync(elsewhere, readFileSync(path));
      const office = new Database(elsewhere);
      // The date moves on by a second, as after a save elsewhere. The difference from the noted
      // date, not the text, is what makes the next save fail.
      office
        .prepare("UPDATE Document SET data = ?, updatedDate = updatedDate + 1000 WHERE id = ?")
        .run(documentText(way), id);
      office.close();
      replace();
      // The new name is no sign that the page has seen the text.
      await ask("put", `/api/documents/${id}/rename`, { name: way });
      await expect(save("home again")).rejects.toThrow("changed meanwhile");
      // The refusal has noted the other text's date as seen, so the same save now succeeds and
      // puts that text into the history. The save after it shows that the page's own saves raise
      // no new refusal.
      await save("home again");
      await save(`home after ${way}`);
      const { docs } = await ask<DocumentHistoryAnswer>("get", `/api/doc-history/${id}`);
      const versions = docs.map(({ docKey }) =>
        ask<DocumentRecord>("post", `/api/doc-history/${id}/${docKey}/content`, { docName: "" }),
      );
      const texts = (await Promise.all(versions)).map(({ data }) => data);
      expect(texts).toContain(documentText(way));
    }
    expect((await read()).data).toBe(documentText("home after the same file, written anew"));
  });

  it("copies a document with its text and opens the last edited one next time", async () => {
    const { ask, readTree } = openTestStore();
    const source = (await readTree()).documents[0]?.id;
    await ask("put", `/api/documents/${source}/content`, documentText("copied"));
    const body = { name: "Copy", directoryId: null };
    const copy = await ask<DocumentNode>("post", `/api/documents/${source}/duplicate`, body);
    await ask("put", `/api/documents/${copy.id}/editing`);
    const active = await ask<ActiveDocumentAnswer>("get", "/api/documents/active2");
    expect(active.documentResponse).toMatchObject({ name: "Copy", data: documentText("copied") });
    // This names a document that isn't the one being edited, so the remembered one stays.
    await ask("delete", `/api/documents/${source}/editing`);
    expect(await ask("get", "/api/documents/active2")).toEqual(active);

    // Three of these in a row make the store forget the last edited document. The `put` between
    // them starts the count anew: two, then `put`, then two more still leave it remembered, and
    // the next one is the third.
    const startShortly = () => ask("delete", `/api/documents/${copy.id}/editing`);
    await startShortly();
    await startShortly();
    await ask("put", `/api/documents/${copy.id}/editing`);
    await startShortly();
    await startShortly();
    expect(await ask("get", "/api/documents/active2")).toEqual(active);
    await startShortly();
    expect(await ask("get", "/api/documents/active2")).toEqual({ status: "not-found" });
  });

  it.each<[string, "get" | "put" | "post", string, unknown]>([
    ["a text that was cut off", "put", "/api/documents/ID/content", documentText("x").slice(0, -9)],
    ["a text that is no document", "put", "/api/documents/ID/content", "{}"],
    ["an empty text", "put", "/api/documents/ID/content", ""],
    ["a save of an unknown document", "put", "/api/documents/none/content", documentText("x")],
    ["an unknown document", "get", "/api/documents/none", undefined],
    ["an unknown directory", "post", "/api/document", { name: "x", directoryId: "none" }],
    ["a document without a name", "post", "/api/document", {}],
    ["broken JSON", "post", "/api/document", "{"],
    ["settings that the page can't read", "put", "/api/user-settings/math-templates", "{"],
    ["an unknown address", "get", "/api/none", undefined],
  ])("refuses %s and goes on", async (_name, method, url, body) => {
    const { ask, readTree } = openTestStore();
    const before = await readTree();
    const id = before.documents[0]?.id ?? "";
    const document = await ask("get", `/api/documents/${id}`);
    // "ID" becomes the id of the welcome document; addresses without it stay as they are. Whatever
    // the reason for the refusal, neither that document nor the tree may differ afterwards.
    await expect(ask(method, url.replace("ID", id), body)).rejects.toThrow();
    expect(await ask("get", `/api/documents/${id}`)).toEqual(document);
    expect(await readTree()).toEqual(before);
  });
});

describe("the tree", () => {
  // Makes "outer" with "inner" in it and "text" in that, beside the welcome document at the top,
  // and returns their ids together with the store.
  async function openWithDirectories() {
    const store = openTestStore();
    const { ask } = store;
    const add = async <Node extends { id: string }>(
      url: string,
      name: string,
      directoryId?: string,
    ) => (await ask<Node>("post", url, { name, directoryId })).id;
    const outer = await add<DirectoryNode>("/api/directories", "outer");
    const inner = await add<DirectoryNode>("/api/directories", "inner", outer);
    const text = await add<DocumentNode>("/api/document", "text", inner);
    const welcome = (await store.readTree()).documents[0]?.id as string;
    return { ...store, outer, inner, text, welcome };
  }

  it("moves a directory with what is in it, but not into itself", async () => {
    const { ask, readTree, outer, inner, text, welcome } = await openWithDirectories();
    const before = await readTree();
    // The targets are the moved directory itself, one inside it, and one that doesn't exist. The
    // welcome document could go into the first two, so the unchanged tree shows that a refused
    // request moves nothing at all.
    for (const directoryId of [outer, inner, "none"]) {
      const nodes = [
        { id: welcome, type: "document" },
        { id: outer, type: "directory" },
      ];
      await expect(ask("put", "/api/tree/move", { nodes, directoryId })).rejects.toThrow();
    }
    expect(await readTree()).toEqual(before);

    // "text" lies in "inner", which is moved too. It stays in there and isn't put at the top by
    // itself, and "inner" comes after the emptied "outer".
    const nodes = [
      { id: text, type: "document" },
      { id: inner, type: "directory" },
    ];
    expect(await ask("put", "/api/tree/move", { nodes, directoryId: null })).toEqual({
      id: null,
      documentIds: [welcome],
      directories: [
        { id: outer, documentIds: [], directories: [] },
        { id: inner, documentIds: [text], directories: [] },
      ],
    });
  });

  it("deletes a directory with every document below it", async () => {
    const { ask, folder, readTree, outer, text, welcome } = await openWithDirectories();
    // The second save moves the first text into the history, so the deletion has to remove both
    // the document and an older version of it.
    for (const content of ["first secret", "second secret"]) {
      await ask("put", `/api/documents/${text}/content`, documentText(content.repeat(999)));
    }
    const deleteNode = (id: string, type: string) =>
      ask("put", "/api/tree/delete", { idInfo: [{ id, type }] });
    expect(await deleteNode(outer, "directory")).toMatchObject({ documentIds: [welcome] });
    await expect(ask("get", `/api/documents/${text}`)).rejects.toThrow("no longer in the store");
    // Looks at the raw bytes of the file, where the text of a deleted row could remain although no
    // query finds it any more.
    expect(readFileSync(join(folder, "database.sqlite")).includes("secret")).toBe(false);
    expect(await ask("get", `/api/doc-history/${text}`)).toEqual({ docs: [] });
    // With the last document gone, the answer is this note and no longer the remaining tree.
    expect(await deleteNode(welcome, "document")).toEqual({ info: "none" });
    expect(await readTree()).toEqual({ id: null, documents: [], directories: [] });
    expect(await ask("get", "/api/documents/active2")).toEqual({ status: "not-found" });
  });

  it("keeps what is deleted as a file that gives the same again", async () => {
    const { ask, folder, readTree } = openTestStore();
    const backups = join(folder, "backups");
    mkdirSync(backups);
    const create = async (name: string, directoryId?: string) => {
      const { id } = await ask<DocumentNode>("post", "/api/document", { name, directoryId });
      await ask("put", `/api/documents/${id}/content`, documentText(name));
      return id;
    };
    const remove = (...idInfo: readonly TreeNodeRef[]) =>
      ask("put", "/api/tree/delete", { idInfo });
    const createDirectory = (name: string, parentId?: string) =>
      ask<DirectoryNode>("post", "/api/directories", { name, directoryId: parentId });
    const outer = await createDirectory('Class: "7a"');
    // A directory without any document in it leaves no file behind when it is deleted.
    await remove({ id: (await createDirectory("empty")).id, type: "directory" });
    expect(readdirSync(backups)).toEqual([]);

    const inner = await createDirectory("Exams", outer.id);
    const exam = await create("Exam", inner.id);
    await create("Notes", outer.id);
    // "Exam" is named by itself and also lies below "outer". The restored tree has to contain it
    // once, in its old place.
    await remove({ id: exam, type: "document" }, { id: outer.id, type: "directory" });
    const [file = ""] = readdirSync(backups);
    // The colon and both quotation marks of the directory's name have become hyphens, while the
    // space stays. The tree that is put back has the full name again, so that can't come from the
    // file name.
    expect(file).toMatch(/^deleted_.*_Class- -7a-\.tolvane$/);
    await ask("post", "/api/request-import-from-zip", { filePath: join(backups, file) });
    const [restored] = (await readTree()).directories;
    expect(restored).toMatchObject({
      name: 'Class: "7a"',
      documents: [{ name: "Notes" }],
      directories: [{ name: "Exams", documents: [{ name: "Exam" }] }],
    });
    const id = restored?.directories[0]?.documents[0]?.id;
    expect(await ask("get", `/api/documents/${id}`)).toMatchObject({ data: documentText("Exam") });
  });

  it("shows new names and the last collapsed state", async () => {
    const { ask, outer, inner, text } = await openWithDirectories();
    await ask("put", `/api/directories/${outer}/rename`, { name: "A" });
    await ask("put", `/api/documents/${text}/rename`, { name: "B" });
    // Three changes of the same directory in one request are applied in their order, so the last
    // one, collapsed, is what remains.
    const collapsedToggles = [true, false, true].map((collapsed) => ({ id: inner, collapsed }));
    await ask("put", "/api/tree/info", { collapsedToggles });
    expect(await ask("get", `/api/tree/dir/${outer}`)).toEqual({
      id: outer,
      name: "A",
      collapsed: false,
      documents: [],
      directories: [
        {
          id: inner,
          name: "inner",
          collapsed: true,
          documents: [{ id: text, name: "B" }],
          directories: [],
        },
      ],
    });
  });
});

it("answers the user's settings as they were stored, without damaged ones", async () => {
  const { ask, runSql } = openTestStore();
  const generalSettings = { displayStyleForInlineMath: true, complexObject: '{"uiTheme":"dark"}' };
  const mathTemplates = '{"items":[]}';
  await ask("put", "/api/user-settings/general-settings", { complexObject: "{}" });
  // Replaces the value of the line before under the same key, so only this one may come back.
  await ask("put", "/api/user-settings/general-settings", generalSettings);
  await ask("put", "/api/user-settings/math-templates", mathTemplates);
  // The width is part of the address, dot included, and comes back as a number.
  await ask("put", "/api/user-settings/side-bar-width/312.5");
  await ask("put", "/api/user-settings/hide-quick-tool-bar", { hideQuickToolBar: true });
  const readSettings = async () => (await ask<InitAnswer>("get", "/api/init2")).user.settings;
  const others = { mathTemplates, sidebarWidth: 312.5, hideQuickToolBar: true };
  expect(await readSettings()).toEqual({ generalSettings, ...others });
  // Twenty characters of the stored value are no valid JSON. That setting is then missing from the
  // answer, and the others still arrive.
  runSql("UPDATE UserSetting SET value = substr(value, 1, 20) WHERE key = 'generalSettings'");
  expect(await readSettings()).toEqual(others);
});

it("stores images from files and data addresses", async () => {
  const { service, folder } = openTestStore();
  const send = (method: "save-resource" | "save-resource-raw" | "get-resource", body: string) =>
    service.send({ method, body });
  // The byte 255 never occurs in UTF-8, so an image that was treated as text on its way would come
  // back different.
  const bytes = Buffer.from([137, 80, 78, 71, 0, 255]);
  writeFileSync(join(folder, "a.png"), bytes);
  const dataUrl = `data:image/png;base64,${bytes.toString("base64")}`;
  for (const answer of [
    await send("save-resource", join(folder, "a.png")),
    await send("save-resource-raw", dataUrl),
  ]) {
    const { link } = answer as { link: string };
    expect(await send("get-resource", link)).toEqual(bytes);
  }
  // The folder exists but is no file, and that is enough for the refusal.
  await expect(send("save-resource", folder)).rejects.toThrow("File Location is not valid");
  // The first is a well-formed id that nothing is stored under. The second would lead from the
  // folder of unused images to the database itself; it is refused as a file name, since an id has
  // to begin with a letter, a digit or an underscore.
  for (const id of ["none", "../database.sqlite"]) {
    expect(await send("get-resource", id)).toBeUndefined();
  }
});

describe("moving the data folder", () => {
  it("copies the store and takes no change that the copy would lack", async () => {
    const { ask, readTree, service, folder } = openTestStore();
    const id = (await readTree()).documents[0]?.id;
    const target = join(folder, "new");
    await service.moveDataFolder(target);
    // The copy is complete by now, so a later save would be missing from it. The old store refuses
    // to write from here on, but still answers reads, as the comparison below needs.
    await expect(ask("put", `/api/documents/${id}/content`, documentText("x"))).rejects.toThrow(
      "save again after the restart",
    );
    expect(readdirSync(target)).toEqual(["database.sqlite", "in-use.lock"]);
    const readStart = (store: { ask: typeof ask }) => store.ask<InitAnswer>("get", "/api/init2");
    // The moved store answers with the same id as the old one, because the move has noted that id
    // in the copy together with the target folder.
    expect(await readStart(openTestStore(target))).toEqual(await readStart({ ask }));

    // A copy that somebody else may have is another store.
    const copy = makeFolder();
    // The note of the move is copied along, but it names the target folder. Elsewhere it doesn't
    // count, and the id is formed with the new folder.
    copyFileSync(join(target, "database.sqlite"), join(copy, "database.sqlite"));
    const { store } = await readStart(openTestStore(copy));
    expect(store?.id).not.toBe((await readStart({ ask })).store?.id);
  });

  it("takes a store that is there, and refuses what a cut-off copy left", async () => {
    const { ask, readTree, service, folder } = openTestStore();
    const id = (await readTree()).documents[0]?.id;
    const damaged = join(folder, "damaged");
    mkdirSync(damaged);
    // Leaves a valid database file without any tables.
    new Database(join(damaged, "database.sqlite")).exec("VACUUM").close();
    await expect(service.moveDataFolder(damaged)).rejects.toThrow("can not be used as the store");
    // A move that was refused must not leave the store closed to changes.
    await ask("put", `/api/documents/${id}/content`, documentText("still saved"));

    const other = openTestStore();
    const tree = await other.readTree();
    await other.service.close();
    // The store in the target is taken as it is: its own tree is found there afterwards, not that
    // of the store that was open.
    await service.moveDataFolder(other.folder);
    expect(await openTestStore(other.folder).readTree()).toEqual(tree);
  });
});
