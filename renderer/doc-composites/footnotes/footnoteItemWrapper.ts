import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, LineModel, PageSettings } from "../../model/records/types.ts";
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";

export interface FootnoteItem {
  readonly id: string;
  readonly lines: readonly LineModel[];
  readonly prefixText: string;
}

/** A footnote with the document that its entry shows. */
export interface WrappedFootnote {
  readonly item: FootnoteItem;
  readonly model: EditorModel;
  readonly settings: PageSettings;
}

const emptyLine: LineModel = { id: "flineIe", blocks: [] };

/** Footnotes are set somewhat smaller than the document. */
export const footnoteItemWrapper = {
  getPageSettings: (settings: MergedPageSettings): PageSettings => ({
    ...settings,
    fontSize: settings.fontSize * 0.9,
    mathFontSize: settings.mathFontSize * 0.9,
    paragraph: undefined,
  }),

  /** An entry that shows the same stays the same record, so that its editor isn't drawn again. */
  detect(
    items: readonly FootnoteItem[],
    settings: PageSettings,
    previous: readonly WrappedFootnote[] = [],
  ): readonly WrappedFootnote[] {
    const known = new Map(previous.map((wrapped) => [wrapped.item.id, wrapped]));
    return items.map((item) => {
      const last = known.get(item.id);
      const isSame =
        last?.item.lines === item.lines &&
        last.item.prefixText === item.prefixText &&
        last.settings === settings;
      if (isSame) return last;
      const lines = item.lines.length > 0 ? item.lines : [emptyLine];
      return { item, settings, model: { id: item.id, lines, pageSettings: settings } };
    });
  },

  /** What the dialog begins with. */
  createModel: (
    lines: readonly LineModel[] | undefined,
    pageSettings: PageSettings,
  ): EditorModel => ({
    id: "fid",
    lines: lines?.length ? lines : modelFactory.createEmptyEditor().lines,
    pageSettings,
  }),
};
