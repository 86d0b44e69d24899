/*
 * Lets the user choose between a line's default spacing and spacing of its own. The default is
 * worked out from the page settings and the line's kind, and its numbers are shown in the default
 * option. New numbers come from a form that sits inside the popup as one of its items and reports
 * through the same onChange.
 */
import { parseNumberOr } from "../model/environment/numericText.ts";
import type { ParagraphSpacing } from "../model/records/types.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import type { MergedPageSettings } from "../model/styles/pageSettingsDefaults.ts";
import { paragraphSpacing } from "../model/styles/paragraphSpacing.ts";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { CustomValueForm } from "./CustomValueForm.tsx";
import type { LineInfo } from "./lineContext.ts";

interface ParagraphSpacingSelectProps {
  readonly isRoot: boolean;
  readonly lineInfo: LineInfo;
  readonly pageSettings: Pick<MergedPageSettings, "paragraph">;
  /**
   * Undefined takes the line's own spacing away, so that the default applies again.
   */
  readonly onChange: (spacing: ParagraphSpacing | undefined) => void;
}

export function ParagraphSpacingSelect(props: ParagraphSpacingSelectProps) {
  const { isRoot, lineInfo, pageSettings, onChange } = props;
  const { listType, pSpacing } = lineInfo;
  const defaultSpacing = paragraphSpacing.extractParagraphSpacing(pageSettings, {
    isRoot,
    isListItem: listBullets.isBulletListType(listType),
    isSection: listType === "section",
  });
  // The line's own spacing replaces the default as a whole: if it has only "before", then "after"
  // is 0 and not the default's.
  const { before = 0, after = 0 } = pSpacing ?? defaultSpacing;
  // Applying hands over both sides together, even if only one was edited.
  const custom = (
    <CustomValueForm
      fields={[
        { label: "Before", value: before, unit: "em" },
        { label: "After", value: after, unit: "em" },
      ]}
      onApply={([beforeText, afterText]) =>
        onChange({ before: toSpacing(beforeText), after: toSpacing(afterText) })
      }
    />
  );
  return (
    <div className="line-menu-row">
      <span>Spacing: </span>
      <SelectBox
        variant="compact"
        width={110}
        expansionWidth={280}
        title="Paragraph Spacing"
        value={pSpacing ? "custom" : "default"}
        data={[
          { key: "default", value: `Default (${toText(defaultSpacing)})` },
          { key: "custom", value: `(${toText(pSpacing)})`, hidden: !pSpacing },
          { key: "custom-select", value: custom, noSelect: true },
        ]}
        onChange={(key) => onChange(key === "default" ? undefined : pSpacing)}
      />
    </div>
  );
}

/**
 * A missing side counts as 0, so { before: 0.5 } reads "0.5, 0".
 */
function toText(spacing: Partial<ParagraphSpacing> | undefined): string {
  return `${spacing?.before ?? 0}, ${spacing?.after ?? 0}`;
}

/**
 * Holds the typed number between 0 and 50: "-1" gives 0, "1.5" stays, and "60" gives 50.
 */
function toSpacing(text: string | undefined): number {
  return Math.min(Math.max(parseNumberOr(text), 0), 50);
}
