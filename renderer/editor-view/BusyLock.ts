// Work that the rest of the editor has to wait for. A token that nobody finishes ends by itself,
// so that a failed operation cannot leave the editor busy for ever.

export class BusyLock {
  private readonly tokens = new Set<BusyToken>();

  isBusy(): boolean {
    return this.tokens.size > 0;
  }
}

export class BusyToken {
  private readonly timer: ReturnType<typeof setTimeout>;
  private readonly release: () => void;

  constructor(tag: string, timeout: number, release: () => void) {
    this.release = release;
    this.timer = setTimeout(() => {
      console.warn("Timeout on processing", tag);
      release();
    }, timeout);
  }

  finish(): void {
    clearTimeout(this.timer);
    this.release();
  }
}
