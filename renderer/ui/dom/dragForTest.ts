import { cdp } from "vitest/browser";

type Place = readonly [number, number];

interface DevTools {
  send(method: "Input.dispatchMouseEvent", params: object): Promise<unknown>;
}

const modifierBits = { alt: 1, ctrl: 2, meta: 4, shift: 8 };

/** Drags with the browser's own mouse: from the middle of the element through places beside it. */
export async function dragForTest(
  element: Element,
  steps: readonly Place[],
  { modifier, onHold }: { modifier?: keyof typeof modifierBits; onHold?: () => void } = {},
) {
  // The mouse belongs to the outer page, the test to a frame in it.
  const frame = window.frameElement?.getBoundingClientRect();
  const rect = element.getBoundingClientRect();
  const x = rect.left + rect.width / 2 + (frame?.left ?? 0);
  const y = rect.top + rect.height / 2 + (frame?.top ?? 0);
  const send = (type: string, [dx, dy]: Place, buttons: number) =>
    (cdp() as unknown as DevTools).send("Input.dispatchMouseEvent", {
      type,
      x: x + dx,
      y: y + dy,
      button: type === "mouseMoved" && !buttons ? "none" : "left",
      buttons,
      clickCount: 1,
      modifiers: modifier ? modifierBits[modifier] : 0,
    });
  await send("mouseMoved", [0, 0], 0);
  await send("mousePressed", [0, 0], 1);
  for (const step of steps) await send("mouseMoved", step, 1);
  onHold?.();
  await send("mouseReleased", steps.at(-1) ?? [0, 0], 0);
}
