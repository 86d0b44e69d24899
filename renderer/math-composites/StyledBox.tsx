/*
 * Draws an editable text box with a border and background taken from the block's settings, plus a
 * settings panel while the box is selected. One class serves both commands: the block's text
 * decides between inline and full-line form, and with it the class name, baseline and default
 * padding. A change in the panel goes out through onDataChanged as new block data.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import { SettingsBulb } from "../editor-view/SettingsBulb.tsx";
import type { CompositeBlock } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { BoxSettings, type BoxStyle } from "./BoxSettings.tsx";
import "./boxes.css";

/**
 * Settings may be missing altogether, and so may single fields in them; rendering then falls back
 * to defaults.
 */
interface StyledBoxBlock extends CompositeBlock {
  readonly settings?: BoxStyle | undefined;
}

/** A box of text that the user styles: one that fills its line, or one inside a line. */
export class StyledBox extends CompositeBlockView<StyledBoxBlock> {
  private isInline = (): boolean => this.props.data.text === "\\inline-boxed";

  protected override getClassName(): string {
    return this.isInline() ? "inline-boxed" : "boxed-container";
  }

  /** The middle of an inline box stands on the line of text. */
  getDefaultBaseLine(): { top: number; positionType: string } | undefined {
    // An inline box from 100 to 120 reports 110 as its middle. A full-line box, or one not yet
    // mounted, gives undefined and so claims no baseline of its own.
    if (!this.isInline() || !this.compositeBlock) return undefined;
    const { bottom, top } = this.getElementRect(this.compositeBlock);
    return { top: (top + bottom) / 2, positionType: "middle" };
  }

  protected override renderComponent(): ReactNode {
    const { data, textDirection } = this.props;
    const { fixedContextHandler } = this.context;
    // An inline box without settings gets a 1px solid border in the default colour and 0.1em of
    // padding. The fallbacks use ??, so a padding or thickness of 0 is kept. The line colour
    // "none" becomes transparent, which leaves the border's width in the layout.
    const { bgColor, corner, lineColor, lineType, padding, thickness } = data.settings ?? {};
    const defaultPadding = this.isInline() ? 0.1 : 0.5;
    const defaultColor = fixedContextHandler.getDefaultBorderColor();
    return (
      <>
        <div
          className="box"
          style={{
            border: `${thickness ?? 1}px ${lineType ?? "solid"}`,
            borderColor:
              lineColor === "none"
                ? "transparent"
                : colorUtils.getHtmlColor(lineColor ?? defaultColor),
            borderRadius: corner,
            padding: `${padding ?? defaultPadding}em`,
            ...(bgColor && colorUtils.getGroundStyle(bgColor)),
          }}
        >
          <EditArea
            {...this.buildMetaDataFromName("value")}
            isTextMode
            textDirection={textDirection}
            showBorderOnSelected={false}
          />
        </div>
        {this.isDirectChildSelected() && this.getMtFuncs().allowEdit() && (
          <SettingsBulb
            key="settings"
            appliedDzContainer={this.getDzContainer()}
            reversedScaleDZOrigin="right bottom"
            style={{ left: -20, top: this.isInline() ? -18 : -20 }}
            smaller
            closeOnClickOutside
          >
            <BoxSettings
              settings={data.settings ?? {}}
              defaultBorderColor={defaultColor}
              defaultPadding={defaultPadding}
              dzContainer={this.getDzContainer()}
              fixedContextHandler={fixedContextHandler}
              onSettingsChange={this.onSettingsChange}
            />
          </SettingsBulb>
        )}
      </>
    );
  }

  /**
   * The new settings replace the old object as a whole, so a field the panel leaves out returns to
   * its default. As an arrow field the handler keeps its this and stays the same function across
   * renders.
   */
  private readonly onSettingsChange = (settings: BoxStyle, focusAcquired: boolean): void => {
    const { data, onDataChanged } = this.props;
    onDataChanged({ ...data, settings }, { focusAcquired });
  };
}
