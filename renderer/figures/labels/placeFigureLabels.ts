import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, Point } from "../../model/records/types.ts";
import type { FigureGeometry, FigureSegment, LeaderMode } from "../types.ts";
import {
  getExitPoint,
  getOverlap,
  getSegmentCrossing,
  growBox,
  type LabelBox,
  moveBox,
  segmentMeetsBox,
} from "./labelBoxes.ts";
import { SegmentSpatialHash } from "./SegmentSpatialHash.ts";

/** A label as it was measured, in the diagram's pixels. */
export interface LabelLayoutInput {
  /** The label's identity. */
  readonly id: string;
  /** Where it stands without any automatic shift. */
  readonly bounds: LabelBox;
  /** Where it belongs on the drawing. */
  readonly attachment: Point;
  /** How far the user moved it. */
  readonly manualShift: Point;
  readonly fontSize: number;
  /** Neither fixed labels nor those that the user placed are moved. */
  readonly fixed: boolean;
  readonly manual: boolean;
  readonly leader?: LeaderMode | undefined;
}

export interface PlacedLabels {
  /** Of the labels that were moved, by identity. */
  readonly shifts: ReadonlyMap<string, Point>;
  readonly leaders: readonly Leader[];
}

/** A line from the drawing to a label that stands apart, as its corners. */
export type Leader = readonly Point[];

interface PlacedLabel {
  readonly input: LabelLayoutInput;
  box: LabelBox;
}

/** Moves labels off lines and off one another, and joins those far away to the drawing. */
export function placeFigureLabels(
  inputs: readonly LabelLayoutInput[],
  { paths }: Pick<FigureGeometry, "paths">,
  isAutomatic: boolean,
): PlacedLabels {
  const segments = paths.flatMap(({ lines }) => lines.flatMap(toChords));
  const labels = inputs.map((input): PlacedLabel => ({ input, box: input.bounds }));
  const shifts = isAutomatic ? moveLabels(labels, segments) : new Map<string, Point>();
  return { shifts, leaders: drawLeaders(labels, shifts, segments) };
}

const chordsOfCurve = 12;

function toChords(segment: FigureSegment): readonly Box[] {
  if (!geometry.isCubicBezierData(segment)) return [segment];
  const points = Array.from({ length: chordsOfCurve + 1 }, (_, index) =>
    geometry.pointAtRatioCubic(segment, index / chordsOfCurve),
  );
  return geometry.pointsToLines(points);
}

// Moving

const distances = [8, 16, 24, 40, 64, 96];
const diagonal = Math.SQRT1_2;
const directions: readonly Point[] = [
  { x: 0, y: -1 },
  { x: 0, y: 1 },
  { x: -1, y: 0 },
  { x: 1, y: 0 },
  { x: -diagonal, y: -diagonal },
  { x: diagonal, y: -diagonal },
  { x: -diagonal, y: diagonal },
  { x: diagonal, y: diagonal },
];
const candidates = distances.flatMap((distance) =>
  directions.map(({ x, y }) => ({ x: x * distance, y: y * distance })),
);

/** Small labels first: they find room more easily, and the larger ones see where they went. */
function moveLabels(
  labels: readonly PlacedLabel[],
  segments: readonly Box[],
): ReadonlyMap<string, Point> {
  const lines = new SegmentSpatialHash(segments);
  const shifts = new Map<string, Point>();
  const area = ({ input: { bounds } }: PlacedLabel) => bounds.width * bounds.height;
  const movable = labels.filter(({ input }) => !input.fixed && !input.manual);
  for (const label of movable.sort((a, b) => area(a) - area(b))) {
    const shift = findShift(label, labels, lines);
    if (!shift) continue;
    shifts.set(label.input.id, shift);
    label.box = moveBox(label.box, shift);
  }
  return shifts;
}

