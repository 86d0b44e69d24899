/*
 * Shows the numbering templates for headings as a grid of previews, with two cells below for the
 * advanced settings and the default. It keeps no state: the marked template follows from
 * pageSection, and a choice goes out through onPageSectionChange, so the mark moves once the owner
 * passes the new value back in. Each preview builds its prefixes from its own template, not from
 * the current one.
 */
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { PageSection, TextFontKey } from "../model/records/types.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import { MarkerCell, PresetPreviewItem } from "./PresetPreviewItem.tsx";
import { sectionTemplates } from "./sectionTemplates.ts";

interface SectionTemplatesProps {
  readonly textFont: TextFontKey;
  /** Marks its template. */
  readonly pageSection: PageSection;
  readonly onPageSectionChange: (pageSection: PageSection) => void;
  readonly onOpenAdvancedSettings: () => void;
  readonly onSetCurrentSectionAsDefault: () => void;
}

/** How the headings of the whole document are numbered. */
export function SectionTemplates(props: SectionTemplatesProps) {
  const fontFamily = mathFontTables.textFontFamilyFromKey(props.textFont);
  // Compared as JSON text, so an equal copy of a template counts as selected too. Key order
  // matters: the same values under differently ordered keys don't match.
  const current = JSON.stringify(props.pageSection);
  return (
    <div className="format-presets">
      <div className="caption">Change Section Templates for whole Document</div>
      <div className="preset-grid">
        {sectionTemplates.map(({ label, pageSection }) => (
          <PresetPreviewItem
            key={label}
            ariaLabel={label}
            fontFamily={fontFamily}
            noMarginOnLevels
            selected={JSON.stringify(pageSection) === current}
            getPrefix={(level, counters) => listBullets.getSection(level, counters, pageSection)}
            onSelect={() => props.onPageSectionChange(pageSection)}
          />
        ))}
      </div>
      <MarkerCell
        text="Customize Sections"
        className="wide more"
        onSelect={props.onOpenAdvancedSettings}
      />
      <MarkerCell
        text="Set current Section as Default"
        className="wide muted"
        onSelect={props.onSetCurrentSectionAsDefault}
      />
    </div>
  );
}
