import { Component, type CSSProperties, type ReactNode } from "react";

/** A key that is a record; two are the same when their unique keys are. */
export interface SelectBoxComplexKey {
  readonly type: "SelectBoxComplexKey";
  getUniqueKey(): string | number;
}

export type SelectBoxKey = string | number | SelectBoxComplexKey;

export interface SelectBoxItem<Key = SelectBoxKey> {
  readonly key: Key;
  readonly value?: ReactNode;
  readonly hidden?: boolean;
  /** Drawn as a heading or separator. */
  readonly noSelect?: boolean;
  readonly disabled?: boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: an owner knows the keys of its own items
export interface SelectBoxProps<Key = any> {
  data?: readonly SelectBoxItem<Key>[];
  value?: Key;
  onChange?: (key: Key) => void;
  width?: number;
  expansionWidth?: number;
  style?: CSSProperties;
  selectBoxStyle?: CSSProperties;
  inputStyle?: CSSProperties;
  itemsStyle?: CSSProperties;
  className?: string;
  variant?: "compact";
  searchable?: boolean;
  searchPlaceholder?: string;
  disabled?: boolean;
  title?: string;
  ariaLabel?: string;
  id?: string;
  onRenderItem?: (item: SelectBoxItem<Key>) => ReactNode;
  onRenderValue?: (item: SelectBoxItem<Key>) => ReactNode;
  /** Shows no value. */
  showEmpty?: boolean;
  hideCaret?: boolean;
  standoutOnHover?: boolean;
  /** Places the list on the window, so that it escapes clipping containers. */
  usePositionFixedOnExpand?: boolean;
  expandDirection?: "up";
  focusOnMount?: boolean;
  stopPropagationOnSelect?: boolean;
}

export class SelectBox extends Component<SelectBoxProps> {}
