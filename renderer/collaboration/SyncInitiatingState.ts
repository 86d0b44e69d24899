import type { EditorModel } from "../model/records/types.ts";
import { ColStateBase } from "./ColStateBase.ts";
import type { ParsedFrame } from "./colMessageCodec.ts";
import { InSyncState } from "./InSyncState.ts";
import type { SyncedMessageStreamReader } from "./SyncedMessageStreamReader.ts";
import { type PartyCommand, readServerCommand } from "./serverCommands.ts";
import type { ClientCommand, RawModelJsonAnswer, TickController } from "./sessionTypes.ts";
import type { TvWebSocketClss } from "./TvWebSocketClss.ts";
import type { ColDataState, Party } from "./types.ts";

/** The document and this client's place in the session, as the server gave them. */
export interface ServerColData {
  readonly dataState: ColDataState;
  readonly lamport: number;
  readonly parties: readonly Party[];
  readonly siteId: number;
  readonly rawModelJson: string;
}

/** Waits until the server's document stands in the editor. */
export class SyncInitiatingState extends ColStateBase {
  readonly type = "sync-initiating";
  readonly #serverColData: ServerColData;
  readonly #commandBuffer: PartyCommand[];
  readonly #reader: SyncedMessageStreamReader;
  #colController: TickController | undefined;
  #localDataModel: EditorModel | undefined;
  #localRawModelJson: RawModelJsonAnswer | undefined;

  constructor(
    ws: TvWebSocketClss,
    serverColData: ServerColData,
    commandBuffer: PartyCommand[],
    reader: SyncedMessageStreamReader,
  ) {
    super(ws);
    this.#serverColData = serverColData;
    this.#commandBuffer = commandBuffer;
    this.#reader = reader;
  }

  getName(): string {
    return "SyncInitiatingState";
  }

  protected override onStart(): void {
    this.raiseEvent({ type: "data-state-received", data: this.#serverColData.dataState });
    this.raiseEvent({ type: "require-current-model" });
    this.raiseEvent({ type: "require-col-controller" });
    this.raiseEvent({ type: "require-raw-model-json" });
  }

  protected override onWsMessage(frame: ParsedFrame): void {
    if (frame.type === "002") this.#reader.push(frame.header, frame.rawTexts[0]);
    else if (frame.type === "003") this.#reader.pushBulk(frame.messages);
    if (frame.type !== "001") return;
    const command = readServerCommand(frame.command);
    if (command?.type === "s2c-sync-start") {
      this.requestReload("should not recive sync command again");
    } else if (command?.type === "s2c-party-added" || command?.type === "s2c-party-removed") {
      this.#commandBuffer.push(command);
    }
  }

  protected override onRetryStart(): void {
    this.requestReload("Error on Connection, reload required");
  }

  protected override onHandle(command: ClientCommand): void {
    if (command.type === "c2c-set-col-controller") this.#colController = command.controller;
    else if (command.type === "c2c-set-current-model") this.#localDataModel = command.model;
    else if (command.type === "c2c-set-raw-model-json") {
      this.#localRawModelJson = command.rawModelJson;
    }
    this.#nextStateIfAllDataRequired();
  }

  #nextStateIfAllDataRequired(): void {
    const { dataState, rawModelJson, ...place } = this.#serverColData;
    const colController = this.#colController;
    const model = this.#localDataModel;
    const localText = this.#localRawModelJson;
    if (!colController) this.logger.info("Missing colController");
    else if (!model) this.logger.info("Missing localDataModel");
    else if (!localText) this.logger.info("Missing local raw model json");
    else if (localText.status === "exists" && localText.json !== rawModelJson) {
      this.logger.warn("raw json data mismatched between client and server");
      this.requestReload("Client Data and Server mismatched, please reload the page");
    } else {
      this.next(
        new InSyncState(this.ws, this.#commandBuffer, {
          ...place,
          colDataState: { ...dataState, model },
          msStreamReader: this.#reader,
          colController,
        }),
      );
    }
  }
}
