import { isRecord } from "../model/records/isRecord.ts";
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

type Check = (value: unknown) => boolean;

const isNumber: Check = (value) => Number.isSafeInteger(value);
const isText: Check = (value) => typeof value === "string";
const isBoolean: Check = (value) => typeof value === "boolean";
const isListOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const isAbsentOr =
  (check: Check): Check =>
  (value) =>
    value === undefined || value === null || check(value);
const isIds = isListOf((id) => Array.isArray(id) && id.length === 2 && id.every(isNumber));
const hasFields =
  (fields: Readonly<Record<string, Check>>): Check =>
  (value) =>
    isRecord(value) && Object.entries(fields).every(([name, check]) => check(value[name]));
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

const isOperation = isAbsentOr(
  (value) =>
    isRecord(value) &&
    value.type === "mu" &&
    isListOf(isRecord)(value.ops) &&
    hasDrawableBlocks(value),
);

const isBlock = hasFields({ id: isText, text: isText });

/** One block that can't be drawn would take the whole document off the page, for everybody. */
function hasDrawableBlocks(value: unknown): boolean {
  if (typeof value !== "object" || value === null) return true;
  const { blocks, type } = value as { readonly blocks?: unknown; readonly type?: unknown };
  const isDrawable =
    (!Array.isArray(blocks) || blocks.every(isBlock)) && (type !== "composite" || isBlock(value));
  return isDrawable && Object.values(value).every(hasDrawableBlocks);
}

const isCursor = isAbsentOr(isRecord);
const cursors = { cursor: isCursor, extendedCursor: isCursor };

const isMessage: Readonly<Record<CrdtMessage["type"], Check>> = {
  "cursor-crdt": hasFields({ siteId: isNumber, ...cursors }),
  crdt: hasFields({
    siteId: isNumber,
    lamport: isNumber,
    operations: hasFields({
      editor: isOperation,
      pageSettings: isOperation,
      theoremInfo: isOperation,
    }),
    ...cursors,
  }),
};

/** Which change a frame brings, whatever is in it. */
export function readChangeId(header: unknown): MessageId | undefined {
  if (!isRecord(header) || header.type !== "crdt") return undefined;
  const id = [header.siteId, header.lamport];
  return id.every(isNumber) ? (id as unknown as MessageId) : undefined;
}

/** A change or caret of another participant; nothing when the header says something else. */
export function readSyncMessage(header: unknown, body: unknown): CrdtMessage | undefined {
  if (!isRecord(header) || !isRecord(body)) return undefined;
  const { type } = body;
  if (type !== "crdt" && type !== "cursor-crdt") return undefined;
  const isSame = header.type === type && header.siteId === body.siteId;
  return isSame && isMessage[type](body) ? (body as unknown as CrdtMessage) : undefined;
}
