/*
 * Checks in a real browser how a popup opens, takes a choice and closes. `Picker` stands in a
 * dialog, to show that what closes the popup doesn't close the dialog too; `GridPicker` stands
 * alone, for the arrow keys.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DialogFrame } from "../dialogs/DialogFrame.tsx";
import { renderForTest } from "../dom/renderForTest.tsx";
import { ExpandableComponent, type ExpandableProps } from "./ExpandableComponent.tsx";
import { ItemOptions } from "./ItemOptions.tsx";

class Picker extends ExpandableComponent<ExpandableProps<string>> {
  /**
   * Puts the popup's key handler on the stack while it is open, and that handler keeps Escape from
   * the others.
   */
  override closedOnEscape = true;

  override renderComponent() {
    return <span>trigger</span>;
  }

  override renderExpandComponent() {
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer} style={this.getSuggestExpandStyle()}>
        <input aria-label="inside" />
        <button type="button" onClick={(event) => this.onItemSelect("thick", event)}>
          Thick
        </button>
      </ItemOptions>
    );
  }
}

/**
 * A locator searches anew at each use, so this one serves before, during and after the popup's
 * life.
 */
const popup = page.getByLabelText("inside");

async function openPicker() {
  const onItemSelect = vi.fn();
  const onClose = vi.fn();
  renderForTest(
    <DialogFrame show title="Style" onClose={onClose}>
      <p>elsewhere</p>
      <Picker onItemSelect={onItemSelect} />
    </DialogFrame>,
  );
  await page.getByText("trigger").click();
  await expect.element(popup).toBeVisible();
  return { onItemSelect, onClose };
}

/**
 * Two rows of two, 0 1 above 2 3, so that a step to the right and a step down lead to different
 * numbers. The choices react to the mouse press, which the base also triggers for Enter.
 */
class GridPicker extends ExpandableComponent<ExpandableProps<number>> {
  override renderComponent() {
    return <span>trigger</span>;
  }

  override renderExpandComponent() {
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer}>
        {[0, 2].map((row) => (
          <pair-option key={row}>
            {[row, row + 1].map((value) => (
              <item-option key={value} onMouseDown={(event) => this.onItemSelect(value, event)}>
                {value}
              </item-option>
            ))}
          </pair-option>
        ))}
      </ItemOptions>
    );
  }
}

test("the keyboard opens the popup, moves among the choices and takes one", async () => {
  const onItemSelect = vi.fn();
  renderForTest(<GridPicker onItemSelect={onItemSelect} />);
  const focused = () => document.activeElement?.textContent;
  await userEvent.keyboard("{Tab}{Enter}");
  // The first choice gets the focus in a later task, after the popup has been drawn.
  await vi.waitFor(() => expect(focused()).toBe("0"));
  // From 0 to the right is 1, and down from there is 3.
  await userEvent.keyboard("{ArrowRight}{ArrowDown}");
  expect(focused()).toBe("3");
  await userEvent.keyboard("{Enter}");
  expect(onItemSelect.mock.calls[0]?.[0]).toBe(3);
  await expect.element(page.getByRole("combobox")).toHaveFocus();
});

test("a choice is reported and closes the popup", async () => {
  const { onItemSelect } = await openPicker();
  // A press inside moves the focus from the root into the popup, and neither may close it.
  // Otherwise the next click would find no choice.
  await popup.click();
  await page.getByText("Thick").click();
  // Only the first argument is compared, as the event follows the value.
  expect(onItemSelect.mock.calls[0]?.[0]).toBe("thick");
  await expect.element(popup).not.toBeInTheDocument();
});

// Pressing the trigger leaves the focus on the root. The popup holds an input and a button, so the
// third Tab is the one that gets out.
test.each([
  ["Escape", () => userEvent.keyboard("{Escape}")],
  ["a press elsewhere", () => page.getByText("elsewhere").click()],
  ["a second press on the trigger", () => page.getByText("trigger").click()],
  ["the focus leaving", () => userEvent.keyboard("{Tab}{Tab}{Tab}")],
])("%s closes the popup and leaves the dialog", async (_name, leave) => {
  const { onClose } = await openPicker();
  await leave();
  await expect.element(popup).not.toBeInTheDocument();
  expect(onClose).not.toHaveBeenCalled();
});
