import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { textMetrics } from "../../editor-view/lines/textMetrics.ts";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { EditorModel, StripInfo, TextBlock } from "../../model/records/types.ts";
import { drawingRefFactory } from "../../symbols/glyphs/drawingRefFactory.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { ElementArea } from "../ElementArea.tsx";
import "./accents.css";

/** The base of what stands over or under a value and follows its width. */
export abstract class OverSymbol extends CompositeBlockView {
  protected readonly drawing = drawingRefFactory.create();

  /** Delimiters around a single accented letter stay as they are, unless the document wants it. */
  protected override getClassName(): string | undefined {
    const { extendBracketsForOversymbol } = this.getMtFuncs().getBracketSettings();
    return classNames(this.containerClassName, !extendBracketsForOversymbol && "ig-ex-br");
  }

  override notifyChildrenWidthChange(): undefined {
    this.drawing.invalidateDrawing();
  }

  /** Scripts stand beside the value as if nothing was over it. */
  override getPowerIndexInfo() {
    const area = this.getEditorDomByKey("value");
    if (!area) return undefined;
    return {
      rect: this.getElementRect(area),
      shouldConsiderAsChar: holdsLetters(this.props.data.elements.value),
    };
  }

  /** The text of a value that holds nothing else. */
  protected getOnlyText(): TextBlock | undefined {
    const { value } = this.props.data.elements;
    return value && modelQueries.isEmptyOrOneTextEditor(value)
      ? (value.lines[0]?.blocks[0] as TextBlock | undefined)
      : undefined;
  }

  /** Nothing rises above the small letters, so there is free room over them. */
  protected isLow(): boolean {
    const text = this.getOnlyText();
    return text !== undefined && textMetrics.isUpperSmall(text.text);
  }

  protected hasDescender(): boolean {
    const text = this.getOnlyText();
    return text === undefined || textMetrics.isAnyLowerBig(text.text);
  }

  protected getFamily(): MathFontFamilyRecord {
    return getMathFontFamily(this.context.baseMathModeFontFamily);
  }

  protected renderValue(stripInfo?: StripInfo): ReactNode {
    const { displayMode, fracLevel } = this.props;
    const area = this.buildMetaDataFromName("value");
    return (
      <ElementArea
        {...area}
        key="value"
        displayMode={displayMode}
        fracLevel={fracLevel}
        stripInfo={stripInfo ? this.getMergedStripInfoWithProps(stripInfo) : area.stripInfo}
      />
    );
  }
}

/** Nothing but text, under whatever accents: a dot may stand over a vector's arrow. */
function holdsLetters(value: EditorModel | undefined): boolean {
  if (!value || modelQueries.isEmptyOrOneTextEditor(value)) return value !== undefined;
  const [block, ...more] = value.lines[0]?.blocks ?? [];
  const isAccent =
    block?.type === "composite" &&
    symbolRegistry.getCustomSymbolComponent(block.text)?.getViewComponent?.().prototype instanceof
      OverSymbol;
  return (
    isAccent && more.length === 0 && value.lines.length === 1 && holdsLetters(block.elements.value)
  );
}
