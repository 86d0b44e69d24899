import type { CursorContext, ElementRectCache } from "../types.ts";
import type { ContainerModel } from "./ContainerModel.ts";

/** How the current change is to be treated by the steps that follow its render. */
export interface ChangeSessionValues {
  surpressRaiseModelChanged: boolean;
  ignoreAddingToHistory: boolean;
  isOwnStep: boolean;
  /** It takes back what was only begun, or goes on with it: undo doesn't know of that state. */
  isTakenBack: boolean;
  isOneLineChanged: boolean;
  focusAcquire: boolean;
  changeByCol: boolean;
  preventScroll: boolean;
  /** Undoes what the change has moved on the screen; once it is drawn, and once it is measured. */
  keepText: (() => void) | undefined;
  surpressClearCursorHistory: boolean;
  cursorContext: CursorContext;
  domElementRectCache: ElementRectCache | undefined;
}

export type ChangeSession = Partial<ChangeSessionValues>;

/**
 * Who starts a change leaves its wishes here before the state update. The values belong to that
 * change alone: once it has rendered they are taken away with it, so an edit made while an earlier
 * change still waits for its measuring neither inherits nor clears anything.
 */
export class ChangeSessionHandler {
  /** Values of the change that is being prepared or rendered. */
  private pending: ChangeSession = {};
  /** Values of the change whose after-change step runs right now. */
  private running: ChangeSession | null = null;
  private containerModel: ContainerModel | undefined;
  /** Raise the next notification even when the model did not change. */
  raiseModelChange = false;
  private unmounted = false;

  setSessionValue<K extends keyof ChangeSessionValues>(
    key: K,
    value: ChangeSessionValues[K],
  ): void {
    this.pending[key] = value;
  }

  getSessionValue<K extends keyof ChangeSessionValues>(key: K): ChangeSessionValues[K] | undefined {
    return (this.running ?? this.pending)[key];
  }

  /** Takes the values of the change that has just rendered. */
  take(): ChangeSession {
    const session = this.pending;
    this.pending = {};
    return session;
  }

  /** Runs a step of a change with that change's values. */
  within(session: ChangeSession, step: () => void): void {
    const outer = this.running;
    this.running = session;
    try {
      step();
    } finally {
      this.running = outer;
    }
  }

  setContainerModel(containerModel: ContainerModel): void {
    this.containerModel = containerModel;
  }

  getContainerModel(): ContainerModel | undefined {
    return this.containerModel;
  }

  notifyUnmount(): void {
    this.unmounted = true;
  }

  isUnmounted(): boolean {
    return this.unmounted;
  }
}
