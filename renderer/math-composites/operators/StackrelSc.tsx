import type { ReactNode } from "react";
import type { CompositeBlock, LineModel, ModelMeta } from "../../model/records/types.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { ArgumentsSc } from "../ArgumentsSc.ts";
import { BigSquare, SmallSquare } from "../paletteSquares.tsx";
import { OverUnderSet, Stackrel, UnderSet } from "./Stackrel.tsx";

/** `\stackrel` and `\overset`: a smaller expression over a base. */
class StackrelSc extends ArgumentsSc {
  private readonly command: string;

  constructor(command: string) {
    super(["sub1", "value"]);
    this.command = command;
  }

  /**
   * The union leaves room for `UnderSetSc` to return its own view; with Stackrel alone as the
   * type, the override would have to match that class.
   */
  getViewComponent(): typeof Stackrel | typeof UnderSet {
    return Stackrel;
  }
  override getModelMeta = (): ModelMeta => ({
    text: this.command,
    keyInsertOnSelection: "value",
    // As Tab and LaTeX have them: what is on top comes first
    keyInsertCursor: this.command === "\\underset" ? "value" : "sub1",
    elements: { value: { onRemove: "all" }, sub1: { onRemove: "all" } },
  });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: [this.command],
      // The squares are looked up through `this` at the time of drawing, so the override in
      // `UnderSetSc` takes effect although this field belongs to the base class.
      renderSymbol: () => <span className="stackrel-icon">{this.renderSquares()}</span>,
    });

  protected renderSquares(): ReactNode {
    return (
      <>
        <SmallSquare />
        <BigSquare className="distance" />
      </>
    );
  }

  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    return {
      type: "mover",
      base: generator.generateEditor(elements.value),
      overscript: generator.generateEditor(elements.sub1),
    };
  }
}

class UnderSetSc extends StackrelSc {
  override getViewComponent(): typeof UnderSet {
    return UnderSet;
  }

  protected override renderSquares(): ReactNode {
    return (
      <>
        <BigSquare />
        <SmallSquare className="distance" />
      </>
    );
  }

  /** A name keeps the space around it when LaTeX itself puts the limit below. */
  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { sub1, value } = block.elements;
    const [base, ...others] = value?.lines.flatMap(({ blocks }) => blocks) ?? [];
    if (base?.text !== "\\operatorname" || others.length > 0) {
      return super.toLatex(block, options, converter);
    }
    const name = converter.toLatexFromEditor(value, options).trim();
    const limit = sub1 ? converter.toLatexFromEditor(sub1, options) : "";
    return `${name.replace("\\operatorname", "\\operatorname*")}\\limits_{${limit}}`;
  }

  override toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    return {
      type: "munder",
      base: generator.generateEditor(elements.value),
      underscript: generator.generateEditor(elements.sub1),
    };
  }
}

class OverUnderSetSc extends ArgumentsSc {
  constructor() {
    super(["sub1", "sub2", "value"]);
  }

  getViewComponent = () => OverUnderSet;
  override getModelMeta = (): ModelMeta => ({
    text: "\\overunderset",
    keyInsertCursor: "sub1",
    elements: {
      value: { onRemove: "all" },
      sub1: { onRemove: "all" },
      sub2: { onRemove: "all" },
    },
  });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\overunderset"],
      height: 30,
      renderSymbol: () => (
        <span className="stackrel-icon">
          <SmallSquare />
          <BigSquare className="distance" />
          <SmallSquare className="distance" />
        </span>
      ),
    });

  /** With two arguments there is nothing under the base. */
  override toModel(
    command: string,
    option?: readonly LineModel[] | null,
    ...[over = [], under = [], base]: (readonly LineModel[])[]
  ) {
    // With two arguments the second is the base: a and b give a on top, nothing below and b as the
    // value. With three, each keeps its place.
    return super.toModel(command, option, over, base ? under : [], base ?? under);
  }

  override toLatex(
    { elements }: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
  ): string {
    const write = (key: string) =>
      elements[key] ? converter.toLatexFromEditor(elements[key], options) : "";
    return `\\underset{${write("sub2")}}{\\overset{${write("sub1")}}{${write("value")}}}`;
  }

  toMathml = ({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode => ({
    type: "munderover",
    base: generator.generateEditor(elements.value),
    underscript: generator.generateEditor(elements.sub2),
    overscript: generator.generateEditor(elements.sub1),
  });
}

export const stackedDefinitions = [
  new StackrelSc("\\stackrel"),
  new StackrelSc("\\overset"),
  new UnderSetSc("\\underset"),
  new OverUnderSetSc(),
];
