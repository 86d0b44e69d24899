import type { Application } from "../main/application.ts";
import { waitUntil } from "./builtApplication.ts";

export interface Place {
  readonly x: number;
  readonly y: number;
}

/** A click with the left button into the middle of the first element that fits, once it is there. */
export async function click(application: Application, selector: string) {
  const middle = await waitUntil(
    application,
    `(() => {
      const element = document.querySelector(${JSON.stringify(selector)});
      const { x, y, width, height } = element.getBoundingClientRect();
      return width > 0 && { x: x + width / 2, y: y + height / 2 };
    })()`,
  );
  await clickAt(application, middle as Place);
}

/**
 * Sends a mouse event to the element that an expression of the page gives, once it gives one: in
 * the same step, since an element that was found before may have been drawn anew.
 */
export const sendMouse = (application: Application, type: string, element: string) =>
  waitUntil(
    application,
    `(() => {
      const element = ${element};
      element?.dispatchEvent(new MouseEvent("${type}", { bubbles: true, cancelable: true }));
      return !!element;
    })()`,
  );

export async function clickAt({ shell }: Application, place: Place) {
  for (const type of ["mousePressed", "mouseReleased"]) {
    const event = { ...place, type, button: "left", clickCount: 1 };
    await shell.window.command("Input.dispatchMouseEvent", event);
  }
}

export async function drag({ shell }: Application, from: Place, to: Place) {
  const steps = { mousePressed: from, mouseMoved: to, mouseReleased: to };
  for (const [type, place] of Object.entries(steps)) {
    const event = { ...place, type, button: "left", buttons: 1, clickCount: 1 };
    await shell.window.command("Input.dispatchMouseEvent", event);
  }
}
