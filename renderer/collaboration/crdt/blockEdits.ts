import { zSchemaSections } from "../../doc-composites/zSchemaSections.ts";
import { composite, editorOf } from "../../model/edit/editorFixture.ts";
import type { Random } from "../../model/edit/randomEdits.ts";
import { collapsibleGroupHelper } from "../../model/records/collapsibleGroup.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type { CompositeBlock, EditorModel } from "../../model/records/types.ts";

// For tests: blocks whose parts are shared in ways of their own, and arbitrary edits of them.

interface Shape {
  readonly id: string;
  readonly style: object;
  readonly entities?: readonly Shape[];
}

const label = { ...editorOf("label"), id: "de1", shape: { x: 1, y: 1 } } as object as EditorModel;

export const createSharedBlocks = (): CompositeBlock[] => [
  composite("\\diagram", { de1: label }, { shapes: [newShape(), newShape()] } as object),
  composite("\\table", { "0_0": "a", "0_1": "b", caption: "c" }, { row: 1, column: 2 }),
  composite("\\text-mode-group", { value: "folded" }),
  zSchemaSections.create("schema"),
  composite("\\longdivision", { divident: "1", divisor: "2", quotient: "", r_0: "3", r_1: "4" }),
];

/** Changes the blocks of one kind on the document's own lines. */
export function editBlocks(editor: EditorModel, random: Random): EditorModel {
  const [command, change] = random.pick(Object.entries(edits));
  const lines = editor.lines.map((line) => {
    if (!line.blocks.some(({ text }) => text === command)) return line;
    const blocks = line.blocks.map((block) =>
      block.text === command ? change(block as CompositeBlock, random) : block,
    );
    return { ...line, blocks };
  });
  return { ...editor, lines };
}

const edits: Record<string, (block: CompositeBlock, random: Random) => CompositeBlock> = {
  "\\text-mode-group": (block) => collapsibleGroupHelper.toggleShowHide(block, "text").data,
  "\\z-schema": (block, random) =>
    zSchemaSections.setType(block, random.pick(["schema", "axdef", "basic"])),
  "\\table"(block, random) {
    const columnWidths = Array.from({ length: block.column ?? 0 }, () => random.pick([40, 80]));
    return { ...block, columnWidths } as CompositeBlock;
  },
  "\\longdivision"(block, random) {
    const { divident, divisor, quotient, ...rest } = block.elements;
    const keys = remainderKeys.getRemaindersSortedKeys1(Object.keys(rest));
    const place = random.below(keys.length + 1);
    const added = random.next() < 0.5 ? [modelFactory.createOneTextEditor("5")] : [];
    const remainders = keys.map((key) => rest[key]).toSpliced(place, 1 - added.length, ...added);
    const named = remainders.map((each, index) => [remainderKeys.buildRemainderKey(index), each]);
    return { ...block, elements: { divident, divisor, quotient, ...Object.fromEntries(named) } };
  },
  "\\diagram"(block, random) {
    const { shapes } = block as unknown as { shapes: readonly Shape[] };
    return { ...block, shapes: editShapes(shapes, random) } as CompositeBlock;
  },
};

const newShape = (): Shape => ({ id: idGenerator.nextDiagramShapeId(), style: { fill: 1 } });

function editShapes(shapes: readonly Shape[], random: Random): readonly Shape[] {
  const index = random.below(shapes.length);
  const place = random.below(shapes.length);
  const shape = shapes[index];
  if (!shape || random.next() < 0.2) return shapes.toSpliced(place, 0, newShape());
  if (shape.entities && random.next() < 0.5) {
    return shapes.with(index, { ...shape, entities: editShapes(shape.entities, random) });
  }
  const styled = { ...shape, style: { ...shape.style, line: random.below(9) } };
  const others = shapes.toSpliced(index, 1);
  return random.pick([
    () => shapes.with(index, styled),
    () => others.toSpliced(place, 0, shape),
    () => others.toSpliced(place, 0, styled),
    () => others,
    () => {
      const group = { ...newShape(), id: idGenerator.nextDiagramGroupEntityId() };
      return shapes.toSpliced(index, 2, { ...group, entities: shapes.slice(index, index + 2) });
    },
  ])();
}
