/*
 * Renders two style controls in a real browser, clicks them as a user would and checks what they
 * report through their callbacks. The first test follows a colour through a refused and a repeated
 * save; the second runs one click for each row of a table.
 */
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { BlockStyleSettingsBar } from "../fields/BlockStyleSettingsBar.tsx";
import type { BlockStyle } from "../model/records/types.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { defaultPresetColors } from "../ui/pickers/PresetColorPicker.tsx";
import { ColorPresetManager } from "./ColorPresetManager.tsx";

/**
 * The cast hides a null, so a selector without a match fails only where the result is used.
 */
const find = (selector: string) => document.querySelector<HTMLElement>(selector) as HTMLElement;

test("a changed preset colour replaces its own place only; a refused save keeps the dialog", async () => {
  const save = vi.fn(async (_colors: readonly string[]) => {});
  // Only the first save is refused; the next one falls back to the resolving function above.
  save.mockRejectedValueOnce(new Error("Locked"));
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  renderForTest(<ColorPresetManager presetColors={undefined} onSave={save} onCancel={() => {}} />);
  // nth-child counts from 1, so the fifth swatch is the colour at index 4 below.
  await userEvent.click(find(".preset-swatches > :nth-child(5)"));
  await userEvent.click(find(".react-colorful__saturation"), { position: { x: 100, y: 80 } });
  await userEvent.click(find("modal-footer .btn-primary"));
  await vi.waitUntil(() => document.body.textContent?.includes("could not be saved"));
  // This second press can succeed only if the dialog and its changed colour outlived the refusal.
  await userEvent.click(find("modal-footer .btn-primary"));
  const colors = save.mock.lastCall?.[0] ?? [];
  const changed = colors.flatMap((color, index) =>
    color === defaultPresetColors[index] ? [] : [index],
  );
  expect(colors).toHaveLength(defaultPresetColors.length);
  expect(changed).toEqual([4]);
  expect(colors[4]).toMatch(/^#[\da-f]{6}$/i);
});

test.each([
  ["Bold", {}, { isBold: true }],
  [
    "Underline",
    { textDecoration: "underline", isBold: true },
    { textDecoration: "none", isBold: true },
  ],
  ["StrikeThrough", { textDecoration: "underline" }, { textDecoration: "line-through" }],
] satisfies [string, BlockStyle, BlockStyle][])(
  "%s changes one key of a stored style",
  async (title, blockStyle, changed) => {
    const report = vi.fn();
    renderForTest(
      <BlockStyleSettingsBar
        blockStyle={blockStyle}
        onBlockStyleChange={report}
        fontBaseSize={17}
        requestFontSizeRatio={() => 1}
      />,
    );
    await userEvent.click(find(`[title^="${title}"]`));
    // Comparing the whole call list also proves that there was one call, and that untouched keys
    // such as isBold came through.
    expect(report.mock.calls).toEqual([[changed]]);
  },
);
