import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import type { DevtoolsPipe } from "./devtoolsPipe.ts";

const manifest = {
  manifest_version: 3,
  name: "Tolvane Notebook zoom",
  version: "1",
  permissions: ["tabs"],
  background: { service_worker: "worker.js" },
};

/**
 * Zooms the page exactly. The browser's own keys know steps of 110 %, 125 % and so on only, and
 * its protocol has no command for it, but an extension may set any zoom: this one is empty, and
 * the host speaks for it. It's loaded at the first zoom (about 0.2 s).
 */
export class ZoomHelper {
  private readonly pipe: DevtoolsPipe;
  private readonly folder: string;
  private session: Promise<string> | undefined;

  constructor(pipe: DevtoolsPipe, folder: string) {
    this.pipe = pipe;
    this.folder = folder;
  }

  async setZoom(factor: number) {
    this.session ??= this.load();
    const { exceptionDetails } = await this.pipe.call(
      "Runtime.evaluate",
      { expression: `(${setZoomOfTabs})(${factor})`, awaitPromise: true },
      await this.session,
    );
    if (exceptionDetails) throw new Error(`The page can't be zoomed by ${factor}.`);
  }

  private async load(): Promise<string> {
    mkdirSync(this.folder, { recursive: true });
    writeFileSync(join(this.folder, "manifest.json"), JSON.stringify(manifest));
    writeFileSync(join(this.folder, "worker.js"), "");
    const { id } = await this.pipe.call("Extensions.loadUnpacked", { path: this.folder });
    const address = `chrome-extension://${id}/`;
    // The session keeps the worker from being ended when idle.
    const targetId = await waitFor(async () => {
      const { targetInfos } = await this.pipe.call("Target.getTargets");
      const targets = targetInfos as { type: string; url: string; targetId: string }[];
      return targets.find(({ type, url }) => type === "service_worker" && url.startsWith(address))
        ?.targetId;
    });
    const attached = await this.pipe.call("Target.attachToTarget", { targetId, flatten: true });
    const session = attached.sessionId as string;
    await waitFor(async () => {
      const { result } = await this.pipe.call(
        "Runtime.evaluate",
        { expression: "typeof chrome" },
        session,
      );
      return (result as { value: unknown }).value === "object" || undefined;
    });
    return session;
  }
}

async function waitFor<Value>(look: () => Promise<Value | undefined>): Promise<Value> {
  for (let attempt = 0; attempt < 150; attempt++) {
    const value = await look();
    if (value !== undefined) return value;
    await delay(20);
  }
  throw new Error("The browser allows no extensions, which zooming needs.");
}

interface Tabs {
  query(filter: object): Promise<{ id: number }[]>;
  setZoomSettings(id: number, settings: object): Promise<void>;
  setZoom(id: number, factor: number): Promise<void>;
}

// Runs in the extension. There is one tab, and its zoom is its own, not the address's.
async function setZoomOfTabs(factor: number) {
  const { tabs } = (globalThis as unknown as { chrome: { tabs: Tabs } }).chrome;
  for (const { id } of await tabs.query({})) {
    await tabs.setZoomSettings(id, { scope: "per-tab" });
    await tabs.setZoom(id, factor);
  }
}
