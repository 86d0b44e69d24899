import { isRecord } from "../../model/records/isRecord.ts";
import {
  type Check,
  type FieldChecks,
  hasFields,
  isAbsentOr,
  isAnyOf,
  isListOf,
  isName,
  isNumber,
  isOneOf,
  isSize,
  isText,
  isTupleOf,
} from "../foreignShapes.ts";
import type { SiteOperation } from "./types.ts";

const isTime = isTupleOf(isNumber, isNumber);
const isVersion = isTupleOf(isNumber, isText, isNumber);
const isIdentifiers: Check = (value) =>
  isListOf(isNumber)(value) && (value as []).length > 0 && (value as []).length % 2 === 0;
const isPlace = isTupleOf(isNumber, isIdentifiers);
const isEmpty: Check = (value) =>
  typeof value === "object" && value !== null && Object.keys(value).length === 0;
const isItem = hasFields({ id: isName });
const isCell = hasFields({ row: isPlace, column: isPlace });
/** Where somebody's caret stands. */
export const isCursor: Check = (value) =>
  hasFields({
    lineIndex: isPlace,
    charIndex: isAbsentOr(isPlace),
    key: (key) => isAbsentOr(isText)(key) || isCell(key),
    keys: isAbsentOr(isListOf(isCell)),
    selected: isAbsentOr(isCursor),
  })(value);

/**
 * Tells the operations of a change from anything else. What is new in it has its time and its site:
 * no two changes can put something into the same place.
 */
export function createOperationCheck([lamport, siteId]: SiteOperation): Check {
  const isNow = isTupleOf(isOneOf(lamport), isOneOf(siteId));
  const isNewVersion = isTupleOf(isOneOf(lamport), isText, isOneOf(siteId));
  const isNewPlace: Check = (value) =>
    isPlace(value) && isNow([(value as [number])[0], (value as [0, number[]])[1].at(-1)]);

  // They hold each other.
  const isOperation: Check = (value) => isAnyOf(operations)(value);
  const isOnly =
    (type: string): Check =>
    (value) =>
      isRecord(value) && value.type === type && isOperation(value);
  const [isMap, isList] = [isOnly("mu"), isOnly("elu")];

  const deletion = { pos: isPlace, ca: isNow };
  const movable = { id: isName, si: isTime, ca: isNow };
  const span = isAbsentOr(
    hasFields({ ca: isNow, rSpan: isAbsentOr(isPlace), cSpan: isAbsentOr(isPlace) }),
  );
  const cell = { row: isPlace, col: isPlace, ca: isNow, span };
  const isAxis = isAbsentOr(isListOf(isAnyOf({ iti: { pos: isNewPlace }, itd: deletion })));
  const size = { pos: isPlace, vl: isAbsentOr(isSize), ca: isNow };
  const isSizes = isAbsentOr(isListOf(isAnyOf({ itp: size })));
  const isStyles = isListOf(hasFields({ pos: isListOf(isPlace) }));
  const isBlock = hasFields({
    id: isName,
    text: isName,
    type: isOneOf("composite", "single", "unknown-command"),
  });

  const operations: Readonly<Record<string, FieldChecks>> = {
    mu: {
      mk: isNumber,
      ops: isListOf(
        isAnyOf({
          fip: { pos: isNewVersion, ca: isNow },
          csfu: { pos: isVersion, vl: isMap, ca: isNow },
          awf: { key: isText, dvl: isEmpty, vl: isOperation, ca: isNow },
        }),
      ),
    },
    elu: {
      ops: isListOf(
        isAnyOf({
          iti: { pos: isNewPlace, vl: isItem },
          itu: { ...deletion, vl: isMap },
          itd: deletion,
        }),
      ),
    },
    selu: {
      ops: isListOf(
        isAnyOf({
          iti: { pos: isNewPlace, vl: isItem },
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
      tk: isNumber,
      cEl: isAbsentOr(
        hasFields({
          rows: isAxis,
          cols: isAxis,
          cells: isAbsentOr(
            isListOf(
              isAnyOf({
                cep: { ...cell, vl: isItem },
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
          hasFields({
            ca: isNow,
            map: (map) => isRecord(map) && Object.values(map).every(isStyles),
          }),
        ),
      ),
      tu: isAbsentOr(
        hasFields({
          ins: isAbsentOr(
            isListOf(
              (each) =>
                isTupleOf(isNewPlace, isName)(each) ||
                isTupleOf(isNewPlace, isRecord, isNumber, isBlock)(each),
            ),
          ),
          del: isAbsentOr(isListOf(isTupleOf(isNumber, isIdentifiers, isOneOf(lamport)))),
          up: isAbsentOr(isListOf(hasFields({ pos: isPlace, vl: isOperation, ca: isNow }))),
        }),
      ),
    },
  };
  return hasFields({
    editor: isAbsentOr(isMap),
    pageSettings: isAbsentOr(isMap),
    theoremInfo: isAbsentOr(isMap),
  });
}
