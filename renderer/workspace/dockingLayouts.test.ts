/*
 * Checks how the panel's container changes form and size, and what survives being closed and
 * stored. Tables of cases pin the limits for a new form and for dragging; the longer tests lead
 * one layout through several changes, each starting from the result before it.
 */
import { expect, test } from "vitest";
import { type DockedContainer, type DockType, dockingLayouts } from "./dockingLayouts.ts";

const { buildContainerFromType, initial, openContainer, resizeDocked, swithDockType } =
  dockingLayouts;
const docked = (pos: DockedContainer["pos"], size: number): DockedContainer => ({
  type: "docked",
  pos,
  size,
});

test.each<[DockType, number, object]>([
  ["dock-bottom", 150, docked("bottom", 200)],
  ["dock-right", 300, docked("right", 300)],
  ["dock-right", 200, docked("right", 240)],
  ["dock-sidebar", 150, docked("sidebar", 150)],
  ["none", 150, { type: "none" }],
])("%s with a size of %i", (type, size, container) => {
  // The size given is raised to the minimum of the new side: 150 becomes 200 at the bottom, 200
  // becomes 240 at the right, while the sidebar keeps 150.
  expect(buildContainerFromType(type, docked("bottom", size))).toEqual(container);
});

test.each([
  ["bottom", 200, 150, 350],
  ["bottom", 200, -300, 100],
  ["right", 300, -100, 240],
  ["right", 300, 700, 900],
] as const)("at the %s %i grows by %i to %i", (pos, start, growth, size) => {
  // Growth counts from the start size and is then limited: 200 - 300 gives 100, 300 + 700 gives
  // 900. At the right 300 - 100 is 200, which its own minimum lifts to 240.
  expect(resizeDocked(docked(pos, start), start, growth)).toEqual(docked(pos, size));
});

test("each form comes back as it was left, also after closing and at the next start", () => {
  const float = {
    type: "float",
    dialogPos: { x: 300, y: 200 },
    dialogSize: { x: 500, y: 400 },
  } as const;
  const atRight = swithDockType("dock-right", { ...initial, container: float });
  const wide = { ...atRight, container: docked("right", 500) };
  expect(swithDockType("float", wide).container).toEqual(float);
  const closed = swithDockType("none", wide);
  expect(openContainer(closed).container).toEqual(docked("right", 500));

  const next = dockingLayouts.fromStored(dockingLayouts.toStored(closed));
  // Reading a stored layout gives a closed container; only the remembered forms come back.
  expect(next.container.type).toBe("none");
  expect(openContainer(next).container).toEqual(docked("right", 500));
  expect(swithDockType("float", next).container).toEqual(float);
});

test("what is asked for shows although its container was collapsed", () => {
  const container = { ...docked("bottom", 200), collapsedView: true };
  expect(openContainer({ ...initial, container }).container).toMatchObject({
    collapsedView: false,
  });
});

test.each([
  null,
  "{",
  "null",
  '{"current":"x","dockedContainer":{"pos":"top","size":3},"floatContainer":[]}',
])("a stored layout of %s counts as none", (text) => {
  expect(dockingLayouts.fromStored(text)).toEqual(initial);
});
