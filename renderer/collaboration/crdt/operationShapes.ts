/*
 * Builds the run-time checks for carets and for the operations that a change message carries.
 * Small checks for times, versions and places are combined into larger ones, up to a table with
 * the shape of every operation type. `createOperationCheck` makes that table for one time and
 * site, so its result fits a single change and can't be reused for the next. Operations can hold
 * others, so the checks call each other and go as deep as the value does.
 */
import { isRecord } from "../../model/records/isRecord.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";
import {
  type Check,
  hasFields,
  isAbsentOr,
  isAnyOf,
  isAnything,
  isListOf,
  isName,
  isNumber,
  isOneOf,
  isSize,
  isText,
  isTupleOf,
  type Variants,
} from "../foreignShapes.ts";
import type {
  AxisOperation,
  BlocksOperation,
  BlockUpdate,
  CellPosition,
  CellSpan,
  CellsOperation,
  CharInsertion,
  CrdtCursor,
  CrdtOperation,
  Entity,
  FieldPosition,
  Identifiers,
  ItemPosition,
  MapKind,
  RootOperations,
  SiteOperation,
  SizePut,
  StyleGroup,
  StyleOperation,
  TabKind,
} from "./types.ts";

const isTime: Check<SiteOperation> = isTupleOf(isNumber, isNumber);
const isVersion: Check<FieldPosition> = isTupleOf(isNumber, isText, isNumber);
/**
 * Identifiers come in pairs of numbers, and there is at least one pair: [4, 1] passes, while []
 * and [4, 1, 3] don't.
 */
const isIdentifiers: Check<Identifiers> = (value): value is Identifiers =>
  isListOf(isNumber)(value) && value.length > 0 && value.length % 2 === 0;
const isPlace: Check<ItemPosition> = isTupleOf(isNumber, isIdentifiers);
const isEmpty: Check<object> = (value): value is object =>
  typeof value === "object" && value !== null && Object.keys(value).length === 0;
const isItem: Check<Entity> = hasFields({ id: isName });
const isCell: Check<CellPosition> = hasFields({ row: isPlace, column: isPlace });
/** Where somebody's caret stands. */
export const isCursor: Check<CrdtCursor> = (value): value is CrdtCursor =>
  hasFields<CrdtCursor>({
    lineIndex: isPlace,
    charIndex: isAbsentOr(isPlace),
    anchorRight: isAnything,
    // A key is absent, a text, or the row and column of a table cell; `enterBlock` tells the last
    // two apart by their type.
    key: (key) => isAbsentOr(isText)(key) || isCell(key),
    keys: isAbsentOr(isListOf(isCell)),
    selected: isAbsentOr(isCursor),
    controlled: isAnything,
    listTypeSelect: isAnything,
    controlSelectedInfo: isAnything,
  })(value);

/**
 * Tells the operations of a change from anything else. What is new in it has its time and its site:
 * no two changes can put something into the same place.
 */
