import type { Application } from "../main/application.ts";

interface Place {
  readonly x: number;
  readonly y: number;
}

/** A click with the left button into the middle of the first element that fits. */
export async function click(application: Application, selector: string) {
  const middle = (await application.shell.window.evaluate(`(() => {
    const { x, y, width, height } = document
      .querySelector(${JSON.stringify(selector)}).getBoundingClientRect();
    return { x: x + width / 2, y: y + height / 2 };
  })()`)) as Place;
  await clickAt(application, middle);
}

export async function clickAt({ shell }: Application, place: Place) {
  for (const type of ["mousePressed", "mouseReleased"]) {
    const event = { ...place, type, button: "left", clickCount: 1 };
    await shell.window.command("Input.dispatchMouseEvent", event);
  }
}
