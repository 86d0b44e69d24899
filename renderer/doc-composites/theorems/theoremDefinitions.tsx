/*
 * Defines two symbols for the editor, the theorem block and the reference to a theorem, and
 * exports an instance of each. A definition ties a command to its view, its model and its written
 * form. A theorem block stores just the key of its kind; `toLatex` looks up the name and the
 * environment in the theorem info when it writes. Renaming a kind therefore changes the output
 * without touching the blocks.
 */
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import { escapeLatexSigns } from "../../model/records/latexSigns.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import "../elements.ts";
import { latexReferences } from "../../conversion/writing/latexReferences.ts";
import { Theorem } from "./Theorem.tsx";
import { TheoremRef } from "./TheoremRef.tsx";

/** A numbered statement on lines of its own; the document says which kinds there are. */
class TheoremSc extends CustomSymbolComponent {
  getSymbol = (): string => "theorem";
  getViewComponent = () => Theorem;
  override getModelMeta = (): ModelMeta => ({
    text: "\\theorem",
    elements: { theorem: { onRemove: "all" } },
  });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\theorem"],
      symbol: "theorem",
      insertInTextModeOnly: true,
      renderSymbol: () => <theorem-symbol>Theorem</theorem-symbol>,
    });

  override getModel(info?: SymbolInfo): CompositeBlock {
    const block = super.getModel(info) as CompositeBlock;
    // Stores the key and not the kind itself, so that later edits of the kind reach this block
    // too. Without a theorem in the info the block stays as the base class made it.
    return info?.theorem ? { ...block, theoremKey: info.theorem.key } : block;
  }

  /**
   * Writes an environment for "latex-latex", bold and italic tags for "bbcode", and plain text for
   * other types. As plain text, a Lemma with the count 2 becomes "Lemma 2" followed by its
   * content.
   */
  toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { convertedInfo, textType, theoremInfo } = options;
    const content = converter.toLatexFromEditor(block.elements.theorem, options);
    const theorem = theoremRules.getTheoremOrDefault(block.theoremKey, theoremInfo);
    if (textType !== "latex-latex") {
      const number = getWrittenNumbers(options.documents).find("theorems", block.id);
      // A theorem without a number would leave a blank behind its name; `trimEnd` takes it away.
      const shown = `${theorem.name} ${number?.count ?? ""}`.trimEnd();
      return textType === "bbcode" ? `[b]${shown}[/b]  [i]${content}[/i]` : `${shown} ${content}`;
    }
    convertedInfo?.addRequiredTheorem(theorem.key, theoremInfo);
    const label = latexReferences.writeLabel("theorems", block.id, options);
    const isProof = theorem.env === "proof";
    const text = content.replace(/^\n|\n$/g, "");
    // "(Decay) Let" gives the start "(Decay) " and the name "Decay": the eight signs are cut from
    // the text below and the name goes into the option as `[Decay]`. Without a match `start` is
    // empty and the text stays whole. Proofs are left out, as their option is needed for the name
    // of the kind.
    const [start = "", given] = (!isProof && ownName.exec(text)) || [];
    // A proof kind with another name, such as Proof Sketch, passes it as the option. That name is
    // plain text and has to be escaped, whereas `given` was cut from content that is Latex
    // already.
    const other = isProof && theorem.name !== "Proof" ? escapeLatexSigns(theorem.name) : given;
    const name = other ? `[${other}]` : "";
    // LaTeX ends a proof with the sign itself
    const ended = isProof ? text.replace(/\\qed *$/, "") : text.slice(start.length);
    // A bracket would begin the name of the statement
    const body = /^\s*\[/.test(ended) ? `{}${ended}` : ended;
    const env = theoremRules.getEnvironment(theorem);
    // An empty body adds no line, so the end follows on the line right after the beginning.
    return `\\begin{${env}}${name}${label}\n${body && `${body}\n`}\\end{${env}}`;
  }
}

/** "(Decay) " before a statement that begins behind it; "(i) " and "(ZFC) implies" are a part of it. */
const ownName = /^\((\p{Lu}[^()[\]{}$\\\n]{2,60})\) (?=[\p{Lu}\p{Lo}$\\])/u;

/**
 * Has no elements to write in: the block just holds the id of its target in `refTagId`, and what
 * is shown or written is found through that id.
 */
class TheoremRefSc extends CustomSymbolComponent {
  getSymbol = (): string => "ref";
  getViewComponent = () => TheoremRef;
  override getModelMeta = (): ModelMeta => ({ text: "\\theorem-ref", elements: {} });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\theorem-ref"],
      symbol: "ref",
      description: "reference to theorem",
      insertInTextModeOnly: true,
      noFocusOnCloseAutoComplete: true,
      renderSymbol: () => <span>theorem-ref</span>,
    });

  override getModel(info?: SymbolInfo): CompositeBlock {
    // Starts from a bare composite and sets the target at once. Without an info the reference has
    // no target id.
    return { ...modelFactory.createComposite("\\theorem-ref"), refTagId: info?.tagId };
  }

  toLatex(block: CompositeBlock, options: ConvertOptions): string {
    return latexReferences.toTheorem(block, options);
  }
}

export const theoremDefinitions = [new TheoremSc(), new TheoremRefSc()];
