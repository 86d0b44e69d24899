/*
 * Keeps the settings as one JSON object under a single key of localStorage. While storage is
 * disabled, reads give the default and writes do nothing. A write reads the whole object again and
 * replaces one field, so the other settings survive it.
 */
import { logService } from "../model/environment/logService.ts";
import { anonymousPageStorage } from "./anonymousPageStorage.ts";
import { envSettings } from "./envSettings.ts";

interface DeviceSettings {
  /** Pixels. */
  readonly pageWidth?: number;
  /** Percent. */
  readonly zoom?: number;
  readonly isReadQuickStart?: boolean;
}

const settingsKey = "settings";

/** Settings of this device, which the store knows nothing of. */
export const localAppSettings = {
  getPageWidth: () => getOrDefault("pageWidth", 700),
  setPageWidth: (width: number) => storeSetting("pageWidth", width),

  getZoom: () => getOrDefault("zoom", 100),
  setZoom: (zoom: number) => storeSetting("zoom", zoom),

  // When the environment forces the quick start, a stored true is ignored.
  isReadQuickStart: () =>
    !envSettings.isForceQuickStart() && getOrDefault("isReadQuickStart", false),
  setIsReadQuickStart: (isRead: boolean) => storeSetting("isReadQuickStart", isRead),

  isDisabled: () => envSettings.isAppSettingStoreDisabled() || !anonymousPageStorage.isSupport,
};

function getOrDefault<Key extends keyof DeviceSettings>(
  key: Key,
  fallback: NonNullable<DeviceSettings[Key]>,
): NonNullable<DeviceSettings[Key]> {
  // A stored false or 0 counts as a value; only a missing or null one gives way to the fallback.
  return (localAppSettings.isDisabled() ? undefined : getAllSettings()[key]) ?? fallback;
}

function storeSetting<Key extends keyof DeviceSettings>(key: Key, value: DeviceSettings[Key]) {
  if (localAppSettings.isDisabled()) return;
  try {
    localStorage.setItem(settingsKey, JSON.stringify({ ...getAllSettings(), [key]: value }));
  } catch (error) {
    logService.warn("could not save setting");
    logService.warn(error);
  }
}

/** Damaged settings count as none: the next write puts whole ones in their place. */
function getAllSettings(): DeviceSettings {
  try {
    // The first fallback serves a key that was never written, the second a stored "null", which
    // parses without an error.
    return JSON.parse(localStorage.getItem(settingsKey) ?? "{}") ?? {};
  } catch {
    return {};
  }
}
