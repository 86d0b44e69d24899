import { beforeAll, expect, test, vi } from "vitest";
import { type ZSchemaBlock, zSchemaSections } from "../../doc-composites/zSchemaSections.ts";
import { collapsibleGroupHelper } from "../../model/collapsibleGroup.ts";
import { composite, editorOf, lineOf, stateOf } from "../../model/editorFixture.ts";
import { idGenerator } from "../../model/idGenerator.ts";
import { modelFactory } from "../../model/modelFactory.ts";
import {
  createRandom,
  edits,
  formula,
  pickRoutes,
  type Random,
  registerTestSymbols,
  table,
} from "../../model/randomEdits.ts";
import { remainderKeys } from "../../model/remainderKeys.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  ElementMap,
  TabularBlock,
} from "../../model/types.ts";
import type { ChangeMessage } from "../types.ts";
import { isSameValue } from "./charSlots.ts";
import { SharedSite } from "./sharedSites.ts";

beforeAll(() => {
  registerTestSymbols();
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "debug").mockImplementation(() => {});
});

const walks = Number(process.env.WALKS ?? 60);
const first = Number(process.env.SEED ?? 1);

test.each(Array.from({ length: walks }, (_, index) => first + index))(
  "walk %i: sites that edit at once end with the same document",
  (seed) => {
    const random = createRandom(seed * 7919);
    const document = editorOf(
      "The first line",
      lineOf("with ", formula(), " inside"),
      table("a", "b"),
      composite("\\diagram", { de1: "label" }, {
        shapes: [newShape(), newShape(), newShape()],
      } as object),
      composite("\\text-mode-group", { value: "folded" }),
      zSchemaSections.create("schema"),
      composite("\\longdivision", {
        divident: "1",
        divisor: "2",
        quotient: "",
        r_0: "3",
        r_1: "4",
      }),
    );
    const sites: SharedSite[] = [];
    const late: { to: number; message: ChangeMessage }[] = [];
    const send = (message: ChangeMessage) => {
      sites.forEach((_, to) => {
        if (to + 1 === message.siteId) return;
        late.push({ to, message });
        if (random.next() < 0.1) late.push({ to, message });
      });
    };
    for (const siteId of [1, 2, 3]) {
      sites.push(new SharedSite(siteId, structuredClone(document), send));
    }
    const log: string[] = [];
    const past: EditorModel[] = [];
    const deliver = (share: number) => {
      for (const letter of late.splice(0)) {
        if (random.next() < share) sites[letter.to]?.inbox.push(letter.message);
        else late.push(letter);
      }
      late.sort(() => random.next() - 0.5);
    };
    try {
      for (let step = 0; step < 25; step += 1) {
        for (const site of sites) {
          past.push(site.editor);
          for (let count = random.below(3); count > 0; count -= 1) log.push(editSite(site, random));
          site.tick();
          if (random.next() > 0.05) continue;
          // An undo brings back what was deleted, maybe at several sites at once.
          site.editor = random.pick(past);
          log.push("undo");
          site.tick(true);
        }
        deliver(0.4);
      }
      for (let round = 0; round < 10 && (round === 0 || late.length > 0); round += 1) {
        deliver(1);
        for (const site of sites) site.tick();
      }
    } catch (error) {
      throw new Error(`seed ${seed}: ${(error as Error).stack}\n${log.slice(-5).join("\n")}`);
    }
    const [one, ...others] = sites.map(({ editor }) => describeEditor(editor));
    for (const other of others) expect(other, `seed ${seed}`).toEqual(one);
  },
);

function editSite(site: SharedSite, random: Random): string {
  if (random.next() < 0.3) {
    const [name, change] = random.pick(blockEdits);
    site.editor = changeBlock(site.editor, change, random);
    return name;
  }
  const [name, edit] = random.pick(edits);
  const [caret, other] = pickRoutes(site.editor, random);
  const result = edit(stateOf(site.editor, caret, other), random);
  if (result) {
    site.editor = result.editorModel;
    site.selected = result.editorSelected;
  }
  return `${name} at ${JSON.stringify([caret, other])}`;
}

type BlockEdit = (block: CompositeBlock, random: Random) => CompositeBlock;

