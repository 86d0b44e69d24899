// Work that the rest of the editor has to wait for. A token that nobody finishes ends by itself,
// so that a failed operation cannot leave the editor busy for ever.

export class BusyLock {
  private readonly tokens = new Set<BusyToken>();

  isBusy(): boolean {
    return this.tokens.size > 0;
  }

  acquire(tag: string, timeout = 2000): BusyToken {
    const token = new BusyToken(tag, timeout, () => this.tokens.delete(token));
    this.tokens.add(token);
    return token;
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
