/*
 * Follows one view through closing, reopening and final removal in LeavingViews, reading text and
 * hidden state from the real DOM. A closed view is listed after the shown ones until its removal
 * runs.
 */
import { createRef } from "react";
import { createRoot } from "react-dom/client";
import { expect, test } from "vitest";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { LeavingViews } from "./LeavingViews.tsx";

test("a closed view stays hidden while somebody types, and then goes", async () => {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  const views = { a: createRef<HTMLParagraphElement>(), b: createRef<HTMLParagraphElement>() };
  const show = (...names: (keyof typeof views)[]) =>
    batchedUpdates.in(() =>
      root.render(
        <LeavingViews>
          {names.map((name) => (
            <p key={name} ref={views[name]} hidden={false}>
              {name}
            </p>
          ))}
        </LeavingViews>,
      ),
    );
  const read = () => Array.from(host.querySelectorAll("p"), (p) => p.textContent + p.hidden);
  show("a");
  const first = views.a.current;
  show("b");
  expect(read()).toEqual(["bfalse", "atrue"]);
  expect(views.a.current).toBeNull();
  // Ten waits of 50 ms exceed the settling time of 300 ms, so the view outlasts it only because
  // key presses put the removal off.
  for (let key = 0; key < 10; key++) {
    dispatchEvent(new KeyboardEvent("keydown"));
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  expect(read()).toEqual(["bfalse", "atrue"]);
  show("a", "b");
  expect(read()).toEqual(["afalse", "bfalse"]);
  // The key stayed the same, so React kept the element instead of building a new one.
  expect(views.a.current).toBe(first);
  show("b");
  await expect.poll(read).toEqual(["bfalse"]);
  root.unmount();
  host.remove();
});
