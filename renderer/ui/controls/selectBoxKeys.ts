/** A key that is a record; two are the same when their unique keys are. */
export interface SelectBoxComplexKey {
  readonly type: "SelectBoxComplexKey";
  getUniqueKey(): string | number;
}

export type SelectBoxKey = string | number | SelectBoxComplexKey;

interface Selectable {
  readonly hidden?: boolean;
  readonly noSelect?: boolean;
  readonly disabled?: boolean;
}

export const selectBoxKeys = {
  /** A number and the text of the same number count as one key. */
  keysEqual(a: unknown, b: unknown): boolean {
    const [first, second] = [plainKey(a), plainKey(b)];
    if (selectBoxKeys.isSelectBoxComplexKey(a) !== selectBoxKeys.isSelectBoxComplexKey(b)) {
      return false;
    }
    return (
      first === second || (isText(first) && isText(second) && String(first) === String(second))
    );
  },

  isSelectable: (item: Selectable | undefined): boolean =>
    item !== undefined && !item.hidden && !item.noSelect && !item.disabled,

  isSelectBoxComplexKey: (key: unknown): key is SelectBoxComplexKey =>
    typeof key === "object" && (key as SelectBoxComplexKey)?.type === "SelectBoxComplexKey",
};

const isText = (key: unknown) => typeof key === "string" || typeof key === "number";

function plainKey(key: unknown): unknown {
  return selectBoxKeys.isSelectBoxComplexKey(key) ? key.getUniqueKey() : key;
}
