import type { ReactNode } from "react";
import { rounding } from "../../model/geometry/rounding.ts";
import type { LayoutName } from "./longDivisionNames.ts";

type PartName = "quotient" | "divisor" | "divident";

/** Draws the edit areas of the block. */
export interface DivisionParts {
  renderPart(name: PartName): ReactNode;
  /** All working lines, or those that stand apart from the first one. */
  renderWorkingLines(which?: "first" | "others"): ReactNode;
}

interface Box {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** Where the parts stand in the block, in pixels at zoom 1. */
export interface DivisionBoxes extends Record<PartName, Box> {
  /** The element that the layout gives the class "division-side". */
  readonly side: Box;
  readonly height: number;
}

/** One of the ways to write a division. */
export interface LongDivisionLayout {
  /** Its first line of text stands on the baseline of the line around the block. */
  getRendering(parts: DivisionParts): ReactNode;
  /** The path of its rules. */
  getRules?(boxes: DivisionBoxes): string;
  /** Has a round bracket between the divisor and the dividend. */
  readonly hasBracket?: boolean;
}

export const getLongDivisionLayout = (name: LayoutName): LongDivisionLayout => layouts[name];

const sign = (text: string): ReactNode => <div className="role-division-svg-text">{text}</div>;

const layouts: Readonly<Record<LayoutName, LongDivisionLayout>> = {
  "left-top": {
    hasBracket: true,
    getRendering: (parts) => (
      <div className="division-row">
        {parts.renderPart("divisor")}
        {/* A float has no baseline: the divisor stands on that of the dividend. */}
        <div className="division-under-quotient">
          {parts.renderPart("quotient")}
          {parts.renderPart("divident")}
          {parts.renderWorkingLines()}
        </div>
      </div>
    ),
    getRules: ({ divident, divisor, quotient }) => {
      const right = Math.max(quotient.right, divident.right);
      return rule(divisor.right - 4, quotient.bottom, right, quotient.bottom);
    },
  },
  "stacked-right-right": {
    getRendering: (parts) => (
      <div className="division-row">
        <div className="division-column">
          {parts.renderPart("divident")}
          {parts.renderWorkingLines()}
        </div>
        {renderDivisorSide(parts)}
      </div>
    ),
    getRules: (boxes) => divisorRules(boxes, boxes.height),
  },
  "medium-stacked-right-right": {
    getRendering: renderFirstLineApart,
    getRules: (boxes) => divisorRules(boxes, boxes.side.bottom),
  },
  "short-stacked-right-right": {
    getRendering: renderFirstLineApart,
    getRules: (boxes) => divisorRules(boxes, boxes.divisor.bottom),
  },
  "right-top": {
    getRendering: (parts) => (
      <div className="division-column">
        {parts.renderPart("quotient")}
        <div className="division-row division-side">
          <div className="division-column">
            {parts.renderPart("divident")}
            {parts.renderWorkingLines()}
          </div>
          {parts.renderPart("divisor")}
        </div>
      </div>
    ),
    getRules: ({ divisor, side }) =>
      rule(side.left, side.top, side.right, side.top) +
      rule(divisor.left, divisor.top, divisor.left, divisor.bottom, divisor.right, divisor.bottom),
  },
  "left-slash-right": sideLayout("/", "\\"),
  "left-bracket-right": sideLayout(")", "("),
  "right-right": {
    getRendering: (parts) => (
      <div className="division-column">
        <div className="division-row">
          {parts.renderPart("divident")}
          {sign(":")}
          {parts.renderPart("divisor")}
          {sign("=")}
          {parts.renderPart("quotient")}
        </div>
        {parts.renderWorkingLines()}
      </div>
    ),
  },
  "stacked-left-left": {
    getRendering: (parts) => (
      <div className="division-row">
        <div className="division-column division-side align-end">
          {parts.renderPart("divisor")}
          {parts.renderPart("quotient")}
        </div>
        <div className="division-column">
          {parts.renderPart("divident")}
          {parts.renderWorkingLines()}
        </div>
      </div>
    ),
    getRules: ({ divisor, height, side }) =>
      rule(side.right, 0, side.right, height) +
      rule(side.left, divisor.bottom, side.right, divisor.bottom),
  },
};

function renderDivisorSide(parts: DivisionParts): ReactNode {
  return (
    <div className="division-column division-side">
      {parts.renderPart("divisor")}
      {parts.renderPart("quotient")}
    </div>
  );
}

function renderFirstLineApart(parts: DivisionParts): ReactNode {
  return (
    <div className="division-column">
      <div className="division-row">
        <div className="division-column">
          {parts.renderPart("divident")}
          {parts.renderWorkingLines("first")}
        </div>
        {renderDivisorSide(parts)}
      </div>
      {parts.renderWorkingLines("others")}
    </div>
  );
}

function sideLayout(left: string, right: string): LongDivisionLayout {
  return {
    getRendering: (parts) => (
      <div className="division-row">
        {parts.renderPart("divisor")}
        {sign(left)}
        <div className="division-column">
          <div className="division-row">
            {parts.renderPart("divident")}
            {sign(right)}
            {parts.renderPart("quotient")}
          </div>
          {parts.renderWorkingLines()}
        </div>
      </div>
    ),
  };
}

/** A bar left of the divisor, and a rule under it as wide as the column. */
function divisorRules({ divisor, side }: DivisionBoxes, barEnd: number): string {
  return (
    rule(side.left, 0, side.left, barEnd) +
    rule(side.left, divisor.bottom, side.right, divisor.bottom)
  );
}

/** A stroke through points, given as x and y in turn. */
function rule(...coordinates: readonly number[]): string {
  const points: string[] = [];
  for (let index = 0; index < coordinates.length; index += 2) {
    points.push(
      coordinates
        .slice(index, index + 2)
        .map(rounding.round2)
        .join(),
    );
  }
  return `M${points.join(" L")} `;
}
