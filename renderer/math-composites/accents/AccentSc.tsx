/*
 * Defines the accents, arrows, arcs and lines over or under one value from a table that maps each
 * command to its symbol, view, icon and LaTeX form. AccentSc reads its table entry to build
 * palette entries, LaTeX and MathML, and inherits the model building from SingleEditorSc. A
 * subclass covers the double underline by applying the single one twice. The exported list holds
 * one instance for each command.
 */
import type { ReactNode } from "react";
import type { CompositeBlock } from "../../model/records/types.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolDefinition,
  SymbolInfo,
} from "../../symbols/types.ts";
import { SingleEditorSc } from "../SingleEditorSc.ts";
import { Accent } from "./Accent.tsx";
import { OverArc, UnderArc } from "./Arc.tsx";
import { OverArrow } from "./OverArrow.tsx";
import { Overline } from "./Overline.tsx";
import { OverIcon, OverlineIcon, UnderIcon } from "./overIcons.tsx";
import { Underline } from "./Underline.tsx";
import { WideHat, WideTilde } from "./WideAccent.tsx";

interface AccentKind {
  /** In palettes and in MathML. */
  readonly symbol: string;
  /**
   * The component type that getViewComponent may return, without undefined, so each kind has to
   * name a view.
   */
  readonly view: NonNullable<ReturnType<NonNullable<SymbolDefinition["getViewComponent"]>>>;
  readonly icon: ReactNode;
  /** What LaTeX has before the value's braces; two where a single character has a form of its own.
   * Left out, it is the command itself. */
  readonly latex?: string | readonly [short: string, long: string];
  readonly isUnder?: boolean;
  /** Further entries of the palette that insert the same. */
  readonly aliases?: readonly string[];
  /** Only read from LaTeX. */
  readonly latexAlias?: string;
  /**
   * Copied to the palette entries only when set, as is the description; otherwise the key is
   * missing from the entry.
   */
  readonly filterTag?: string;
  readonly description?: string;
}

/** What stands over or under one value. */
class AccentSc extends SingleEditorSc {
  readonly isOverSymbol: boolean;
  private readonly command: string;
  private readonly kind: AccentKind;

  /**
   * The base constructor runs before command and kind are set, so nothing called from it may ask
   * for the name or symbol.
   */
  constructor(command: string, kind: AccentKind) {
    super();
    this.command = command;
    this.kind = kind;
    this.isOverSymbol = !kind.isUnder;
  }

  getLatextName = (): string => this.command;
  getSymbol = (): string => this.kind.symbol;
  getViewComponent = () => this.kind.view;

  /**
   * For \overarc this gives three entries: \overarc and \overparen in the palette, and \wideparen
   * hidden. All share one symbol and icon, and the inherited toModel turns each into the class's
   * own command.
   */
  override getSymbolInfo(): readonly SymbolInfo[] {
    const { aliases = [], description, filterTag, icon, latexAlias, symbol } = this.kind;
    const entry = (name: string, isHidden?: boolean): SymbolInfo =>
      this.fillSymbolInfo({
        type: "composite",
        names: [name],
        symbol,
        renderSymbol: () => icon,
        ...(filterTag && { filterTag }),
        ...(description && { description }),
        ...(isHidden && { isHidden }),
      });
    return [
      ...[this.command, ...aliases].map((name) => entry(name)),
      ...(latexAlias ? [entry(latexAlias, true)] : []),
    ];
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { latex = this.command } = this.kind;
    // A single string serves for both lengths. With the pair of \overrightarrow, an empty value or
    // a lone x is written with \vec, while AB is written with \overrightarrow.
    const [short, long] = typeof latex === "string" ? [latex, latex] : latex;
    const command = this.isEmptyOrOneCharEditor(block.elements.value) ? short : long;
    return command + this.writeArguments(block, options, converter);
  }

  /**
   * Goes through decorate so that a subclass can change the marks without repeating how the value
   * is generated.
   */
  toMathml({ elements }: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    return this.decorate(generator.generateEditor(elements.value));
  }

  /**
   * Only an explicit isUnder puts the sign below; a kind that leaves it out is an accent above.
   */
  protected decorate(base: MathmlNode): MathmlNode {
    const sign: MathmlNode = { type: "mo", value: this.kind.symbol };
    return this.kind.isUnder
      ? { type: "munder", base, accentunder: true, underscript: sign }
      : { type: "mover", base, accent: true, overscript: sign };
  }
}

