import { keyName as nameKey } from "../../renderer/model/environment/keyName.ts";

/** What the guard tells the shell. */
export type GuardMessage =
  | { readonly type: "shortcut"; readonly name: ShortcutName }
  | { readonly type: "link"; readonly address: string };

type ShortcutName = "zoomIn" | "zoomOut" | "zoomReset" | "openDevTools";

export const guardWorld = "tolvane-shell";
export const guardBinding = "tellShell";

/** Source of the guard for every document of the window. */
export function pageGuardScript(): string {
  return `(${pageGuard})(${process.platform === "darwin"}, ${nameKey})`;
}

// Runs in the page, in a script world of its own, so it can use nothing from outside its body.
// It makes the browser's window behave as an application's: what the page leaves unhandled must
// not reload, search, zoom or go back.
function pageGuard(isMac: boolean, keyName: typeof nameKey) {
  const tell = (message: GuardMessage) =>
    (globalThis as unknown as Record<string, (text: string) => void>).tellShell?.(
      JSON.stringify(message),
    );

  const browserKeys = new Set(
    (
      "mod+n mod+t mod+w mod+shift+n mod+shift+t mod+shift+w mod+r mod+shift+r mod+s mod+o mod+p " +
      "mod+f mod+g mod+shift+g mod+d mod+shift+d mod+h mod+j mod+u mod+l mod+k mod+e mod+shift+o " +
      "mod+shift+b mod+shift+a mod+shift+m mod+shift+i mod+shift+j mod+shift+c mod+shift+delete " +
      "mod+f4 mod+f5 shift+f5 f1 f3 shift+f3 f5 f6 f7 f12 shift+escape alt+home alt+d alt+e alt+f " +
      "alt+arrowleft alt+arrowright browserback browserforward browserrefresh browserhome " +
      "mod+[ mod+] mod++ mod+= mod+shift++ mod+- mod+0"
    ).split(" "),
  );

  // Registered on the window before the page's own code, so they hold wherever the focus is.
  addEventListener(
    "keydown",
    (event) => {
      const name = shortcutOf(event);
      if (!name) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      tell({ type: "shortcut", name });
    },
    { capture: true },
  );

  function shortcutOf(event: KeyboardEvent): ShortcutName | undefined {
    if (event.ctrlKey && event.shiftKey && event.altKey) {
      return event.code === "Digit0" ? "openDevTools" : undefined;
    }
    const isModified = isMac ? event.metaKey && !event.ctrlKey : event.ctrlKey && !event.metaKey;
    if (!isModified || event.altKey) return undefined;
    const { key, keyCode, shiftKey } = event;
    // Where "=" needs Shift, people press "+"; so does the number pad. Swiss keyboards have the "+"
    // behind Shift, Czech ones on the key of the 1, which leads to the first tab.
    if (key === "+") return shiftKey || keyCode !== 49 ? "zoomIn" : undefined;
    if (shiftKey) return undefined;
    if (key === "=") return "zoomIn";
    if (key === "-") return "zoomOut";
    return key === "0" || keyCode === 48 ? "zoomReset" : undefined;
  }

  // On a Mac this one belongs to the system: it hides the application.
  if (isMac) browserKeys.delete("mod+h");
  addEventListener("keydown", (event) => {
    if (browserKeys.has(keyText(event))) event.preventDefault();
  });

  function keyText(event: KeyboardEvent): string {
    const isModified = isMac ? event.metaKey : event.ctrlKey;
    // On a Mac, Alt and an arrow move by a word.
    const isAlt = event.altKey && !isMac;
    const modifiers = `${isModified ? "mod+" : ""}${isAlt ? "alt+" : ""}${event.shiftKey ? "shift+" : ""}`;
    return modifiers + keyName(event);
  }

  addEventListener("contextmenu", (event) => event.preventDefault());
  addEventListener(
    "wheel",
    (event) => {
      if (event.ctrlKey) event.preventDefault();
    },
    { passive: false },
  );

  // A file that nobody takes would open in place of the page.
  for (const type of ["dragover", "drop"] as const) {
    addEventListener(type, (event) => {
      if (event.defaultPrevented || !event.dataTransfer?.types.includes("Files")) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = "none";
    });
  }

  // The left and the middle button; both would open a browser window for a link with a target.
  for (const type of ["click", "auxclick"] as const) {
    addEventListener(type, (event) => {
      const link = event
        .composedPath()
        .find((element) => element instanceof HTMLAnchorElement && element.href) as
        | HTMLAnchorElement
        | undefined;
      if (!link || event.defaultPrevented || event.button === 2) return;
      if (link.origin === location.origin && (link.hash || link.download)) return;
      if (link.protocol === "blob:" && link.download) return;
      event.preventDefault();
      tell({ type: "link", address: link.href });
    });
  }
}
