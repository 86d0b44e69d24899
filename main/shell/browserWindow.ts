import { setTimeout as delay } from "node:timers/promises";
import { log } from "../log.ts";
import type { BrowserProcess } from "./browserProcess.ts";
import type { DevtoolsEvent } from "./devtoolsPipe.ts";
import { type GuardMessage, guardBinding, guardWorld, pageGuardScript } from "./pageGuard.ts";
import { pageAddress, pageOrigin } from "./privateScheme.ts";
import { runProgram } from "./runProgram.ts";
import type { HostMessages, ShellWindow } from "./types.ts";
import { ZoomHelper } from "./zoomHelper.ts";

const longestHang = 10_000;

interface WindowOptions {
  readonly browser: BrowserProcess;
  /** No desktop gives such a window the focus, so it always acts as if it had it. */
  readonly headless: boolean;
  readonly zoomHelperFolder: string;
  /** An address that the page wanted to open. */
  openExternal(address: string): void;
}

/** The one window: a page of the browser, steered over its protocol. */
export class BrowserWindow implements ShellWindow {
  readonly closed: Promise<void>;
  zoomLevel = 0;
  /** The page shows a box of the browser, and waits until it is closed. */
  private isAsking = false;
  private readonly options: WindowOptions;
  private readonly targetId: string;
  private readonly sessionId: string;
  private readonly zoomHelper: ZoomHelper;

  /** The page is attached and guarded, but none of its own code has run. */
  static async open(options: WindowOptions): Promise<BrowserWindow> {
    const window = new BrowserWindow(options);
    await window.guard();
    return window;
  }

  private constructor(options: WindowOptions) {
    const { pipe, exited, targetId, sessionId } = options.browser;
    this.options = options;
    this.targetId = targetId;
    this.sessionId = sessionId;
    this.zoomHelper = new ZoomHelper(pipe, options.zoomHelperFolder);
    // The browser itself lives on without a window when headless and on a Mac.
    const destroyed = new Promise<void>((resolve) => {
      pipe.listen((event) => {
        if (event.method === "Target.targetDestroyed" && event.params.targetId === targetId) {
          resolve();
        }
      });
    });
    this.closed = Promise.race([destroyed, exited]);
    pipe.listen((event) => this.handleEvent(event));
  }

  minimize = () => this.setState("minimized");
  maximize = () => this.setState("maximized");

  async toggleMaximize() {
    const { bounds } = await this.bounds();
    await this.setState(bounds.windowState === "maximized" ? "normal" : "maximized");
  }

  async raise() {
    const { bounds } = await this.bounds();
    if (bounds.windowState === "minimized") await this.setState("normal");
    await this.command("Page.bringToFront");
  }

  async close() {
    await this.command("Page.close");
  }

  async answers() {
    const isThere = () => true;
    const answer = this.evaluate("true").then(isThere, isThere);
    const silence = delay(longestHang, false, { ref: false });
    return (await Promise.race([answer, silence])) || this.isAsking;
  }

  /** From the start. */
  load() {
    return this.command("Page.navigate", { url: pageAddress });
  }

  async destroy() {
    const { pipe, exited } = this.options.browser;
    await pipe.call("Browser.close").catch(() => {}); // It may be gone before it answers.
    await exited;
  }

  async send<Name extends keyof HostMessages>(name: Name, data: HostMessages[Name]) {
    const detail = JSON.stringify({ name, data });
    await this.evaluate(
      `void dispatchEvent(new CustomEvent("host-message", { detail: ${detail} }))`,
    );
  }

  async setZoomLevel(level: number) {
    const previous = this.zoomLevel;
    // At once, since the next key press may come before the page is zoomed.
    this.zoomLevel = level;
    try {
      await this.zoomHelper.setZoom(1.2 ** level);
    } catch (error) {
      this.zoomLevel = previous;
      throw error;
    }
    await this.send("zoomLevel", level);
  }

  async openDevTools() {
    await this.options.browser.pipe.call("Target.openDevTools", { targetId: this.targetId });
  }

