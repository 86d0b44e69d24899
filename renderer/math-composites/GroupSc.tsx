/*
 * Defines two wrappers around a single element: a plain group, and one that is spaced as a
 * relation. The second inherits nearly everything and replaces the names, the flag and the LaTeX
 * prefix. One view serves both and tells them apart by the text of the block.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { CompositeBlock } from "../model/records/types.ts";
import type { MathmlGenerator, MathmlNode, SymbolInfo } from "../symbols/types.ts";
import { ElementArea } from "./ElementArea.tsx";
import { SingleEditorSc } from "./SingleEditorSc.ts";
import "./groups.css";

/** Content that stands together, as within braces in LaTeX. */
export class GroupSc extends SingleEditorSc {
  /**
   * Typed as boolean on purpose of the subclass: a readonly field set to true would otherwise have
   * the type true, and false could not override it.
   */
  override readonly isFlatten: boolean = true;

  getLatextName = (): string => "\\group";
  getSymbol = (): string => "Group";
  getViewComponent = () => Group;

  /**
   * Asks the two name functions instead of holding the names, so MathRelSc gets its own entry,
   * with \mathrel and mathrel, without overriding this.
   */
  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatextName(), this.getSymbol()],
      symbol: this.getSymbol(),
      renderSymbol: () => groupIcon,
    });
  }

  /**
   * Writes the argument with no command before it, so \group itself doesn't appear in LaTeX.
   */
  override toLatex(...[block, options, converter]: Parameters<SingleEditorSc["toLatex"]>): string {
    return this.writeArguments(block, options, converter);
  }

  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode =>
    generator.generateEditor(elements.value);
}

/** Content that is spaced like the sign of a relation. */
export class MathRelSc extends GroupSc {
  override readonly isFlatten = false;
  readonly category = "Relation";

  override getLatextName = (): string => "\\mathrel";
  override getSymbol = (): string => "mathrel";

  override toLatex(...[block, options, converter]: Parameters<SingleEditorSc["toLatex"]>): string {
    return `\\mathrel${this.writeArguments(block, options, converter)}`;
  }
}

class Group extends CompositeBlockView {
  protected override getClassName(): string {
    return this.props.data.text === "\\mathrel" ? "mathrel-symbol" : "group-symbol";
  }

  /**
   * The level and mode are passed on unchanged, because a group is no level of its own: a \frac
   * inside it gets the same size as one beside it. In \mathrel the spacing rule is off for the
   * content; a plain group follows its surroundings.
   */
  protected override renderComponent(): ReactNode {
    const { displayMode, fracLevel } = this.props;
    return (
      <ElementArea
        {...this.buildMetaDataFromName("value")}
        displayMode={displayMode}
        fracLevel={fracLevel}
        isFirstMathModeLevel={this.isFirstMathModeLevel()}
        noSpacingRule={this.props.data.text === "\\mathrel" || this.props.noSpacingRule}
      />
    );
  }
}

const groupIcon = (
  <span className="group-icon">
    <span className="rectangle" />
  </span>
);
