import { BufferedMathType, type ColEditor } from "./BufferedMathType.ts";
import { createColLogger } from "./colLogger.ts";
import type { ColEvent, TickController, TickHandler, TickRequest } from "./sessionTypes.ts";
import type { ColCommand, Party, RemoteCursor, TickResult } from "./types.ts";

/**
 * Asks the session's tick handler again and again, and at once for an undo, and shows what comes
 * back in the editor.
 */
export class MTColController implements TickController {
  readonly #logger = createColLogger("MTColController");
  readonly #editor: BufferedMathType;
  readonly #interval: number;
  readonly #onError: (error: unknown) => void;
  #colHdl: TickHandler | undefined;
  #timer: ReturnType<typeof setInterval> | undefined;
  /** Their remote cursors wait for a fresh place. */
  #cursorRepositionSiteIds = new Set<number>();
  /** As the editor shows them. */
  #otherParties: readonly Party[] = [];
  #hasFailed = false;

  /** @param interval of the ticks, in milliseconds */
  constructor(editor: ColEditor, interval: number, onError: (error: unknown) => void) {
    this.#editor = new BufferedMathType(editor);
    this.#interval = interval;
    this.#onError = onError;
  }

  /** What the user did last may be missing in the session then. */
  hasFailed = (): boolean => this.#hasFailed;

  setColHdl(colHdl: TickHandler): void {
    this.#colHdl = colHdl;
  }

  start(): void {
    clearInterval(this.#timer);
    this.#timer = setInterval(() => this.#raiseTick("normal"), this.#interval);
  }

  /** Nobody else is shown any more. */
  stop(): void {
    clearInterval(this.#timer);
    this.#editor.setRemoteCursors([], []);
    if (!this.#editor.isColBusy()) this.#editor.flush();
  }

  forceRaiseTick = (): void => this.#raiseTick("normal");

  handleMtColEvent(event: ColEvent): void {
    switch (event.type) {
      case "undo":
      case "redo":
        this.#raiseTick(event.type);
        break;
      case "remote-cursor-reposition":
        for (const siteId of event.siteIds) this.#cursorRepositionSiteIds.add(siteId);
        break;
      case "limit-undo-current":
        this.#colHdl?.limitUndoCurrent();
        break;
      case "release-limit-undo-current":
        this.#colHdl?.releaseLimitUndoCurrent();
        break;
    }
  }

  #raiseTick(requestType: TickRequest["requestType"]): void {
    if (!this.#colHdl || this.#hasFailed || this.#editor.isColBusy()) return;
    try {
      const cursorRepositionSiteIds = this.#cursorRepositionSiteIds;
      this.#cursorRepositionSiteIds = new Set();
      const result = this.#colHdl.handleTick({
        requestType,
        model: this.#editor.getModel(),
        selected: this.#editor.getCursorSelected(),
        extendedSelected: this.#editor.getExtendedSelected(),
        cursorRepositionSiteIds,
      });
      this.#process(result);
      this.#editor.flush();
    } catch (error) {
      // The next tick would only fail again.
      this.#hasFailed = true;
      clearInterval(this.#timer);
      this.#logger.error(error);
      this.#onError(error);
    }
  }

  #process({ commands, parties: { others } }: TickResult): void {
    // Of several commands of one type only the last one counts.
    const newest = new Map(commands.map((command) => [command.type, command]));
    let cursors: readonly RemoteCursor[] = [];
    for (const command of newest.values()) cursors = this.#apply(command) ?? cursors;
    if (cursors.length === 0 && areSameParties(others, this.#otherParties)) return;
    this.#otherParties = others;
    this.#editor.setRemoteCursors(others, cursors);
  }

  #apply(command: ColCommand): readonly RemoteCursor[] | undefined {
    switch (command.type) {
      case "set-model":
        this.#editor.colIncrementUpdate(command.model, command.selection);
        return undefined;
      case "set-page-settings":
        this.#editor.setPageSettings(command.pageSettings);
        return undefined;
      case "set-theorem-info":
        this.#editor.setTheoremInfo(command.theorem);
        return undefined;
      case "set-remote-cursors":
        return command.cursors;
    }
  }
}

const areSameParties = (a: readonly Party[], b: readonly Party[]): boolean =>
  a === b ||
  (a.length === b.length &&
    a.every(
      ({ displayName, siteId }, index) =>
        siteId === b[index]?.siteId && displayName === b[index].displayName,
    ));
