/*
 * Describes the Dirac notations as symbols and converts them from and to LaTeX and to MathML. All
 * forms share one command and one kind of block, told apart by dtype, and the list of pieces in a
 * notation says which elements there are and in which order. Both getModel and toModel build their
 * blocks with createDirac, except that \expval without a state becomes plain blocks between
 * angles.
 */
import type { ReactNode } from "react";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../symbols/types.ts";
import { DiracBracket } from "./DiracBracket.tsx";
import { type DiracBlock, diracNotations, getDiracNotation, isDiracElement } from "./diracForms.ts";
import { BigSquare } from "./paletteSquares.tsx";

const command = "\\dirac-bracket";
/**
 * The signs as characters, for the palette and for MathML; the view draws stretching delimiters
 * instead.
 */
const signs = { "open-angle": "⟨", "close-angle": "⟩", bar: "|" } as const;

/** The notation of quantum mechanics: bra, ket, and both around an operator. */
export class DiracBracketSc extends CustomSymbolComponent {
  getLatexName = (): string => command;
  getViewComponent = () => DiracBracket;
  override getModelMeta = (): ModelMeta => ({
    text: command,
    keyInsertOnSelection: "value",
    elements: {
      value: { onRemove: "all" },
      sub1: { onRemove: "all" },
      sub2: { onRemove: "all" },
    },
  });

  /**
   * One entry for each notation, all leading to this class. The first name of an entry is what
   * getModel later uses to find the form again.
   */
  getSymbolInfo = (): readonly SymbolInfo[] =>
    diracNotations.map(({ names, pieces }) =>
      this.fillSymbolInfo({
        type: "composite",
        names,
        description: "dirac bracket",
        renderSymbol: () => (
          <span style={{ fontSize: "1.3em" }}>
            {pieces.map((piece, index) => (
              <Piece key={`${piece} before ${pieces[index + 1]}`}>
                {isDiracElement(piece) ? <BigSquare className="big-square" /> : signs[piece]}
              </Piece>
            ))}
          </span>
        ),
      }),
    );

  override getModel = (info?: SymbolInfo): DiracBlock => createDirac(info?.names[0], []);

  toModel(
    name: string,
    _option?: readonly LineModel[] | null,
    ...args: (readonly LineModel[])[]
  ): Block | readonly Block[] {
    const [operator, state] = args;
    if (name !== "\\expval") return createDirac(name, args);
    // LaTeX names the operator first, and the state that stands on both sides of it second.
    if (state) return createDirac(name, [state, operator ?? [], state]);
    // With an operator alone there is no state to fill the outer parts, so no Dirac block is made.
    // The angles go around the blocks of the operator's first line.
    return [
      modelFactory.createSingleBlock("\\left\\angle"),
      ...(operator?.[0]?.blocks ?? []),
      modelFactory.createSingleBlock("\\right\\angle"),
    ];
  }

  toLatex({ dtype, elements }: DiracBlock, options: ConvertOptions, converter: LatexWriter) {
    const write = (key: string) => `{${converter.toLatexFromEditor(elements[key], options)}}`;
    switch (dtype) {
      case "ket":
        return `\\ket${write("value")}`;
      case "bra-ket":
        return `\\bra${write("value")}\\ket${write("sub1")}`;
      case "expval":
        // The three parts can be edited apart from each other, so the two states may differ.
        // \expval has room for one state, so \mel is written with all three: value, sub1, sub2.
        return `\\mel**${write("value")}${write("sub1")}${write("sub2")}`;
      // Covers "bra" and blocks that have no dtype.
      default:
        return `\\bra${write("value")}`;
    }
  }

  toMathml = ({ dtype, elements }: DiracBlock, generator: MathmlGenerator): MathmlNode => ({
    type: "mrow",
    elements: getDiracNotation(dtype).pieces.map((piece) =>
      isDiracElement(piece)
        ? generator.generateEditor(elements[piece])
        : { type: "mo", fence: true, value: signs[piece] },
    ),
  });
}

function createDirac(name: string | undefined, args: readonly (readonly LineModel[])[]) {
  const notation = diracNotations.find(({ names }) => names.includes(name ?? command));
  // A name that no notation lists gets the form for an undefined dtype instead of failing.
  const { form, pieces } = notation ?? getDiracNotation(undefined);
  // Signs are filtered out before the numbering, so index counts elements and matches the
  // arguments: the first element gets args[0] even when an angle stands before it. Arguments
  // beyond the elements are dropped, and a missing one reaches createEditorWith as undefined.
  const editors = pieces
    .filter(isDiracElement)
    .map((key, index) => [key, modelFactory.createEditorWith(args[index])]);
  const block: DiracBlock = {
    ...modelFactory.createComposite(command),
    dtype: form,
    elements: Object.fromEntries(editors),
  };
  return block;
}

function Piece({ children }: { readonly children: ReactNode }) {
  return <span style={{ padding: "0 0.1em" }}>{children}</span>;
}
