import type { MessageId } from "./types.ts";

/** How ids are written wherever they are kept as text. */
export const toIdKey = ([siteId, lamport]: MessageId): string => `${siteId}-${lamport}`;

export function parseIdKey(key: string): MessageId {
  const [siteId, lamport] = key.split("-").map(Number);
  return [siteId ?? 0, lamport ?? 0];
}

/** A list of message ids that is asked for single ones. */
export class MessageIdSet {
  readonly #keys: ReadonlySet<string>;

  constructor(ids: readonly MessageId[]) {
    this.#keys = new Set(ids.map(toIdKey));
  }

  hasId = (id: MessageId): boolean => this.#keys.has(toIdKey(id));

  /** Those of the given ids that aren't in the set. */
  exclude = (ids: readonly MessageId[]): MessageId[] => ids.filter((id) => !this.hasId(id));
}
