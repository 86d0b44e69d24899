// Features that somebody has to switch on for this machine, from the page's console:
// featureToggle("equationImageRecognition", true)

const features = ["equationImageRecognition"] as const;
export type Feature = (typeof features)[number];

const changeEvent = "tolvane-feature-toggle-changed";

export function isFeatureEnabled(name: Feature): boolean {
  const key = featureStorageKey(name);
  try {
    return localStorage.getItem(key) === "true";
  } catch {
    return false;
  }
}

/** Calls the listener at once and after every change, also of another window. */
export function onFeatureToggleChanged(
  name: Feature,
  listener: (isEnabled: boolean) => void,
): () => void {
  const key = featureStorageKey(name);
  const tell = () => listener(isFeatureEnabled(name));
  const handleChange = (event: Event) => (event as CustomEvent).detail === name && tell();
  // Without a key the whole storage was cleared.
  const handleStorage = (event: StorageEvent) => (event.key ?? key) === key && tell();
  window.addEventListener(changeEvent, handleChange);
  window.addEventListener("storage", handleStorage);
  tell();
  return () => {
    window.removeEventListener(changeEvent, handleChange);
    window.removeEventListener("storage", handleStorage);
  };
}

function featureToggle(name: unknown, value: unknown): boolean {
  const key = featureStorageKey(name);
  if (typeof value !== "boolean")
    throw new TypeError("Feature toggle value must be true or false.");
  localStorage.setItem(key, String(value));
  window.dispatchEvent(new CustomEvent(changeEvent, { detail: name }));
  return value;
}

Object.assign(globalThis, { featureToggle });

function featureStorageKey(name: unknown): string {
  if ((features as readonly unknown[]).includes(name)) return `tolvane.features.${name}`;
  throw new TypeError(`Unknown feature toggle. Supported names: ${features.join(", ")}.`);
}
