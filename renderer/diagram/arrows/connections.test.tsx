/*
 * Tests where the paths between labels end and how dragging from a connection point adds a
 * connection. Each run builds its page with `mount`, which lays the labels out as boxes of 50 by
 * 24 pixels, renders the canvas over them and returns the map of rendered labels that path
 * calculation and finder both read. The expected numbers follow from the fixture coordinates and
 * the real layout. `root` is shared, so that the cleanup can unmount it and empty the page before
 * the next run.
 */
import { createRef, type RefObject } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { FixedDocZoomContainer } from "../../editor-view/editor/DocZoomContainer.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { at, box, connection, diagramOf, label, registerBoxShapes } from "../diagramFixture.ts";
import { editorFrameSnapShapes, getFrameBox } from "../snapping/editorFrameSnapShapes.ts";
import type { ConnectionEntity, LabelRefMap, RenderedLabel } from "../types.ts";
import { ConnectionFinder } from "./ConnectionFinder.tsx";
import { ConnectionPoints } from "./ConnectionPoints.tsx";
import { connectionPathService } from "./connectionPathService.ts";

/**
 * Drags start at the first label, since `Canvas` gives its connection points to `labels[0]`. The
 * third is in a group and must not be accepted as a target.
 */
const labels = [
  label("de1", at(60, 60), { frameType: "circle" }),
  label("de2", at(260, 60), { frameType: "rectangle" }),
  { ...label("de3", at(160, 160)), isInGroup: true },
];
const connections: readonly ConnectionEntity[] = [
  connection("dc1", "de1", "de2", { head: ">" }),
  connection("dc2", "de2", "de1", {
    type: "quadratic",
    head: "f>",
    data: { cp: { ratio: 0.5, dh: 60 } },
  }),
  connection("dc3", "de1", "de-lost"),
];
/**
 * The box reaches from 220 to 340 across and from 20 to 100 down, well beyond de2 at 235 to 285 by
 * 48 to 72. So (330, 90) hits the shape but misses its label.
 */
const shapes = [
  { id: "dg1", entities: [{ id: "dl1", linkedId: "de3" }] },
  box("dp1", at(220, 20), at(340, 100)),
];
const diagram = diagramOf({ connections, shapes }, ...labels);

beforeAll(registerBoxShapes);
let root: Root | undefined;
afterEach(() => {
  root?.unmount();
  document.body.replaceChildren();
});

/** Labels as the diagram view draws them, with a canvas over them. */
function mount() {
  // Without a margin the body starts at the window's corner, so mouse coordinates equal diagram
  // coordinates.
  document.body.style.margin = "0";
  const page = document.body.appendChild(document.createElement("div"));
  const refMap: Record<string, RenderedLabel> = {};
  for (const model of labels) {
    const { x, y } = model.shape.data.p;
    const box = page.appendChild(document.createElement("div"));
    box.style.cssText = `position:absolute;left:${x - 25}px;top:${y - 12}px;width:50px;height:24px`;
    // The span must sit directly in the box, because the label's rectangle is measured on the
    // editor's parent element.
    const editor = box.appendChild(document.createElement("span"));
    box.appendChild(document.createElement("coverlayer")).style.cssText =
      "position:absolute;inset:0";
    refMap[model.id] = { editor, getData: () => model };
  }
  const host = page.appendChild(document.createElement("div"));
  root = createRoot(host);
  const finder = createRef<ConnectionFinder>();
  const addConnection = vi.fn();
  // Rendering has to be finished here: the next lines need the svg in the host and the finder's
  // ref.
  flushSync(() => root?.render(<Canvas {...{ refMap, finder, addConnection }} />));
  const canvas = host.querySelector("svg") as SVGSVGElement;
  finder.current?.setInfo(page);
  return { canvas, refMap, addConnection };
}

function Canvas(props: {
  readonly refMap: LabelRefMap;
  readonly finder: RefObject<ConnectionFinder | null>;
  addConnection(connection: ConnectionEntity): void;
}) {
  const zoom = new FixedDocZoomContainer(document.body);
  const source = labels[0] as (typeof labels)[0];
  const element = props.refMap.de1?.editor?.parentElement as HTMLElement;
  const text = editorFrameSnapShapes.getTextRectInfo(element, source);
  return (
    <svg
      aria-hidden
      width={400}
      height={240}
      style={{ position: "absolute", inset: 0, pointerEvents: "none" }}
    >
      <ConnectionPoints
        model={source}
        frameBox={getFrameBox(editorFrameSnapShapes.getFrameShape(source, text))}
        getDZContainer={() => zoom}
        onConnectionPointMouseDown={(model, event) => props.finder.current?.startAt(model, event)}
      />
      <ConnectionFinder
        ref={props.finder}
        diagramModel={diagram}
        refMap={props.refMap}
        getDocZoomContainer={() => zoom}
        addConnection={props.addConnection}
      />
    </svg>
  );
}

const send = (type: string, x: number, y: number) =>
  (document.elementFromPoint(x, y) ?? document).dispatchEvent(
    new MouseEvent(type, { clientX: x, clientY: y, buttons: 1, bubbles: true }),
  );

test("connections run from frame to frame", () => {
  const { refMap } = mount();
  const context = { editorRef: refMap, editors: diagram.elements };
  const found = connectionPathService.getIdRectMap(connections, context);
  const [straight, curved, lost] = connections.map((line) =>
    connectionPathService.getCalculatedPosition(line, found),
  );
  // The label's box starts at 260 - 25 = 235, and the frame is met one pixel before it.
  expect(straight).toMatchObject({ p1: { y: 60 }, p2: { x: 234, y: 60 } });
  expect(curved?.cp).toBeDefined();
  expect(lost).toBeUndefined();

  // Of a shape with lines inside the outer one counts.
  const sides = geometry.pointsToLines([at(220, 0), at(220, 99), at(230, 99), at(230, 0)]);
  // The path from x 60 to 260 crosses these sides at 220 and 230, so at 0.8 and 0.85 of its
  // length; the smaller ratio wins and the line stops at 220.
  const outlined = connectionPathService.getIdRectMap(connections, {
    ...context,
    outlines: new Map([["de2", sides]]),
  });
  const [first] = connections;
  expect(first && connectionPathService.getCalculatedPosition(first, outlined)).toMatchObject({
    p2: { x: 220, y: 60 },
  });
});

// The last value is both the number of preview rectangles and the number of connections added.
test.each([
  ["on another label", [260, 60], 1],
  ["in the shape around it", [330, 90], 1],
  ["on empty canvas", [160, 100], 0],
  ["on a label of a group", [160, 160], 0],
  ["without a move", undefined, 0],
])("a connection let go %s", (_, end, count) => {
  const { canvas, addConnection } = mount();
  const point = canvas.querySelector(".connection-point .frame-rect");
  point?.dispatchEvent(new MouseEvent("mousedown", { clientX: 20, clientY: 60, bubbles: true }));
  if (end) {
    const [x, y] = end as [number, number];
    send("mousemove", x, y);
    expect(canvas.querySelectorAll(".connection-preview rect")).toHaveLength(count);
  }
  // This event has no position of its own, so the target has to be the one found by the last move.
  document.dispatchEvent(new MouseEvent("mouseup"));
  expect(addConnection).toHaveBeenCalledTimes(count);
  if (count) {
    expect(addConnection.mock.calls[0]?.[0]).toMatchObject({
      fromEditorId: "de1",
      toEditorId: "de2",
    });
  }
  expect(canvas.querySelector(".connection-preview")).toBeNull();
});
