import type { LineModel } from "../../model/records/types.ts";
import { positionOfChar } from "./charUnits.ts";
import type { Followers } from "./followLines.ts";
import type { LostUnit, UnitPlace } from "./lostText.ts";
import { charsOf, linesOf, type PlacedEditor } from "./placedEditor.ts";
import { findIndexBy } from "./positionSearch.ts";
import type {
  BlocksOperation,
  CharInfo,
  CrdtItem,
  CrdtOperation,
  EntityListOperation,
  MapOperation,
  RootOperations,
} from "./types.ts";

/**
 * Two people delete, join or split the same at once. For an undo only one of them has taken the text
 * away: the one whose copy of it stands there. If both deletions counted for both of them, neither
 * could bring it back.
 *
 * @param isFirst whether it is this site if there is no copy
 */
export function withoutVainDeletions(
  operations: RootOperations,
  { lost }: Pick<Followers, "lost">,
  after: PlacedEditor,
  isFirst: boolean,
): RootOperations {
  if (!operations.editor || lost.length === 0) return operations;
  const isThere = createLookup(after);
  const own = lost.filter(
    ({ copy, editorId }) => editorId === after.editor.id && (copy ? isThere(copy) : isFirst),
  );
  const lines = new Set(own.map(({ line }) => String(line)));
  const chars = new Set(own.map(keyOf));
  const editor = changeField<EntityListOperation>(operations.editor, "lines", (list) => ({
    ...list,
    ops: list.ops.flatMap((operation) => {
      if (operation.type === "iti") return operation;
      if (operation.type === "itd") return lines.has(String(operation.pos)) ? [] : operation;
      const line = operation.pos;
      const vl = changeField<BlocksOperation>(operation.vl, "blocks", ({ tu, ...text }) => ({
        ...text,
        tu: tu && {
          ...tu,
          del: tu.del?.filter(
            ([time, place]) => !chars.has(keyOf({ line, position: [time, place] })),
          ),
        },
      }));
      return { ...operation, vl };
    }),
  }));
  return { ...operations, editor };
}

const keyOf = ({ line, position }: UnitPlace | LostUnit): string => `${line} ${position}`;

function createLookup(editor: PlacedEditor): (place: UnitPlace) => boolean {
  const entries = linesOf(editor);
  const chars = new Map<CrdtItem, readonly CharInfo[]>();
  return ({ line, position }) => {
    const index = findIndexBy(entries, line, ({ pos }) => pos);
    const entry = entries[index];
    if (!entry) return false;
    const known = chars.get(entry) ?? charsOf(editor.editor.lines[index] as LineModel, entry);
    chars.set(entry, known);
    return findIndexBy(known, position, positionOfChar) >= 0;
  };
}

function changeField<O extends CrdtOperation>(
  map: MapOperation,
  key: string,
  change: (operation: O) => O,
): MapOperation {
  const ops = map.ops.map((field) =>
    field.type === "awf" && field.key === key ? { ...field, vl: change(field.vl as O) } : field,
  );
  return { ...map, ops };
}
