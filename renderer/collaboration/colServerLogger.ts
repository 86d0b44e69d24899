import type { ServerLogRecord } from "./sessionTypes.ts";

/** Puts what helps to explain a failed session into the server's log. */
export const colServerLogger = {
  /** A failure to do so is no failure of the session. */
  send(socket: { send(text: string): void }, record: ServerLogRecord): void {
    try {
      socket.send(`###$log:[LogType:${record.type}] ${describe(record)}`);
    } catch (error) {
      console.warn("Log line not sent: ", error);
    }
  },
};

function describe(record: ServerLogRecord): string {
  switch (record.type) {
    case "CRDT":
      return `CRDT: ${record.data}`;
    case "CustomError":
      return `Error: ${record.message}`;
    case "Debug":
      return `ClientMessage: ${record.data}`;
    case "InternalError": {
      const { message, stack } = record.e as Partial<Error>;
      return `Error: ${message} Stack: ${stack ?? ""}`;
    }
  }
}
