import { log } from "../log.ts";

const longestSilence = 20_000;

/**
 * On a busy machine one start in some hundred shows no page: the browser runs, and its page asks for
 * nothing. So a page is loaded again when it is silent before it has asked for anything but its files.
 */
export class PageStart {
  private timer: NodeJS.Timeout | undefined;

  begin(load: () => Promise<unknown>) {
    this.timer = setInterval(() => {
      log.error("The page is silent and is loaded again");
      load().catch((error) => log.warn("Window: ", error.message));
    }, longestSilence);
  }

  /** A request of the page. */
  hear(path: string) {
    if (path.startsWith("api/")) this.end();
    else this.timer?.refresh();
  }

  end() {
    clearInterval(this.timer);
    this.timer = undefined;
  }
}
