import type { Parties, Party } from "../types.ts";

/** Who takes part in the session; this site's own entry comes first after `setParties`. */
export class PartyHandler {
  readonly #selfSiteId: number;
  readonly #onChange: (others: readonly Party[], self: Party | undefined) => void;
  #parties = new Map<number, Party>();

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

  setParties(parties: readonly Party[]): void {
    if (parties.length === this.#parties.size && parties.every((party) => this.#isKnown(party))) {
      console.log("no parties change notified");
      return;
    }
    const self = parties.find(({ siteId }) => siteId === this.#selfSiteId) ?? this.#self;
    const others = parties.filter(({ siteId }) => siteId !== this.#selfSiteId);
    this.#parties = new Map((self ? [self, ...others] : others).map((each) => [each.siteId, each]));
    this.#notify();
  }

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

  /** Only this site is left. */
  clean(): void {
    if (this.#others.length === 0) return;
    this.#parties = new Map(this.#self ? [[this.#selfSiteId, this.#self]] : []);
    this.#notify();
  }

  getParties(): Parties {
    return { others: this.#others, self: this.#self };
  }

  getPartyInfo(siteId: number): Party | undefined {
    return this.#parties.get(siteId);
  }

  getSelfSiteId(): number {
    return this.#selfSiteId;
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
