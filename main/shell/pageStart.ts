import { log } from "../log.ts";

const firstSilence = 20_000;

/**
 * On a busy machine one start in some hundred shows no page: the browser runs, and its page asks for
 * nothing. So a page is loaded again when it is silent before it has asked for anything but its files.
 */
export class PageStart {
  private timer: NodeJS.Timeout | undefined;

  /** Each load gets twice the time of the one before, or a page that is only slow would never come. */
  begin(load: () => Promise<unknown>, silence = firstSilence) {
    this.timer = setTimeout(() => {
      log.error("The page is silent and is loaded again");
      load().catch((error) => log.warn("Window: ", error.message));
      this.begin(load, 2 * silence);
    }, silence);
  }

  /** A request of the page. */
  hear(path: string) {
    if (path.startsWith("api/")) this.end();
    else this.timer?.refresh();
  }

  end() {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
