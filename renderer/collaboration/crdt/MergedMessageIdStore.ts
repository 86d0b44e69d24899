import type { ChangeMessage, MessageId } from "../types.ts";

const keptMessages = 20;

/** Which changes are in the document, so that none is merged twice. */
export class MergedMessageIdStore {
  readonly #cleanInterval: number;
  readonly #retained: number;
  /** The oldest first. */
  readonly #identifiers = new Map<string, MessageId>();
  #lastMessages: ChangeMessage[] = [];
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(cleanIntervalMiliseconds = 600_000, retentionItemCount = 500) {
    this.#cleanInterval = cleanIntervalMiliseconds;
    this.#retained = retentionItemCount;
  }

  add(message: ChangeMessage): void {
    this.addIdentifier(idOf(message));
    this.#lastMessages.push(message);
    if (this.#lastMessages.length >= 2 * keptMessages) {
      this.#lastMessages = this.#lastMessages.slice(-keptMessages);
    }
  }

  addIdentifier(id: MessageId): void {
    this.#identifiers.set(keyOf(id), id);
  }

  addIdentifiers(ids: readonly MessageId[]): void {
    for (const id of ids) this.addIdentifier(id);
  }

  isExistedMessage(message: ChangeMessage): boolean {
    return this.isExistedId(idOf(message));
  }

  isExistedId(id: MessageId): boolean {
    return this.#identifiers.has(keyOf(id));
  }

  /** The newest ids, the oldest of them first. */
  getBatchIdentifiers(count = 300): MessageId[] {
    return [...this.#identifiers.values()].slice(-count);
  }

  anyMissingMatched(ids: readonly MessageId[]): MissingMessages | undefined {
    const missingIds = ids.filter((id) => !this.isExistedId(id));
    return missingIds.length > 0 ? { type: "ids-mismatched", missingIds } : undefined;
  }

  getLastMessages(): readonly ChangeMessage[] {
    return this.#lastMessages;
  }

  startCleanSchedule(): void {
    this.stopCleanSchedule();
    this.#timer = setInterval(() => this.#forgetOldest(), this.#cleanInterval);
  }

  stopCleanSchedule(): void {
    clearInterval(this.#timer);
  }

  #forgetOldest(): void {
    const surplus = this.#identifiers.size - this.#retained;
    if (surplus <= 0) return;
    for (const key of [...this.#identifiers.keys()].slice(0, surplus))
      this.#identifiers.delete(key);
  }
}

export interface MissingMessages {
  readonly type: "ids-mismatched";
  readonly missingIds: readonly MessageId[];
}

const idOf = ({ siteId, lamport }: ChangeMessage): MessageId => [siteId, lamport];

const keyOf = ([siteId, lamport]: MessageId): string => `${siteId}-${lamport}`;
