import type { ViewElement } from "../../editor-view/types.ts";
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
import type { AnchorView } from "./AnchorView.tsx";
import type { AnchorBlock, AnchorRefSettings } from "./anchorRecords.ts";
import { countTemplate } from "./countTemplate.ts";

class AnchorSc extends CustomSymbolComponent {
  private readonly name: "anchor-tag" | "anchor-tag-ref";
  private readonly view: typeof AnchorTag | typeof AnchorTagRef;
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
    const block = {
      ...modelFactory.createComposite(`\\${this.name}`),
      refSettings: this.settings,
    };
    return settingsOnMount.remember(block, info);
  }

  toModel = (): AnchorBlock => this.getModel();

  /** The text that the page shows, or the command where there is no page to read it from. */
  toLatex({ id }: CompositeBlock, options: ConvertOptions): string {
    const { inMathExpression, mathTypeHtml, textType } = options;
    const elements = mathTypeHtml?.querySelectorAll<ViewElement<AnchorView>>(
      `compositeblock.${this.name}`,
    );
    const shown = [...(elements ?? [])].find(
      ({ componentInstance: view }) => view?.getModel().id === id,
    );
    const text = shown?.componentInstance?.getResolvedDisplay();
    if (textType !== "latex-latex") return text ?? `\\${this.name}`;
    const escaped = escapeLatexSigns(text ?? "(?)");
    return inMathExpression ? `\\text{${escaped}}` : escaped;
  }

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
