// The editor's services as far as drawings need them, for a page without an editor.
import type {
  BatchCommand,
  BatchInstance,
  FixedContextHandler,
} from "../../../editor-view/types.ts";

/**
 * Provides a zoom ratio fixed at 1 and a batch updater that holds commands until the next
 * animation frame. A newer command of an instance replaces its waiting one but keeps the place in
 * the order.
 */
export function createSheetServices(): FixedContextHandler {
  const queue = new Map<BatchInstance | undefined, BatchCommand>();
  const runQueue = () => {
    const commands = [...queue];
    // Emptied before the commands run, so that one pushed by a command asks for a new frame and
    // isn't lost.
    queue.clear();
    for (const [instance, command] of commands) {
      // Checked when the command runs, since an instance may have begun to unmount after pushing
      // it.
      if (!instance?.willComponentUnmount && typeof command === "function") command();
    }
  };
  const services = {
    getBatchUpdater: () => ({
      pushToEnd(command: BatchCommand, instance?: BatchInstance) {
        if (!queue.size) requestAnimationFrame(runQueue);
        queue.set(instance, command);
      },
    }),
    getMtFuncs: () => ({ getDocZoomContainer: () => ({ zoomRatio: 1 }) }),
  };
  return services as unknown as FixedContextHandler;
}
