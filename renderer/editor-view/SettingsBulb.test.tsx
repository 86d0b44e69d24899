/*
 * Drives the settings bulb in a real page, by presses on drawn elements, and checks how its panel
 * opens, closes, stays inside the window and survives a redraw. The last test needs no bulb: it
 * runs the width notifier over markup set by hand. The tests share one host element and one root,
 * which is replaced after each of them.
 */
import { createRef, type ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { afterEach, expect, test } from "vitest";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { widthChangeNotifier } from "./editor/widthChangeNotifier.ts";
import { SettingsBulb, type SettingsBulbProps } from "./SettingsBulb.tsx";
import type { ViewElement } from "./types.ts";

const host = document.body.appendChild(document.createElement("div"));
/**
 * React refuses to render into a root once it is unmounted, so every test leaves a new one behind.
 */
let root = createRoot(host);
const show = (content: ReactNode) => batchedUpdates.in(() => root.render(content));
afterEach(() => {
  root.unmount();
  root = createRoot(host);
});

const find = (selector: string) => host.querySelector(selector) as HTMLElement;
/**
 * The bulb opens on mousedown, not on click. The event has to bubble, since React listens at the
 * root's container.
 */
const press = (element: Element) =>
  batchedUpdates.in(() =>
    element.dispatchEvent(new MouseEvent("mousedown", { bubbles: true, cancelable: true })),
  );
const bulb = (props: Partial<SettingsBulbProps> = {}) => (
  <SettingsBulb {...props}>
    <section>settings</section>
  </SettingsBulb>
);

test("a press opens the panel, and one beside it closes it", () => {
  show(bulb({ closeOnClickOutside: true }));
  press(find("bulb"));
  press(find("section"));
  // The press on the section left the panel open, so no bulb has come back.
  expect(find("bulb")).toBeNull();
  press(document.body);
  expect(find("section")).toBeNull();
});

test("without that wish only the panel itself closes", () => {
  const ref = createRef<SettingsBulb>();
  show(
    <SettingsBulb ref={ref}>
      <section />
    </SettingsBulb>,
  );
  press(find("bulb"));
  press(document.body);
  expect(find("section")).toBeTruthy();
  batchedUpdates.in(() => ref.current?.closeChildren());
  expect(find("bulb")).toBeTruthy();
});

// The block's left edge lies 30 pixels before the window's right end, so the panel of 90 would
// reach 60 beyond it if nothing moved it.
test("a panel moves up and to the left from where the window ends, also when it grows there", async () => {
  const size = { position: "absolute", left: 0, top: 0, width: 90, height: 50 } as const;
  show(
    <div style={{ position: "fixed", right: 20, bottom: 20, width: 10, height: 10 }}>
      <SettingsBulb>
        <section style={size} />
      </SettingsBulb>
    </div>,
  );
  press(find("bulb"));
  const getEnds = () => {
    const { bottom, right } = find("section").getBoundingClientRect();
    return [right, bottom];
  };
  // The panel is moved from a ResizeObserver, which reports after the render, hence the polling.
  await expect.poll(getEnds).toEqual([innerWidth, innerHeight]);
  find("section").style.height = "80px";
  await expect.poll(getEnds).toEqual([innerWidth, innerHeight]);
});

test("a panel whose block begins beside the window stands inside", async () => {
  show(
    <div style={{ position: "fixed", left: -60, top: 20, width: 10, height: 10 }}>
      <SettingsBulb>
        <section style={{ position: "absolute", left: 0, top: 0, width: 90, height: 50 }} />
      </SettingsBulb>
    </div>,
  );
  press(find("bulb"));
  await expect.poll(() => find("section").getBoundingClientRect().left).toBe(0);
});

test("a panel stays open over a redraw of its composite, but no other one opens", () => {
  const kept = { keepOpenKey: "box", keepOpenTimeDuration: 200 };
  show(bulb(kept));
  press(find("bulb"));
  show(null);
  // A bulb with another key is built closed, although the state kept for "box" is open.
  show(bulb({ ...kept, keepOpenKey: "other" }));
  expect(find("bulb")).toBeTruthy();
  // This updates the mounted bulb; its constructor does not run again, so it stays closed with the
  // matching key too.
  show(bulb(kept));
  expect(find("bulb")).toBeTruthy();
  press(find("bulb"));
  show(null);
  show(bulb(kept));
  expect(find("section")).toBeTruthy();
});

test("a changed width reaches the composites from the inside out, and none outside the editor", async () => {
  const order: string[] = [];
  let finish = () => {};
  const waits = new Promise<void>((resolve) => {
    finish = resolve;
  });
  host.innerHTML = `<compositeblock id="outside"><math-type><compositeblock id="outer"
    ><compositeblock id="inner"><b></b></compositeblock></compositeblock></math-type></compositeblock>`;
  for (const element of host.querySelectorAll<ViewElement<object>>("compositeblock")) {
    element.componentInstance = {
      notifyChildrenWidthChange() {
        order.push(element.id);
        return element.id === "inner" ? waits : undefined;
      },
    };
  }
  const done = widthChangeNotifier.notifyWidthChangeToAncestor(find("b"));
  // The outer composite has to wait until the promise of the inner one resolves.
  expect(order).toEqual(["inner"]);
  finish();
  await done;
  expect(order).toEqual(["inner", "outer"]);
  host.innerHTML = "";
});
