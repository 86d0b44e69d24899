/*
 * Draws registered shape types, apart from a few, in three variants each on one svg, then compares
 * the box the browser measures for a drawing with the box its management reports. Registration has
 * to come first, as the list of types is read from the registry, and rendering has to precede
 * measuring. The shape's id ties the two halves together: it doubles as class name, by which the
 * drawn element is found again.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { at } from "../diagram/diagramFixture.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { entityStyleInfo } from "../diagram/entities/entityStyleInfo.ts";
import type { CompositeShapeEntity } from "../diagram/types.ts";
import type { ShapeRect } from "../model/records/types.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { registerShapeLibrary } from "./shapeLibrary.ts";

const [columns, width, height] = [4, 300, 120];

/** Of a cell of the sheet: small, wide and mirrored, turned and skewed. */
const boxes = (x: number, y: number): readonly ShapeRect[] => [
  { p1: at(x + 10, y + 30), p2: at(x + 70, y + 80) },
  { p1: at(x + 100, y + 30), p2: at(x + 190, y + 70), flipX: true },
  { p1: at(x + 215, y + 35), p2: at(x + 275, y + 85), rotation: 30, skewX: 20 },
];

// These hold what they draw, or have no box.
const without = ["path-data-shape", "free-drawing", "line-box", "image", "complex"];

/** All on one sheet, which a picture of the page shows. */
test("every type is drawn where it says it is", async () => {
  registerShapeLibrary();
  const types = compositeShapeRegistry
    .getCompositesMts()
    .filter((management) => !without.includes(management.getType()));
  // The last row may be partly empty: 9 types in 4 columns need 3 rows, so a sheet of 1200 by 360.
  const size = { width: columns * width, height: Math.ceil(types.length / columns) * height };
  await page.viewport(size.width, size.height);

  const shapes = types.flatMap((management, index) => {
    // Cells fill row by row: index 5 is column 1 of row 1, so x is 300 and y is 120.
    const [x, y] = [(index % columns) * width, Math.floor(index / columns) * height];
    const type = management.getType();
    // The variant is a single digit, which keeps the ids distinct: dp10 is type 1 and dp100 type
    // 10, both in variant 0.
    return boxes(x, y).map(
      (data, variant): CompositeShapeEntity => ({
        id: `dp${index}${variant}`,
        type,
        data,
        style: { fillColor: [220, 235, 255] },
      }),
    );
  });
  renderForTest(
    <svg {...size} style={{ position: "absolute", left: 0, top: 0 }} aria-hidden="true">
      {shapes.map((shape) => {
        const View = compositeShapeRegistry.getShapeManagement(shape).getComponent();
        return (
          <View
            key={shape.id}
            shape={shape}
            className={shape.id}
            styleInfo={entityStyleInfo.getEntityHtmlStyleInfo(shape, undefined, "normal")}
            onShapeChanged={() => {}}
            onMouseDown={() => {}}
            getBaseElement={() => null}
          />
        );
      })}
    </svg>,
  );

  const astray = shapes.filter((shape) => {
    const { p1, p2 } = compositeShapeRegistry.getShapeManagement(shape).getBoundingRect(shape);
    // getBBox leaves out the width of strokes and a transform on the element itself.
    const drawn = (document.querySelector(`.${shape.id}`) as SVGGElement).getBBox();
    // The arrow heads of axes have the same size in every box.
    const reach = 1;
    // Width and height are added up so that a flat line still passes, while an empty drawing, with
    // 0 for both, counts as astray.
    return (
      drawn.width + drawn.height < 20 ||
      drawn.x < p1.x - reach ||
      drawn.y < p1.y - reach ||
      drawn.x + drawn.width > p2.x + reach ||
      drawn.y + drawn.height > p2.y + reach
    );
  });
  // Comparing names instead of a count makes a failure tell the type and the variant, such as
  // "spring 30" for the turned one.
  expect(astray.map(({ data, type }) => `${type} ${data.rotation ?? 0}`)).toEqual([]);
});