/** LaTeX and MathML have one line after the other. */
class UnderlineDoubleSc extends AccentSc {
  override toLatex(...args: Parameters<AccentSc["toLatex"]>): string {
    return `\\underline{${super.toLatex(...args)}}`;
  }

  /**
   * The first result is the base of the second, giving two nested munder nodes with one line each.
   */
  protected override decorate(base: MathmlNode): MathmlNode {
    return super.decorate(super.decorate(base));
  }
}

/**
 * Gives the symbol and a matching icon together, to be spread into a table entry. Fields written
 * after the spread win, which is how \grave keeps its symbol but shows another character in its
 * icon.
 */
const over = (symbol: string, height?: number): Pick<AccentKind, "symbol" | "icon"> => ({
  symbol,
  icon: <OverIcon symbol={symbol} height={height} />,
});
/**
 * The short and long LaTeX forms, shared by two commands each, so \hat and \widehat write the same
 * text for the same value.
 */
const hat = ["\\hat", "\\widehat"] as const;
const tilde = ["\\tilde", "\\widetilde"] as const;

/**
 * The key is the command stored in the model and the name of the first palette entry. The order of
 * the keys is also the order of the exported definitions. A latex value ending in a braced sign,
 * as with \stackrel, leaves the value to follow as the next argument.
 */
const kinds: Readonly<Record<string, AccentKind>> = {
  "\\acute": { ...over("´", 6), view: Accent },
  "\\breve": { ...over("˘", 6), view: Accent },
  "\\check": { ...over("ˇ", 6), view: Accent },
  "\\dot": { ...over("."), view: Accent },
  "\\ddot": { ...over(".."), view: Accent },
  "\\dddot": { ...over("..."), view: Accent },
  "\\ddddot": { ...over("...."), view: Accent },
  "\\grave": { ...over("`"), icon: <OverIcon symbol="ˋ" height={6} />, view: Accent },
  "\\ring": { ...over("˚"), view: Accent, latex: "\\mathring", latexAlias: "\\mathring" },
  "\\small-hat": {
    ...over("ˆ", 6),
    view: Accent,
    latex: "\\hat",
    filterTag: "hat",
    description: "small hat",
  },
  "\\small-tilde": {
    ...over("˜", 6),
    view: Accent,
    latex: "\\tilde",
    filterTag: "tilde",
    description: "small tilde",
  },

  "\\hat": { ...over("^"), view: WideHat, latex: hat },
  "\\widehat": { ...over("^"), view: WideHat, latex: hat },
  "\\tilde": { ...over("~", 10), view: WideTilde, latex: tilde },
  "\\widetilde": { ...over("~"), view: WideTilde, latex: tilde },
  "\\overarc": {
    ...over("⏜"),
    view: OverArc,
    latex: "\\wideparen",
    aliases: ["\\overparen"],
    latexAlias: "\\wideparen",
  },

  "\\overleftarrow": { ...over("←", 10), view: OverArrow },
  "\\overrightarrow": {
    ...over("→", 10),
    view: OverArrow,
    latex: ["\\vec", "\\overrightarrow"],
    aliases: ["\\vec"],
  },
  "\\over-left-right-arrow": {
    ...over("↔", 10),
    view: OverArrow,
    latex: "\\stackrel {\\leftrightarrow}",
  },
  "\\overrightharpoondown": {
    ...over("⇁", 10),
    view: OverArrow,
    latex: "\\stackrel {\\rightharpoondown}",
  },
  "\\overrightharpoonup": {
    ...over("⇀", 10),
    view: OverArrow,
    latex: "\\stackrel {\\rightharpoonup}",
  },
  "\\overline": { symbol: "¯", icon: <OverlineIcon />, view: Overline, aliases: ["\\bar"] },

  "\\underarc": {
    symbol: "⏝",
    icon: <UnderIcon shape="arc" />,
    isUnder: true,
    view: UnderArc,
    latex: "\\underparen",
    aliases: ["\\underparen"],
  },
  "\\underline": { symbol: "_", icon: <UnderIcon shape="line" />, isUnder: true, view: Underline },
};

/**
 * The double underline needs its own class and so is added outside the table, after all the plain
 * kinds.
 */
export const accentDefinitions: readonly SymbolDefinition[] = [
  ...Object.entries(kinds).map(([command, kind]) => new AccentSc(command, kind)),
  new UnderlineDoubleSc("\\underline-double", {
    symbol: "_",
    icon: <UnderIcon shape="double-line" />,
    isUnder: true,
    view: Underline,
    latex: "\\underline",
    filterTag: "underline",
  }),
];
