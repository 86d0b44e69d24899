import { log } from "../log.ts";

const longestSilence = 20_000;

/**
 * On a busy machine one start in some hundred shows no page: the browser runs, and its page asks for
 * nothing. So a page is loaded again when it is silent before it has asked for anything but its files.
 */
export class PageStart {
  private readonly load: () => Promise<unknown>;
  private timer: NodeJS.Timeout | undefined;

  constructor(load: () => Promise<unknown>) {
    this.load = load;
  }

  begin() {
    this.end();
    this.timer = setTimeout(() => {
      log.error("The page is silent and is loaded again");
      this.load().catch((error) => log.warn("Window: ", error.message));
      this.begin();
    }, longestSilence);
  }

  /** A request of the page. */
  hear(path: string) {
    if (!this.timer) return;
    if (path.startsWith("api/")) this.end();
    else this.begin();
  }

  end() {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
