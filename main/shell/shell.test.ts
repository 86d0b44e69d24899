import http from "node:http";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import { openShell } from "./openShell.ts";
import { type AnswerRequest, pageAddress } from "./privateScheme.ts";
import type { Shell } from "./types.ts";

const page = `<!doctype html><title>Test</title><script src="/page.js"></script><p>Hello`;
const script = `
  messages = [];
  addEventListener("host-message", (event) => messages.push(event.detail));`;

const answer: AnswerRequest = async ({ path }) => {
  const isScript = path === "page.js";
  const type = isScript ? "text/javascript" : "text/html";
  return { statusCode: 200, headers: { "content-type": type }, data: isScript ? script : page };
};

let folder: string;
let shell: Shell;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), "shell-"));
  const opened = await openShell({ headless: true, folder, answer });
  shell = opened.shell;
  opened.loadPage();
  await vi.waitUntil(() => shell.window.evaluate("Array.isArray(globalThis.messages)"), 5000);
}, 30_000);

afterAll(async () => {
  await shell.window.destroy();
  rmSync(folder, { recursive: true, force: true });
});

test("x", async () => {
  let t = performance.now();
  const lap = (n: string, v?: unknown) => { console.log(n, Math.round(performance.now() - t), v); t = performance.now(); };
  await shell.window.setZoomLevel(2); lap("zoom");
  await shell.window.setZoomLevel(3); lap("zoom");
  await shell.window.printToPdf(); lap("pdf");
  await shell.window.listFontFamilies(); lap("fonts");
  await shell.window.listFontFamilies(); lap("fonts");
  await shell.window.toggleMaximize(); lap("max");
  await shell.window.command("Input.dispatchKeyEvent", {type:"rawKeyDown", key:"-", code:"Minus", windowsVirtualKeyCode:189, modifiers:2}); lap("key");
  await delay(100);
  lap("z", shell.window.zoomLevel);
  await shell.window.evaluate("window.mark=1; location.href='http://example.com/x'"); await delay(200); lap("nav", await shell.window.evaluate("location.href + window.mark"));
  lap("open", await shell.window.evaluate("String(window.open('http://example.com/y'))")); await delay(300);
  lap("targets", (await shell.window.command("Target.getTargets")).targetInfos);
  await shell.window.copyImage(new TextEncoder().encode("<svg xmlns='http://www.w3.org/2000/svg' width='20' height='10'><rect width='9' height='9'/></svg>"), "image/svg+xml"); lap("copy");
  lap("clip", await shell.window.evaluate("navigator.clipboard.read().then(i=>i[0].types)"));
  await shell.window.command("Page.crash").catch(() => {}); lap("crash"); await delay(500);
  lap("after", await shell.window.evaluate("location.href + window.mark"));
}, 30000);
