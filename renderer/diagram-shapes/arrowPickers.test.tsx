/*
 * Renders both number pickers in a browser, picks an entry in each and checks the numbers that
 * come back.
 */
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { ArrowScalePicker, HeadAngleDistancePicker } from "./arrowPickers.tsx";

test("the pickers of arrow tips show and report numbers", async () => {
  const chosen: number[] = [];
  const report = (value: number) => chosen.push(value);
  renderForTest(
    <div style={{ display: "flex", gap: 150 }}>
      <ArrowScalePicker headScale={undefined} onHeadScaleChange={report} />
      <HeadAngleDistancePicker
        headerName="Head Angle from Start:"
        angleByDistance={12}
        onHAngleAtDistanceChange={report}
      />
    </div>,
  );
  const scale = page.getByRole("combobox", { name: "Arrow Scale" });
  // The accessible name has lost the colon that ends `headerName`.
  const distance = page.getByRole("combobox", { name: "Head Angle from Start" });
  // An undefined scale shows as 1, and the closed box shows the bare number where the list says
  // "1.0".
  await expect.element(scale).toHaveTextContent("1");
  await expect.element(distance).toHaveTextContent("12");
  await userEvent.click(scale);
  await userEvent.click(page.getByRole("option", { name: "2.0" }));
  await userEvent.click(distance);
  // Without `exact`, "17px" would match as well.
  await userEvent.click(page.getByRole("option", { name: "7px", exact: true }));
  // Numbers are reported, not labels, in the order of the clicks.
  expect(chosen).toEqual([2, 7]);
});