  async printToPdf() {
    const { stream } = await this.command("Page.printToPDF", {
      printBackground: true,
      preferCSSPageSize: true,
      marginTop: 0,
      marginBottom: 0,
      marginLeft: 0,
      marginRight: 0,
      transferMode: "ReturnAsStream",
    });
    const chunks: Buffer[] = [];
    for (;;) {
      const part = await this.command("IO.read", { handle: stream, size: 4_000_000 });
      chunks.push(Buffer.from(part.data as string, part.base64Encoded ? "base64" : "utf8"));
      if (part.eof) break;
    }
    await this.command("IO.close", { handle: stream });
    return nameCreator(Buffer.concat(chunks));
  }

  // The page fetches the image itself: the browser takes a second for each megabyte that comes
  // over the pipe.
  async copyImage(address: string) {
    // The clipboard is open to a focused page only, and the user may have gone on to another window.
    await this.emulateFocus(true);
    try {
      await this.evaluate(`(${writeImageToClipboard})(${JSON.stringify(address)})`);
    } finally {
      await this.emulateFocus(this.options.headless);
    }
  }

  async listFontFamilies() {
    const families = await this.findFontFamilies();
    return [...new Set(families)].sort((a, b) => a.localeCompare(b));
  }

  private async findFontFamilies(): Promise<readonly string[]> {
    // The browser's first list takes up to five seconds on Linux, this one a few milliseconds.
    const listed = await runProgram("fc-list", ["--format=%{family}\n"]);
    if (listed?.exitCode === 0) return listed.output.split(/[,\r\n]/).filter(Boolean);
    const families = await this.evaluate(
      "queryLocalFonts().then((faces) => faces.map((face) => face.family))",
    );
    return families as string[];
  }

  async evaluate(script: string): Promise<unknown> {
    return (await this.run(script, true)).value;
  }

  /** The path of the file that a script in the page gives, which the page itself never learns. */
  async pathOfFile(script: string): Promise<string | undefined> {
    const { objectId } = await this.run(script, false);
    if (!objectId) return undefined;
    const { path } = await this.command("DOM.getFileInfo", { objectId });
    return path as string;
  }

  command(method: string, parameters?: object) {
    return this.options.browser.pipe.call(method, parameters, this.sessionId);
  }

  private async run(script: string, returnByValue: boolean): Promise<RemoteValue> {
    const { result, exceptionDetails } = (await this.command("Runtime.evaluate", {
      expression: script,
      awaitPromise: true,
      returnByValue,
      userGesture: true,
    })) as { result: RemoteValue; exceptionDetails?: { text: string; exception?: RemoteValue } };
    if (exceptionDetails) {
      throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    }
    return result;
  }

  private emulateFocus(enabled: boolean) {
    return this.command("Emulation.setFocusEmulationEnabled", { enabled });
  }

  private async guard() {
    const { pipe } = this.options.browser;
    await Promise.all([
      this.emulateFocus(this.options.headless),
      this.command("Page.enable"),
      this.command("Runtime.enable"),
      this.command("Runtime.addBinding", {
        name: guardBinding,
        executionContextName: guardWorld,
      }),
      this.command("Page.addScriptToEvaluateOnNewDocument", {
        source: pageGuardScript(),
        worldName: guardWorld,
      }),
      this.command("Fetch.enable", { patterns: [{ urlPattern: "*", resourceType: "Document" }] }),
      pipe.call("Browser.grantPermissions", {
        origin: pageOrigin,
        permissions: ["localFonts", "clipboardReadWrite", "clipboardSanitizedWrite"],
      }),
    ]);
  }

  private handleEvent({ method, params, sessionId }: DevtoolsEvent) {
    if (method === "Target.targetCreated") {
      this.closeForeignWindow(params.targetInfo as TargetInfo);
      return;
    }
    if (sessionId !== this.sessionId) return;
    switch (method) {
      case "Fetch.requestPaused":
        this.guardNavigation(params as unknown as PausedRequest);
        break;
      case "Runtime.bindingCalled":
        this.handleGuardMessage(JSON.parse(params.payload as string));
        break;
      case "Page.windowOpen":
        this.options.openExternal(params.url as string);
        break;
      case "Page.javascriptDialogOpening":
        // The page has held the window open and asks in a box of its own.
        if (params.type === "beforeunload") {
          this.attempt(this.command("Page.handleJavaScriptDialog", { accept: false }));
        } else this.isAsking = true;
        break;
      case "Page.javascriptDialogClosed":
        this.isAsking = false;
        break;
      case "Inspector.targetCrashed":
        log.error("The page crashed and is loaded again");
        this.attempt(this.load());
        break;
    }
  }

