import type { Parties, Party } from "../types.ts";

/** Who takes part in the session. */
export class PartyHandler {
  readonly #selfSiteId: number;
  readonly #onChange: (others: readonly Party[], self: Party | undefined) => void;
  readonly #parties = new Map<number, Party>();

  constructor(
    selfSiteId: number,
    parties: readonly Party[],
    onChange: (others: readonly Party[], self: Party | undefined) => void,
  ) {
    this.#selfSiteId = selfSiteId;
    this.#onChange = onChange;
    for (const party of parties) this.#parties.set(party.siteId, party);
    this.#notify();
  }

  getSelfSiteId = (): number => this.#selfSiteId;

  setParty(party: Party): void {
    if (this.#isKnown(party)) return;
    this.#parties.set(party.siteId, party);
    this.#notify();
  }

  removeParty(siteId: number): void {
    if (siteId !== this.#selfSiteId && this.#parties.delete(siteId)) this.#notify();
  }

  changeName(siteId: number, displayName: string): void {
    const party = this.#parties.get(siteId);
    if (party) this.#parties.set(siteId, { ...party, displayName });
    this.#notify();
  }

  getParties(): Parties {
    return { others: this.#others, self: this.#self };
  }

  get #self(): Party | undefined {
    return this.#parties.get(this.#selfSiteId);
  }

  get #others(): Party[] {
    return [...this.#parties.values()].filter(({ siteId }) => siteId !== this.#selfSiteId);
  }

  #isKnown({ siteId, displayName, anonymous }: Party): boolean {
    const known = this.#parties.get(siteId);
    return known?.displayName === displayName && known.anonymous === anonymous;
  }

  #notify(): void {
    this.#onChange(this.#others, this.#self);
  }
}
