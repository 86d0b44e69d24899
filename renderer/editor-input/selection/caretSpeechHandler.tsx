import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { ChangeInfo } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { type SpokenState, sayChange } from "./caretSpeech.ts";

/** Tells screen readers what the caret came to, once it has settled: a typed letter costs nothing. */
export class CaretSpeechHandler extends EditorHandler {
  override readonly isForReaders = false;
  private region: HTMLElement | null = null;
  private readonly settled = scheduler.createLaterRunObject("latest", "a-little-while");
  /** The state that was last spoken of, while another one waits. */
  private heard: SpokenState | undefined;
  private isRestored = false;

  follow(former: SpokenState, now: SpokenState, { from, undo }: ChangeInfo): void {
    if (from === "host") this.sayPlace();
    if (from || this.deactivated) return;
    this.heard ??= former;
    this.isRestored ||= undo === "restored";
    this.settled.later(() => this.say(now));
  }

  /** Whoever comes into the text hears where the caret is, unless a change has more to say. */
  sayPlace(): void {
    if (!this.deactivated && !this.heard) this.settled.later(() => this.say(this.getState()));
  }

  override cleanUp(): void {
    this.settled.cancel();
  }

  private say(now: SpokenState): void {
    const { heard = { mainModel: now.mainModel }, isRestored, region } = this;
    this.heard = undefined;
    this.isRestored = false;
    if (!region || !this.target.focusHandler.isFocused()) return;
    const words = sayChange(heard, now, isRestored);
    // The same words again are no change, and wouldn't be said: the second l of "all".
    if (words) region.textContent = words === region.textContent ? `${words}\u00a0` : words;
  }

  render(): ReactNode {
    return (
      <div
        className="ui-only-spoken"
        style={{ top: 0, left: 0 }}
        aria-live="assertive"
        ref={(element) => {
          this.region = element;
        }}
      />
    );
  }
}
