import type { ComponentType } from "react";
import type {
  BreakdownInfo,
  CompositeShapeEntity,
  ControlPointMoveInfo,
  ShapeControlPoint,
  ShapeIcon,
  ShapeSettingsProps,
  ShapeViewProps,
  SubSelection,
  ZoomInfo,
} from "../diagram/types.ts";
import type { Point } from "../model/records/types.ts";
import { drawIcon } from "./shapeIcon.tsx";

/** What every type of shape answers unless it knows better. */
export abstract class ShapeManagementBase<Shape extends CompositeShapeEntity<object>> {
  abstract getType(): string;
  abstract getComponent(): ComponentType<ShapeViewProps<Shape>>;
  abstract getBreakdownInfoWhenInvalidCache(shape: Shape): BreakdownInfo;

  getSettingsComponent(): ComponentType<ShapeSettingsProps<Shape>> {
    return NoSettings;
  }

  getIcon(_variant?: string): ShapeIcon {
    return drawIcon(this.getType(), <path d="M5,5.6 L17.1,5.6 L17.1,15.2 L5,15.2 Z" />);
  }

  getInfo() {
    return { entityType: "shape-composite", type: this.getType() } as const;
  }

  getSettingDefaultValue(_key: string): unknown {
    return undefined;
  }

  /**
   * Crossings and snapping ask for outlines at every move of the pointer, so a record carries its
   * own. Every change makes new `data` or `settings`, which tell that it no longer holds.
   */
  getBreakdownInfo(shape: Shape): BreakdownInfo {
    const cache = shape.___breakdownInfoCache;
    if (cache && cache.data === shape.data && cache.settings === shape.settings) return cache.info;
    const info = this.getBreakdownInfoWhenInvalidCache(shape);
    shape.___breakdownInfoCache = { data: shape.data, settings: shape.settings, info };
    return info;
  }

  getSnapablePoints(_shape: Shape): readonly Point[] {
    return [];
  }

  getControlPoints(
    _shape: Shape,
    _subSelection: SubSelection | undefined,
    _zoom: ZoomInfo,
  ): readonly ShapeControlPoint[] {
    return [];
  }

  moveControlPoint(info: ControlPointMoveInfo<Shape>): Shape {
    return info.shape;
  }

  styleSupports(_shape: Shape): readonly string[] {
    return ["thickness", "strokeColor", "fillColor", "intersection", "strokeType"];
  }

  isSupportStyle(key: string, shape: Shape): boolean {
    return this.styleSupports(shape).includes(key);
  }
}

const NoSettings = () => null;
