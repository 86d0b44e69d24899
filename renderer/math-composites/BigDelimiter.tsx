/*
 * Draws a delimiter at a size stored in its block, whatever its neighbours are, and offers size,
 * shape and side in a panel while it is selected and may be edited. The height in em comes from
 * the size and determines the vertical alignment, the box and, as a fallback, the width. The view
 * keeps no copy of these choices: the panel hands a changed block to onDataChanged, and the next
 * drawing reads it from the props.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { SettingsBulb } from "../editor-view/SettingsBulb.tsx";
import { getMathFontFamily } from "../model/fonts/mathFontFamilies.ts";
import { bracketSizes } from "../symbols/glyphs/bracketSizes.ts";
import { delimiterWidthEm } from "../symbols/glyphs/openTypeDelimiter.tsx";
import { StretchyDelimiter } from "../symbols/glyphs/StretchyDelimiter.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import {
  type BigDelimiterBlock,
  type BigDelimiterShape,
  bigDelimiterShapes,
  bigDelimiterSizes,
  getDelimiterName,
  getShape,
} from "./bigDelimiters.ts";
import "./elements.ts";
import "./grids/gridSettings.css";
import "./bigDelimiter.css";

/** Over the baseline, in em: where the middle of a delimiter stands. */
const axisEm = 0.25;

export class BigDelimiter extends CompositeBlockView {
  protected override readonly containerClassName = "big-delimiter-symbol";

  private getDelimiter = () => this.props.data as BigDelimiterBlock;
  /**
   * A size that the table doesn't have is drawn as "big" instead of failing.
   */
  private getHeightEm = (): number =>
    (bigDelimiterSizes[this.getDelimiter().size] ?? bigDelimiterSizes.big).heightEm;

  protected override getCompositeBlockStyle(): CSSProperties {
    // Lowers the box by half its height, less the axis. A height of 2em gives 0.25 - 1 = -0.75em,
    // which puts the middle at -0.75 + 1 = 0.25em over the baseline.
    const verticalAlign = `${axisEm - this.getHeightEm() / 2}em`;
    return { ...super.getCompositeBlockStyle(), verticalAlign };
  }

  protected override renderComponent(): ReactNode {
    const data = this.getDelimiter();
    const { baseMathModeFontFamily, fixedContextHandler } = this.context;
    const name = getDelimiterName(data);
    const fontSize = this.getMathFontSizePixel();
    const heightEm = this.getHeightEm();
    // The math font's own width is preferred and is already in em. The fallback works in pixels,
    // so its result is divided by the font size: at 20px and 1.5em it is asked about a height of
    // 30px, and an answer of 10px becomes 0.5em.
    const width =
      delimiterWidthEm(getMathFontFamily(baseMathModeFontFamily), name) ??
      bracketSizes.bracketWitdhFromHeight(fontSize * heightEm, fontSize, name) / fontSize;
    return (
      <>
        <big-delimiter
          className={data.isClose ? "big-close" : "big-open"}
          style={{ height: `${heightEm}em`, width: `${width}em` }}
        >
          <StretchyDelimiter
            fixedContextHandler={fixedContextHandler}
            baseMathModeFontFamily={baseMathModeFontFamily}
            delimiter={name}
            fontSize={fontSize}
            notifyData={data}
          />
        </big-delimiter>
        {this.isSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
      </>
    );
  }

  private renderSettings(): ReactNode {
    // The panel is scaled by the inverse of the zoom, so at a ratio of 2 it is drawn at 0.5 and
    // keeps its size on the screen.
    const { id, isClose, size } = this.getDelimiter();
    return (
      <SettingsBulb
        smaller
        closeOnClickOutside
        appliedDzContainer={this.getDzContainer()}
        reversedScaleDZOrigin="center bottom"
        keepOpenKey={id}
        keepOpenTimeDuration={300}
      >
        <setting
          className="grid-settings no-print"
          style={{ scale: 1 / this.getDzContainer().zoomRatio }}
          onMouseDown={pointerEvents.focusAndCursorSelectAcquired}
          onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
        >
          <main-setting>
            <SelectBox
              data={sizes}
              value={size}
              width={72}
              title="Size"
              onChange={(chosen) => this.change({ size: chosen })}
            />
            <SelectBox
              data={shapes}
              value={getShape(this.getDelimiter())}
              width={72}
              title="Shape"
              onChange={(chosen) => this.change({ bracketName: chosen })}
            />
            <SelectBox
              data={sides}
              value={isClose ? "right" : "left"}
              width={72}
              title="Side"
              onChange={(side) =>
                this.change({
                  isClose: side === "right",
                  text: side === "right" ? "\\bigr" : "\\bigl",
                })
              }
            />
          </main-setting>
        </setting>
      </SettingsBulb>
    );
  }

  /**
   * Merges into a copy, as the props belong to the caller. Side passes `isClose` and `text`
   * together, because both of them record the side and must agree.
   */
  private change(fields: Partial<BigDelimiterBlock>): void {
    const { data, onDataChanged } = this.props;
    onDataChanged({ ...data, ...fields });
  }
}

/**
 * These lists stand below the class but are read only while rendering, when the module has been
 * evaluated. The key of a size is also its label.
 */
const sizes = (Object.keys(bigDelimiterSizes) as BigDelimiterBlock["size"][]).map((key) => ({
  key,
  value: key,
}));
/**
 * The key goes into the block as `bracketName`; the value is only shown.
 */
const shapes = Object.entries(bigDelimiterShapes).map(([key, value]) => ({
  key: key as BigDelimiterShape,
  value,
}));
const sides = [
  { key: "left" as const, value: "Left" },
  { key: "right" as const, value: "Right" },
];
