import { parseForeignJson } from "../model/records/savedDocument.ts";

// A frame is "#", a type of three digits, "#", and for commands and changes the length of a JSON
// text in ten digits, "#" and that text. Texts follow, each as "#", its length, "#" and itself.
// Lengths count UTF-16 units, as the page does.
const frameTypes = { command: "001", syncMessage: "002", bulk: "003" } as const;
const textStart = 16;

type RawTexts = readonly (string | undefined)[];

export type ParsedFrame =
  | { readonly type: "001"; readonly command: unknown; readonly rawTexts: RawTexts }
  | { readonly type: "002"; readonly header: unknown; readonly rawTexts: RawTexts }
  | { readonly type: "003"; readonly messages: RawTexts }
  | { readonly type: "unknown" };

/** Writes and reads the frames that a session exchanges with its server. */
export const colMessageCodec = {
  command: (command: object, rawTexts: RawTexts = []): string =>
    writeFrame(frameTypes.command, command, rawTexts),

  syncMessage: (header: object, rawTexts: RawTexts): string =>
    writeFrame(frameTypes.syncMessage, header, rawTexts),

  bulk: (frames: RawTexts): string => `#${frameTypes.bulk}${frames.map(writeText).join("")}`,

  /** A damaged frame is "unknown": the session goes on without it. */
  parseMessage(frame: string): ParsedFrame {
    try {
      return readFrame(frame);
    } catch (error) {
      console.warn("Corrupted frame: ", (error as Error).message);
      return { type: "unknown" };
    }
  },
};

function writeFrame(type: string, record: object, rawTexts: RawTexts): string {
  const json = JSON.stringify(record);
  return `#${type}#${writeLength(json)}#${json}${rawTexts.map(writeText).join("")}`;
}

const writeText = (text = ""): string => `#${writeLength(text)}#${text}`;

const writeLength = (text: string): string => String(text.length).padStart(10, "0");

function readFrame(frame: string): ParsedFrame {
  const type = frame.slice(1, 4);
  if (type === frameTypes.bulk) return { type, messages: readTexts(frame, 4) };
  if (type !== frameTypes.command && type !== frameTypes.syncMessage) return { type: "unknown" };
  const json = readText(frame, 4);
  if (!json) throw new Error("Corrupted Message Format");
  const record = parseForeignJson(json);
  const rawTexts = readTexts(frame, textStart + json.length);
  return type === frameTypes.command
    ? { type, command: record, rawTexts }
    : { type, header: record, rawTexts };
}

function readTexts(frame: string, start: number): RawTexts {
  const texts: (string | undefined)[] = [];
  for (let at = start; at < frame.length; ) {
    const text = readText(frame, at);
    texts.push(text || undefined);
    at += 12 + text.length;
  }
  return texts;
}

/** The text whose "#" stands there. A text that was cut off is no text. */
function readText(frame: string, at: number): string {
  const digits = frame.slice(at + 1, at + 11);
  const length = Number(digits);
  const text = frame.slice(at + 12, at + 12 + length);
  if (!/^\d{10}$/.test(digits) || text.length !== length) {
    throw new Error("Corrupted Message Format");
  }
  return text;
}
