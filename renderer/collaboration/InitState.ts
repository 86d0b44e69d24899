import { ColStateBase } from "./ColStateBase.ts";
import { colDocDataConverter } from "./colDocDataConverter.ts";
import { colMessageCodec, type ParsedFrame } from "./colMessageCodec.ts";
import type { SyncedMessageStreamReader } from "./SyncedMessageStreamReader.ts";
import { SyncInitiatingState } from "./SyncInitiatingState.ts";
import { type PartyCommand, readServerCommand } from "./serverCommands.ts";
import type { TvWebSocketClss } from "./TvWebSocketClss.ts";
import type { ColDataState, ColDocData } from "./types.ts";

/** Asks the server for the document. */
export class InitState extends ColStateBase {
  readonly type = "init";
  readonly #reader: SyncedMessageStreamReader;
  /** Who came and went before the session is in sync. */
  readonly #commandBuffer: PartyCommand[] = [];

  constructor(ws: TvWebSocketClss, reader: SyncedMessageStreamReader) {
    super(ws);
    this.#reader = reader;
  }

  getName(): string {
    return "InitState";
  }

  protected override onWsReady(): void {
    this.ws.send(colMessageCodec.command({ type: "c2s-request-sync" }));
  }

  protected override onRetryEnd(): void {
    this.onWsReady();
  }

  protected override onWsMessage(frame: ParsedFrame): void {
    if (frame.type === "002") this.#reader.push(frame.header, frame.rawTexts[0]);
    else if (frame.type === "003") this.#reader.pushBulk(frame.messages);
    if (frame.type !== "001") return;
    const command = readServerCommand(frame.command);
    if (command?.type === "s2c-sync-start") {
      const [model = "", crdt, meta = ""] = frame.rawTexts;
      const dataState = readDataState({ model, crdt, meta });
      if (dataState instanceof Error) {
        this.requestReload("The server sent no readable document", dataState.message);
        return;
      }
      const { lamport, parties, siteId } = command;
      const serverColData = { dataState, lamport, parties, siteId, rawModelJson: model };
      this.next(new SyncInitiatingState(this.ws, serverColData, this.#commandBuffer, this.#reader));
    } else if (command?.type === "s2c-party-added" || command?.type === "s2c-party-removed") {
      this.#commandBuffer.push(command);
    }
  }
}

function readDataState(data: ColDocData): ColDataState | Error {
  try {
    return colDocDataConverter.toDataState(data);
  } catch (error) {
    return error as Error;
  }
}
