const running = new Set<Promise<unknown>>();

/** Pictures that the page draws in its own time, such as those of charts. */
export const picturesUnderWay = {
  /** Work that ends with a picture in the page. */
  track(work: Promise<unknown>): void {
    const forget = () => running.delete(work);
    running.add(work);
    work.then(forget, forget);
  },

  /** Once every chart shows what it should; for printing and the like. */
  async waitUntilDrawn(): Promise<void> {
    while (running.size > 0) await Promise.allSettled(running);
  },
};
