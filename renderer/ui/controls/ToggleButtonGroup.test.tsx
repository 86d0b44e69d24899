/*
 * Drives a group of three buttons, the middle one disabled and the last one selected, with
 * keyboard and mouse, and checks where the focus lands and what reaches onSelect.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderForTest } from "../dom/renderForTest.tsx";
import { ToggleButtonGroup } from "./ToggleButtonGroup.tsx";

test("arrow keys move among the enabled buttons, and each way of pressing selects once", async () => {
  const onSelect = vi.fn();
  const items = ["a", "b", "c"].map((key) => ({ key, element: key }));
  renderForTest(
    <ToggleButtonGroup
      items={items}
      disabledKeys={["b"]}
      selectedKeys={["c"]}
      onSelect={onSelect}
    />,
  );
  const focused = () => document.activeElement?.textContent;
  await userEvent.keyboard("{Tab}");
  expect(focused()).toBe("c");
  await userEvent.keyboard("{ArrowRight}");
  expect(focused()).toBe("a");
  await userEvent.keyboard("{ArrowRight}");
  expect(focused()).toBe("c");
  // From c the arrow skips the disabled b and reaches a, which the space then presses.
  await userEvent.keyboard("{ArrowLeft} ");
  expect(onSelect.mock.calls).toEqual([[items[0]]]);
  // A click is a mouse press followed by a click event, yet it must add just one call.
  await page.getByRole("button", { name: "c" }).click();
  expect(onSelect.mock.calls).toEqual([[items[0]], [items[2]]]);
});
