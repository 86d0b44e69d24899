/*
 * Runs the menu button in a browser with real key presses and clicks, and follows the focus
 * between the button and its list. The cases share one set of entries and locators that look up
 * the page afresh when used.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderForTest } from "../dom/renderForTest.tsx";
import { MenuButton } from "./MenuButton.tsx";

/**
 * Only PNG and PDF can be chosen. The heading, the separator and the disabled SVG sit around and
 * between them, so each arrow step has something to skip.
 */
const items = [
  { display: "Format", noSelect: true },
  { value: "png", display: "PNG" },
  { isSeperator: true },
  { value: "svg", display: "SVG", disabled: () => true },
  { value: "pdf", display: "PDF", isCheckBox: true, checked: true },
];

const trigger = page.getByRole("button", { name: "Export" });
const list = page.getByRole("menu");
const focused = () => document.activeElement?.textContent;

test("the keyboard opens the list, passes what cannot be chosen and returns to the button", async () => {
  const onItemSelect = vi.fn();
  renderForTest(<MenuButton label="Export" items={items} onItemSelect={onItemSelect} />);
  await userEvent.keyboard("{Tab}{ArrowDown}");
  expect(focused()).toBe("PNG");
  expect(trigger.element().getAttribute("aria-controls")).toBe(list.element().id);
  // PNG is the first entry that can be chosen, so going up wraps round to PDF, and going down
  // wraps back.
  await userEvent.keyboard("{ArrowUp}");
  expect(focused()).toBe("PDF");
  await userEvent.keyboard("{ArrowDown}");
  expect(focused()).toBe("PNG");
  await userEvent.keyboard("{End}{Enter}");
  expect(onItemSelect.mock.calls.map(([value]) => value)).toEqual(["pdf"]);
  await expect.element(list).not.toBeInTheDocument();
  // Closing must hand the focus back, or the Enter that follows would not reach the button and
  // reopen the list.
  expect(document.activeElement).toBe(trigger.element());

  await userEvent.keyboard("{Enter}");
  expect(focused()).toBe("PNG");
});

test("a press opens the list, another one closes it", async () => {
  const onItemSelect = vi.fn();
  const menu = <MenuButton label="Export" items={items} onItemSelect={onItemSelect} />;
  const draw = renderForTest(menu);
  await trigger.click();
  await expect.element(list).toBeVisible();
  await trigger.click();
  await expect.element(list).not.toBeInTheDocument();
  await trigger.click();
  // After a press no entry has the focus yet; the first arrow key leads from the button into the
  // list.
  await userEvent.keyboard("{ArrowDown}");
  expect(focused()).toBe("PNG");
  await page.getByRole("menuitem", { name: "PNG" }).click();
  // A click consists of a press and a release, and both reach the entry, so this guards against
  // reporting the choice twice.
  expect(onItemSelect).toHaveBeenCalledOnce();

  draw(<MenuButton label="Export" items={items} disabled />);
  // Force skips the wait for an enabled button, which would never end here.
  await trigger.click({ force: true });
  await expect.element(list).not.toBeInTheDocument();
});

test("a list that stays open keeps the focus, also when its entry is switched off", async () => {
  const onItemSelect = vi.fn();
  const draw = (isPdfOff: boolean) => (
    <MenuButton
      label="Export"
      items={items.map((item) => (item.value === "pdf" ? { ...item, disabled: isPdfOff } : item))}
      onItemSelect={onItemSelect}
      preventCloseOnSelect
    />
  );
  const redraw = renderForTest(draw(false));
  // The space at the end of the text is a key press too: it chooses PDF, which End has just
  // focused.
  await userEvent.keyboard("{Tab}{ArrowDown}{End} ");
  expect(onItemSelect.mock.calls[0]?.[0]).toBe("pdf");
  expect(focused()).toBe("PDF");
  // Switching off the focused entry must move the focus to the first one that can still be chosen.
  redraw(draw(true));
  expect(focused()).toBe("PNG");
});

test("a split button runs its own action once, and has no list without entries", async () => {
  const onMainButtonClick = vi.fn();
  const draw = renderForTest(
    <MenuButton
      label="Export"
      items={items}
      buttonWithMoreOptionsStyle
      onMainButtonClick={onMainButtonClick}
    />,
  );
  await trigger.click();
  expect(onMainButtonClick).toHaveBeenCalledOnce();
  await page.getByRole("button", { name: "More options" }).click();
  await expect.element(list).toBeVisible();
  draw(<MenuButton label="Export" items={[]} buttonWithMoreOptionsStyle />);
  // Without entries the small button beside the main one is left out.
  expect(document.querySelectorAll("button")).toHaveLength(1);
});