export function createOperationCheck([lamport, siteId]: SiteOperation): Check<RootOperations> {
  // Matches exactly the time and site of this change. Everything in the table that has a `ca` is
  // held to it, also in nested operations.
  const isNow: Check<SiteOperation> = isTupleOf(isOneOf(lamport), isOneOf(siteId));
  const isNewVersion: Check<FieldPosition> = isTupleOf(isOneOf(lamport), isText, isOneOf(siteId));
  // A new place has the time of the change, and its last identifier is the site. For time 7 and
  // site 2, [7, [4, 1, 3, 2]] passes, but [7, [4, 1]] doesn't, because it ends with site 1.
  const isNewPlace: Check<ItemPosition> = (value): value is ItemPosition =>
    isPlace(value) && isNow([value[0], value[1].at(-1)]);

  // They hold each other.
  const isOperation: Check<CrdtOperation> = (value): value is CrdtOperation =>
    isAnyOf(operations)(value);
  // Accepts operations of one type where a parent can't hold others. `operations` is defined
  // further down, which works because it is read when a value is checked and not when these
  // functions are made.
  const isOnly =
    <Type extends CrdtOperation["type"]>(type: Type) =>
    (value: unknown): value is Extract<CrdtOperation, { readonly type: Type }> =>
      isRecord(value) && value.type === type && isOperation(value);
  const [isMap, isList] = [isOnly("mu"), isOnly("elu")];

  // What is deleted was there before, so its place may have any time and site; just the deletion
  // itself must be of now.
  const deletion = { pos: isPlace, ca: isNow };
  // `si` may be any time, since the item that is moved, changed or deleted can be older than this
  // change.
  const movable = { id: isName, si: isTime, ca: isNow };
  const span = isAbsentOr(
    hasFields<CellSpan>({ ca: isNow, rSpan: isAbsentOr(isPlace), cSpan: isAbsentOr(isPlace) }),
  );
  const cell = { row: isPlace, col: isPlace, ca: isNow, span };
  const isAxis = isAbsentOr(
    isListOf(isAnyOf<AxisOperation>({ iti: { pos: isNewPlace }, itd: deletion })),
  );
  // The size may be absent, but the place of its row or column and the time of the put may not.
  const size = { pos: isPlace, vl: isAbsentOr(isSize), ca: isNow };
  const isSizes = isAbsentOr(isListOf(isAnyOf<SizePut>({ itp: size })));
  const isStyles = isListOf(hasFields<StyleGroup>({ vl: isAnything, pos: isListOf(isPlace) }));
  const isBlock = hasFields({
    id: isName,
    text: isName,
    type: isOneOf("composite", "single", "unknown-command"),
  }) as Check<Block>;

  // One shape for each operation type. Insertions and puts need a new place or version, while
  // updates, moves and deletions name an existing one with `isPlace` or `isVersion`. Deleted
  // characters carry the time of the change without its site, so there just the time is compared.
  const operations: Variants<CrdtOperation> = {
    mu: {
      mk: isNumber as Check<MapKind>,
      ops: isListOf(
        isAnyOf({
          fip: { pos: isNewVersion, vl: isAnything, ca: isNow },
          csfu: { pos: isVersion, vl: isMap, ca: isNow },
          awf: { key: isText, dvl: isEmpty, vl: isOperation, ca: isNow },
        }),
      ),
    },
    elu: {
      ops: isListOf(
        isAnyOf({
          iti: { pos: isNewPlace, vl: isItem, rec: isAnything },
          itu: { ...deletion, vl: isMap },
          itd: deletion,
        }),
      ),
    },
    selu: {
      ops: isListOf(
        isAnyOf({
          iti: { pos: isNewPlace, vl: isItem, rec: isAnything },
          itsw: { ...movable, nPos: isNewPlace, oPos: isPlace },
          itu: { ...movable, hPos: isPlace, vl: isMap },
          itd: { ...movable, hPos: isPlace },
        }),
      ),
    },
    temu: {
      layout: isAbsentOr(isTupleOf(isNow, isListOf(isText))),
      elementsMap: isAbsentOr(isMap),
      others: isAbsentOr(isMap),
    },
    toemu: { elementsMap: isAbsentOr(isMap), others: isAbsentOr(isMap) },
    lde: {
      divident: isAbsentOr(isMap),
      divisor: isAbsentOr(isMap),
      quotient: isAbsentOr(isMap),
      remainders: isAbsentOr(isList),
    },
    tabu: {
      tk: isNumber as Check<TabKind>,
      cEl: isAbsentOr(
        hasFields<CellsOperation>({
          rows: isAxis,
          cols: isAxis,
          cells: isAbsentOr(
            isListOf(
              isAnyOf({
                cep: { ...cell, vl: isItem as Check<EditorModel>, rec: isAnything },
                ceu: { ...cell, si: isTime, vl: isAbsentOr(isMap) },
              }),
            ),
          ),
          rHs: isSizes,
          cWs: isSizes,
        }),
      ),
      oth: isAbsentOr(isMap),
      nEl: isAbsentOr(isMap),
    },
    blocks: {
      su: isAbsentOr(
        isListOf(
          hasFields<StyleOperation>({
            ca: isNow,
            // The names of the styles are free; under each there must be a list of groups, and
            // each group lists the places it applies to.
            map: (map): map is StyleOperation["map"] =>
              isRecord(map) && Object.values(map).every(isStyles),
          }),
        ),
      ),
      tu: isAbsentOr(
        hasFields<NonNullable<BlocksOperation["tu"]>>({
          ins: isAbsentOr(
            isListOf(
              (each): each is CharInsertion =>
                isTupleOf(isNewPlace, isName)(each) ||
                isTupleOf(isNewPlace, isRecord, isNumber, isBlock)(each),
            ),
          ),
          del: isAbsentOr(isListOf(isTupleOf(isNumber, isIdentifiers, isOneOf(lamport)))),
          up: isAbsentOr(
            isListOf(hasFields<BlockUpdate>({ pos: isPlace, vl: isOperation, ca: isNow })),
          ),
        }),
      ),
    },
  };
  // At the top stand the editor, the page settings and the theorem info. Each may be absent, and
  // what is there must be a map operation.
  return hasFields<RootOperations>({
    editor: isAbsentOr(isMap),
    pageSettings: isAbsentOr(isMap),
    theoremInfo: isAbsentOr(isMap),
  });
}
