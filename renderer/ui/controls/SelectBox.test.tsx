/*
 * Checks in a browser that the box and its list act as one: which item is highlighted, what a
 * choice reports, what closes the list and where it is placed. The shared items include a heading
 * and a disabled entry, neither of which can be chosen, so the arrow keys have something to pass
 * over.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderForTest } from "../dom/renderForTest.tsx";
import { SelectBox, type SelectBoxItem } from "./SelectBox.tsx";

const items: SelectBoxItem<string | number>[] = [
  { key: "heading", value: "Units", noSelect: true },
  { key: 1, value: "Millimetres" },
  { key: 2, value: "Centimetres" },
  { key: 3, value: "Inches", disabled: true },
  { key: 4, value: "Points" },
];

/**
 * The focus stays on the combobox and its `aria-activedescendant` names the item, so the highlight
 * is read by way of that id; undefined when nothing is highlighted.
 */
const highlighted = () =>
  document.getElementById(
    document.querySelector("[aria-activedescendant]")?.getAttribute("aria-activedescendant") ?? "",
  )?.textContent;

test("the keyboard opens the list, moves among what can be chosen, and chooses", async () => {
  const onChange = vi.fn();
  // The value is a string and the key a number; the two still count as equal, as the first
  // highlight shows.
  renderForTest(<SelectBox ariaLabel="Unit" data={items} value="2" onChange={onChange} />);
  page.getByRole("combobox").element().focus();

  await userEvent.keyboard("{ArrowDown}");
  expect(highlighted()).toBe("Centimetres");
  await userEvent.keyboard("{ArrowDown}");
  expect(highlighted()).toBe("Points");
  await userEvent.keyboard("{ArrowDown}");
  expect(highlighted()).toBe("Points");
  await userEvent.keyboard("{Home}");
  expect(highlighted()).toBe("Millimetres");
  await userEvent.keyboard("po");
  expect(highlighted()).toBe("Points");
  await userEvent.keyboard("{Home}");
  await userEvent.keyboard("{Enter}");
  expect(onChange.mock.calls).toEqual([[1]]);
  await expect.element(page.getByRole("listbox")).not.toBeInTheDocument();
});

test("a search shows the whole list until something is typed", async () => {
  const onChange = vi.fn();
  renderForTest(<SelectBox data={items} value={2} onChange={onChange} searchable />);
  await page.getByRole("combobox").click();
  await expect.element(page.getByRole("combobox")).toHaveValue("Centimetres");
  // The input already holds "Centimetres", but text put there by opening doesn't filter.
  expect(document.querySelectorAll(".item")).toHaveLength(5);
  await userEvent.keyboard("POI");
  expect(document.querySelectorAll(".item")).toHaveLength(1);
  expect(highlighted()).toBe("Points");
  await userEvent.keyboard("{Enter}");
  expect(onChange.mock.calls).toEqual([[4]]);
  // Choosing removes the search input that had the focus, so the box itself must have taken it.
  await expect.element(page.getByRole("combobox")).toHaveFocus();
});

test.each([
  ["a press elsewhere", () => page.getByText("elsewhere").click()],
  ["the focus leaving", () => userEvent.keyboard("{Tab}")],
])("%s closes the list", async (_name, leave) => {
  renderForTest(
    <>
      <p>elsewhere</p>
      <SelectBox data={items} />
      <input />
    </>,
  );
  await page.getByRole("combobox").click();
  await expect.element(page.getByRole("combobox")).toHaveFocus();
  await leave();
  await expect.element(page.getByRole("listbox")).not.toBeInTheDocument();
});

test("a list that opens upwards touches its box", async () => {
  renderForTest(
    <div style={{ paddingTop: 300 }}>
      <SelectBox data={items} expandDirection="up" />
    </div>,
  );
  await page.getByRole("combobox").click();
  const list = document.querySelector(".items")?.getBoundingClientRect();
  expect(list?.bottom).toBe(
    document.querySelector(".input-container")?.getBoundingClientRect().top,
  );
});