function findShift(
  label: PlacedLabel,
  labels: readonly PlacedLabel[],
  lines: SegmentSpatialHash,
): Point | undefined {
  const others = labels.filter((other) => other !== label);
  const inset = Math.min(2, label.box.height / 8);
  const getCost = (shift: Point): number => {
    const box = moveBox(label.box, shift);
    const room = growBox(box, 3);
    const crowding = others.reduce((cost, other) => {
      const overlap = getOverlap(room, other.box);
      return overlap > 1 ? cost + 1200 + 8 * overlap : cost;
    }, 0);
    const way = 0.025 * (shift.x ** 2 + shift.y ** 2);
    return way + 180 * lines.countMeeting(growBox(box, -inset)) + crowding;
  };
  let least = getCost({ x: 0, y: 0 });
  let best: Point | undefined;
  if (least === 0) return undefined;
  for (const candidate of candidates) {
    const cost = getCost(candidate);
    if (cost < least - 0.01) [least, best] = [cost, candidate];
  }
  return best;
}

// Leaders

/** Between a leader and the text it leads to. */
const leaderGap = 5;
const shortestLeader = 8;

function drawLeaders(
  labels: readonly PlacedLabel[],
  shifts: ReadonlyMap<string, Point>,
  segments: readonly Box[],
): readonly Leader[] {
  const leaders: Leader[] = [];
  const lines = [...segments];
  for (const label of labels) {
    const { attachment, id, leader: mode = "auto" } = label.input;
    const exit = getExitPoint(growBox(label.box, leaderGap), attachment);
    if (mode === "none" || !exit) continue;
    if (geometry.distance2Points(exit, attachment) < shortestLeader) continue;
    if (mode === "auto" && !needsLeader(label, exit, shifts.get(id))) continue;
    const others = labels.filter((other) => other !== label);
    const leader = chooseRoute(mode, attachment, exit, others, lines);
    leaders.push(leader);
    lines.push(...geometry.pointsToLines(leader));
  }
  return leaders;
}

/** Only when it was moved far, and that took it away from where it belongs. */
function needsLeader({ box, input }: PlacedLabel, exit: Point, shift?: Point): boolean {
  const { attachment, bounds, manualShift } = input;
  const size = input.fontSize || box.height;
  const way = Math.hypot(manualShift.x + (shift?.x ?? 0), manualShift.y + (shift?.y ?? 0));
  const distance = geometry.distance2Points(exit, attachment);
  const home = moveBox(bounds, { x: -manualShift.x, y: -manualShift.y });
  const homeExit = getExitPoint(growBox(home, leaderGap), attachment);
  const homeDistance = homeExit ? geometry.distance2Points(homeExit, attachment) : 0;
  return (
    way >= Math.max(40, 3 * size) &&
    distance >= Math.max(32, 2 * size) &&
    distance - homeDistance >= Math.max(24, 2 * size)
  );
}

function chooseRoute(
  mode: Exclude<LeaderMode, "none">,
  from: Point,
  to: Point,
  others: readonly PlacedLabel[],
  lines: readonly Box[],
): Leader {
  const straight = [from, to];
  const bent = [
    [from, { x: to.x, y: from.y }, to],
    [from, { x: from.x, y: to.y }, to],
  ];
  const routes = mode === "straight" ? [straight] : mode === "elbow" ? bent : [straight, ...bent];
  const costs = routes.map((route) => getRouteCost(route, others, lines));
  return routes[costs.indexOf(Math.min(...costs))] as Leader;
}

function getRouteCost(
  route: Leader,
  others: readonly PlacedLabel[],
  lines: readonly Box[],
): number {
  const start = route[0] as Point;
  return geometry.pointsToLines(route).reduce((cost, part) => {
    const crossings = lines.filter((line) => {
      const crossing = getSegmentCrossing(part, line);
      // Where it begins it meets the line that it belongs to.
      return crossing && geometry.distance2Points(crossing, start) > shortestLeader;
    });
    const hits = others.filter(({ box }) => segmentMeetsBox(part, growBox(box, 3)));
    const length = geometry.distance2Points(part.p1, part.p2);
    return cost + length + 300 * crossings.length + 10000 * hits.length;
  }, 0);
}