/** Edits of blocks whose parts are shared in ways of their own. */
const blockEdits: readonly (readonly [name: string, change: BlockEdit])[] = [
  [
    "fold",
    (block) =>
      block.text === "\\text-mode-group"
        ? collapsibleGroupHelper.toggleShowHide(block, "text").data
        : block,
  ],
  [
    "sections",
    (block, random) =>
      block.text === "\\z-schema"
        ? zSchemaSections.setType(block, random.pick(["schema", "axdef", "basic"]))
        : block,
  ],
  [
    "remainders",
    onDivision((remainders, random) => {
      const at = random.below(remainders.length + 1);
      return random.next() < 0.6
        ? remainders.toSpliced(at, 0, modelFactory.createOneTextEditor("5"))
        : remainders.toSpliced(at, 1);
    }),
  ],
  [
    "add shape",
    onShapes((shapes, random) => shapes.toSpliced(random.below(shapes.length + 1), 0, newShape())),
  ],
  [
    "order shapes",
    onShapes((shapes, random) => {
      const [moved, ...rest] = shapes.toSpliced(
        0,
        0,
        ...shapes.splice(random.below(shapes.length), 1),
      );
      return moved ? rest.toSpliced(random.below(rest.length + 1), 0, moved) : shapes;
    }),
  ],
  [
    "order shapes",
    onShapes((shapes, random) => {
      const [moved] = shapes.splice(random.below(shapes.length), 1);
      return moved
        ? shapes.toSpliced(random.below(shapes.length + 1), 0, {
            ...moved,
            style: { ...moved.style, line: random.below(9) },
          })
        : shapes;
    }),
  ],
  [
    "delete shape",
    onShapes((shapes, random) =>
      random.next() < 0.4 ? shapes.toSpliced(random.below(shapes.length), 1) : shapes,
    ),
  ],
  [
    "style shape",
    onShapes((shapes, random) => {
      const at = random.below(shapes.length);
      const shape = shapes[at];
      return shape
        ? shapes.with(at, {
            ...shape,
            style: { ...shape.style, [random.pick(["fill", "line"])]: random.below(9) },
          })
        : shapes;
    }),
  ],
  [
    "group shapes",
    onShapes((shapes, random) => {
      const at = random.below(shapes.length);
      const entities = shapes.slice(at, at + 2);
      return shapes.toSpliced(at, 2, {
        id: idGenerator.nextDiagramGroupEntityId(),
        entities,
        style: {},
      });
    }),
  ],
  [
    "widths",
    (block, random) =>
      block.text === "\\table"
        ? ({
            ...block,
            columnWidths: Array.from({ length: block.column ?? 0 }, () =>
              random.pick([40, 50, 80]),
            ),
          } as CompositeBlock)
        : block,
  ],
];

interface Shape {
  readonly id: string;
  readonly style: object;
  readonly entities?: readonly Shape[];
}

const newShape = (): Shape => ({ id: idGenerator.nextDiagramShapeId(), style: { fill: 1 } });

function onShapes(change: (shapes: Shape[], random: Random) => Shape[]): BlockEdit {
  return (block, random) => {
    if (block.text !== "\\diagram") return block;
    const { shapes } = block as unknown as { shapes: readonly Shape[] };
    const group = shapes.find(({ entities }) => entities);
    if (group && random.next() < 0.5) {
      const entities = change([...(group.entities ?? [])], random);
      return {
        ...block,
        shapes: shapes.map((each) => (each === group ? { ...group, entities } : each)),
      } as CompositeBlock;
    }
    return { ...block, shapes: change([...shapes], random) } as CompositeBlock;
  };
}

function onDivision(
  change: (remainders: EditorModel[], random: Random) => EditorModel[],
): BlockEdit {
  return (block, random) => {
    if (block.text !== "\\longdivision") return block;
    const keys = remainderKeys.getRemaindersSortedKeys1(Object.keys(block.elements));
    const { divident, divisor, quotient } = block.elements;
    const remainders = change(
      keys.map((key) => block.elements[key] as EditorModel),
      random,
    );
    const named = remainders.map((editor, index) => [
      remainderKeys.buildRemainderKey(index),
      editor,
    ]);
    return { ...block, elements: { divident, divisor, quotient, ...Object.fromEntries(named) } };
  };
}

/** Changes the blocks of the document's own lines that the edit is for. */
function changeBlock(editor: EditorModel, change: BlockEdit, random: Random): EditorModel {
  const lines = editor.lines.map((line) => {
    const blocks = line.blocks.map((block) =>
      block.type === "composite" ? change(block, random) : block,
    );
    return blocks.some((block, index) => block !== line.blocks[index]) ? { ...line, blocks } : line;
  });
  return { ...editor, lines };
}

/** What a reader sees: how text is cut into blocks may differ between sites. */
function describeEditor(editor: EditorModel): unknown {
  return JSON.parse(
    JSON.stringify({
      ...editor,
      lines: editor.lines.map((line) => ({ ...line, blocks: describeBlocks(line.blocks) })),
    }),
  );
}

function describeBlocks(blocks: readonly Block[]): object[] {
  const described: { text?: string; style?: unknown; type?: string }[] = [];
  for (const block of blocks) {
    const last = described.at(-1);
    const styles = Object.entries(block.style ?? {}).sort(([a], [b]) => (a < b ? -1 : 1));
    const style = styles.length > 0 ? Object.fromEntries(styles) : undefined;
    if (block.type === "composite") {
      const { elements, ___tempElements, hiddenData, columnWidths, ...others } =
        block as ZSchemaBlock & TabularBlock;
      described.push({
        ...others,
        style,
        ...{ columnWidths: columnWidths?.some((width) => width) ? columnWidths : undefined },
        ...{ elements: describeElements(elements, block) },
        ...{ ___tempElements: describeElements(___tempElements, block) },
        ...{ hiddenData: hiddenData && describeEditor(hiddenData) },
      });
    } else if (last && !last.type && isSameValue(last.style, style)) last.text += block.text;
    else described.push({ text: block.text, style });
  }
  return described;
}

function describeElements(elements: ElementMap | undefined, block: Block): object {
  const described = Object.entries(elements ?? {}).map(([key, editor]) => [
    key,
    editor && describeEditor(withoutSpans(editor, block)),
  ]);
  return Object.fromEntries(described);
}

/** Only tables can merge cells; the edits of the walk don't ask. */
function withoutSpans(editor: EditorModel, { text }: Block): EditorModel {
  if (text !== "\\matrix") return editor;
  const { colSpan: _columns, rowSpan: _rows, hidden: _hidden, ...cell } = editor;
  return cell;
}
