/*
 * Draws a bra, a ket or a combination of them as a row of pieces, and lets the user switch between
 * the forms. The dtype of the block picks a notation, whose pieces are either names of elements,
 * drawn as editable areas, or signs, drawn as delimiters that stretch. Choosing another form in
 * the settings goes through setForm, which fits the elements to the new form and reports the
 * block, so that the next rendering follows the new dtype.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { SettingsBulb } from "../editor-view/SettingsBulb.tsx";
import { SettingsPanel } from "../editor-view/SettingsPanel.tsx";
import { showElements } from "../model/records/elementsAside.ts";
import type { DelimiterName } from "../symbols/glyphs/delimiterName.ts";
import { StretchyDelimiter } from "../symbols/glyphs/StretchyDelimiter.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { type DiracBlock, getDiracNotation, isDiracElement } from "./diracForms.ts";
import { ElementArea } from "./ElementArea.tsx";
import "./elements.ts";
import "./dirac.css";

/**
 * Keyed by the names that pieces use for signs. A new sign in a notation needs an entry here, or
 * the lookup in renderComponent gives undefined and taking it apart throws.
 */
const signs = {
  "open-angle": { className: "oangle", delimiter: "open-angle" },
  "close-angle": { className: "cangle", delimiter: "close-angle" },
  bar: { className: "vert", delimiter: "open-vert" },
} as const satisfies Record<string, { className: string; delimiter: DelimiterName }>;

const formChoices = [
  { key: "bra", value: "⟨a|" },
  { key: "ket", value: "|a⟩" },
  { key: "bra-ket", value: "⟨a|b⟩" },
  { key: "expval", value: "⟨a|b|c⟩" },
] as const;

/** Angles and bars are as high as the row, so they grow with its highest part. */
export class DiracBracket extends CompositeBlockView<DiracBlock> {
  protected override readonly containerClassName = "dirac-bracket-symbol";

  protected override renderComponent(): ReactNode {
    const { data, displayMode, fracLevel } = this.props;
    const { baseMathModeFontFamily, fixedContextHandler } = this.context;
    const { pieces } = getDiracNotation(data.dtype);
    return (
      <>
        {pieces.map((piece, index) => {
          if (isDiracElement(piece)) {
            return (
              <ElementArea
                key={piece}
                {...this.buildMetaDataFromName(piece)}
                className="part"
                displayMode={displayMode}
                fracLevel={fracLevel}
              />
            );
          }
          const { className, delimiter } = signs[piece];
          // A form may hold two bars, as ⟨a|b|c⟩ does, so the name of a sign is not enough for a
          // key. Adding the piece that follows tells the two bars apart.
          return (
            <span key={`${piece} before ${pieces[index + 1]}`} className={className}>
              <StretchyDelimiter
                fixedContextHandler={fixedContextHandler}
                baseMathModeFontFamily={baseMathModeFontFamily}
                delimiter={delimiter}
                fontSize={this.getMathFontSizePixel()}
                notifyData={data}
              />
            </span>
          );
        })}
        {this.isDirectChildSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
      </>
    );
  }

  private renderSettings(): ReactNode {
    // Drawn while a direct child is selected and editing is allowed. A block without a dtype shows
    // as "bra", the same form that toLatex falls back to.
    const zoom = this.getDzContainer();
    return (
      <SettingsBulb
        appliedDzContainer={zoom}
        reversedScaleDZOrigin="right bottom"
        style={{ top: -20, left: -20 }}
        smaller
        closeOnClickOutside
      >
        <SettingsPanel zoom={zoom}>
          <SelectBox
            data={formChoices}
            value={this.props.data.dtype ?? "bra"}
            width={90}
            ariaLabel="Form"
            onChange={this.setForm}
          />
        </SettingsPanel>
      </SettingsBulb>
    );
  }

  /** The caret can't stay in a part that goes out of view. */
  private readonly setForm = (dtype: NonNullable<DiracBlock["dtype"]>): void => {
    const { data, onDataChanged, selected } = this.props;
    // Keeps the element names of the new notation and drops its signs, which have no content to
    // show.
    const block = showElements(data, getDiracNotation(dtype).pieces.filter(isDiracElement));
    // Looks at the new block but runs before it is reported, so the selection has left a part
    // before that part goes. With the caret in sub2 and a new form without sub2, it moves to
    // "value", which all four forms write in LaTeX.
    if (selected?.key && !block.elements[selected.key]) this.selectElement("value");
    onDataChanged({ ...block, dtype });
  };
}
