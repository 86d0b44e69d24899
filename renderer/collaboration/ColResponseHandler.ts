import type { EditorModel } from "../model/records/types.ts";
import { createColLogger } from "./colLogger.ts";
import { StateManager } from "./StateManager.ts";
import type { RawModelJsonAnswer, StateEvent, TickController } from "./sessionTypes.ts";
import type { ConnectionTicket } from "./TvWebSocketClss.ts";

/** What a session tells without having been asked. */
export type SessionEvent = Exclude<StateEvent, { type: "save-response" }>;

/** A session as its presenter sees it. It starts at once. */
export class ColResponseHandler {
  readonly #logger = createColLogger("ColResponseHandler");
  readonly #manager: StateManager;
  /** Who waits for the answer to a save, by token. */
  readonly #saves = new Map<string, (isSaved: boolean) => void>();

  /** @param address of the collaboration service, when there is one */
  constructor(
    address: string | undefined,
    ticket: ConnectionTicket,
    onEvent: (event: SessionEvent) => void,
  ) {
    this.#manager = new StateManager(address, ticket, (event) => {
      if (event.type === "save-response") this.#answerSave(event.token, event.status === "ok");
      else onEvent(event);
    });
    this.#manager.start();
  }

  setRawModelJson = (rawModelJson: RawModelJsonAnswer): void =>
    this.#manager.handle({ type: "c2c-set-raw-model-json", rawModelJson });

  setMtModel = (model: EditorModel): void =>
    this.#manager.handle({ type: "c2c-set-current-model", model });

  setColController = (controller: TickController): void =>
    this.#manager.handle({ type: "c2c-set-col-controller", controller });

  hasUnconfirmedChanges = (): boolean => this.#manager.hasUnconfirmedChanges();

  /** Waits a moment for the server to have every change; tells whether it has. */
  async requestSave(): Promise<boolean> {
    if (!this.hasUnconfirmedChanges()) return true;
    const token = crypto.randomUUID();
    return new Promise((resolve) => {
      this.#saves.set(token, resolve);
      this.#manager.handle({ type: "c2c-request-save-doc-model", token });
    });
  }

  requestReloadPage = (reason: string, error: unknown): void =>
    this.#manager.reloadPage(reason, error);

  endSession(): void {
    this.#logger.info("end session");
    this.#manager.end();
    for (const token of this.#saves.keys()) this.#answerSave(token, false);
  }

  #answerSave(token: string, isSaved: boolean): void {
    this.#saves.get(token)?.(isSaved);
    this.#saves.delete(token);
  }
}
