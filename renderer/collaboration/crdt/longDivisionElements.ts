import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type { EditorModel, ElementMap } from "../../model/records/types.ts";
import { itemOperations } from "./entityListMs.ts";
import { mapOperations } from "./mapFields.ts";
import { joinPart, mergePart, prunePart, unlessEmpty } from "./operationParts.ts";
import { type StructureDs, structureDs } from "./StructureDs.ts";
import { type OperationHandler, structureMs } from "./StructureMs.ts";
import type {
  EntityListNode,
  EntityListOperation,
  LongDivisionOperation,
  MapNode,
  MapOperation,
} from "./types.ts";

// The remainders of a long division have numbers in their keys, which shift when one is inserted.
// They are shared as a list; the other three editors keep their names.

const names = ["divident", "divisor", "quotient"] as const;
type Named<T> = { [name in (typeof names)[number]]?: T | undefined };

export function longDivisionElementsDs(
  editorDs: StructureDs<"map">,
  remaindersDs: StructureDs<"enl">,
): StructureDs<"lde"> {
  return structureDs<"lde", ElementMap>("lde", ({ data, next, content, parent }, context) => {
    const nodes: Named<MapNode> = {};
    const ops: Named<MapOperation> = {};
    for (const name of names) {
      const change = { data: data[name], next: next[name], crdt: content?.[name], parent };
      const detected = editorDs(change, context);
      nodes[name] = detected.crdt;
      ops[name] = detected.op;
    }
    const remainders = remaindersDs(
      {
        data: listRemainders(data),
        next: listRemainders(next),
        crdt: content?.remainders,
        parent,
      },
      context,
    );
    return {
      content: { ...nodes, remainders: remainders.crdt },
      op: unlessEmpty({ type: "lde", ...ops, remainders: remainders.op }),
    };
  });
}

const listOperations = itemOperations<EntityListOperation>();

const longDivisionOperations: OperationHandler<LongDivisionOperation> = {
  join: (earlier, later) => ({
    type: "lde",
    ...byName((name) => joinPart(mapOperations, earlier[name], later[name])),
    remainders: joinPart(listOperations, earlier.remainders, later.remainders),
  }),
  prune: (op, isExpired) =>
    unlessEmpty({
      type: "lde",
      ...byName((name) => prunePart(mapOperations, op[name], isExpired)),
      remainders: prunePart(listOperations, op.remainders, isExpired),
    }),
};

export const longDivisionElementsMs = structureMs<"lde", ElementMap>(
  "lde",
  longDivisionOperations,
  ({ data, content, parent, op }, context) => {
    const merged = byName((name) =>
      mergePart<MapNode>(data[name], content?.[name], parent, op[name], context),
    );
    const remainders = mergePart<EntityListNode>(
      listRemainders(data),
      content?.remainders,
      parent,
      op.remainders,
      context,
    );
    return {
      content: { ...byName((name) => merged[name]?.crdt), remainders: remainders.crdt },
      data: {
        ...(byName((name) => merged[name]?.data) as Named<EditorModel>),
        ...Object.fromEntries(
          (remainders.data as readonly EditorModel[]).map((editor, index) => [
            remainderKeys.buildRemainderKey(index),
            editor,
          ]),
        ),
      },
    };
  },
);

function byName<T>(make: (name: (typeof names)[number]) => T | undefined): Named<T> {
  const made = names.map((name) => [name, make(name)] as const);
  return Object.fromEntries(made.filter(([, value]) => value !== undefined));
}

const listRemainders = (elements: ElementMap): EditorModel[] =>
  remainderKeys
    .getRemaindersSortedKeys1(Object.keys(elements))
    .flatMap((key) => elements[key] ?? []);
