/** What a change of the hidden text area means, and the text to compare the next one with. */
export interface InferredInput {
  readonly action: "nothing" | "insert" | "backspace" | "clear";
  readonly text: string;
  readonly reserve: string;
}

/**
 * The on-screen keyboard of iOS sends no usable keys, so typing is read from how the text area's
 * value differs from the one seen before.
 */
export function inferInputActionFromInput(reserve: string, value: string): InferredInput {
  if (value.length === reserve.length) return { action: "nothing", text: "", reserve };
  const isLonger = value.length > reserve.length;
  const [longer, shorter] = isLonger ? [value, reserve] : [reserve, value];
  if (!longer.startsWith(shorter)) return { action: "clear", text: "", reserve: "" };
  return isLonger
    ? { action: "insert", text: value.slice(reserve.length), reserve: value }
    : { action: "backspace", text: "", reserve: value };
}
