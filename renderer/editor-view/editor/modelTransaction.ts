/*
 * Joins a model, page settings and theorem info into a single `setMainModel` call, each part of
 * which may be "unchanged".
 */
import type { EditorModel, PageSettings, TheoremInfo } from "../../model/records/types.ts";
import { EditorHandler } from "./EditorHandler.ts";
import type { HistoryEntry } from "./handlers.ts";

type Part<T> = T | "unchanged";

/** Applies several parts of a document in one state update. */
export class ModelTransaction extends EditorHandler {
  set(
    model: Part<EditorModel>,
    pageSettings: Part<PageSettings>,
    theoremInfo: Part<TheoremInfo>,
    selection?: Pick<HistoryEntry, "mainSelected" | "extendedMainSelected">,
  ): void {
    // The replaced parts below are laid over this base and win over its own.
    const base = model === "unchanged" ? this.getState().mainModel : model;
    const next: EditorModel = {
      ...base,
      ...(pageSettings !== "unchanged" && { pageSettings }),
      ...(theoremInfo !== "unchanged" && { theoremInfo }),
    };
    // With both extras unchanged the base itself is passed on, so it keeps its identity.
    const isSame = pageSettings === "unchanged" && theoremInfo === "unchanged";
    this.target.setMainModel(isSame ? base : next, selection);
  }
}
