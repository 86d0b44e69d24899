// The desktop shell as the rest of the host sees it. Everything that talks to the window or to
// the operating system lies behind these records, so that another shell can take its place.

export interface Shell {
  readonly window: ShellWindow;
  readonly dialogs: ShellDialogs;
  /** Hands an http, https or mailto address to the system; others are refused. */
  openExternal(address: string): Promise<void>;
  openFolder(path: string): Promise<void>;
}

export interface ShellWindow {
  /** Resolves when the window is gone, whoever closed it. */
  readonly closed: Promise<void>;
  /** Steps from 100 %, each of them a factor of 1.2. */
  readonly zoomLevel: number;

  minimize(): Promise<void>;
  /** Does nothing when it is maximised already. */
  maximize(): Promise<void>;
  toggleMaximize(): Promise<void>;
  /** To the front, also when it was minimised. */
  raise(): Promise<void>;
  /** The page may refuse. */
  close(): Promise<void>;
  /** Closes without asking the page. */
  destroy(): Promise<void>;
  /** False when the page hangs. The user can't close the window then, which waits for the page. */
  answers(): Promise<boolean>;

  /** Raises the event "host-message" on the page's window with {`name`, `data`} as its detail. */
  send<Name extends keyof HostMessages>(name: Name, data: HostMessages[Name]): Promise<void>;
  setZoomLevel(level: number): Promise<void>;
  openDevTools(): Promise<void>;

  /** The page as it is now, on the sizes that its styles give. */
  printToPdf(): Promise<Buffer>;
  /** The image at an address of the page's own host. */
  copyImage(address: string): Promise<void>;
  listFontFamilies(): Promise<readonly string[]>;

  /** Runs a script in the page and gives its JSON value. Input is built by the host alone. */
  evaluate(script: string): Promise<unknown>;
  /** One command of the browser's own protocol, for tests that type and click. */
  command(method: string, parameters?: object): Promise<Record<string, unknown>>;
}

export interface HostMessages {
  /** A key of the page's `menuAction`. */
  readonly menu: string;
  readonly zoomLevel: number;
  /** The file is chosen, and large ones take a while. */
  readonly archive: "importing" | "saving";
  readonly update: { readonly version: string; readonly address?: string | undefined };
}

export interface FileFilter {
  readonly name: string;
  /** Without dots; "*" for any. */
  readonly extensions: readonly string[];
}

/** Each resolves with nothing when the user cancels. */
export interface ShellDialogs {
  openFile(title: string, filters?: readonly FileFilter[]): Promise<string | undefined>;
  openFolder(title: string): Promise<string | undefined>;
  saveFile(
    title: string,
    defaultName: string,
    filters?: readonly FileFilter[],
  ): Promise<string | undefined>;
}
