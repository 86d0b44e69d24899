/*
 * Chooses how the content of a label is edited and sized: as plain text or as a first-level
 * formula. Both kinds share one path, where the label's font size setting becomes a ratio to the
 * document's base size, and then part in the classes, fonts and flags handed to EditArea. The
 * borders of the edit area are off in both.
 */
import { type CSSProperties, type ReactNode, use } from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import { getLabelScale } from "../../diagram/entities/labelScale.ts";
import type { LabelEditorModel } from "../../diagram/types.ts";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import type { EditAreaProps } from "../../editor-view/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { fontSizeResolver } from "../../model/styles/fontSizeResolver.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import { classNames } from "../../ui/dom/classNames.ts";

interface LabelAreaProps extends Omit<EditAreaProps, "style"> {
  readonly label: LabelEditorModel;
  readonly style: CSSProperties;
  readonly subMathFont: string;
}

/** The text or formula of a label, in the document's fonts. */
export function LabelArea({
  className,
  label,
  style,
  subMathFont,
  ...area
}: LabelAreaProps): ReactNode {
  const { baseMathModeFontFamily, fontSizeBase, mathFontSizeBase } = use(EditorContext);
  const { isMathDisplayMode, isTextMode } = label;
  // Text and formulas have separate base sizes in the document, so the ratio must be taken against
  // the same base that it is multiplied with below.
  const base = isTextMode ? fontSizeBase : mathFontSizeBase;
  const size = entitySettings.getTextSetting(label, "fontSize");
  const fontSizeRatio = fontSizeResolver.getFontSizeRatio(size, base) * getLabelScale(label);
  const common = {
    ...area,
    fontSizeRatio,
    showBorder: false,
    showBorderOnSelected: false,
  };
  // The pixel size repeats the ratio that EditArea receives, so the two must stay in step: a base
  // of 16 with a ratio of 1.5 gives 24.
  const fontSize = base * fontSizeRatio;
  if (isTextMode) {
    return (
      <EditArea
        {...common}
        isTextMode
        className={classNames("diagram-editor non-wrap", className)}
        style={{ fontSize, ...style }}
      />
    );
  }
  // The math font comes first in the style and the caller's style last, so the caller can override
  // font, size and colour.
  const font = blockStyles.basicMathStyle(subMathFont, baseMathModeFontFamily) as CSSProperties;
  return (
    <EditArea
      {...common}
      className={classNames("diagram-editor non-wrap math-mode-font", className)}
      style={{ ...font, fontSize, ...style }}
      displayMode={Boolean(isMathDisplayMode)}
      isFirstMathModeLevel
      noAreaContainer
    />
  );
}
