import { Component, type ReactNode } from "react";
import { type AppStore, appStore } from "./appStore.ts";
import type { AppState, Dispatch } from "./types.ts";

interface StateViewProps<Selected> {
  /** Picks what the view shows, the same value as long as nothing of it changed; a record made
   * for the occasion is compared by its fields. */
  readonly select: (state: AppState) => Selected;
  readonly children: (selected: Selected, dispatch: Dispatch) => ReactNode;
  readonly store?: AppStore | undefined;
}

/** Draws a part of the state, and again only when that part changed. */
export class StateView<Selected> extends Component<StateViewProps<Selected>> {
  private readonly store = this.props.store ?? appStore;
  private drawn: { readonly selected: Selected } | undefined;
  private unsubscribe?: () => void;

  override componentDidMount() {
    this.unsubscribe = this.store.subscribe(this.update);
    // The state may have changed between the first drawing and now.
    this.update();
  }

  override componentWillUnmount() {
    this.unsubscribe?.();
  }

  override render() {
    const selected = this.props.select(this.store.getState());
    this.drawn = { selected };
    return this.props.children(selected, this.store.dispatch);
  }

  private readonly update = () => {
    const selected = this.props.select(this.store.getState());
    if (!this.drawn || !isSame(this.drawn.selected, selected)) this.forceUpdate();
  };
}

function isSame(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!isPlainRecord(a) || !isPlainRecord(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && Object.is(a[key], b[key]))
  );
}

function isPlainRecord(value: unknown): value is Record<string, unknown> {
  return (
    typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype
  );
}
