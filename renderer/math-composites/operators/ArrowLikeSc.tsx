/*
 * Defines one symbol for each entry of the arrow table and converts its blocks from parsed
 * arguments to the model, and from there to LaTeX and MathML. The command becomes the text of the
 * block, by which the view finds the same table entry again. A block without labels is written as
 * a bare sign in both formats.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { writeLatexOption } from "../latexArguments.ts";
import { SmallSquare } from "../paletteSquares.tsx";
import { ArrowLike } from "./ArrowLike.tsx";
import { type ArrowLikeKind, arrowLikes } from "./arrowLikes.ts";
import "../accents/overIcons.css";

/** An arrow with labels, or alone as a plain sign of a relation. */
class ArrowLikeSc extends CustomSymbolComponent {
  readonly category = "Relation";
  readonly isArrowLike = true;
  private readonly command: string;
  private readonly kind: ArrowLikeKind;

  constructor(command: string, kind: ArrowLikeKind) {
    super();
    this.command = command;
    this.kind = kind;
  }

  getViewComponent = () => ArrowLike;
  getSymbol = (): string => this.kind.glyph;
  /**
   * Only a command that differs from the entry's plain LaTeX name puts the selection into its top
   * label. Both labels are hidden by default, so a new arrow starts without them.
   */
  override getModelMeta = (): ModelMeta => ({
    text: this.command,
    // A plain arrow takes the place of what is selected, as other signs do.
    ...(this.command === this.kind.latex ? {} : { keyInsertOnSelection: "top" }),
    elements: {
      top: { defaultHide: true, onRemove: "only" },
      bottom: { defaultHide: true, onRemove: "only" },
    },
  });

  getSymbolInfo(): SymbolInfo {
    const { aliases = [], description, glyph, latexAlias, shortcut } = this.kind;
    // A plain equals sign is a character like others
    const names = [this.command, ...(glyph === "=" ? [] : [glyph]), ...aliases];
    // The LaTeX alias is accepted as a name but left out of the display name, which joins the
    // others with commas.
    return {
      type: "composite",
      names: latexAlias ? [...names, latexAlias] : names,
      displayName: names.join(),
      symbol: glyph,
      height: 35,
      hasExpanded: true,
      searchText: `${this.command} ${glyph}`,
      renderSymbol: (isExpanded) => (
        <span className="over-icon">
          <SmallSquare isHidden={!isExpanded} />
          <span className="arrow">{glyph}</span>
          <SmallSquare isHidden={!isExpanded} />
        </span>
      ),
      ...(description && { description }),
      ...(shortcut && { shortcut: { char: shortcut } }),
    };
  }

  /**
   * The optional argument goes below the arrow and the required one above. A label that is null,
   * absent or has no lines adds no key at all, so the view treats the result as plain.
   */
  toModel(
    _command: string,
    under?: readonly LineModel[] | null,
    over?: readonly LineModel[],
  ): CompositeBlock {
    return {
      ...modelFactory.createComposite(this.command),
      elements: {
        ...(over?.length && { top: modelFactory.createEditorWith(over) }),
        ...(under?.length && { bottom: modelFactory.createEditorWith(under) }),
      },
    };
  }

  toLatex({ elements }: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const definition = definitions[this.command];
    // These commands need a definition in the document header. It is stored under the plain LaTeX
    // name, so repeated arrows of one kind use the same key.
    if (definition) options.headers?.set(this.kind.latex, definition);
    const [top, bottom] = [elements.top, elements.bottom].map((label) =>
      this.isEmptyEditor(label) ? "" : converter.toLatexFromEditor(label, options),
    );
    // The trailing space keeps the command apart from a letter that follows.
    if (!top && !bottom) return this.command === "\\xlongequal" ? " = " : `${this.kind.latex} `;
    // For a plain name \rightarrow with "a" above, this gives \xrightarrow{a}; a lower label is
    // put before the braces as an option. With only a lower label the braces stay, empty, because
    // that argument is required.
    return `\\x${this.kind.latex.slice(1)}${bottom && writeLatexOption(bottom)}{${top}}`;
  }

  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const sign: MathmlNode = { type: "mo", value: this.kind.glyph };
    // Looks at whether labels exist, not at their content, so two empty labels still give an
    // under-over node here, while the LaTeX output falls back to the bare sign.
    if (!elements.top && !elements.bottom) return sign;
    return {
      type: "munderover",
      base: sign,
      underscript: generator.generateEditor(elements.bottom),
      overscript: generator.generateEditor(elements.top),
    };
  }
}

/** LaTeX has no such arrows with labels. */
const definitions: Readonly<Record<string, string>> = {
  "\\xleftrightarrows": drawArrows("\\xleftrightarrows", "<-", "->"),
  "\\xrightleftarrows": drawArrows("\\xrightleftarrows", "->", "<-"),
};

/**
 * A hoisted declaration, which lets the table above call it while the module loads. In the LaTeX
 * command #1 is the optional lower label and #2 the upper one; the node around both sets the
 * width, and the two arrows run across it 0.35ex above and below its middle.
 */
function drawArrows(command: string, upper: string, lower: string): string {
  // A dollar sign directly before a brace would open a substitution, so the literal one is
  // inserted as a string.
  return String.raw`\ProvideDocumentCommand{${command}}{ O{}m }{%
            \mathrel{%
            \vcenter{\hbox{%
            \begin{tikzpicture}
              \node[minimum width=0.2cm,minimum height=1ex,anchor=south,align=center] (a){\vphantom{hg}${"$"}{\scriptstyle #2}$\\ \vphantom{hg}${"$"}{\scriptstyle #1}$};
              \draw[${upper}] ([yshift=0.35ex]a.west) -- ([yshift=0.35ex]a.east);
              \draw[${lower}] ([yshift=-0.35ex]a.west) -- ([yshift=-0.35ex]a.east);
            \end{tikzpicture}
            }}%
            }%
            }`;
}

export const arrowLikeDefinitions = Object.entries(arrowLikes).map(
  ([command, kind]) => new ArrowLikeSc(command, kind),
);
