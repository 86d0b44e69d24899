/** Passed by a block with its changed data to its editor. Callers may add fields of their own. */
export interface FocusOptions {
  /** The control that made the change keeps the keyboard focus. */
  readonly focusAcquired?: true;
  /** The caret isn't scrolled into view for this change. */
  readonly preventScroll?: true;
}

const noOptions: FocusOptions = {};

export class FocusOptionsBuilder {
  private options: { -readonly [K in keyof FocusOptions]: FocusOptions[K] } = {};

  static getBuilder() {
    return new FocusOptionsBuilder();
  }

  static getDefault() {
    return noOptions;
  }

  withFocusAcquired() {
    this.options.focusAcquired = true;
    return this;
  }

  withPreventScroll() {
    this.options.preventScroll = true;
    return this;
  }

  build(): FocusOptions {
    return { ...this.options };
  }
}
