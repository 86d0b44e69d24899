/*
 * Drives the pickers in a browser page with real clicks, typing and dragging, then checks what
 * they report to their owner and what remains on the page. The helpers search the whole document
 * by element name or class and take the first match. Mock callbacks record the reports, and
 * redrawing with other props shows how a mounted picker follows its owner.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { dragForTest } from "../dom/dragForTest.ts";
import { renderForTest } from "../dom/renderForTest.tsx";
import { ArrowHeadPicker } from "./ArrowTipPickers.tsx";
import { ColorSelect } from "./ColorSelect.tsx";
import { StrokeThicknessPicker } from "./StrokeThicknessPicker.tsx";
import { TextColorSelect } from "./TextColorSelect.tsx";

const trigger = () => document.querySelector("item.setting") as HTMLElement;
/**
 * The cast hides that nothing may be found; several tests rely on the null to show that an element
 * is gone.
 */
const find = (selector: string) => document.querySelector(selector) as HTMLElement;
const open = () => userEvent.click(trigger());

test("colours are reported while the popup stays open", async () => {
  const onItemSelect = vi.fn();
  renderForTest(<ColorSelect value={[1, 2, 3, 0.5]} onItemSelect={onItemSelect} />);
  await open();
  await page.getByTitle("#D0021B").click();
  // The hex pairs D0, 02 and 1B are 208, 2 and 27. The preset is opaque, so the 0.5 of the
  // starting value is not carried over.
  expect(onItemSelect).toHaveBeenLastCalledWith([208, 2, 27], true);
  await page.getByLabelText("Color code").fill("ff000080");
  // The code is typed without "#". Its last pair, 80, is 128 of 255, about 0.502, and is reported
  // as 0.5.
  expect(onItemSelect).toHaveBeenLastCalledWith([255, 0, 0, 0.5], true);
  await page.getByText("No Color").click();
  // Here the value comes alone, without the `true` that goes with a picked colour.
  expect(onItemSelect).toHaveBeenLastCalledWith("none");
  await userEvent.keyboard("{Escape}");
  expect(find("color-select")).toBeNull();
});

test("the owner says what no colour is and which presets there are", async () => {
  const onItemSelect = vi.fn();
  const onChangePresetColor = vi.fn();
  // An empty list is not a missing one: the default presets must not take its place.
  const settings = { presetColors: [], allowChangePresetColor: () => true, onChangePresetColor };
  renderForTest(
    <ColorSelect
      noColorValue={null}
      onItemSelect={onItemSelect}
      requestPickerSettings={() => settings}
      showChangingPresetColorBtn
    />,
  );
  await open();
  await page.getByText("No Color").click();
  expect(onItemSelect).toHaveBeenLastCalledWith(null);
  expect(find(".preset-color")).toBeNull();
  await page.getByText("Change Preset Colors").click();
  expect(onChangePresetColor).toHaveBeenCalledOnce();
  // Unlike choosing a colour or "No Color", asking to change the presets closes the popup.
  expect(find("color-select")).toBeNull();

  renderForTest(<TextColorSelect value="#000" />);
  await open();
  expect(find("no-color-select")).toBeNull();
});

test("a moved colour popup opens again where it was left", async () => {
  renderForTest(<ColorSelect enableMoving />);
  const place = () => {
    const { left, top } = find("color-select").getBoundingClientRect();
    return [left, top];
  };
  await open();
  const [left = 0, top = 0] = place();
  // The points are offsets from the start, not steps to be added up: the popup ends 40 to the
  // right, not 50.
  await dragForTest(find("movable-bar"), [
    [10, 0],
    [40, 10],
  ]);
  expect(place()).toEqual([left + 40, top + 10]);
  await userEvent.keyboard("{Escape}");
  await open();
  expect(place()).toEqual([left + 40, top + 10]);
});

test("a thickness is chosen from the list, which marks the current one", async () => {
  const onItemSelect = vi.fn();
  const draw = renderForTest(
    <StrokeThicknessPicker value={3} supportHalfPixel onItemSelect={onItemSelect} />,
  );
  await open();
  const options = [...document.querySelectorAll("item-option")];
  expect(options.map((option) => option.ariaLabel).slice(0, 2)).toEqual(["0.5 px", "1 px"]);
  expect(find("item-option.selected").ariaLabel).toBe("3 px");
  // The value is still 3, and the list is already open, so the mark must vanish through a redraw
  // caused by the changed props.
  draw(<StrokeThicknessPicker value={3} showEmpty onItemSelect={onItemSelect} />);
  expect(find("item-option.selected")).toBeNull();
  await userEvent.click(page.getByLabelText("8 px"));
  // Looks at the first argument alone, as the picker may pass more.
  expect(onItemSelect.mock.calls[0]?.[0]).toBe(8);
});

test("an arrow picker shows the current tip before it was ever opened", async () => {
  const onItemSelect = vi.fn();
  const draw = renderForTest(<ArrowHeadPicker part="f>" onItemSelect={onItemSelect} />);
  // Taken before the first opening, to be compared with the picture of the matching option.
  const shown = trigger().querySelector("svg")?.innerHTML;
  await userEvent.keyboard("{Tab}{Enter}");
  // Waits for the focus to reach the current option; the arrow key below starts from there and
  // moves to "fh>".
  await vi.waitFor(() => expect(document.activeElement?.ariaLabel).toBe("f>"));
  expect(document.activeElement?.querySelector("svg")?.innerHTML).toBe(shown);
  await userEvent.keyboard("{ArrowRight}{Enter}");
  expect(onItemSelect.mock.calls[0]?.[0]).toBe("fh>");
  draw(<ArrowHeadPicker part="no" />);
  expect(trigger().querySelector("rect")).not.toBeNull();
});
