/*
 * Describes the script commands to the rest of the editor: how they are listed, which elements a
 * new block has, which view draws it and how it is written as LaTeX and MathML. One class serves
 * the scripts behind a base, told apart by their `ScriptKind`; a subclass changes view, reading
 * and LaTeX for those before it. The base is never part of the block, so the output holds the
 * scripts alone and leaves the base's place empty.
 */
import type { ReactNode } from "react";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  CompositeBlock,
  EditorModel,
  LineModel,
  ModelMeta,
} from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexOutput,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
  WrapInfo,
} from "../../symbols/types.ts";
import { SmallSquare } from "../paletteSquares.tsx";
import { PowerIndex, PreScript } from "./PowerIndex.tsx";
import { scriptsToLatex } from "./scriptLatex.ts";

interface ScriptKind {
  /**
   * Also becomes the `text` of the block, by which `toMathml` picks its form.
   */
  readonly command: string;
  /**
   * The elements of a newly made block; one read from LaTeX may have fewer.
   */
  readonly keys: readonly ("powerValue" | "indexValue")[];
  readonly description: string;
  readonly searchText: string;
  /** What is typed for it. */
  readonly char?: string;
  readonly icon: ReactNode;
}

/**
 * Scripts are blocks of their own behind the block that they belong to. The line places them, since
 * only it knows that block. They are read from LaTeX by `scriptsFromLatex`.
 */
class PowerIndexSc extends CustomSymbolComponent {
  protected readonly kind: ScriptKind;

  constructor(kind: ScriptKind) {
    super();
    this.kind = kind;
  }

  getViewComponent(): typeof PowerIndex | typeof PreScript {
    return PowerIndex;
  }
  isDynamicPowerIndexPosition = (): boolean => true;
  /**
   * This field is set up before the constructor assigns `kind`, so `kind` may be read only inside
   * the function, when it is called.
   */
  override getModelMeta = (): ModelMeta => ({
    text: this.kind.command,
    elements: Object.fromEntries(this.kind.keys.map((key) => [key, { onRemove: "only" }])),
  });

  getSymbolInfo(): SymbolInfo {
    const { char, command, description, icon, searchText } = this.kind;
    return {
      type: "composite",
      names: [command],
      description,
      searchText,
      height: 25,
      renderSymbol: () => icon,
      ...(char && { shortcut: { char } }),
    };
  }

  toLatex(
    block: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
    position: WrapInfo,
  ): LatexOutput {
    // The position is needed since the scripts can change what is already written. After the piece
    // `f'`, a superscript 2 with a subscript 1 returns all pieces anew, ending in `f` and
    // `^{\prime 2}_{1}`.
    return scriptsToLatex(block.elements, options, converter, position);
  }

  toMathml({ elements, text }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const base: MathmlNode = { type: "mi", value: "" };
    const write = (editor: EditorModel | undefined) => generator.generateEditor(editor);
    if (text === "\\index") return { type: "msub", base, subscript: write(elements.indexValue) };
    if (text === "\\power") return { type: "msup", base, superscript: write(elements.powerValue) };
    // Left for `\power-index` and `\prescript`. The latter may hold a single script, and the
    // generator then gets undefined for the other.
    return {
      type: "msubsup",
      // Browsers would take the subscript for a missing base
      base: text === "\\prescript" ? { type: "mrow", elements: [] } : base,
      subscript: write(elements.indexValue),
      superscript: write(elements.powerValue),
    };
  }
}

/** Scripts before the block that they belong to. */
class PreScriptSc extends PowerIndexSc {
  override getViewComponent(): typeof PreScript {
    return PreScript;
  }

  /**
   * The arguments come in the order of `\prescript{2}{1}{X}`: upper script, lower script, base.
   * The result is the script block followed by the base's blocks, which become ordinary blocks of
   * the line.
   */
  toModel(
    command: string,
    _option?: readonly LineModel[] | null,
    power?: readonly LineModel[],
    index?: readonly LineModel[],
    base?: readonly LineModel[],
  ) {
    const elements = {
      powerValue: modelFactory.createEditorWith(power),
      indexValue: modelFactory.createEditorWith(index),
    };
    // An empty one would take room beside the other.
    const filled = Object.entries(elements).filter(
      ([_key, editor]) => !modelQueries.isEditorEmpty(editor),
    );
    // With exactly one script filled, only that one is kept: 2 above and nothing below leaves
    // `powerValue` alone. When both are empty both stay, so the block still has its elements.
    const script: CompositeBlock = {
      ...modelFactory.createComposite(command),
      elements: filled.length === 1 ? Object.fromEntries(filled) : elements,
    };
    // Blocks are taken from the base's first line; a missing base adds none.
    return [script, ...(base?.[0]?.blocks ?? [])];
  }

  override toLatex(
    { elements }: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
  ): string {
    const [power, index] = [elements.powerValue, elements.indexValue].map((editor) =>
      editor ? converter.toLatexFromEditor(editor, options) : "",
    );
    // Both braces are written even for a missing script, since the arguments count by position: 2
    // above alone gives `\prescript{2}{}{}`. The last pair is empty because the base follows as
    // blocks of its own.
    return `\\prescript{${power}}{${index}}{}`;
  }
}

const letter = <span className="letter">x</span>;
/**
 * Shared by two icons, where its place before or after the letter tells the kinds apart.
 */
const both = (
  <span className="squares">
    <SmallSquare className="square-up" />
    <SmallSquare className="square-down" />
  </span>
);

/**
 * The first three commands must stay the same as those that `scriptsFromLatex` gives its blocks,
 * and `\index`, `\power` and `\prescript` are compared by name in `toMathml`.
 */
export const scriptDefinitions = [
  new PowerIndexSc({
    command: "\\power",
    keys: ["powerValue"],
    description: "power, superscript",
    searchText: "power superscript",
    char: "^",
    icon: (
      <span className="icon-script icon-power-symbol">
        {letter}
        <SmallSquare />
      </span>
    ),
  }),
  new PowerIndexSc({
    command: "\\index",
    keys: ["indexValue"],
    description: "index, subscript",
    searchText: "index subscript",
    char: "_",
    icon: (
      <span className="icon-script icon-index-symbol">
        {letter}
        <SmallSquare />
      </span>
    ),
  }),
  new PowerIndexSc({
    command: "\\power-index",
    keys: ["powerValue", "indexValue"],
    description: "power index, superscript subscript",
    searchText: "power index superscript subscript",
    icon: (
      <span className="icon-script icon-power-index-symbol">
        {letter}
        {both}
      </span>
    ),
  }),
  new PreScriptSc({
    command: "\\prescript",
    keys: ["powerValue", "indexValue"],
    description: "prescript ",
    searchText: "prescript pre-script",
    icon: (
      <span className="icon-script icon-power-index-symbol">
        {both}
        {letter}
      </span>
    ),
  }),
];
