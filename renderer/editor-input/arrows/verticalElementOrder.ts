// Where Up and Down lead inside composites whose elements are not simply stacked by where they are
// drawn.
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { TabularBlock } from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { renderedEditorFinder } from "../selection/renderedEditorFinder.ts";

/** An area of the composite, the way out of it, or no rule: then the geometry decides. */
export type OrderedElement = HTMLElement | "outside" | undefined;

export const upElementOrder = {
  handle: (composite: HTMLElement, from: HTMLElement | undefined) => follow(composite, from, "up"),
};

export const downElementOrder = {
  handle: (composite: HTMLElement, from: HTMLElement | undefined) =>
    follow(composite, from, "down"),
};

type Way = "up" | "down";

/** The keys of a composite's elements from top to bottom. */
const stackedByCommand: Record<string, readonly string[]> = {
  "\\power-index": ["powerValue", "indexValue"],
  "\\prescript": ["powerValue", "indexValue"],
  "\\z-schema": ["name", "symDec", "conPre"],
  "\\sqrt": ["sub1", "value"],
};

/**
 * The rules are tried in order and the first that fits decides. Without an element to leave, there
 * is no order to follow, and the geometry has to choose.
 */
function follow(composite: HTMLElement, from: HTMLElement | undefined, way: Way): OrderedElement {
  if (!from) return undefined;
  const key = editAreaDom.viewOf(from)?.getKeyName?.() ?? "";
  const editorOf = (name: string) => renderedEditorFinder.findElementEditor(composite, name);
  const other = () => editAreaDom.findEditors(composite).find((editor) => editor !== from);
  const hasClass = (name: string) => composite.classList.contains(name);

  const stacked = stackedByCommand[editAreaDom.getCompositeLatexName(composite)];
  if (stacked) {
    // Going down from powerValue, index 0, gives indexValue; going down from there reads index 2,
    // which is undefined, and leads outside. A key that is not in the list leads outside as well.
    const next = beside(stacked, key, way);
    return next === undefined ? "outside" : editorOf(next);
  }
  if (hasClass("limit-type")) {
    return key === (way === "down" ? "from" : "to") ? other() : "outside";
  }
  if (editAreaDom.isTabularComposite(composite)) {
    if (!tabularKeys.isKeyInTabularFormat(key)) return undefined;
    const next = findCellKey(composite, key, way);
    // Null is the table's edge. A missing editor is passed on as it is, so that the caller turns
    // to the geometry.
    return next === null ? "outside" : editorOf(next);
  }
  if (hasClass("stackrel-symbol")) {
    // Here sub1 is the upper element: down from sub1 or up from the other one stays inside, and
    // the two remaining cases lead out.
    return (key === "sub1") === (way === "down") ? other() : "outside";
  }
  if (hasClass("over-under-set-symbol")) {
    const elements = ["sub1", "value", "sub2"];
    // Needed before the call of beside, which answers undefined both for an unknown key and for
    // the end of the list; only the end may mean outside.
    if (!elements.includes(key)) return undefined;
    const next = beside(elements, key, way);
    return next === undefined ? "outside" : editorOf(next);
  }
  if (hasClass("brace-symbol")) {
    // The class over puts sub1 on top, otherwise value is. Unlike the rules above, the end of this
    // list gives no "outside" but leaves the choice to the geometry.
    const next = beside(hasClass("over") ? ["sub1", "value"] : ["value", "sub1"], key, way);
    return next === undefined ? undefined : editorOf(next);
  }
  return undefined;
}

/**
 * The neighbour of a key in a top-to-bottom list, or undefined for an unknown key and past either
 * end.
 */
function beside(keys: readonly string[], key: string, way: Way): string | undefined {
  const index = keys.indexOf(key);
  return index < 0 ? undefined : keys[way === "down" ? index + 1 : index - 1];
}

function findCellKey(table: HTMLElement, key: string, way: Way): string | null {
  const model = editAreaDom.viewOf(table)?.getModel?.() as TabularBlock;
  return way === "down"
    ? tableOps.getBelowAvailableCellKey(key, model)
    : tableOps.getAboveAvailableCellKey(key, model);
}
