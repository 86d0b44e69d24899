import { isRecord } from "../model/records/isRecord.ts";
import { parseForeignJson } from "../model/records/savedDocument.ts";
import { isCursor } from "./crdt/operationShapes.ts";
import { readOperations } from "./crdt/readOperations.ts";
import {
  type Check,
  hasFields,
  isAbsentOr,
  isBoolean,
  isListOf,
  isNumber,
  isText,
  isTupleOf,
} from "./foreignShapes.ts";
import type { CrdtMessage, MessageId, Party } from "./types.ts";

/** What the server may say, once `readServerCommand` has looked at it. */
export type ServerCommand =
  | {
      readonly type: "s2c-sync-start";
      /** Where this client's clock starts. */
      readonly lamport: number;
      readonly siteId: number;
      readonly parties: readonly Party[];
    }
  | { readonly type: "s2c-party-added"; readonly party: Party }
  | { readonly type: "s2c-party-removed"; readonly siteId: number }
  | {
      readonly type: "s2c-party-name-change";
      readonly siteId: number;
      readonly displayName: string;
    }
  /** Changes that the server has taken since it last said so, of all participants. */
  | { readonly type: "s2c-sent-messages-received"; readonly msIdentifiers: readonly MessageId[] }
  /** After a broken connection: the newest changes that the server holds. */
  | { readonly type: "s2c-resync-start"; readonly msIdentifiers: readonly MessageId[] }
  /** The server wants the document with these changes in it, for those who join later. */
  | {
      readonly type: "s2c-request-save";
      readonly msgId: string;
      readonly msIdentifiers: readonly MessageId[];
    }
  | TimedReply;

/** Answers a command that has the same `msgId`. */
export type TimedReply = { readonly msgId: string } & (
  | { readonly type: "s2c-request-server-messages-response"; readonly rsSentCount: number }
  | {
      readonly type: "s2c-server-ids-check-for-mine-result";
      readonly msIdentifiers: readonly MessageId[];
      readonly missingIds?: readonly MessageId[] | null | undefined;
    }
  | {
      readonly type: "s2c-resend-missing-messages-response";
      readonly msIdentifiers: readonly MessageId[];
      readonly value: string;
    }
  | {
      readonly type: "s2c-server-ids-check-result";
      readonly msIdentifiers: readonly MessageId[];
      readonly valid: boolean;
    }
);

export type PartyCommand = Extract<
  ServerCommand,
  { type: "s2c-party-added" | "s2c-party-removed" }
>;

const isIds = isListOf(isTupleOf(isNumber, isNumber));
const isParty = hasFields({ siteId: isNumber, displayName: isText, anonymous: isBoolean });

const commandFields: { readonly [T in ServerCommand["type"]]: Readonly<Record<string, Check>> } = {
  "s2c-sync-start": { lamport: isNumber, siteId: isNumber, parties: isListOf(isParty) },
  "s2c-party-added": { party: isParty },
  "s2c-party-removed": { siteId: isNumber },
  "s2c-party-name-change": { siteId: isNumber, displayName: isText },
  "s2c-sent-messages-received": { msIdentifiers: isIds },
  "s2c-resync-start": { msIdentifiers: isIds },
  "s2c-request-save": { msgId: isText, msIdentifiers: isIds },
  "s2c-request-server-messages-response": { msgId: isText, rsSentCount: isNumber },
  "s2c-server-ids-check-for-mine-result": {
    msgId: isText,
    msIdentifiers: isIds,
    missingIds: isAbsentOr(isIds),
  },
  "s2c-resend-missing-messages-response": { msgId: isText, msIdentifiers: isIds, value: isText },
  "s2c-server-ids-check-result": { msgId: isText, msIdentifiers: isIds, valid: isBoolean },
};

/** Nothing for a command that is unknown or lacks what it should say. */
export function readServerCommand(value: unknown): ServerCommand | undefined {
  const type = isRecord(value) ? value.type : undefined;
  if (typeof type !== "string" || !Object.hasOwn(commandFields, type)) return undefined;
  const fields = commandFields[type as ServerCommand["type"]];
  if (hasFields(fields)(value)) return value as ServerCommand;
  console.warn("Command without its fields: ", type);
  return undefined;
}

const cursors = { cursor: isAbsentOr(isCursor), extendedCursor: isAbsentOr(isCursor) };

const isMessage: Readonly<Record<CrdtMessage["type"], Check>> = {
  "cursor-crdt": hasFields({ siteId: isNumber, ...cursors }),
  crdt: hasFields({ siteId: isNumber, lamport: isNumber, seen: isAbsentOr(isIds), ...cursors }),
};

/** Which change a frame brings, whatever is in it. */
export function readChangeId(header: unknown): MessageId | undefined {
  if (!isRecord(header) || header.type !== "crdt") return undefined;
  const id = [header.siteId, header.lamport];
  return id.every(isNumber) ? (id as unknown as MessageId) : undefined;
}

/** A change or caret as everybody takes it. Fails for what nobody can take. */
export function readSyncMessage(header: unknown, text: string): CrdtMessage {
  const body = parseForeignJson(text);
  if (!isRecord(header) || !isRecord(body)) throw new Error("The message is no record");
  const names = ["type", "siteId", "lamport"];
  const isSame = names.every((name) => header[name] === body[name]);
  const { type } = body;
  const isKnown = type === "crdt" || type === "cursor-crdt";
  if (!isSame || !isKnown || !isMessage[type](body))
    throw new Error("The message isn't as it says");
  const message = body as unknown as CrdtMessage;
  if (message.type !== "crdt") return message;
  const { lamport, operations, siteId } = message;
  return { ...message, operations: readOperations(operations, [lamport, siteId]) };
}
