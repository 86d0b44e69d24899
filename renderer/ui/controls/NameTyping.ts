type LetterPress = Pick<KeyboardEvent, "altKey" | "ctrlKey" | "key" | "metaKey" | "timeStamp">;

/** In a list typing the beginning of a name leads to it. */
export class NameTyping {
  private text = "";
  private time = 0;

  /** The place of the name, looked for from the current one on; -1 without one, nothing for other keys. */
  find(event: LetterPress, names: readonly string[], current: number): number | undefined {
    const { altKey, ctrlKey, key, metaKey, timeStamp } = event;
    if (key.length !== 1 || ctrlKey || metaKey || altKey) return undefined;
    const isContinued = timeStamp - this.time < 700;
    this.text = (isContinued ? this.text : "") + key.toLowerCase();
    this.time = timeStamp;
    // A first letter looks further on, so that pressing it again walks through the names.
    const from = Math.max(0, current + (this.text.length === 1 ? 1 : 0));
    const places = [...names.keys()].map((offset) => (from + offset) % names.length);
    return places.find((at) => names[at]?.toLowerCase().startsWith(this.text)) ?? -1;
  }
}
