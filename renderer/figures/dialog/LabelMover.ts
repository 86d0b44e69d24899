import type { MouseEvent } from "react";
import { geometry } from "../../model/geometry/geometry.ts";
import type { PageSettings, Point } from "../../model/records/types.ts";
import { ElementMovingHandler } from "../../ui/dom/ElementMovingHandler.ts";
import { type KeyInfo, keydownStack } from "../../ui/dom/keydownStack.ts";
import {
  clampLabelShift,
  figureLabelIdentity,
  normalizeLabelPlacement,
} from "../labels/labelPlacement.ts";
import { showFigureGeometry } from "../showFigureGeometry.ts";
import type { FigureShape, LabelPlacement, LabelPlacements } from "../types.ts";
import { toShapeAxes } from "./previewLayout.ts";

interface LabelMoverHost {
  getFigure(): { readonly shape: FigureShape; readonly pageSettings: PageSettings | undefined };
  /** Pixels of the screen for each of the preview. */
  getScale(): number;
  onPlacementChange(identity: string, placement: LabelPlacement): void;
  /** A label is taken hold of: what is shown stays in its place until it is let go. */
  onStart(): void;
  onEnd(): void;
  /** In place of `onEnd`, with the placements from before when the label had moved. */
  onCancel(before?: { readonly placements: LabelPlacements | undefined }): void;
}

interface Movement {
  readonly identity: string;
  readonly kind: "mouse" | "keyboard";
  readonly placements: LabelPlacements | undefined;
  /** The label's whole shift when it was taken, and how its leader is drawn. */
  readonly start: LabelPlacement;
  /** On the screen, in the preview's pixels. */
  delta: Point;
  frame?: number | undefined;
}

/** A press that moves less is none. */
const dragThreshold = 2;

const directions: { readonly [key: string]: Point } = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** Takes a label along with the mouse or the arrow keys, one at a time. Escape puts it back. */
export class LabelMover {
  private readonly host: LabelMoverHost;
  private readonly drag = new ElementMovingHandler({ stopPropagation: true });
  private movement: Movement | undefined;

  constructor(host: LabelMoverHost) {
    this.host = host;
    this.drag.onMoving = (way) => this.follow(way);
    this.drag.onMoved = () => this.finish();
  }

  press(event: MouseEvent, identity: string): void {
    this.start(identity, "mouse");
    this.drag.mouseDown(event, undefined);
  }

  /** False for a key that moves nothing. */
  pressKey({ key, shiftKey }: Pick<KeyboardEvent, "key" | "shiftKey">, identity: string): boolean {
    const direction = directions[key];
    if (!direction) return false;
    const { movement: running } = this;
    const goesOn = running?.kind === "keyboard" && running.identity === identity;
    const movement = goesOn ? running : this.start(identity, "keyboard");
    const pixels = shiftKey ? 10 : 1;
    const step = { x: direction.x * pixels, y: direction.y * pixels };
    movement.delta = geometry.addPoint(movement.delta, step);
    this.apply();
    return true;
  }

  /** With a kind, only a movement of that kind. */
  finish(kind = this.movement?.kind): void {
    if (!this.movement || this.movement.kind !== kind) return;
    this.apply();
    this.drop();
    this.host.onEnd();
  }

  readonly cancel = (): void => {
    const { movement } = this;
    if (!movement) return;
    this.drop();
    this.host.onCancel(hasMoved(movement) ? { placements: movement.placements } : undefined);
  };

  /** Without a word to anybody. */
  drop(): void {
    if (this.movement?.frame !== undefined) cancelAnimationFrame(this.movement.frame);
    this.movement = undefined;
    this.drag.cancel();
    keydownStack.remove(this.cancelByKey);
  }

  private start(identity: string, kind: Movement["kind"]): Movement {
    this.finish();
    const { pageSettings, shape } = this.host.getFigure();
    const { labelPlacements: placements } = shape.data;
    const label = showFigureGeometry(shape, pageSettings).labels.find(
      (one) => figureLabelIdentity(one) === identity,
    );
    const shift = toShapeAxes(shape.data, label?.layoutShift ?? { x: 0, y: 0 });
    const leader = normalizeLabelPlacement(placements?.[identity])?.leader ?? "auto";
    const movement = {
      identity,
      kind,
      placements,
      start: { ...shift, leader },
      delta: { x: 0, y: 0 },
    };
    this.host.onStart();
    this.movement = movement;
    keydownStack.stack(this.cancelByKey);
    return movement;
  }

  /** The figure is drawn once for each picture that the screen shows. */
  private follow(way: Point): void {
    const { movement } = this;
    if (!movement) return;
    const scale = this.host.getScale();
    const delta = { x: way.x / scale, y: way.y / scale };
    if (!hasMoved(movement) && Math.hypot(delta.x, delta.y) < dragThreshold) return;
    movement.delta = delta;
    movement.frame ??= requestAnimationFrame(() => {
      movement.frame = undefined;
      this.apply();
    });
  }

  private apply(): void {
    const { movement } = this;
    if (!movement || !hasMoved(movement)) return;
    const { delta, identity, start } = movement;
    const way = toShapeAxes(this.host.getFigure().shape.data, delta);
    this.host.onPlacementChange(identity, {
      x: toStoredShift(start.x + way.x),
      y: toStoredShift(start.y + way.y),
      leader: start.leader,
    });
  }

  private readonly cancelByKey = (info: KeyInfo): void => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.cancel();
  };
}

const hasMoved = ({ delta }: Movement): boolean => delta.x !== 0 || delta.y !== 0;

const toStoredShift = (pixels: number): number => Math.round(clampLabelShift(pixels) * 1000) / 1000;
