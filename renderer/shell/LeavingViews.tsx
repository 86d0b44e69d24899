import { Component, cloneElement, type ReactElement, type ReactNode, type Ref } from "react";
import { PauseTask } from "../ui/dom/PauseTask.ts";

type View = ReactElement<{
  readonly hidden: boolean | "leaving";
  readonly ref?: Ref<unknown>;
}>;

interface LeavingViewsProps {
  readonly children: readonly View[];
}

interface LeavingViewsState {
  readonly shown: readonly View[];
  readonly leaving: readonly View[];
}

/**
 * Views with keys, of which a closed one stays hidden until nobody needs the page: taking away a long
 * document takes as long as showing the next one.
 */
export class LeavingViews extends Component<LeavingViewsProps, LeavingViewsState> {
  override state: LeavingViewsState = { shown: [], leaving: [] };
  private readonly removal = new PauseTask(() => this.setState({ leaving: [] }));

  static getDerivedStateFromProps(
    { children }: LeavingViewsProps,
    { leaving, shown }: LeavingViewsState,
  ): LeavingViewsState {
    const keys = new Set(children.map(({ key }) => key));
    const closed = shown.filter(({ key }) => !keys.has(key));
    return {
      shown: children,
      leaving: [
        ...leaving.filter(({ key }) => !keys.has(key)),
        // Nobody finds it any more.
        ...closed.map((view) => cloneElement(view, { hidden: "leaving", ref: null })),
      ],
    };
  }

  override componentDidUpdate(_props: LeavingViewsProps, { leaving }: LeavingViewsState) {
    // The document that takes its place draws its first lines meanwhile.
    if (this.state.leaving.length > leaving.length) this.removal.request(settlingTime);
  }

  override componentWillUnmount() {
    this.removal.cancel();
  }

  override render(): ReactNode {
    return [...this.state.shown, ...this.state.leaving];
  }
}

const settlingTime = 300;
