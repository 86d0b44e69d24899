import { isRecord } from "../model/records/isRecord.ts";
import { parseForeignJson } from "../model/records/savedDocument.ts";
import { isCursor } from "./crdt/operationShapes.ts";
import { readOperations } from "./crdt/readOperations.ts";
import {
  type Check,
  type Checked,
  hasFields,
  isAbsentOr,
  isAnyOf,
  isAnything,
  isBoolean,
  isListOf,
  isNumber,
  isText,
  isTupleOf,
} from "./foreignShapes.ts";
import type { CrdtMessage, MessageId, Party } from "./types.ts";

const isId: Check<MessageId> = isTupleOf(isNumber, isNumber);
const isIds = isListOf(isId);
const isParty: Check<Party> = hasFields({
  siteId: isNumber,
  displayName: isText,
  anonymous: isBoolean,
});

const commandFields = {
  /** With where this client's clock starts. */
  "s2c-sync-start": { lamport: isNumber, siteId: isNumber, parties: isListOf(isParty) },
  "s2c-party-added": { party: isParty },
  "s2c-party-removed": { siteId: isNumber },
  "s2c-party-name-change": { siteId: isNumber, displayName: isText },
  /** Changes that the server has taken since it last said so, of all participants. */
  "s2c-sent-messages-received": { msIdentifiers: isIds },
  /** After a broken connection: the newest changes that the server holds. */
  "s2c-resync-start": { msIdentifiers: isIds },
  /** The server wants the document with these changes in it, for those who join later. */
  "s2c-request-save": { msgId: isText, msIdentifiers: isIds },
};

/** Each answers a command that has the same `msgId`. */
const replyFields = {
  "s2c-request-server-messages-response": { msgId: isText, rsSentCount: isNumber },
  "s2c-server-ids-check-for-mine-result": {
    msgId: isText,
    msIdentifiers: isIds,
    missingIds: isAbsentOr(isIds),
  },
  "s2c-resend-missing-messages-response": { msgId: isText, msIdentifiers: isIds, value: isText },
  "s2c-server-ids-check-result": { msgId: isText, msIdentifiers: isIds, valid: isBoolean },
};

type Told<Fields> = {
  [Type in keyof Fields]: { readonly type: Type } & Checked<Fields[Type]>;
}[keyof Fields];

export type TimedReply = Told<typeof replyFields>;
/** What the server may say, once `readServerCommand` has looked at it. */
export type ServerCommand = Told<typeof commandFields> | TimedReply;
export type PartyCommand = Extract<
  ServerCommand,
  { type: "s2c-party-added" | "s2c-party-removed" }
>;

const knownFields = { ...commandFields, ...replyFields };
const isCommand = isAnyOf<ServerCommand>(knownFields);

/** Nothing for a command that is unknown or lacks what it should say. */
export function readServerCommand(value: unknown): ServerCommand | undefined {
  if (isCommand(value)) return value;
  const type = isRecord(value) ? String(value.type) : "";
  if (Object.hasOwn(knownFields, type)) console.warn("Command without its fields: ", type);
  return undefined;
}

const cursors = { cursor: isAbsentOr(isCursor), extendedCursor: isAbsentOr(isCursor) };

/** Whose operations are still to be read. */
const isMessage = isAnyOf<CrdtMessage>({
  "cursor-crdt": { siteId: isNumber, ...cursors },
  crdt: {
    siteId: isNumber,
    lamport: isNumber,
    operations: isAnything,
    seen: isAbsentOr(isIds),
    ...cursors,
  },
});

/** Which change a frame brings, whatever is in it. */
export function readChangeId(header: unknown): MessageId | undefined {
  if (!isRecord(header) || header.type !== "crdt") return undefined;
  const id = [header.siteId, header.lamport];
  return isId(id) ? id : undefined;
}

/** A change or caret as everybody takes it. Fails for what nobody can take. */
export function readSyncMessage(header: unknown, text: string): CrdtMessage {
  const body = parseForeignJson(text);
  if (!isRecord(header) || !isRecord(body)) throw new Error("The message is no record");
  const names = ["type", "siteId", "lamport"];
  const isSame = names.every((name) => header[name] === body[name]);
  if (!isSame || !isMessage(body)) throw new Error("The message isn't as it says");
  if (body.type !== "crdt") return body;
  const { lamport, operations, siteId } = body;
  return { ...body, operations: readOperations(operations, [lamport, siteId]) };
}
