/*
 * Draws a row with content 300 pixels wide in a real browser and checks that the button for the
 * rest is there at 250 pixels and gone at 310.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import "./EditorToolbar.css";
import { ToolbarRow } from "./ToolbarRow.tsx";

test("the button for the rest comes and goes with the room for the row", async () => {
  const draw = (width: number) => (
    <div style={{ width }}>
      <tool-bar>
        <ToolbarRow>
          <div style={{ width: 300 }} />
        </ToolbarRow>
      </tool-bar>
    </div>
  );
  const redraw = renderForTest(draw(310));
  const rest = page.getByRole("button", { name: "More settings" });
  // The last width has room for the row, but not for the button beside it.
  for (const [width, shown] of [
    [250, 1],
    [310, 0],
  ] as const) {
    redraw(draw(width));
    // Polled, because the row learns its new width from a ResizeObserver, which reports after
    // layout and not within the redraw.
    await expect.poll(() => rest.elements().length).toBe(shown);
  }
});
