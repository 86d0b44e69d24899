import type { Application } from "../main/application.ts";

/** A click with the left button into the middle of the first element that fits. */
export async function click({ shell }: Application, selector: string) {
  const middle = (await shell.window.evaluate(`(() => {
    const { x, y, width, height } = document
      .querySelector(${JSON.stringify(selector)}).getBoundingClientRect();
    return { x: x + width / 2, y: y + height / 2 };
  })()`)) as { x: number; y: number };
  for (const type of ["mousePressed", "mouseReleased"]) {
    const event = { ...middle, type, button: "left", clickCount: 1 };
    await shell.window.command("Input.dispatchMouseEvent", event);
  }
}
