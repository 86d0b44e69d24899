/*
 * Defines the three commands for folding content, each as one instance that is given its command.
 * The classes form a chain in which each step changes a little: MathML for the math group,
 * insertion in text alone for the text groups, and another view and line-end handling for the
 * group in a line of its own. In LaTeX the content of "value" is written, followed by whatever
 * foldedLatex.stepOver adds for the block.
 */
import {
  type CollapsibleBlock,
  collapsibleGroupHelper,
} from "../model/records/collapsibleGroup.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../symbols/types.ts";
import { CollapsibleGroup, TextModeGroup } from "./CollapsibleGroup.tsx";
import { foldedLatex } from "./foldedLatex.ts";

/** Content that folds away behind a short summary. What shows is what is written. */
class CollapsibleGroupSc extends CustomSymbolComponent {
  private readonly command: string;

  constructor(command: string) {
    super();
    // Set after super(), so it isn't there yet while the base constructor runs. The arrow fields
    // of this class read it when they are called, not when they are created.
    this.command = command;
  }

  getViewComponent(): typeof CollapsibleGroup | typeof TextModeGroup {
    return CollapsibleGroup;
  }
  override getModelMeta = (): ModelMeta => ({
    text: this.command,
    keyInsertOnSelection: "value",
    elements: { value: { onRemove: "all" } },
  });

  /**
   * A method and not an arrow field, because a subclass calls it through super, which finds
   * methods of the prototype but not fields. The same holds for toLatex.
   */
  getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.command],
      symbol: "group",
    });
  }

  toModel = (): CompositeBlock => ({
    ...modelFactory.createComposite(this.command),
    elements: { value: modelFactory.createEmptyEditor() },
  });

  toLatex(block: CollapsibleBlock, options: ConvertOptions, converter: LatexWriter): string {
    if (collapsibleGroupHelper.isCollapsed(block)) {
      // The caller may pass no omissions; the LaTeX is the same either way.
      options.omissions?.add("What is folded away is left out.");
    }
    const text = converter.toLatexFromEditor(block.elements.value, options);
    return text + foldedLatex.stepOver(block, options);
  }
}

class MathModeGroupSc extends CollapsibleGroupSc {
  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode =>
    generator.generateEditor(elements.value);
}

class TextModeGroupInlineSc extends CollapsibleGroupSc {
  override getSymbolInfo(): SymbolInfo {
    return { ...super.getSymbolInfo(), insertInTextModeOnly: true };
  }
}

/** A part of the document in a line of its own. */
class TextModeGroupSc extends TextModeGroupInlineSc {
  override getViewComponent(): typeof TextModeGroup {
    return TextModeGroup;
  }

  override toLatex(...[block, options, converter]: Parameters<CollapsibleGroupSc["toLatex"]>) {
    collapsibleGroupHelper.upgrade(block as CollapsibleBlock);
    // The line end before a formula of its own would be an empty line
    return super.toLatex(block, options, converter).replace(/^\n(?!\n)/, "");
  }
}

export const collapsibleGroupDefinitions = [
  new MathModeGroupSc("\\math-mode-group"),
  new TextModeGroupInlineSc("\\text-mode-group-inline"),
  new TextModeGroupSc("\\text-mode-group"),
];
