import { AppEnvironment } from "../model/environment/appEnvironment.ts";

/** Set by the page's first script. */
interface MathGlobal {
  readonly appMode?: string | undefined;
  readonly shareDisabled?: boolean | undefined;
  readonly accountDisabled?: boolean | undefined;
  readonly onlineServiceUrl?: string | undefined;
}

/** What this page may do and show, beside what its environment is. */
class EnvSettings extends AppEnvironment {
  /** Milliseconds between two exchanges of a shared document. */
  readonly colTickInterval = readInterval(this.queryMap.get("col-tick-interval"));

  isAppSettingStoreDisabled = () => readGlobal().appMode !== "main";
  shareFeatureDisabled = () => !!readGlobal().shareDisabled;
  accountFeatureDisabled = () => this.isDesktopEnv() || !!readGlobal().accountDisabled;
  /**
   * The host of documents, accounts, courses and shared links, empty for the page's own. Never read
   * from the page's address: a link could then send passwords elsewhere.
   */
  getOnlineServiceUrl(): string {
    const address = this.isDesktopEnv() ? undefined : readGlobal().onlineServiceUrl;
    return address && /^https?:\/\//i.test(address) ? address.replace(/\/+$/, "") : "";
  }

  isForceQuickStart = () => addressHolds("---quickstart---");
  isDisableSideBar = () => addressHolds("-side-bar-off-");
  getDelayFetchMilisecond = () => (addressHolds("-delay-fetch-") ? 3000 : 0);
  /** Gets documents that could not be shown. Without an address none are sent. */
  getCorruptedDocumentCollector(): string | undefined {
    const address = this.queryMap.get("corrupted-document-url");
    return address && /^https?:\/\//i.test(address) ? address.replace(/\/+$/, "") : undefined;
  }
  getColTickInterval = () => this.colTickInterval;
  /** Where shared documents are written together; absent when no service was set up. */
  getCollaborationUrl(): string | undefined {
    const address = this.queryMap.get("collaboration-url");
    return address && /^wss?:\/\//i.test(address) && URL.canParse(address) ? address : undefined;
  }

  constructor() {
    super();
    if (this.isTestEnv()) this.applyTestOverrides();
  }

  /** A test sets any flag by a query key of "env_" and its name. */
  private applyTestOverrides() {
    const flags = this as unknown as Record<string, unknown>;
    for (const [key, text] of this.queryMap) {
      if (!key.startsWith("env_")) continue;
      console.log("env_:", key);
      const name = key.slice("env_".length);
      const value = readTestValue(text);
      if (name in this) flags[name] = () => value;
    }
    Object.assign(globalThis, { envSettings: this });
  }
}

export const envSettings = new EnvSettings();

function readGlobal(): MathGlobal {
  return (globalThis as { mathGlobal?: MathGlobal }).mathGlobal ?? {};
}

function addressHolds(marker: string): boolean {
  try {
    return globalThis.location.href.includes(marker);
  } catch {
    return false;
  }
}

function readInterval(text = ""): number {
  const value = Number.parseInt(text, 10);
  return value > 0 ? value : 500;
}

function readTestValue(text: string): boolean | number | string {
  if (/^(true|false)$/i.test(text)) return text.toLowerCase() === "true";
  return text.trim() === "" || Number.isNaN(Number(text)) ? text : Number.parseFloat(text);
}
