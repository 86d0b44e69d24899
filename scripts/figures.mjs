// node scripts/figures.mjs OUT.png [FIGURE ...]
// Draws the figures into one picture: "free-body" with each of its kinds, "free-body:count=4" in
// one state, all of them when none is named. THEME=dark draws them on the dark page.
import { setTimeout as delay } from "node:timers/promises";
import { chromium } from "playwright";
import { createServer } from "vite";
import { findBrowsers } from "../main/shell/findBrowser.mjs";
import { projectFolder } from "./setup.mjs";

const [path = "figures.png", ...figures] = process.argv.slice(2);

const server = await createServer({ root: projectFolder, server: { port: 0 }, logLevel: "error" });
await server.listen();
const browser = await chromium.launch({ executablePath: findBrowsers()[0] });
try {
  const page = await browser.newPage({ viewport: { width: 1290, height: 300 } });
  page.on("pageerror", (error) => console.error(error.message));
  const query = new URLSearchParams({
    figures: figures.join(" "),
    theme: process.env.THEME ?? "light",
  });
  const folder = `${server.resolvedUrls?.local[0]}renderer/figure-templates/gallery/`;
  await page.goto(`${folder}index.html?${query}`);
  await page.locator("main.figure-gallery").waitFor();
  // Labels find their places once their fonts are there.
  await page.evaluate("document.fonts.ready");
  await delay(500);
  await page.screenshot({ path, fullPage: true });
} finally {
  await browser.close();
  await server.close();
}
