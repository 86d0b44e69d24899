// Bodies of requests are unknown until one of these has looked at them.
import { isRecord } from "../../renderer/model/records/isRecord.ts";
import type {
  CollapsedToggle,
  StoredGeneralSettings,
  TreeNodeRef,
} from "../../renderer/model/records/storeTypes.ts";

/**
 * A body known to be a record, whose values are still unchecked.
 */
type Fields = Readonly<Record<string, unknown>>;

export function readText(body: unknown): string {
  if (typeof body !== "string") throw new Error("The request has no text");
  return body;
}

export function readFields(body: unknown): Fields {
  // Text is parsed as JSON and anything else is taken as it is, so callers may pass a raw body or
  // a value that is already parsed.
  const value = typeof body === "string" ? parse(body) : body;
  if (!isRecord(value)) throw invalid("its body");
  return value;
}

export function readName({ name }: Fields): string {
  if (typeof name !== "string") throw invalid("name");
  return name;
}

/** Nothing for the root. */
export function readDirectoryId({ directoryId }: Fields): string | null {
  // A missing field, null and an empty text all mean the root; other values that aren't text are
  // refused rather than read as the root.
  if (directoryId == null || directoryId === "") return null;
  if (typeof directoryId !== "string") throw invalid("directoryId");
  return directoryId;
}

export function readNodes(nodes: unknown): TreeNodeRef[] {
  if (!Array.isArray(nodes)) throw invalid("nodes");
  return nodes.map((node: unknown) => {
    if (!isRecord(node) || typeof node.id !== "string") throw invalid("nodes");
    if (node.type !== "document" && node.type !== "directory") throw invalid("nodes");
    // A new object with these two fields, so that whatever else the request put on a node goes no
    // further.
    return { id: node.id, type: node.type };
  });
}

export function readCollapsedToggles({ collapsedToggles }: Fields): CollapsedToggle[] {
  if (!Array.isArray(collapsedToggles)) throw invalid("collapsedToggles");
  return collapsedToggles.map((toggle: unknown) => {
    if (!isRecord(toggle) || typeof toggle.id !== "string") throw invalid("collapsedToggles");
    // Anything but a real true, such as the text "true" or a missing field, counts as open.
    return { id: toggle.id, collapsed: toggle.collapsed === true };
  });
}

export function readGeneralSettings(body: unknown): StoredGeneralSettings {
  const settings = readFields(body);
  // This field is JSON within JSON: it must be text, and that text must parse to a record. The
  // parsed value is dropped, as the settings keep the text itself.
  const { complexObject } = settings;
  // The page reads it at every start: a text that it can't parse would lock the user out.
  if (complexObject !== undefined) readFields(readText(complexObject));
  return settings;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error("The request is not valid JSON");
  }
}

/**
 * Returns the error instead of throwing it, so that the `throw` stands at the caller and
 * TypeScript narrows the checked value after it.
 */
function invalid(part: string): Error {
  return new Error(`The request is not valid: ${part}`);
}
