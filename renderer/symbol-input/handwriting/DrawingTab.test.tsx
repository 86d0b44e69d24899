/*
 * Runs the drawing tab with the real recognizer and the real weights, and replaces only the
 * request that would fetch them. Pointer events sent to the canvas make up the drawing, and the
 * test reads the first rows of the list to see what was recognized.
 */
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import weights from "../../../scripts/handwriting/weights.txt?raw";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { DrawingTab } from "./DrawingTab.tsx";
import { handwrittenSymbolRecognizer } from "./handwrittenSymbolRecognizer.ts";

// Has to come before the first render, as the tab asks for its symbols when it is constructed.
symbolRegistry.initAll(mathCompositeDefinitions);

let container: HTMLElement;
let root: Root;

beforeEach(() => {
  // Each call gets a new Response, since a body can be read only once.
  vi.spyOn(globalThis, "fetch").mockImplementation(async () => new Response(weights));
  // The container has to be in the document: otherwise the canvas has no box to measure and the
  // list can't take the focus.
  container = document.body.appendChild(document.createElement("div"));
  root = createRoot(container);
});
afterEach(() => {
  root.unmount();
  container.remove();
  vi.restoreAllMocks();
});

/** Strokes as corners in pixels of the canvas, drawn at an even pace. */
async function draw(...strokes: readonly (readonly [number, number])[][]) {
  const canvas = container.querySelector("canvas") as HTMLCanvasElement;
  const { left, top } = canvas.getBoundingClientRect();
  const send = (type: string, x: number, y: number) => {
    const place = { clientX: left + x, clientY: top + y, pointerId: 1, isPrimary: true };
    canvas.dispatchEvent(new PointerEvent(type, { ...place, button: 0, bubbles: true }));
  };
  // No real pointer has the id 1 of these events, and the browser's own method throws for an
  // unknown one.
  vi.spyOn(canvas, "releasePointerCapture").mockReturnValue();
  for (const corners of strokes) {
    const [start = [0, 0], ...others] = corners;
    send("pointerdown", ...(start as [number, number]));
    let [x, y] = start;
    for (const [nextX, nextY] of others) {
      // From 60 to 160 the five moves go to 80, 100, 120, 140 and 160.
      for (let step = 1; step <= 5; step++) {
        send("pointermove", x + ((nextX - x) * step) / 5, y + ((nextY - y) * step) / 5);
        // The canvas stamps each point with the clock, so the pause lets time pass between them.
        await new Promise((resolve) => setTimeout(resolve, 3));
      }
      [x, y] = [nextX, nextY];
    }
    // A stroke with a single corner has no moves and ends where it began, which makes a dot.
    send("pointerup", x, y);
  }
}

const firstRows = () =>
  [...container.querySelectorAll(".symbol-container")].slice(0, 3).map((row) => row.textContent);

test("what is drawn comes first, and a new drawing begins after the eraser", async () => {
  const commit = vi.fn();
  root.render(<DrawingTab baseMathModeFontFamily="Asana" onItemCommit={commit} />);
  const known = handwrittenSymbolRecognizer.getAllSupportSymbols();
  // Each name has its entry in the registry.
  await vi.waitFor(() =>
    expect(container.textContent).toContain(`Draw to find (support ${known.length} symbols)`),
  );
  await handwrittenSymbolRecognizer.load();

  const arrow = [
    [60, 60],
    [160, 60],
  ] as [number, number][];
  await draw(arrow, [
    [140, 45],
    [160, 60],
    [140, 75],
  ]);
  // The new rows appear only after React has rendered again, hence the waiting.
  await vi.waitFor(() => expect(firstRows()[0]).toContain("\\rightarrow"));
  const list = document.activeElement as HTMLElement;
  list.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  expect(commit.mock.lastCall?.[0].names).toContain("\\rightarrow");

  container.querySelector<HTMLElement>("button[aria-label='Erase the drawing']")?.click();
  // Three dots, two below and one above. If the arrow's strokes were still kept, they would be
  // part of this drawing, too.
  await draw([[60, 90]], [[100, 90]], [[80, 55]]);
  await vi.waitFor(() => expect(firstRows()[0]).toContain("\\therefore"));
});
