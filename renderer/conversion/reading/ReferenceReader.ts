import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { sectionRefTemplate } from "../../model/records/sectionRefRecords.ts";
import type { Block } from "../../model/records/types.ts";
import { createUnknown, referenceCommands } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import type { LineBuilder } from "./LineBuilder.ts";
import type { LabelTarget } from "./latexLabels.ts";
import type { TextContext } from "./TextReader.ts";

/** What a text says before a number that the reference shows with its word. */
const names = {
  figure: [
    ...["Figure", "Figures", "Fig.", "Figs.", "Drawing", "Drawings"],
    ...["Figura", "Abbildung", "Abb.", "Рис."],
  ],
  table: ["Table", "Tables", "Tab.", "Tabelle", "Tableau", "Tabla", "Tabela", "Табл."],
};
/** Beside the names that the document has for them. */
const theoremWords = [
  ...["Thm.", "Thms.", "Thm", "Lem.", "Prop.", "Props.", "Cor.", "Conj.", "Def.", "Ex.", "Rem."],
  ...["Satz", "Korollar", "Folgerung", "Vermutung", "Beispiel", "Bsp.", "Bemerkung", "Bem."],
  ...["Théorème", "Lemme", "Corollaire", "Définition", "Teorema", "Lema", "Definición"],
];
const captionReferences = {
  drawing: "\\diagram-caption-ref",
  figure: "\\image-caption-ref",
  table: "\\table-caption-ref",
};

/** Joins the references and citations of a text to what they mean. */
export class ReferenceReader {
  /** Of the theorem, the table or the heading that is being read, when it has a label. */
  targetId: string | undefined;
  /** The letter of the picture that the last reference means, in a figure of several. */
  part = "";
  /** Of the next equation, when the label of its group was read. */
  private nextTagId: string | undefined;
  private readonly read = new Set<string>();
  private readonly source: LatexSource;
  private readonly output: LineBuilder;
  private readonly context: TextContext;
  /** As references have them, the longest first. */
  private readonly theoremNames: readonly string[];

  constructor(source: LatexSource, output: LineBuilder, context: TextContext) {
    this.source = source;
    this.output = output;
    this.context = context;
    this.theoremNames = Array.from(context.theorems.values(), ({ name }) => [
      name,
      // "Problem 3" is an open one
      ...(/(?<= )\p{L}{3,}$/u.exec(name) ?? []),
    ])
      .flatMap((names) => names.flatMap((name) => [name, toPlural(name)]))
      .concat(theoremWords)
      .sort((a, b) => b.length - a.length);
  }

  readLabel(): void {
    const label = this.source.expect(/(?:\[\w+\])?\s*\{\s*([^{}]*?)\s*\}/y)[1] as string;
    const target = this.context.labels.get(label);
    if (this.read.has(label)) return;
    this.read.add(label);
    if (target?.kind === "other") this.output.addBlocks([createUnknown(`\\label{${label}}`)]);
    else if (target?.kind === "equation") this.nextTagId = target.id;
    else if (
      target?.kind === "figure" ||
      target?.kind === "table" ||
      target?.kind === "theorem" ||
      this.output.lineStyle.listType === "section"
    ) {
      this.targetId = target?.id;
    } else if (target) this.output.nameHeading(target.id);
  }

  /** The tag of an equation, by the label that it may have. */
  getTagId(label?: string): string {
    const target = label === undefined ? undefined : this.context.labels.get(label.trim());
    if (target?.kind === "equation") return target.id;
    const tagId = this.nextTagId ?? idGenerator.nextTagId();
    this.nextTagId = undefined;
    return tagId;
  }

  /** Behind the command. Nothing when the text has no such label. */
  find(command: string): Block | undefined {
    if (!referenceCommands.test(command)) return undefined;
    const label = this.source.look(/\s*\{\s*([^{}]*?)\s*\}/y)?.[1] ?? "";
    const target = this.context.labels.get(label) ?? this.context.findLabel?.(label);
    if (!target || target.kind === "other") return undefined;
    this.source.skipGroup();
    this.part = target.part ?? "";
    return this.create(target, command === "\\ref");
  }

  /** @param isNumber the text has the word before it */
  private create({ id, isGroup, kind }: LabelTarget, isNumber: boolean): Block {
    if (kind === "equation") {
      if (isNumber) this.dropParenthesis();
      const group = isGroup && { isGroupRef: true };
      return { ...modelFactory.createComposite("\\tag-ref"), refTagId: id, ...group };
    }
    if (kind === "theorem" || kind === "exercise") {
      if (kind === "theorem") this.dropName(this.theoremNames);
      return { ...modelFactory.createComposite("\\theorem-ref"), refTagId: id };
    }
    if (kind === "figure" || kind === "drawing" || kind === "table") {
      this.dropName(names[kind === "table" ? kind : "figure"]);
      return { ...modelFactory.createComposite(captionReferences[kind]), refTagId: id };
    }
    // Written otherwise, the word stays the text's
    const isShown = /Section[ \u00a0]$/.test(this.output.blocks.at(-1)?.text ?? "");
    const hasWord = !isNumber || (isShown && this.dropName(["Section"]));
    const display = hasWord ? undefined : { display: sectionRefTemplate.prefix };
    const refSettings = { sectionLineId: id, ...display };
    return { ...modelFactory.createComposite("\\section-ref"), refSettings } as Block;
  }

  /** References to equations have their own. */
  private dropParenthesis(): void {
    const last = this.output.blocks.at(-1);
    if (!last?.type && last?.text.endsWith("(") && this.source.take(/\)/y)) this.output.cutText(1);
  }

  /** References to theorems and captions show it themselves. */
  private dropName(words: readonly string[]): boolean {
    const last = this.output.blocks.at(-1);
    const text = last?.type ? "" : (last?.text ?? "");
    const before = text.replace(/[ \u00a0]{1,9}$/, "");
    if (before === text) return false;
    const name = words.find((word) => endsWithWord(before, word));
    if (name) this.output.cutText(text.length - before.length + name.length);
    return name !== undefined;
  }
}

/** Of English words: "Corollaries" and "Lemmas". */
const toPlural = (word: string): string => `${word.replace(/y$/, "ie")}s`;

/** "Vegetable" is no table. */
export function endsWithWord(text: string, word: string): boolean {
  const start = text.length - word.length;
  const isSame = text.slice(start).toLowerCase() === word.toLowerCase();
  return start >= 0 && isSame && !/\p{L}/u.test(text[start - 1] ?? "");
}
