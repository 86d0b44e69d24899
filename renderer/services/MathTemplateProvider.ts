import { logService } from "../model/environment/logService.ts";
import { parseForeignJson, stringifyWithoutNotes } from "../model/records/savedDocument.ts";
import { storePaths } from "../model/records/storeTypes.ts";
import type { LineModel } from "../model/records/types.ts";
import { httpClient } from "./httpClient.ts";

export interface MathTemplates {
  /** Older records have none. */
  readonly tree?: TemplateFolder | undefined;
  readonly items: readonly MathTemplate[];
}

export interface TemplateFolder {
  readonly id: string;
  readonly name: string;
  readonly nodeType: "folder";
  readonly folders: readonly TemplateFolder[];
  readonly items: readonly TemplateItemNode[];
  readonly collapsed?: boolean | undefined;
}

/** Stands for the template with its id, whose name it has. */
export interface TemplateItemNode {
  readonly id: string;
  readonly name: string;
  readonly nodeType: "item";
}

export interface MathTemplate {
  readonly id: string;
  readonly name: string;
  readonly lines: readonly LineModel[];
  readonly description?: string | undefined;
}

/** The user's own pieces of mathematics, as the editor of one document reads and stores them. */
export class MathTemplateProvider {
  private data: MathTemplates = { items: [] };
  private cachedTemplate: string | undefined;
  private readonly templateChanged: (text: string) => void;

  /** The callback gets the text of the templates after every successful save. */
  constructor(templateChanged: (text: string) => void) {
    this.templateChanged = templateChanged;
  }

  getTemplates(): MathTemplates {
    return this.data;
  }

  /** Takes over the text of the user settings; one that can't be read changes nothing. */
  setTemplatesFromString(text: string | null | undefined) {
    if (!text || text === this.cachedTemplate) return;
    this.cachedTemplate = text;
    try {
      const parsed = parseForeignJson(text);
      // The older form is the bare list.
      const record = Array.isArray(parsed) ? { items: parsed } : (parsed as MathTemplates | null);
      if (!Array.isArray(record?.items)) throw new Error("The text holds no templates");
      this.data = record;
    } catch (error) {
      logService.error(error);
    }
  }

  async saveTemplates(templates: MathTemplates): Promise<void> {
    const text = stringifyWithoutNotes(templates);
    await httpClient.httpPut(storePaths.mathTemplates, text);
    this.data = templates;
    this.templateChanged(text);
  }
}
