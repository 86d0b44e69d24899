import type { FixedContextHandler } from "../editor-view/types.ts";

/** Records why a print failed, with the document it failed on. It never disturbs printing itself. */
export const printErrorReporter = {
  log(context: FixedContextHandler, text: string, error: unknown): void {
    try {
      const { message = String(error), stack = "" } = (error ?? {}) as Partial<Error>;
      const model = context.getMtFuncs().getCurrentRootModel();
      console.error(`${text}-Error: ${message} Stack: ${stack}-${JSON.stringify(model)}`);
    } catch (failure) {
      console.error(failure);
    }
  },
};
