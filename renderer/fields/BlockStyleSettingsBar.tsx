/*
 * Translates between one BlockStyle and the separate values and callbacks of TextStyleSettingsBar.
 * It keeps no state: each control's callback merges its change into the style from the props and
 * hands the whole result to the owner, who has to pass it back for the bar to show it.
 */
import type { BlockStyle } from "../model/records/types.ts";
import { blockStyles } from "../model/styles/blockStyles.ts";
import { TextStyleSettingsBar, type TextStyleSettingsBarProps } from "./TextStyleSettingsBar.tsx";

/**
 * Only what doesn't touch the style may be set from outside; the values and their change callbacks
 * are filled in below.
 */
type PassedOn = Pick<
  TextStyleSettingsBarProps,
  | "requestPickerSettings"
  | "isFontNameHidden"
  | "isFontSizeHidden"
  | "isFontBgColorHidden"
  | "showClearButton"
  | "clearButtonText"
  | "onClear"
  | "containerStyle"
  | "fontBaseSize"
  | "requestFontSizeRatio"
  | "onRequestLocalFont"
>;

interface BlockStyleSettingsBarProps extends PassedOn {
  readonly blockStyle: BlockStyle | undefined;
  readonly onBlockStyleChange: (style: BlockStyle) => void;
}

/** Edits one style that stands in the settings of captions, numbers, tags or labels. */
export function BlockStyleSettingsBar(props: BlockStyleSettingsBarProps) {
  const { blockStyle: style = {}, onBlockStyleChange, ...passedOn } = props;
  // A style for which normalizing returns nothing is reported as an empty object, so the owner
  // gets a style in any case.
  const change = (changed: BlockStyle) =>
    onBlockStyleChange(blockStyles.normalizeStyle({ ...style, ...changed }) ?? {});
  // Both decorations share one field, so choosing one replaces the other. Choosing the active one
  // again writes "none" instead of removing the field.
  const toggleDecoration = (wanted: "underline" | "line-through") =>
    change({ textDecoration: style.textDecoration === wanted ? "none" : wanted });
  return (
    <TextStyleSettingsBar
      {...passedOn}
      fontName={style.fontName}
      fontSize={style.fontSize}
      isBold={style.isBold}
      isItalic={style.isItalic}
      isUnderline={style.textDecoration === "underline"}
      isLineThrough={style.textDecoration === "line-through"}
      fontColor={style.color}
      fontBgColor={style.bgColor}
      onFontNameChange={(fontName) => change({ fontName })}
      onFontSizeChange={(fontSize) => change({ fontSize })}
      onFontBoldSelected={() => change({ isBold: !style.isBold })}
      onFontItalicSelected={() => change({ isItalic: !style.isItalic })}
      onFontUnderlineSelectd={() => toggleDecoration("underline")}
      onFontLineThroughSelectd={() => toggleDecoration("line-through")}
      onFontColorChange={(color) => change({ color })}
      onFontBgColorChange={(bgColor) => change({ bgColor })}
    />
  );
}
