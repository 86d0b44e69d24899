import { corruptionRecovery } from "../../model/records/corruptionRecovery.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { isRecord } from "../../model/records/isRecord.ts";
import type { EditorModel, Mutable } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { isName } from "../foreignShapes.ts";
import { isSharedField } from "./mapKinds.ts";
import { createOperationCheck } from "./operationShapes.ts";
import type {
  BlocksOperation,
  CrdtOperation,
  EntityListOperation,
  LongDivisionOperation,
  MapKind,
  MapOperation,
  RootOperations,
  SiteOperation,
  SwapableEntityListOperation,
  TabularOperation,
} from "./types.ts";

type Fields = Record<string, unknown>;

/**
 * The operations of a change as everybody takes them. Fails if nobody can. Only the change itself
 * decides, never the document that it meets: so all participants, the sender and whoever comes later
 * end with the same. What the change would put into a document is sketched at its place in one, and
 * repaired there like any other document of a stranger.
 *
 * @param value parsed JSON that nobody else holds
 * @param made when and by whom the change was made
 */
export function readOperations(value: unknown, made: SiteOperation): RootOperations {
  const isChange = createOperationCheck(made);
  refuseUnless(isChange(value));
  const sketch = new ChangeSketch();
  corruptionRecovery.repairDocument(sketch.drawDocument(value));
  sketch.takeOverRepairs();
  return value;
}

function refuseUnless(isRight: boolean): asserts isRight {
  if (!isRight) throw new Error("This change can't be taken");
}

/** What a record is tells where it stands. */
type Role = "elements" | "editor" | "line" | "block" | "shape" | "record";
type OperationTypes = readonly CrdtOperation["type"][];

/** What only changes inside, and by which operations. Everything else is put there as a whole. */
const containers: Readonly<Record<Role, ReadonlyMap<string, OperationTypes>>> = {
  elements: new Map(),
  editor: new Map([["lines", ["elu"]]]),
  line: new Map([["blocks", ["blocks"]]]),
  block: new Map([["elements", ["mu", "lde"]]]),
  shape: new Map([["entities", ["selu"]]]),
  record: new Map(),
};

/** What the items of a list are. */
const roleOfItems = new Map<string, Role>([
  ["lines", "line"],
  ["shapes", "shape"],
  ["entities", "shape"],
]);

/** The label of a diagram can't be drawn without its place. */
const isElement = (key: string, value: unknown): boolean =>
  !value || !idGenerator.isDiagramEditorId(key) || (isRecord(value) && isRecord(value.shape));

/** The records that a change makes or touches, as if nothing else were in the document. */
class ChangeSketch {
  readonly #repairs: (() => void)[] = [];

