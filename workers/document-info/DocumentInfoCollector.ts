/*
 * Gives either every count of a model, or only its words and math sections. The short form can
 * also follow edits: "full-overall" stores one entry per line, and "overal-incremental" replaces
 * the entries of the edited lines and adds up all of them again. So a full-overall request with
 * the same counterId has to come before the first edit.
 */
import type { EditorModel, LineModel } from "../../renderer/model/records/types.ts";
import type {
  DocumentInfoAnswer,
  DocumentInfoCounts,
  DocumentInfoRequest,
  OverallCounts,
} from "../../renderer/spellcheck/types.ts";
import { mathCounter } from "./mathCounter.ts";
import { wordCounter } from "./wordCounter.ts";

/**
 * Answers how much a document holds. It remembers the counts of each line of the last model it
 * counted, so that an edit costs the lines that changed.
 */
export class DocumentInfoCollector {
  private lastOverallInfo:
    | { readonly counterId: string; readonly lines: OverallCounts[] }
    | undefined;

  answer(request: DocumentInfoRequest): DocumentInfoAnswer {
    switch (request.action) {
      case "full":
        return this.from(request.model);
      case "full-overall":
        return this.getOverall(request.counterId, request.model);
      case "overal-incremental":
        return this.incrementalOverall(request);
    }
  }

  private from(model: EditorModel): DocumentInfoCounts {
    return {
      ...wordCounter.countModel(model),
      lineBreaks: model.lines.length,
      ...mathCounter.countMathInfo(model),
    };
  }

  private getOverall(counterId: string, model: EditorModel): OverallCounts {
    this.lastOverallInfo = { counterId, lines: model.lines.map(countLine) };
    return sum(this.lastOverallInfo.lines);
  }

  private incrementalOverall({
    counterId,
    lineIndex,
    removed,
    lines,
  }: Extract<DocumentInfoRequest, { action: "overal-incremental" }>): OverallCounts | null {
    const known = this.lastOverallInfo;
    // Counts are kept for one counterId at a time. Null says that there is nothing to build on,
    // and leaves what is stored as it was.
    if (known?.counterId !== counterId) return null;
    // The index counts in the list as the previous edit left it, so edits must come in order and
    // without gaps. With three entries, lineIndex 1, removed 1 and two new lines, four entries
    // remain.
    known.lines.splice(lineIndex, removed, ...lines.map(countLine));
    return sum(known.lines);
  }
}

const countLine = (line: LineModel): OverallCounts => ({
  words: wordCounter.countLine(line).words,
  mathSections: mathCounter.countSections(line),
});

function sum(lines: readonly OverallCounts[]): OverallCounts {
  let words = 0;
  let mathSections = 0;
  for (const line of lines) {
    words += line.words;
    mathSections += line.mathSections;
  }
  return { words, mathSections };
}
