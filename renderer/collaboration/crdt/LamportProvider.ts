/** The clock of a session. It counts changes, so that what follows another change is later. */
export class LamportProvider {
  #lamport: number;

  constructor(lamport: number) {
    this.#lamport = lamport;
  }

  get(): number {
    return this.#lamport;
  }

  /** After a change of this site was sent. */
  increase(): number {
    this.#lamport += 1;
    return this.#lamport;
  }

  /** Before a change of another site is merged. */
  receiveMessage(lamport: number): void {
    this.#lamport = Math.max(this.#lamport, lamport) + 1;
  }
}
