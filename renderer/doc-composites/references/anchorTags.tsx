/*
 * Defines the two symbols for anchors and for references to them with one class, which differ in
 * name, view, initial settings and description. Inserting a symbol makes a block with those
 * settings, and a chosen target goes into them as refBlockId. For LaTeX the text is looked up in
 * the numbers of the written documents, first as that of an anchor and then as that of a
 * reference.
 */
import { countTemplate } from "../../model/numbering/countTemplate.ts";
import { references } from "../../model/numbering/references.ts";
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import type { AnchorBlock, AnchorRefSettings } from "../../model/records/anchorRecords.ts";
import { escapeLatexSigns } from "../../model/records/latexSigns.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import { settingsOnMount } from "../../symbols/settingsOnMount.ts";
import type {
  ConvertOptions,
  MathmlNode,
  SymbolDefinition,
  SymbolInfo,
} from "../../symbols/types.ts";
import { AnchorTag, AnchorTagRef } from "./AnchorTag.tsx";

class AnchorSc extends CustomSymbolComponent {
  private readonly name: "anchor-tag" | "anchor-tag-ref";
  private readonly view: typeof AnchorTag | typeof AnchorTagRef;
  /**
   * A block made without a tagId is given this very object and not a copy. Its refSettings have to
   * be replaced when they change, since a mutation would show in later blocks too.
   */
  private readonly settings: AnchorRefSettings;
  private readonly info: SymbolInfo;

  constructor(
    name: AnchorSc["name"],
    view: AnchorSc["view"],
    settings: AnchorRefSettings,
    description: string,
  ) {
    super();
    this.name = name;
    this.view = view;
    this.settings = settings;
    // Built once here, so getSymbolInfo returns the same object at each call.
    this.info = this.fillSymbolInfo({
      type: "composite",
      names: [`\\${name}`],
      symbol: name,
      description,
    });
  }

  getSymbolInfo = () => this.info;
  getViewComponent = () => this.view;
  override getModelMeta = (): ModelMeta => ({ text: `\\${this.name}`, elements: {} });

  override getModel(info?: SymbolInfo): AnchorBlock {
    const { settings } = this;
    const block = {
      ...modelFactory.createComposite(`\\${this.name}`),
      refSettings: info?.tagId ? { ...settings, refBlockId: info.tagId } : settings,
    };
    return settingsOnMount.remember(block, info);
  }

  /**
   * Passes no info, so the block gets the initial settings, and a reference made this way has no
   * target yet.
   */
  toModel = (): AnchorBlock => this.getModel();

  /** The text that the page shows, or the command where nobody knows the document. */
  toLatex(block: CompositeBlock, options: ConvertOptions): string {
    const { documents, inMathExpression, textType } = options;
    const { find } = getWrittenNumbers(documents);
    // An anchor is found under its own id. A reference isn't, and its text is worked out from its
    // settings by the same lookup.
    const text = find("anchors", block.id)?.text ?? references.getText(block, find);
    // With `??` an empty text is written as it is. Where nothing is found, this branch gives the
    // command, such as \anchor-tag, while "latex-latex" gives "(?)".
    if (textType !== "latex-latex") return text ?? `\\${this.name}`;
    const escaped = escapeLatexSigns(text ?? "(?)");
    // Mathematics would set the letters as variables, so there the text is wrapped, for example as
    // \text{(?)}.
    return inMathExpression ? `\\text{${escaped}}` : escaped;
  }

  /**
   * MathML gets the name of the command and not the number.
   */
  toMathml = (): MathmlNode => ({ type: "mtext", value: this.name });
}

export const anchorDefinitions: readonly SymbolDefinition[] = [
  new AnchorSc(
    "anchor-tag",
    AnchorTag,
    { display: countTemplate.placeholder, name: "" },
    "Anchor with a counter",
  ),
  new AnchorSc(
    "anchor-tag-ref",
    AnchorTagRef,
    { useAnchorDisplay: true, refBlockId: undefined },
    "Reference to Anchor",
  ),
];
