// The environment that the program finds when it loads: browser and system, the switches in the
// page address, the view mode. Nothing changes afterwards. Workers and the host build their own
// from what they have: without a page every switch keeps its default.
import { parseUserAgent } from "./browserSniffer.ts";

/** What the environment reads; every part may be missing outside a page. */
export interface EnvironmentScope {
  readonly navigator?:
    | {
        readonly userAgent?: string;
        readonly platform?: string;
        readonly maxTouchPoints?: number;
      }
    | undefined;
  readonly location?: { readonly href: string; readonly search: string } | undefined;
  readonly localStorage?:
    | { getItem(key: string): string | null; setItem(key: string, value: string): void }
    | undefined;
  readonly screen?: { readonly width: number } | undefined;
  readonly mathGlobal?: { readonly environment?: string } | undefined;
}

const viewModeKey = "tolvane-view-mode";

/** The page's feature flags extend it. */
export class AppEnvironment {
  readonly queryMap: ReadonlyMap<string, string>;
  readonly browserName: string;
  readonly browserMajorVersion: number;
  readonly enableDocHistory = true;

  private readonly scope: EnvironmentScope;
  private readonly address: string;
  private readonly userAgent: string;
  private readonly platform: string;
  private readonly osName: string;
  private readonly mobileViewEnabled: boolean;

  constructor(scope: EnvironmentScope = getWindow()) {
    this.scope = scope;
    this.mobileViewEnabled = readViewMode(scope) === "mobile";
    this.userAgent = scope.navigator?.userAgent ?? "";
    this.platform = scope.navigator?.platform ?? "";
    const { browser, os } = parseUserAgent(this.userAgent);
    this.browserName = browser.name;
    this.browserMajorVersion = Number.parseInt(browser.version[0] ?? "", 10);
    this.osName = os.name;
    this.address = scope.location?.href ?? "";
    this.queryMap = parseQuery(scope.location?.search ?? "");
  }

  // Browser and system

  getOsName = () => this.osName;
  isMac = () => this.osName === "macos";
  isPossibleLinux = () => this.platform.includes("Linux");
  isSafari = () => this.browserName === "safari";
  isChrome = () => this.browserName === "chrome";
  getBrowserMajorVersion = () => this.browserMajorVersion;
  supportTextJustify = () => this.isChrome();

  // Touch layout and screen

  isMobileOrTablet = () => this.mobileViewEnabled;
  /** Holds from the next load of the page on. */
  saveViewMode(mobile: boolean): void {
    this.scope.localStorage?.setItem(viewModeKey, mobile ? "mobile" : "desktop");
  }
  getScreenWidth = () => this.scope.screen?.width ?? 0;
  shouldUseSmallLayout = () => this.isMobileOrTablet() && this.getScreenWidth() < 900;
  isIos = () => this.isMobileOrTablet() && (this.osName === "ios" || this.isIpadOs());
  /** A tablet may call itself a Mac; a Mac has no touch points. */
  isIpadOs = () =>
    this.userAgent.includes("iPad") ||
    this.platform === "iPad" ||
    (this.platform === "MacIntel" && (this.scope.navigator?.maxTouchPoints ?? 0) > 1);
  isAndroid = () => this.isMobileOrTablet() && this.osName === "android";

  // The desktop build

  isDesktopEnv = () => true;
  isColEnabled = () => true;
  isOfflineMode = () => this.isDesktopEnv();
  isUploadHandleByService = () => this.isDesktopEnv();
  allowToChangeImage = () => !this.isUploadHandleByService();
  supportSaveAsPDF = () => this.isDesktopEnv();
  supportShowProminentShareButton = () => this.getScreenWidth() > 600 && !this.isDesktopEnv();
  supportCopyMathImageToClipboard = () =>
    this.isDesktopEnv() ||
    (this.isChrome() && this.browserMajorVersion >= 76) ||
    this.hasMarker("-image-to-clipboard-");

  // Markers anywhere in the page address

