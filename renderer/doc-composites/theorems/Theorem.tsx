/*
 * Draws a theorem as three parts in a row: its name, its number and an editable text. The block
 * holds only the text and the key of its kind; name, style and paddings come from the document's
 * theorem settings at each render. `Numbered` looks up the number by the block's id and passes it
 * to `renderParts`.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { layoutConstants } from "../../editor-view/layoutConstants.ts";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { actAsButton } from "../../ui/controls/pressOrKey.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import "../elements.ts";
import { Numbered } from "../numbering/Numbered.tsx";
import "./theorems.css";

const { theoremSymbolElementName: contentKey } = layoutConstants;

/** Name, number and text of a theorem. */
export class Theorem extends CompositeBlockView<CompositeBlock> {
  protected override readonly showSelectedAnyLevel = true;

  override isInlineMode(): boolean {
    return false;
  }

  protected override getClassName(): string | undefined {
    // The alignment of the first line becomes a class of the whole block, such as
    // `first-line-center`, because name and number stand outside the edit area. Without one only
    // `theorem` is left.
    const align = this.props.data.elements[contentKey]?.lines[0]?.style?.align;
    return classNames("theorem", align && `first-line-${align}`);
  }

  getDefaultBaseLine(): { top: number; positionType: string } {
    const last = this.compositeBlock?.lastElementChild;
    // Before the element exists there is nothing to measure, and the baseline falls back to 0.
    const top = last ? this.getElementRect(last).bottom : 0;
    return { top, positionType: "bottom" };
  }

  protected override renderComponent(): ReactNode {
    const { id } = this.props.data;
    return (
      <Numbered find={(findNumber) => findNumber("theorems", id)?.count}>
        {(count) => this.renderParts(count)}
      </Numbered>
    );
  }

  /** Without a number where the document doesn't count it. */
  private renderParts(count = ""): ReactNode {
    const { elements, id, theoremKey } = this.props.data;
    const theoremInfo = this.getMtFuncs().getTheoremInfo();
    const theorem = theoremRules.getTheoremOrDefault(theoremKey, theoremInfo);
    // The typeface of the content's first line comes first, so the kind's own style wins where
    // both set the same property. Name and number share the result.
    const style = {
      ...blockStyles.getSharedTypeface(elements[contentKey]?.lines[0]),
      ...blockStyles.getHtmlFromBlockStyle(
        theorem.style ?? theoremRules.getDefaultTheoremStyle(),
        false,
        undefined,
        "Asana",
        "ptm",
      ),
    } as CSSProperties;
    // Both are in em. The left one parts the number from the name and drops to 0 without a number;
    // the right one stays, since it still keeps the text at a distance.
    const { left, right } = theorem.countPaddings ?? theoremRules.getDefaultCountPaddings();
    // Decided by the settings as a whole together with this kind. The content gets the class
    // `normal` where it shouldn't be italic.
    const isItalic = theoremRules.theoremShouldItalic(theoremInfo, theorem);
    return (
      <>
        <theorem-name data-theorem-id={id} style={style}>
          {theorem.name}
        </theorem-name>
        <theorem-counting
          style={{
            ...style,
            paddingLeft: count ? `${left}em` : 0,
            paddingRight: `${right}em`,
          }}
        >
          {count}
        </theorem-counting>
        <EditArea
          {...this.buildMetaDataFromName(contentKey)}
          isTextMode
          showBorder={false}
          showBorderOnSelected={false}
          className={classNames("edit-theorem-content", !isItalic && "normal")}
        />
        {this.isDirectChildSelected() && this.getMtFuncs().allowEdit() && this.renderBulb()}
      </>
    );
  }

  /**
   * Shown only while the theorem itself is selected and editing is allowed. The request carries
   * the id of this block, not the key of its kind.
   */
  private renderBulb(): ReactNode {
    return (
      <bulb
        className="smaller no-print"
        title="Theorem Options"
        style={{ left: -25, top: 0 }}
        {...actAsButton(() => this.getMtFuncs().requestTheoremConfig(this.props.data.id))}
      >
        <Icon name="settings" />
      </bulb>
    );
  }
}
