/*
 * Defines the `\exercise` symbol: its entry for the registry, its empty model, its view and its
 * LaTeX. Model and view are made elsewhere and only joined here. For LaTeX the number is worked
 * out from all documents of the export, while the labels come from the page settings, as on
 * screen.
 */
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import { type ExerciseBlock, exerciseModel } from "../../model/records/exerciseModel.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { ModelMeta } from "../../model/records/types.ts";
import { worksheetLabelsModule } from "../../model/records/worksheetLabelsModule.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import { Exercise } from "./Exercise.tsx";

/** A question to students with a hint and a solution, from which worksheets are made. */
export class ExerciseSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\exercise"],
    symbol: "Exercise",
    description: "Worksheet question, hint and worked solution",
    insertInTextModeOnly: true,
  });

  getSymbolInfo = () => this.info;
  getViewComponent = () => Exercise;
  override getModel = () => exerciseModel.createExerciseModel();
  toModel = () => this.getModel();
  /**
   * The question is the element that takes the selection when an exercise is inserted over one,
   * and the only one whose `onRemove` differs from the others.
   */
  override getModelMeta = (): ModelMeta => ({
    text: "\\exercise",
    keyInsertOnSelection: "question",
    elements: {
      question: { onRemove: "all" },
      hint: { onRemove: "not" },
      solution: { onRemove: "not" },
    },
  });

  /** Blank lines around it keep its neighbours out of its paragraphs. */
  toLatex(block: ExerciseBlock, options: ConvertOptions, writer: LatexWriter): string {
    const { elements, marks } = block;
    const { pageSettings } = options;
    const { hintHeading, solutionHeading } = worksheetLabelsModule.getWorksheetLabels(pageSettings);
    // A label goes through the writer as an editor of its own, so its characters are converted as
    // those of typed text are.
    const bold = (label: string) =>
      `\\textbf{${writer.toLatexFromEditor(modelFactory.createEditorWith(label), options)}}`;
    // Heading and marks form one paragraph, and the other five parts one each. Marks of 0 are
    // written; only undefined leaves out the brackets.
    const parts = [
      bold(getHeading(block.id, options)) +
        (marks === undefined ? "" : ` (${worksheetLabelsModule.formatMarks(pageSettings, marks)})`),
      writer.toLatexFromEditor(elements.question, options),
      bold(hintHeading),
      writer.toLatexFromEditor(elements.hint, options),
      bold(solutionHeading),
      writer.toLatexFromEditor(elements.solution, options),
    ];
    // Joining with two line breaks puts a blank line between parts, which LaTeX reads as a new
    // paragraph.
    return `\n${parts.join("\n\n")}\n`;
  }
}

function getHeading(id: string, { documents, pageSettings }: ConvertOptions): string {
  const number = getWrittenNumbers(documents).find("exercises", id);
  return worksheetLabelsModule.formatExerciseHeading(pageSettings, number);
}
