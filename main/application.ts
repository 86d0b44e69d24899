import type { Shell } from "./shell/types.ts";

export interface ApplicationOptions {
  /** Without a visible window, for tests. */
  readonly headless?: boolean;
}

export interface Application {
  readonly shell: Shell;
  /** Resolves when everything is closed; "relaunch" asks the caller to start it anew. */
  readonly finished: Promise<"quit" | "relaunch">;
  /** Closes without asking the page. */
  stop(): Promise<void>;
}

/** Nothing when the application runs already: its window was raised. */
export async function startApplication(
  _options: ApplicationOptions = {},
): Promise<Application | undefined> {
  throw new Error("not yet");
}
