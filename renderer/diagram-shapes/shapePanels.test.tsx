/*
 * Presses buttons in the settings panels of shapes and checks what the panels report. `press`
 * finds the panel through the registry, renders it with callbacks that collect their arguments,
 * and returns the single report.
 */
import { beforeAll, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { at } from "../diagram/diagramFixture.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import type { CompositeShapeEntity, ShapeSettingsProps } from "../diagram/types.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { registerShapeLibrary } from "./shapeLibrary.ts";

// No contents are passed, so plots, charts and figures are not available in these tests.
beforeAll(() => registerShapeLibrary());

const data = { p1: at(0, 0), p2: at(40, 40) };

/** What the panel reports when its button is pressed: a changed field or another shape. */
async function press(shape: CompositeShapeEntity, name: string): Promise<unknown> {
  const Panel = compositeShapeRegistry.getShapeManagement(shape).getSettingsComponent();
  const reports: unknown[] = [];
  const panel: ShapeSettingsProps = {
    entity: shape,
    onEntityPropertyChanging: () => {},
    onEntityPropertyChanged: (_, group, key, value) => reports.push([group, key, value]),
    // Applies the conversion to the shape at once, so the test sees the finished shape and not a
    // function.
    onNewTypeEntityChanged: (convert) => void reports.push(convert(shape)),
    onEntityChanged: (next) => reports.push(next),
  };
  renderForTest(<Panel {...panel} />);
  await userEvent.click(page.getByRole("button", { name, exact: true }));
  // A press must report exactly once; a second report would be a second change to the diagram.
  expect(reports).toHaveLength(1);
  return reports[0];
}

test("buttons change a shape or put another one in its place", async () => {
  const settings = { some: 1 };
  const circle = { id: "dp1", type: "circle", data: { ...data, rotation: 20 }, settings };
  const pie = (await press(circle, "To Pie")) as CompositeShapeEntity;
  // The settings stay behind, and the missing style becomes an empty one.
  expect(pie).toEqual({ id: pie.id, type: "doc-pie", data: circle.data, style: {} });
  expect(pie.id).not.toBe(circle.id);

  // Each of several shapes by itself.
  const corner = { id: "dp1", type: "doc-right-angle", data: { ...data, rotation: 300 } };
  // 300 + 90 = 390, which wraps round to 30.
  const turned = { ...corner, data: { ...data, rotation: 30 } };
  expect(await press(corner, "Rotate 90")).toEqual(turned);
  const arc = { id: "dp1", type: "arc", data };
  expect(await press(arc, "Center lines")).toEqual(["settings", "centerConnectLine", true]);
});

test("a turned stroke becomes a line where it was drawn", async () => {
  const paths = [{ p1: at(0, 0.5), p2: at(1, 0.5) }];
  // The path is given in fractions of the box, so it runs from (0, 20) to (40, 20). A quarter turn
  // about the centre (20, 20) brings its start to (20, 0), which is what the line must begin with.
  const stroke = { id: "dp1", type: "free-drawing", data: { ...data, rotation: 90, paths } };
  const line = await press(stroke, "To Curve");
  expect(line).toMatchObject({ type: "cubic", head: "no", data: [{ p1: at(20, 0) }] });
});