  private guardNavigation({ requestId, request, frameId }: PausedRequest) {
    // A frame's id is its target's only for the page itself; the policy says what frames may show.
    const isAllowed = frameId !== this.targetId || request.url.split(/[?#]/)[0] === pageAddress;
    if (isAllowed) {
      this.attempt(this.command("Fetch.continueRequest", { requestId }));
      return;
    }
    this.attempt(this.command("Fetch.failRequest", { requestId, errorReason: "Aborted" }));
    this.options.openExternal(request.url);
  }

  private handleGuardMessage(message: GuardMessage) {
    if (message.type === "link") {
      this.options.openExternal(message.address);
      return;
    }
    const shortcuts = {
      zoomIn: () => this.setZoomLevel(this.zoomLevel + 1),
      zoomOut: () => this.setZoomLevel(this.zoomLevel - 1),
      zoomReset: () => this.setZoomLevel(0),
      openDevTools: () => this.openDevTools(),
    };
    this.attempt(shortcuts[message.name]());
  }

  // What a script opens with `window.open`; its address goes to the system instead.
  private closeForeignWindow({ type, targetId, openerId, url }: TargetInfo) {
    if (type !== "page" || openerId !== this.targetId || url.startsWith("devtools:")) return;
    const closing = this.options.browser.pipe.call("Target.closeTarget", { targetId });
    // It had taken the focus.
    this.attempt(closing.then(() => this.command("Page.bringToFront")));
  }

  private bounds() {
    return this.options.browser.pipe.call("Browser.getWindowForTarget", {
      targetId: this.targetId,
    }) as Promise<unknown> as Promise<{ windowId: number; bounds: { windowState: WindowState } }>;
  }

  private async setState(windowState: WindowState) {
    const { windowId, bounds } = await this.bounds();
    if (bounds.windowState === windowState) return;
    const { pipe } = this.options.browser;
    // The browser refuses to go from one of the other states straight to another.
    if (bounds.windowState !== "normal" && windowState !== "normal") {
      await pipe.call("Browser.setWindowBounds", { windowId, bounds: { windowState: "normal" } });
    }
    await pipe.call("Browser.setWindowBounds", { windowId, bounds: { windowState } });
  }

  private attempt(work: Promise<unknown>) {
    work.catch((error) => log.warn("Window: ", error.message));
  }
}

type WindowState = "normal" | "minimized" | "maximized" | "fullscreen";

interface RemoteValue {
  readonly value?: unknown;
  readonly description?: string;
  /** For what is no plain value. */
  readonly objectId?: string;
}

interface TargetInfo {
  readonly targetId: string;
  readonly type: string;
  readonly url: string;
  readonly openerId?: string;
}

interface PausedRequest {
  readonly requestId: string;
  readonly request: { readonly url: string };
  readonly frameId: string;
}

/** The browser names itself there. Nothing may move, as the file counts its bytes. */
function nameCreator(pdf: Buffer): Buffer {
  const found = /\/Creator \(Mozilla(\\.|[^\\)])*\)/.exec(pdf.toString("latin1", 0, 10_000));
  if (found) {
    pdf.write("/Creator (Tolvane Notebook)".padEnd(found[0].length), found.index, "latin1");
  }
  return pdf;
}

// Runs in the page. The clipboard takes PNG only.
async function writeImageToClipboard(address: string) {
  const image = new Image();
  image.src = address;
  await image.decode();
  const canvas = document.createElement("canvas");
  canvas.width = image.naturalWidth || 300;
  canvas.height = image.naturalHeight || 150;
  canvas.getContext("2d")?.drawImage(image, 0, 0, canvas.width, canvas.height);
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!blob) throw new Error("The image is too large for the clipboard.");
  await navigator.clipboard.write([new ClipboardItem({ "image/png": blob })]);
}
