/*
 * Copies a model with page settings that carry the numbering of an imported LaTeX text, and
 * returns the same model when the text sets neither option.
 */
import type { LatexSettings } from "../conversion/reading/latexGrammar.ts";
import { unnumberedSections } from "../format/sectionTemplates.ts";
import type { EditorModel } from "../model/records/types.ts";

/** The document with its headings and equations counted as an imported text says. */
export function withCounting(
  model: EditorModel,
  { equationNumbering, hasPlainHeadings }: LatexSettings,
): EditorModel {
  if (!equationNumbering && !hasPlainHeadings) return model;
  const { pageSettings } = model;
  // Spreading a falsy value adds nothing, so a setting that isn't given stays as it was, as do the
  // other math tags.
  const counting = {
    ...(hasPlainHeadings && { pageSection: unnumberedSections }),
    ...(equationNumbering && {
      mathTags: { ...pageSettings?.mathTags, autoNumberingType: equationNumbering },
    }),
  };
  return { ...model, pageSettings: { ...pageSettings, ...counting } };
}
