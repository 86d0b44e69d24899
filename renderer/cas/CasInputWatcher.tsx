import { Component } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import type { CursorRoute, EditorModel } from "../model/records/types.ts";

interface CasInputWatcherProps {
  readonly model: EditorModel;
  readonly selected: CursorRoute | undefined;
  readonly extendedSelected: CursorRoute | undefined;
  readonly onChange: () => void;
}

/** Tells the panel that another expression may be meant, once the user pauses: drawing the panel
 * with every letter would slow down typing. */
export class CasInputWatcher extends Component<CasInputWatcherProps> {
  private readonly laterRun = scheduler.createLaterRunObject("latest", 150);

  override shouldComponentUpdate(next: CasInputWatcherProps): boolean {
    const { extendedSelected, model, selected } = this.props;
    const isSame =
      next.model === model &&
      next.selected === selected &&
      next.extendedSelected === extendedSelected;
    if (!isSame) this.laterRun.later(next.onChange);
    return false;
  }

  override componentWillUnmount(): void {
    this.laterRun.cancel();
  }

  override render() {
    return null;
  }
}