  /** Once the sketch is repaired: what stands in it now belongs in the operations. */
  takeOverRepairs(): void {
    for (const repair of this.#repairs) repair();
  }

  drawDocument({ editor, pageSettings, theoremInfo }: RootOperations): EditorModel {
    const document = {
      ...this.#drawFields(editor, "editor", 5),
      pageSettings: this.#drawFields(pageSettings, "record"),
      theoremInfo: this.#drawFields(theoremInfo, "record"),
    };
    return document as unknown as EditorModel;
  }

  /** @param kind that the record has to have */
  #drawFields(op: MapOperation | null | undefined, role: Role, kind = op?.mk): Fields {
    const fields: Fields = {};
    refuseUnless(!op || op.mk === kind);
    for (const each of op?.ops ?? []) {
      const key = each.type === "awf" ? each.key : each.pos[1];
      const types = containers[role].get(key);
      refuseUnless(isSharedField(kind as MapKind, key) && !Object.hasOwn(fields, key));
      if (each.type === "fip") {
        const put: Mutable<typeof each> = each;
        refuseUnless(!types && (role !== "elements" || isElement(key, put.vl)));
        fields[key] = put.vl;
        this.#repairs.push(() => {
          put.vl = fields[key];
        });
      } else {
        // Which lists a block has, only its kind tells.
        const isKnown = types ? types.includes(each.vl.type) : each.vl.type === "mu";
        refuseUnless(isKnown || (role === "block" && !types));
        fields[key] = this.#drawInside(each.vl, role, key);
      }
    }
    if (role === "line") fields.blocks ??= [];
    if (role === "editor") {
      const lines = (fields.lines ?? []) as readonly unknown[];
      fields.lines = [{ id: "line", blocks: [] }, ...lines];
    }
    return fields;
  }

  #drawInside(op: CrdtOperation, role: Role, key: string): unknown {
    switch (op.type) {
      case "mu":
        if (role === "block" && key === "elements") return this.#drawFields(op, "elements");
        return this.#drawFields(op, role === "elements" ? "editor" : "record");
      case "elu":
      case "selu":
        return this.#drawItems(op, roleOfItems.get(key) ?? "record");
      case "lde":
        return this.#drawLongDivision(op);
      case "blocks":
        return this.#drawBlocks(op);
      default:
        throw new Error(`A block's operation can't change "${key}"`);
    }
  }

  #drawItems(
    { ops }: EntityListOperation | SwapableEntityListOperation,
    role: Role,
  ): readonly unknown[] {
    return ops.flatMap((each) => {
      if (each.type === "iti") return each.vl;
      if (each.type !== "itu") return [];
      const item = this.#drawFields(each.vl, role);
      refuseUnless(!("id" in item));
      return Object.assign(item, { id: "id" in each ? each.id : "item" });
    });
  }

  #drawLongDivision({ divident, divisor, quotient, remainders }: LongDivisionOperation): Fields {
    const editors = [divident, divisor, quotient].map((op) => this.#drawFields(op, "editor"));
    return { ...editors, ...(remainders && this.#drawItems(remainders, "editor")) };
  }

  #drawBlocks({ su, tu }: BlocksOperation): unknown[] {
    const styles = (su ?? []).flatMap(({ map }) =>
      Object.entries(map).flatMap(([key, groups]) =>
        groups.map((group: Mutable<(typeof groups)[number]>) => {
          const style: Fields = { [key]: group.vl };
          this.#repairs.push(() => {
            group.vl = style[key];
          });
          return { id: "styled", text: " ", style };
        }),
      ),
    );
    const inserted = (tu?.ins ?? []).flatMap(([, , , block]) => block ?? []);
    return [...styles, ...inserted, ...(tu?.up ?? []).map(({ vl }) => this.#drawBlock(vl))];
  }

  /** A block that is there. `isChangeOf` knows whether it is one of this kind, once they meet. */
  #drawBlock(op: CrdtOperation): Fields {
    const fields = this.#drawBlockFields(op);
    refuseUnless(!("id" in fields || "type" in fields) && isName(fields.text ?? "text"));
    const unknown = { text: "\\block", elements: {}, row: 1, column: 1 };
    return Object.assign(fields, { ...unknown, ...fields, id: "block", type: "composite" });
  }

  #drawBlockFields(op: CrdtOperation): Fields {
    if (op.type === "mu") return this.#drawFields(op, "block", 2);
    if (op.type === "tabu") {
      const fields = op.oth ? this.#drawFields(op.oth, "block", 3) : {};
      return Object.assign(fields, { elements: this.#drawCells(op) });
    }
    refuseUnless(op.type === "temu" || op.type === "toemu");
    const { elementsMap, others } = op;
    const fields = others ? this.#drawFields(others, "block", 2) : {};
    return Object.assign(fields, { elements: this.#drawFields(elementsMap, "elements") });
  }

  #drawCells({ cEl, nEl }: TabularOperation): Fields {
    const elements = this.#drawFields(nEl, "elements");
    refuseUnless(!Object.keys(elements).some(tabularKeys.isKeyInTabularFormat));
    (cEl?.cells ?? []).forEach((each, index) => {
      // How far a cell reaches its span tells, if it has one.
      const key = each.span ? ` ${index}` : `0_${index}`;
      if (each.type === "cep") elements[key] = each.vl;
      else if (each.vl) elements[key] = this.#drawFields(each.vl, "editor", 4);
    });
    return elements;
  }
}
