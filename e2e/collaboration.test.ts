// Somebody at the window, and somebody else, write one document over a real connection.
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CollaborationService } from "../renderer/collaboration/test-server/CollaborationService.ts";
import { createLinkedWebSocket } from "../renderer/collaboration/test-server/linkedWebSocket.ts";
import { RecordParticipant } from "../renderer/collaboration/test-server/RecordParticipant.ts";
import { serveWebSockets } from "../renderer/collaboration/test-server/serveWebSockets.ts";
import { modelFactory } from "../renderer/model/records/modelFactory.ts";
import {
  createUserFolder,
  startBuilt,
  waitForCaret,
  waitForText,
  waitUntil,
} from "./builtApplication.ts";
import { typeText } from "./keyboard.ts";
import { click } from "./mouse.ts";

let user: ReturnType<typeof createUserFolder>;
beforeEach(() => {
  // Has to happen before startBuilt, which takes the folder from the environment.
  user = createUserFolder();
});
afterEach(() => {
  user.remove();
  vi.unstubAllGlobals();
});

/** The store of the desktop knows no shared documents: the next one that opens becomes one. */
const shareNextDocument = `{
  const ask = fetch;
  globalThis.fetch = async (url, options) => {
    const answer = await ask(url, options);
    if (!/documents\\/[^/]+\\?$/.test(url)) return answer;
    const colInfo = JSON.stringify({ writeable: true, token: "t", docUniqId: "room" });
    return Response.json({ ...(await answer.json()), colInfo });
  };
}`;

test("the page writes a document with others through the service that was set up", async () => {
  // The service starts with text of its own, so the page can show "Together" only after it has
  // joined the room. The room's name is the same as in the altered answer above.
  const service = new CollaborationService(modelFactory.createOneTextEditor("Together"));
  const server = await serveWebSockets(new Map([["room", service]]));
  // createUserFolder names this path but doesn't create it, and the settings must lie there before
  // the application starts.
  mkdirSync(user.path, { recursive: true });
  const settings = { "collaboration-address": `ws://127.0.0.1:${server.port}/live` };
  writeFileSync(join(user.path, "config.json"), JSON.stringify(settings));
  // Replaces the socket in the test's own process; the page runs in the browser and connects to
  // the server's port.
  vi.stubGlobal("WebSocket", createLinkedWebSocket(service));
  const other = new RecordParticipant();

  const application = await startBuilt();
  await waitForText(application, "math-type", /Welcome/);
  // Must be in place before the new document is requested, or it would open unshared.
  await application.shell.window.evaluate(shareNextDocument);
  await click(application, "[title='Create New Document']");
  await typeText(application, "Shared\n");
  await waitForText(application, "math-type", /^Together/);
  await waitUntil(application, "!document.querySelector('.col-status-dialog')");
  await waitForCaret(application, /^Together/);
  await typeText(application, "All ");
  await expect.poll(() => other.text, { timeout: 100_000 }).toBe("All Together");
  // "All Together" has 12 characters, so 12 is its end, and 13 below is the place after the
  // exclamation mark.
  other.write("!", 12);
  await waitForText(application, "math-type", /^All Together!/);

  // The question mark is written right after the break, so it reaches the page only if the
  // connection is made again.
  service.breakConnections();
  other.write("?", 13);
  await waitForText(application, "math-type", /^All Together!\?/);
  other.leave();
  await application.stop();
  server.stop();
});
