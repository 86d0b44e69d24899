/*
 * Derives the CSS of a plot expression for lines and for filled shapes, and defines the props that
 * the region renderers share. Both style getters differ only in the keys they ask for.
 */
import type { CSSProperties } from "react";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import type { PlotExpression } from "./types.ts";
import type { MathPlotSettings, PlotResult } from "./worker/types.ts";

/**
 * Narrowed to successful results, so a renderer can read regions without checking for an error.
 */
type SampledExpression = Extract<PlotResult, { type: "ok" }>;

export interface RegionRendererProps {
  readonly plotExpressionResponse: SampledExpression;
  readonly containerSettings: MathPlotSettings;
  readonly styleId: string;
  readonly inSettingArea?: boolean | undefined;
}

const strokeKeys = ["thickness", "strokeColor", "strokeType"];
const fillKeys = [...strokeKeys, "fillColor"];

export const getStrokeStyle = ({ style }: PlotExpression): CSSProperties =>
  entityStyles.getReactStyleInfo(style, strokeKeys, undefined, "").style;

export const getFillStyle = ({ style }: PlotExpression): CSSProperties =>
  entityStyles.getReactStyleInfo(style, fillKeys, undefined, "").style;
