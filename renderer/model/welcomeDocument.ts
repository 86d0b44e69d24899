/*
 * Builds the model of a first document: one plain text line for each string, joined into an editor
 * model.
 */
import { modelFactory } from "./modelFactory.ts";
import { newDocumentVersion } from "./savedDocument.ts";
import type { EditorModel } from "./types.ts";

export const welcomeDocumentName = "Welcome Document";

/** The first document of a new store. */
export function createWelcomeDocument(): EditorModel {
  const lines = [
    "Welcome to Tolvane Notebook",
    "Write text and mathematics on one page, without any markup.",
    "Your documents stay on this computer. Press Ctrl+S, or Cmd+S on a Mac, to save.",
    "New here? Quick Start in the menu shows how to type mathematics.",
  ];
  // The version stands after the spread, so it replaces one that the factory's model may bring.
  return {
    ...modelFactory.createEditorWith(lines.map((text) => modelFactory.createPureTextLine(text))),
    version: newDocumentVersion,
  };
}
