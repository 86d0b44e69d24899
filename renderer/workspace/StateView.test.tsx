/*
 * Counts how often a view calls its drawing function while a separate store changes, first outside
 * the selected part and then within it.
 */
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test, vi } from "vitest";
import { AppStore } from "./appStore.ts";
import { StateView } from "./StateView.tsx";

test("a view is drawn again only when its part of the state changed", async () => {
  // React expects this flag wherever `act` is used, and warns without it.
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  const store = new AppStore();
  const element = document.createElement("div");
  const root = createRoot(element);
  onTestFinished(() => {
    root.unmount();
    vi.unstubAllGlobals();
  });
  let drawings = 0;
  await act(async () =>
    root.render(
      <StateView store={store} select={({ sidebar: { width, show } }) => ({ width, show })}>
        {({ width }) => {
          drawings++;
          return width;
        }}
      </StateView>,
    ),
  );
  // This change does notify the view, as the store gets a new record. The selector also builds a
  // new object, but its width and show are equal, so the count stays at 1.
  await act(async () => store.dispatch({ type: "setInitialized" }));
  expect([element.textContent, drawings]).toEqual(["220", 1]);
  await act(async () => store.dispatch({ type: "sidebar_setWidth", width: 300 }));
  expect([element.textContent, drawings]).toEqual(["300", 2]);
});
