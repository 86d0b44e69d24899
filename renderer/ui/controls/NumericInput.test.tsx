/*
 * Drives the numeric field in a browser and compares what it reports with what it shows. Apart
 * from the test of a slow owner, the tests draw it through `Owner`, which writes each report down
 * and hands the value straight back as a prop, like a controlled parent. `show` returns that list
 * of reports together with a function that draws again with other props. Drags, keys and focus
 * changes then act on the one spin button of the page.
 */
import { Component } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { dragForTest } from "../dom/dragForTest.ts";
import { renderForTest } from "../dom/renderForTest.tsx";
import { NumericInput, type NumericInputProps } from "./NumericInput.tsx";

type Report = ["changing" | "changed" | "typed", number | undefined];

class Owner extends Component<
  { input: NumericInputProps; reports: Report[] },
  { value: number | undefined }
> {
  /**
   * Taken from the first input alone: a later `draw` can change the other props, but not the
   * value.
   */
  override state = { value: this.props.input.value };

  private take(kind: Report[0], value: number | undefined) {
    this.props.reports.push([kind, value]);
    this.setState({ value });
  }

  override render() {
    return (
      <>
        <NumericInput
          ariaLabel="Size"
          style={{ width: 100 }}
          {...this.props.input}
          value={this.state.value}
          onValueChanging={(value) => this.take("changing", value)}
          onValueChanged={(value, typed) => this.take(typed ? "typed" : "changed", value)}
        />
        <button type="button">elsewhere</button>
      </>
    );
  }
}

const field = page.getByRole("spinbutton");
const element = () => field.element() as HTMLInputElement;

function show(input: NumericInputProps) {
  const reports: Report[] = [];
  const draw = renderForTest(<Owner input={input} reports={reports} />);
  return {
    reports,
    draw: (next: NumericInputProps) => draw(<Owner input={next} reports={reports} />),
  };
}

/**
 * Keeps "changed" and "typed": both come through `onValueChanged`.
 */
const finals = (reports: readonly Report[]) => reports.filter(([kind]) => kind !== "changing");

test.each([
  ["by a step a pixel", {}, undefined, 47],
  ["with Shift, up to the bound", { max: 300 }, "shift", 300],
  ["with Ctrl", {}, "ctrl", 13.7],
  ["slowly", { velocity: 0.1 }, undefined, 13.7],
  ["between swapped bounds", { min: 20, max: 0 }, undefined, 20],
] as const)(
  "dragging changes the value %s and ends with one report",
  async (_n, input, modifier, end) => {
    // The last move is 37 pixels from the press: 10 + 37 = 47. Shift makes it 10 + 370, cut to
    // 300; Ctrl and the velocity of 0.1 both make it 10 + 3.7. Bounds of 20 and 0 are read as 0 to
    // 20.
    const { reports } = show({ value: 10, ...input });
    await dragForTest(
      element(),
      [
        [5, 0],
        [20, 3],
        [37, 9],
      ],
      { modifier },
    );
    expect(reports.at(-2)).toEqual(["changing", end]);
    expect(finals(reports)).toEqual([["changed", end]]);
    await userEvent.tab();
    expect(finals(reports)).toHaveLength(1);
    expect(element().value).toBe(String(end));
  },
);

test("a drag back to where it began still ends with a report, a click with none", async () => {
  const { reports } = show({ value: 10 });
  await dragForTest(element(), []);
  expect(reports).toEqual([]);
  await dragForTest(element(), [
    [4, 0],
    [0, 0],
  ]);
  // Though equal to the first value, 10 is still reported, because the moves left the field in its
  // changing state.
  expect(finals(reports)).toEqual([["changed", 10]]);
});

test("a field that is disabled during a drag lets go", async () => {
  const { reports, draw } = show({ value: 10 });
  await dragForTest(
    element(),
    [
      [5, 0],
      [8, 0],
    ],
    {
      onHold: () => draw({ value: 10, disabled: true }),
    },
  );
  // Disabling cancels the drag and clears the changing state, so the release has nothing to send.
  expect(finals(reports)).toEqual([]);
  await expect.element(field).toBeDisabled();
});

