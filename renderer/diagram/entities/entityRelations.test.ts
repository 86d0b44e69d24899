/*
 * Checks how entities depend on one another: their order in the list, the connections between
 * labels, marks at crossings, hits by a selection rectangle, and labels that belong to groups.
 * Labels, lines and diagrams come from diagramFixture, and the later tests share the line, the
 * square and the group declared between them.
 */
import { expect, test } from "vitest";
import { at, connection, diagramOf, label, line } from "../diagramFixture.ts";
import { findSelectableId } from "../diagramSelection.ts";
import { intersectionGroups } from "../paths/intersectionGroups.ts";
import { shapeHitTests } from "../paths/shapeHitTests.ts";
import type { GroupEntity, PolygonEntity } from "../types.ts";
import { entityIdRegenerator } from "./entityIdRegenerator.ts";
import { zOrderArranger } from "./zOrderArranger.ts";

// The end of the list is the front. Moving a and b forward in abc puts c behind both, which gives
// cab. In each case the selected ones keep their order among themselves.
test.each([
  ["forward", ["a", "b"], "cab"],
  ["backward", ["b", "c"], "bca"],
  ["front", ["a", "c"], "bac"],
  ["back", ["a", "c"], "acb"],
])("arranging to the %s", (mode, selected, expected) => {
  const shapes = ["a", "b", "c"].map((id) => ({ id }));
  const arranged = zOrderArranger.arrange(mode, selected, shapes);
  expect(arranged.map(({ id }) => id).join("")).toBe(expected);
});

test("grouping takes everything that hangs together", () => {
  const labels = ["de1", "de2", "de3", "de4"].map((id) => label(id, at(0, 0)));
  // From de1 the search reaches dc1, then de2, then dc2 and through it de3. Nothing leads to de4,
  // so it must stay out.
  const connections = [connection("dc1", "de1", "de2"), connection("dc2", "de3", "de2")];
  const diagram = diagramOf({ connections }, ...labels);
  const { shapeIds, editorIds, connectionIds } =
    entityIdRegenerator.partitionConnectedEntityByConnections(["da1", "de1"], diagram);
  expect(shapeIds).toEqual(["da1"]);
  // Sorted because the order in which the search finds ids doesn't matter here.
  expect(editorIds.toSorted()).toEqual(["de1", "de2", "de3"]);
  expect(connectionIds.toSorted()).toEqual(["dc1", "dc2"]);

  const grouped = labels.filter(({ id }) => editorIds.includes(id));
  const [elements, newIds] = entityIdRegenerator.regenerateEditorIds(
    diagram.elements,
    grouped,
    true,
  );
  const renew = (ids: readonly string[]) =>
    entityIdRegenerator.regenerateConnectionIds(connections, ids, editorIds, newIds, true);
  const [renewed] = renew(connectionIds);
  // The elements are keyed by the new ids, so a connection that still pointed at an old id would
  // find no label and fail this check.
  expect(renewed?.every(({ fromEditorId }) => elements[fromEditorId]?.isInGroup)).toBe(true);
  // dc2 also ends at renewed labels but isn't listed this time, which is the mismatch that has to
  // throw.
  expect(() => renew(["dc1"])).toThrow(
    "there is some problem on grouping editors with connections",
  );
});

test("marks of crossings lose what is removed", () => {
  const item = (...entities: string[]) => ({ id: entities.join(), entities });
  const record = {
    id: "di1",
    items: [item("A", "B", "C"), item("A", "B"), item("B"), item("C", "D")],
  };
  const items = (changed: typeof record | ReturnType<typeof intersectionGroups.removeEntity>) =>
    changed.items.map(({ entities }) => entities.join(""));
  // Without B the items become AC, A, nothing and CD. A crossing needs two entities, so the middle
  // two disappear.
  expect(items(intersectionGroups.removeEntity(record, { id: "B" }))).toEqual(["AC", "CD"]);
  const twice = intersectionGroups.addEntity(record, { id: "D" });
  expect(items(intersectionGroups.addEntity(twice, { id: "D" })).at(-1)).toBe("D");
});

/**
 * Both ends lie outside the rectangle from 40 to 60 used below, although the line runs through it.
 * Testing the ends alone would therefore miss it.
 */
const long = line("da1", at(0, 0), at(100, 100));
const square: PolygonEntity = {
  id: "ds1",
  type: "polygon",
  data: [at(0, 0), at(100, 0), at(100, 100), at(0, 100)],
};
const group: GroupEntity = { id: "dg1", entities: [long, { id: "dl1", linkedId: "de1" }] };

// The rectangle from 40 to 60 lies wholly within the square and touches no edge, so it catches
// nothing. The one from -5 to 5 holds the corner at (0, 0), where the line in the group starts
// too.
test.each([
  ["a line that only crosses it", long, at(40, 60), at(60, 40), true],
  ["the same, drawn the other way", long, at(60, 40), at(40, 60), true],
  ["nothing around it", square, at(40, 60), at(60, 40), false],
  ["a corner inside", square, at(-5, -5), at(5, 5), true],
  ["a group by its member", group, at(-5, -5), at(5, 5), true],
])("a selection rectangle catches %s", (_, entity, p1, p2, isHit) => {
  const hits = shapeHitTests.getShapesIntersectOrInsideWithRect([entity], { p1, p2 });
  expect(hits).toEqual(isHit ? [entity] : []);
});

test("a label of a group stands for it, unless the group is lost", () => {
  const member = { ...label("de1", at(0, 0)), isInGroup: true };
  const lost = { ...label("de2", at(0, 0)), isInGroup: true };
  // dg1 links to de1, but no group links to de2 although it is marked as grouped, so de2 stands
  // for itself. da1 comes back as given even though it is a member of dg1.
  const diagram = diagramOf({ shapes: [group] }, member, lost);
  const ids = ["de1", "de2", "da1"].map((id) => findSelectableId(diagram, id));
  expect(ids).toEqual(["dg1", "de2", "da1"]);
});
