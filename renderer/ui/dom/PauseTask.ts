/** Longer than from one letter to the next. */
const typingPause = 300;

/**
 * Work that nobody waits for and that a letter shouldn't wait for either. It runs when the page has
 * nothing else to do, and after each key only once nobody types any more.
 */
export class PauseTask {
  private readonly run: () => void;
  private asked: AbortController | undefined;

  constructor(run: () => void) {
    this.run = run;
  }

  /** Takes the place of an earlier request. */
  request(delay = 0): void {
    this.cancel();
    this.asked = new AbortController();
    addEventListener("keydown", this.letType, { capture: true });
    const { signal } = this.asked;
    // Not when the browser calls itself idle: on a busy machine that may be never.
    scheduler.postTask(this.start, { priority: "background", signal, delay }).catch(ignoreAbort);
  }

  cancel(): void {
    this.asked?.abort();
    this.asked = undefined;
    removeEventListener("keydown", this.letType, { capture: true });
  }

  private readonly start = (): void => {
    this.cancel();
    this.run();
  };

  private readonly letType = (): void => this.request(typingPause);
}

function ignoreAbort(error: unknown): void {
  if (!(error instanceof DOMException && error.name === "AbortError")) throw error;
}