test("arrow keys step; leaving the field makes the value final", async () => {
  const { reports } = show({ value: 2.5 });
  await userEvent.tab();
  await userEvent.keyboard("{Shift>}{ArrowUp}{/Shift}{ArrowDown}");
  expect(reports).toEqual([
    ["changing", 12.5],
    ["changing", 11.5],
  ]);
  // A click is a press without a move, which leaves 11.5 waiting for the blur.
  await field.click();
  expect(finals(reports)).toEqual([]);
  await userEvent.tab();
  expect(finals(reports)).toEqual([["changed", 11.5]]);
});

test.each([
  ["too large", "5x00", [50, 100], 100],
  ["too small", "5", [10], 10],
  ["too small on its way", "50", [50], 50],
  ["removed again", "5{Backspace}", [20], 20],
] as const)("a typed number that is %s ends within the bounds", async (_, keys, values, end) => {
  const { reports } = show({ value: 20, min: 10, max: 100 });
  await field.dblClick();
  await expect.poll(() => getSelection()?.toString()).toBe("20");
  await userEvent.keyboard(keys);
  expect(element().value).toBe(keys.replace(/x|5{Backspace}/, ""));
  await userEvent.tab();
  // 5 is below the minimum and waits, as 50 may follow; 500 counts as 100 at once. A lone 5
  // becomes 10 only on leaving, and an emptied field goes back to its owner's 20.
  expect(reports.map(([, value]) => value)).toEqual(values);
  expect(element().value).toBe(String(end));
});

test("Enter ends typing", async () => {
  const { reports } = show({ value: 20, max: 100 });
  await field.dblClick();
  await userEvent.keyboard("{Control>}a{/Control}500{Enter}");
  expect(reports.at(-1)).toEqual(["typed", 100]);
  expect(element()).toMatchObject({ readOnly: true, value: "100" });
});

test("a drag across a number being typed selects it", async () => {
  const { reports } = show({ value: 1234 });
  await field.dblClick();
  await dragForTest(element(), [
    [-20, 0],
    [-45, 0],
  ]);
  expect(reports).toEqual([]);
});

test("what is typed stays as it is while the owner takes the rounded number", async () => {
  const { reports } = show({ value: 3 });
  await userEvent.tab();
  // Without a mouse, the first digit begins the typing and replaces the number.
  await userEvent.keyboard("1.");
  expect(reports).toEqual([["typed", 1]]);
  await userEvent.keyboard("256");
  expect(element().value).toBe("1.256");
  // 1.256 is rounded to two digits for the report. When 1.26 comes back as a prop, the field knows
  // it as its own report and leaves the text alone.
  expect(reports.at(-1)).toEqual(["typed", 1.26]);
  await userEvent.tab();
  expect(element().value).toBe("1.26");
});

test("an owner who is slower than the typing takes no digit away", async () => {
  const input = { ariaLabel: "Size", value: 5 };
  const draw = renderForTest(<NumericInput {...input} />);
  await userEvent.click(field);
  await userEvent.keyboard("35");
  // The answers come late: 3 arrives when 35 is already on show. Both are found among the reported
  // values, so the text stays. Taking 35 drops the 3 before it from that list, which is why the 3
  // drawn last is shown.
  for (const value of [3, 35]) {
    draw(<NumericInput {...input} value={value} />);
    expect(element().value).toBe("35");
  }
  // An undo is no answer to what was typed.
  draw(<NumericInput {...input} value={3} />);
  expect(element().value).toBe("3");
});

test("a field of several values is empty and may be left so", async () => {
  const { reports } = show({ value: 3, showEmpty: true });
  expect(element().value).toBe("");
  await field.dblClick();
  await userEvent.keyboard("4{Backspace}");
  expect(reports).toEqual([
    ["typed", 4],
    ["typed", undefined],
  ]);
});

test("pasted text without a number gives the fallback within the bounds", async () => {
  const { reports } = show({ value: 3, min: 1, max: 5, disableSlider: true });
  await field.fill("abc");
  await userEvent.keyboard("{Enter}");
  // Enter turns the text into the fallback 0, which the minimum lifts to 1; that differs from the
  // owner's 3 and is reported.
  expect(reports).toEqual([["changed", 1]]);
});