  isTestEnv = () => this.hasMarker("---test---");
  isDataOffline = () => this.hasMarker("---data-offline---") || this.isOfflineMode();
  isCollaboratingTesting = () => this.hasMarker("-collaborating-");
  isDarkMode = () => this.hasMarker("-dark-mode-");
  supportLocalCustomFonts = () => this.hasMarker("-local-fonts-") || this.isDesktopEnv();
  supportComplexShape = () => this.hasMarker("-complex-shape-");

  // Switches of the page query

  /** The address of the expression evaluation service, which gets document content. */
  getEvaluationApiUrl(): string | undefined {
    const address = this.queryMap.get("evaluation-api-url");
    return address && /^https?:\/\//i.test(address) ? address : undefined;
  }
  /** The address of the host of online images. The desktop application keeps its images itself. */
  getUserImageUrl(): string | undefined {
    const address = this.queryMap.get("user-image-url");
    return address && /^https?:\/\//i.test(address) ? address.replace(/\/+$/, "") : undefined;
  }
  /** The address of the host that offers dictionaries of more languages. */
  getDictionaryHost(): string {
    const address = this.queryMap.get("dictionary-host-url") ?? "";
    return /^https?:\/\//i.test(address) ? address.replace(/\/+$/, "") : "";
  }
  disableLazyRendering = () => this.queryFlag("lazy-render-disabled");
  getDelayToShowProgress = () => this.queryNumber("lazy-render-delay-time", 40);
  retrieveOptimizerDelta = () => this.queryNumber("lazy-render-view-delta", 1200);
  numberOfLinesToUseLazySeparateLines = () =>
    this.queryNumber("numberOfLinesToUseLazySeparateLines", 150);
  preventNotifyModelChangedToSaveSizeCached = () =>
    this.queryFlag("lazy-render-prevent-save-cache");
  casSupport = () => this.queryFlag("cas-support");
  graphingDisabled = () => this.queryFlag("graphing-disabled");
  downloadAndUsingLocalDic = () =>
    this.queryFlag("download-and-using-local-dic") || this.isDesktopEnv();
  forceRunImportForDesktopEnv = () => this.queryFlag("force-run-import-for-desktop");
  isEmbedded = () => this.queryFlag("embedded");
  noCheckUnsaved = () => this.queryFlag("no-check-unsaved");
  /** Edits within this time make one undo step. */
  getHistoryGroupingIntervalMs(): number {
    const value = this.queryMap.get("test-undo-group-ms") ?? "";
    return /^\d+$/.test(value) ? Number(value) : 1000;
  }

  private hasMarker(marker: string): boolean {
    return this.address.includes(marker);
  }

  /** On with any value, also "0" and "false". */
  private queryFlag(key: string): boolean {
    return !!this.queryMap.get(key);
  }

  private queryNumber(key: string, fallback: number): number {
    return Number.parseInt(this.queryMap.get(key) ?? "", 10) || fallback;
  }
}

export const appEnvironment = new AppEnvironment();
if ("document" in globalThis) {
  const { browserName, browserMajorVersion } = appEnvironment;
  console.log("env info: ", browserName, browserMajorVersion, appEnvironment.getOsName());
}

/** The page's window, or the global scope of a worker or of the host. */
function getWindow(): EnvironmentScope {
  return globalThis as EnvironmentScope;
}

/** Empty when any part of the query cannot be decoded. */
function parseQuery(search: string): ReadonlyMap<string, string> {
  const query = new Map<string, string>();
  try {
    for (const part of search.replace(/^\?/, "").split("&")) {
      const [key = "", value = ""] = part.split("=");
      query.set(decodeURIComponent(key), decodeURIComponent(value));
    }
    return query;
  } catch {
    return new Map();
  }
}

/** A page without storage (a blocked one throws at the first touch) shows the desktop view. */
function readViewMode(scope: EnvironmentScope): string | null | undefined {
  try {
    return scope.localStorage?.getItem(viewModeKey);
  } catch {
    return undefined;
  }
}
