import { blockSpecs } from "../../model/records/blockSpecs.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { blocksDs } from "./blocksDs.ts";
import type { NonTextBlock } from "./charUnits.ts";
import { entityListDs } from "./entityListDs.ts";
import { longDivisionElementsDs } from "./longDivisionElements.ts";
import { alwaysNewField, alwaysObjectField, causalField, type FieldDs, mapDs } from "./mapDs.ts";
import type { AnyDs, StructureDs } from "./StructureDs.ts";
import { swapableEntityListDs } from "./swapableEntityListDs.ts";
import { tabularDs } from "./tabularDs.ts";
import { tempElementsDs } from "./tempElements.ts";
import { toggleElementsDs } from "./toggleElements.ts";
import type { CrdtOperation, Entity, MapKind } from "./types.ts";

// How each part of a document is shared. Two people who change the same part both keep their work
// where it is a map, a list or text; of other values the later one stays.

type FieldTable = { readonly [key: string]: FieldDs };

/** A record with some fields of their own kind; all others are replaced as a whole. */
const record = (kind: MapKind, fields: FieldTable = {}): StructureDs<"map"> =>
  mapDs(kind, (key) => (Object.hasOwn(fields, key) ? (fields[key] as FieldDs) : alwaysNewField));

// Text. Blocks hold editors, which hold lines, which hold blocks: `detectorOf` closes the circle.

const blocksField = alwaysObjectField(blocksDs(detectorOf), []);
const linesField = alwaysObjectField(entityListDs(record(8, { blocks: blocksField })), []);
const editorDs = record(7, { lines: linesField });
const elementsDs = mapDs(6, () => causalField(editorDs));
const elementsField = alwaysObjectField(elementsDs, {});
/** A style or settings. */
const styleField = alwaysObjectField(record(1), {});

// Diagrams

const entityDs = record(1, { style: styleField, settings: styleField });
const groupDs: StructureDs<"map"> = mapDs(1, (key) => {
  if (key === "entities") return shapesField;
  return key === "style" || key === "settings" ? styleField : alwaysNewField;
});
const shapesField = alwaysObjectField(
  swapableEntityListDs(({ id }: Entity) => (idGenerator.isDiagramGroupId(id) ? groupDs : entityDs)),
  [],
);
const guidesField = alwaysObjectField(entityListDs(record(1)), []);
const labelDs = record(1, { lines: linesField, shape: alwaysObjectField(entityDs, {}) });
const diagramDs = record(2, {
  elements: alwaysObjectField(
    mapDs(6, () => causalField(labelDs)),
    {},
  ),
  settings: styleField,
  shapes: shapesField,
  horizontalGuides: guidesField,
  verticalGuides: guidesField,
  connections: alwaysObjectField(entityListDs(entityDs), []),
  intersections: alwaysObjectField(record(2, { settings: styleField }), {}),
});

// Tables

const tableParts = { cells: record(4, { lines: linesField }), elements: elementsDs };
const tableDs = tabularDs(2, { ...tableParts, others: record(3) });
const arrayDs = tabularDs(1, {
  ...tableParts,
  others: record(3, { aligns: alwaysObjectField(record(1), {}) }),
});

// Other blocks

const compositeDs = record(2, { elements: elementsField });
const toggleDs = toggleElementsDs(elementsDs, compositeDs);
const schemaDs = tempElementsDs(elementsDs, compositeDs);
const longDivisionDs = record(2, {
  elements: alwaysObjectField(longDivisionElementsDs(editorDs, entityListDs(editorDs)), {}),
});

const detectors = {
  rows: arrayDs,
  cells: tableDs,
  shapes: diagramDs,
  boxes: schemaDs,
  sides: toggleDs,
  steps: longDivisionDs,
};

const lineSectionDs = record(2, { elements: elementsField, lineStyle: styleField });

function detectorOf({ text }: NonTextBlock): AnyDs {
  const parts = blockSpecs[text]?.parts;
  if (parts) return detectors[parts];
  return text === "\\underline-section" ? lineSectionDs : compositeDs;
}

/** Whether rows and columns are shared. Other blocks with cells have a fixed number of them. */
export function isSharedTable(block: NonTextBlock): boolean {
  const detector = detectorOf(block);
  return detector === tableDs || detector === arrayDs;
}

const diagramLists = new Map<string, CrdtOperation["type"]>([
  ["shapes", "selu"],
  ["connections", "elu"],
  ["horizontalGuides", "elu"],
  ["verticalGuides", "elu"],
]);

/** Of all others it is "mu". */
const operationTypes = new Map<AnyDs, CrdtOperation["type"]>([
  [arrayDs, "tabu"],
  [tableDs, "tabu"],
  [schemaDs, "temu"],
  [toggleDs, "toemu"],
]);

/**
 * Whether an operation can be meant for this block. A stranger may send any. What kind a block is of
 * never changes, so all drop the same.
 */
export function isChangeOf(block: NonTextBlock, op: CrdtOperation): boolean {
  const detector = detectorOf(block);
  if (op.type !== (operationTypes.get(detector) ?? "mu")) return false;
  const fields =
    op.type === "mu" ? op : op.type === "tabu" ? op.oth : "others" in op ? op.others : undefined;
  return (fields?.ops ?? []).every((each) => {
    const key = each.type === "awf" ? each.key : each.pos[1];
    const list = detector === diagramDs ? diagramLists.get(key) : undefined;
    if (each.type === "fip") {
      const isRenamed = key === "text";
      return (
        !list && (!isRenamed || detectorOf({ ...block, text: each.vl as string }) === detector)
      );
    }
    const isDivision = detector === longDivisionDs && key === "elements";
    return each.vl.type === (list ?? (isDivision ? "lde" : "mu"));
  });
}

// The document

const notesField = alwaysObjectField(
  mapDs(1, () => causalField(record(1))),
  {},
);

/** The document without the two records that are shared beside it. */
export const rootEditorDs = record(5, { lines: linesField, annotations: notesField });
export const settingsDs = record(1);
