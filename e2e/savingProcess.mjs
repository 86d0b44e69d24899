// Saves documents without a pause until it is killed, and prints each save that was answered as
// done. With a folder as second argument it also moves the data there in the meantime.
const [builtFile = "", newFolder] = process.argv.slice(2);
const { startApplication } = await import(builtFile);
const { window } = (await startApplication({ headless: true })).shell;

while (!(await window.evaluate("location.pathname === '/index.html'"))) await pause(20);
await window.evaluate(`void (send = (method, path, body) =>
  fetch(path, { method, body, headers: { "Content-Type": "text/plain" } }).then(async (response) => ({ ok: response.ok, body: await response.json() })))`);

const saved = new Set();
for (const name of ["a", "b", "c"]) {
  const { body } = await send("POST", "/api/document", { name });
  saveForever(body.id);
}
while (saved.size < 3) await pause(5);
console.log("saving");
if (newFolder) {
  console.log("moving");
  const { body } = await send("GET", "/api/commands/request-change-data-location");
  const { dataBackupLocation } = (await send("GET", "/api/commands/offline-info")).body;
  const folders = { dataLocation: body.location, dataBackupLocation };
  await send("POST", "/api/commands/save-data-location", folders);
  console.log("moved");
}

/** @param {string} id */
async function saveForever(id) {
  for (let version = 1; ; version++) {
    // Large enough that a kill hits the middle of a write.
    const text = `JSON.stringify({ lines: [], version: ${version}, filler: "x".repeat(1e6) })`;
    const { ok } = await window.evaluate(`send("PUT", "/api/documents/${id}/content", ${text})`);
    if (!ok) await pause(5);
    else {
      saved.add(id);
      console.log(`${id} ${version}`);
    }
  }
}

/** @param {string} method @param {string} path @param {object} [body] */
function send(method, path, body) {
  const text = body && JSON.stringify(JSON.stringify(body));
  return window.evaluate(`send("${method}", "${path}", ${text})`);
}

/** @param {number} time */
function pause(time) {
  return new Promise((resolve) => setTimeout(resolve, time));
}
