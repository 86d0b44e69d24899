/*
 * Lets the user pick a line pattern from rows of drawn samples, or make one in a dialog. The
 * abstract picker does the drawing and the selecting, and its subclasses differ in their rows,
 * their title and whether a custom dash is offered. A named pattern goes through the base class,
 * while the custom row closes the list and opens the dialog, which reports its dash straight to
 * the onItemSelect prop.
 */
import { type CSSProperties, createRef, type ReactNode, type SyntheticEvent } from "react";
import { buildStraightArrowInfo } from "../diagram/arrows/arrowInfo.ts";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type { ShaftName, ShaftType } from "../diagram/types.ts";
import { ItemOptions } from "../ui/controls/ItemOptions.tsx";
import { ArrowPartPicker, type Picture } from "../ui/pickers/ArrowPartPicker.tsx";
import { CustomDashPatternDialog } from "./CustomDashPatternDialog.tsx";

/**
 * Serves both as the React key of the custom row's picture and as the value by which onItemSelect
 * recognises that row.
 */
const customKey = "Custom dash pattern";

/** The pattern of a line. A picker lists its patterns in rows, from the top. */
abstract class PatternPicker extends ArrowPartPicker<ShaftType> {
  override title = "Shaft Type";
  /**
   * The first name of a row is also its React key, so no two rows of a picker may begin with the
   * same pattern.
   */
  protected abstract readonly rows: readonly (readonly ShaftName[])[];
  protected readonly hasCustomDash: boolean = true;
  /**
   * Stays null in a picker without custom dashes, since renderMore then draws no dialog.
   */
  private readonly dialog = createRef<CustomDashPatternDialog>();

  override getCustomClass(): string {
    return "arrow-shaft";
  }

  override getItemStyle(): CSSProperties {
    return { width: 40 };
  }

  override getItemOptionStyle(): CSSProperties {
    return { width: 60, height: 22 };
  }

  override customRenderSelected(part: ShaftType): ReactNode {
    return drawSample(part, 40, { transform: "translateY(2px)" });
  }

  /**
   * The custom row is no pattern, so its value must not get to the base class, which would report
   * it as one.
   */
  override onItemSelect(value: unknown, event?: SyntheticEvent | Event): void {
    if (value !== customKey) {
      super.onItemSelect(value, event);
      return;
    }
    // The base handler is skipped on this path, so the list has to be closed here before the
    // dialog opens.
    this.closeExpand();
    this.dialog.current?.open();
  }

  override renderOptions(style?: CSSProperties): ReactNode {
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer} style={style}>
        {this.rows.map((row) => (
          <pair-option key={row[0]}>
            {row.map((shaft) => this.renderOne(drawSample(shaft, 60)))}
          </pair-option>
        ))}
        {this.hasCustomDash && this.renderOne(customPicture)}
      </ItemOptions>
    );
  }

  override renderMore(): ReactNode {
    return (
      this.hasCustomDash && (
        <CustomDashPatternDialog
          ref={this.dialog}
          current={this.props.part}
          onChosen={(dash) => this.props.onItemSelect?.(dash)}
        />
      )
    );
  }
}

/** Of arrows and connections. */
export class ShaftTypePicker extends PatternPicker {
  protected override readonly rows = [
    ["-", "2-"],
    [".", "2."],
    ["--", "2--"],
    ["~", "2~"],
    ["~.", "2~."],
    ["|"],
  ] as const;
}

/** Of outlines, which are single lines. */
export class SimpleShaftTypePicker extends PatternPicker {
  protected override readonly rows = [["-"], ["."], ["--"]] as const;
}

/** Of frames around labels. */
export class FrameStrokeTypePicker extends PatternPicker {
  override title = "Frame Stroke Type";
  protected override readonly hasCustomDash = false;
  protected override readonly rows = [["-"], ["."], ["--"], ["2-"], ["2."], ["2--"]] as const;
}

const customPicture: Picture = (
  <svg key={customKey} width="60" height="20" fill="currentColor" aria-hidden="true">
    <text x="30" y="14" textAnchor="middle" fontSize="12">
      Custom…
    </text>
  </svg>
);

/**
 * Draws the sample with the diagram's own arrow and dash code, so that it looks like the line it
 * stands for. A shaft that is not a string is a custom dash and takes customKey as its key.
 */
function drawSample(shaft: ShaftType, width: number, style?: CSSProperties): Picture {
  // The line runs at half the height of 20 and keeps 4 pixels free at both ends: a width of 40
  // gives x from 4 to 36, and 60 gives 4 to 56.
  const points = [
    { x: 4, y: 10 },
    { x: width - 4, y: 10 },
  ];
  return (
    <svg
      key={typeof shaft === "string" ? shaft : customKey}
      width={width}
      height="20"
      style={style}
      fill="none"
      stroke="currentColor"
      aria-hidden="true"
    >
      <path
        d={svgPathData.pathsInfoD(buildStraightArrowInfo(points, { shaft }).pathsInfo)}
        strokeDasharray={entityStyles.getStrokeDasharrayFromStrokeType(shaft, 1)}
      />
    </svg>
  );
}
