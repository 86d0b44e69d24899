/*
 * Sets the number of a note as a superscript in the text font of the given settings, for the
 * entries of the list and for the dialog alike.
 */
import type { ReactNode } from "react";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import type { PageSettings } from "../../model/records/types.ts";
import "./footnotes.css";

interface FootnotePrefixProps {
  readonly text: string;
  readonly settings: PageSettings;
}

/** The number in front of a note. */
export function FootnotePrefix({ settings, text }: FootnotePrefixProps): ReactNode {
  const fontFamily = mathFontTables.textFontFamilyFromKey(settings.fontName);
  return (
    <sup className="footnote-prefix" style={{ fontFamily }}>
      {text}
    </sup>
  );
}
