import {
  parseForeignJson,
  parseFromSavedModel,
  stringifyWithoutNotes,
} from "../model/records/savedDocument.ts";
import type { CrdtRoot } from "./crdt/types.ts";
import type { ColDataState, ColDocData, MessageId } from "./types.ts";

/** Between the document state of a session and the three texts that travel. */
export const colDocDataConverter = {
  toDocData: ({ crdt, messageIds, dataOwner, model, type }: ColDataState): ColDocData => ({
    model: stringifyWithoutNotes(model),
    crdt: crdt && JSON.stringify(crdt),
    meta: JSON.stringify({ type, messageIds, dataOwner }),
  }),

  /** The model may still need repair; a text that holds none is refused. */
  toDataState({ crdt, meta, model: text }: ColDocData): ColDataState {
    const model = parseFromSavedModel(text);
    const { messageIds, dataOwner } = parseForeignJson(meta) as Partial<ColDataState>;
    if (!Array.isArray(model?.lines) || !Array.isArray(messageIds) || !dataOwner) {
      throw new Error("The server sent no document");
    }
    return {
      type: "in-sync",
      model,
      crdt: crdt ? (parseForeignJson(crdt) as CrdtRoot) : undefined,
      messageIds: messageIds as readonly MessageId[],
      dataOwner,
    };
  },
};
