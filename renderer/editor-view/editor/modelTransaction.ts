import type { EditorModel } from "../../model/records/types.ts";
import { EditorHandler } from "./EditorHandler.ts";
import type { AllEditorHandlers, HistoryEntry } from "./handlers.ts";

type TransactionParts = Parameters<AllEditorHandlers["modelTransaction"]["set"]>;

/** Applies several parts of a document in one state update. */
export class ModelTransaction extends EditorHandler {
  set(
    model: TransactionParts[0],
    pageSettings: TransactionParts[1],
    theoremInfo: TransactionParts[2],
    selection?: Pick<HistoryEntry, "mainSelected" | "extendedMainSelected">,
  ): void {
    const base = model === "unchanged" ? this.getState().mainModel : model;
    const next: EditorModel = {
      ...base,
      ...(pageSettings !== "unchanged" && { pageSettings }),
      ...(theoremInfo !== "unchanged" && { theoremInfo }),
    };
    const isSame = pageSettings === "unchanged" && theoremInfo === "unchanged";
    this.target.setMainModel(isSame ? base : next, selection);
  }
}
