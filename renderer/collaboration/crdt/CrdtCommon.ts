import { allocate } from "./crdtIdentifiers.ts";
import type { LamportProvider } from "./LamportProvider.ts";
import type { FieldPosition, Identifiers, ItemPosition, SiteOperation } from "./types.ts";

/** The parent of the document: places in it that nobody changed are counted from here. */
export const defaultSiteOperation: SiteOperation = [0, 0];

/** Names what this site makes now. */
export class CrdtCommon {
  readonly #clock: LamportProvider;
  readonly #siteId: number;
  #now: SiteOperation = defaultSiteOperation;

  constructor(clock: LamportProvider, siteId: number) {
    this.#clock = clock;
    this.#siteId = siteId;
  }

  get lamport(): number {
    return this.#clock.get();
  }

  /** The same object until the clock moves. */
  get currentSiteOperationInfo(): SiteOperation {
    if (this.#now[0] !== this.lamport || this.#now[1] !== this.#siteId) {
      this.#now = [this.lamport, this.#siteId];
    }
    return this.#now;
  }

  newFieldPosition(key: string): FieldPosition {
    return [this.lamport, key, this.#siteId];
  }

  /** Between two neighbours; either is absent at an end of the list. */
  newItemPosition(left: Identifiers | undefined, right: Identifiers | undefined): ItemPosition {
    return [this.lamport, allocate(left, right, this.#siteId)];
  }
}
