import { scheduler } from "../model/environment/scheduler.ts";

/** Who is signed in is read at the start of the page only. */
export const pageReload = {
  now: () => location.reload(),
  soon: () => scheduler.waitABit(() => pageReload.now()),
};
