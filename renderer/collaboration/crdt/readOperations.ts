import { corruptionRecovery } from "../../model/records/corruptionRecovery.ts";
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
  TempElementsOperation,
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
  refuseUnless(createOperationCheck(made)(value));
  const operations = value as RootOperations;
  const sketch = new ChangeSketch();
  corruptionRecovery.repairDocument(sketch.drawDocument(operations));
  sketch.takeOverRepairs();
  return operations;
}

function refuseUnless(isRight: boolean): void {
  if (!isRight) throw new Error("This change can't be taken");
}

interface Container {
  readonly changedBy: readonly CrdtOperation["type"][];
  /** The kinds of records that have it. */
  readonly in: readonly MapKind[];
}

/** What only changes inside; everything else is a record. */
const containers = new Map<string, Container>([
  ["lines", { changedBy: ["elu"], in: [1, 4, 5, 7] }],
  ["blocks", { changedBy: ["blocks"], in: [8] }],
  ["elements", { changedBy: ["mu", "lde"], in: [2] }],
  ["shapes", { changedBy: ["selu"], in: [2] }],
  ["entities", { changedBy: ["selu"], in: [1] }],
  ["connections", { changedBy: ["elu"], in: [2] }],
  ["horizontalGuides", { changedBy: ["elu"], in: [2] }],
  ["verticalGuides", { changedBy: ["elu"], in: [2] }],
]);

const elementMap: MapKind = 6;

/** The records that a change makes or touches, as if nothing else were in the document. */
class ChangeSketch {
  readonly #repairs: (() => void)[] = [];

  /** Once the sketch is repaired: what stands in it now belongs in the operations. */
  takeOverRepairs(): void {
    for (const repair of this.#repairs) repair();
  }

  drawDocument({ editor, pageSettings, theoremInfo }: RootOperations): EditorModel {
    const document = {
      ...this.#drawFields(editor, 5),
      pageSettings: this.#drawFields(pageSettings, 1),
      theoremInfo: this.#drawFields(theoremInfo, 1),
    };
    return document as unknown as EditorModel;
  }

  #drawFields(op: MapOperation | null | undefined, kind?: MapKind): Fields {
    const fields: Fields = {};
    refuseUnless(!op || !kind || op.mk === kind);
    for (const each of op?.ops ?? []) {
      const key = each.type === "awf" ? each.key : each.pos[1];
      const container = containers.get(key);
      refuseUnless(isSharedField((op as MapOperation).mk, key) && !Object.hasOwn(fields, key));
      if (each.type === "fip") {
        const put: Mutable<typeof each> = each;
        refuseUnless(!container);
        fields[key] = put.vl;
        this.#repairs.push(() => {
          put.vl = fields[key];
        });
      } else {
        refuseUnless((container?.changedBy ?? ["mu"]).includes(each.vl.type));
        refuseUnless(!container || container.in.includes((op as MapOperation).mk));
        fields[key] = this.#drawInside(each.vl);
      }
    }
    if (op?.mk === elementMap) return fields;
    // Any other record may be a line or an editor, which are never without these.
    const { blocks = [], lines = [] } = fields;
    const line = { id: "line", blocks: [] };
    return Object.assign(fields, { blocks, lines: [line, ...(lines as unknown[])] });
  }

  #drawInside(op: CrdtOperation): unknown {
    switch (op.type) {
      case "mu":
        return this.#drawFields(op);
      case "elu":
      case "selu":
        return this.#drawItems(op);
      case "lde":
        return this.#drawLongDivision(op);
      case "blocks":
        return this.#drawBlocks(op);
      default:
        return this.#drawBlock(op);
    }
  }

  #drawItems({ ops }: EntityListOperation | SwapableEntityListOperation): unknown[] {
    return ops.flatMap((each) => {
      if (each.type === "iti") return each.vl;
      if (each.type !== "itu") return [];
      const item = this.#drawFields(each.vl);
      refuseUnless(!("id" in item));
      return "id" in each ? Object.assign(item, { id: each.id }) : item;
    });
  }

  #drawLongDivision({ divident, divisor, quotient, remainders }: LongDivisionOperation): Fields {
    const editors = [divident, divisor, quotient].map((op) => this.#drawFields(op));
    return { ...editors, ...(remainders && this.#drawItems(remainders)) };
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
    if (op.type === "mu") return this.#drawFields(op, 2);
    if (op.type === "tabu") {
      return Object.assign(this.#drawFields(op.oth, 3), { elements: this.#drawCells(op) });
    }
    refuseUnless(op.type === "temu" || op.type === "toemu");
    const { elementsMap, others } = op as TempElementsOperation;
    return Object.assign(this.#drawFields(others, 2), {
      elements: this.#drawFields(elementsMap, elementMap),
    });
  }

  #drawCells({ cEl, nEl }: TabularOperation): Fields {
    const elements = this.#drawFields(nEl, elementMap);
    refuseUnless(!Object.keys(elements).some(tabularKeys.isKeyInTabularFormat));
    (cEl?.cells ?? []).forEach((each, index) => {
      // How far a cell reaches its span tells, if it has one.
      const key = each.span ? ` ${index}` : `0_${index}`;
      elements[key] = each.type === "cep" ? each.vl : this.#drawFields(each.vl, 4);
    });
    return elements;
  }
}
