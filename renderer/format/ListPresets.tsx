/*
 * Offers list markers in two grids, one that sets the markers of all levels at once and one that
 * sets the marker of single items, both read from the entry that kind picks in listKinds. Choices
 * go straight out through the callbacks, and no state is held here. With line given, the captions
 * change and the Skip cell and the default settings row appear; the form that restarts the
 * numbering also needs the kind "order".
 */
import { parseNumberOr } from "../model/environment/numericText.ts";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { ListType, TextFontKey } from "../model/records/types.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import { Button } from "../ui/controls/Button.tsx";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { CustomValueForm } from "./CustomValueForm.tsx";
import { type ListKind, listKinds } from "./listKinds.ts";
import { MarkerCell, PresetPreviewItem } from "./PresetPreviewItem.tsx";

interface ListPresetsProps {
  readonly kind: ListKind;
  readonly textFont: TextFontKey;
  /** Marks its template. */
  readonly listType?: ListType;
  /** Gets the markers of the four levels. */
  readonly onSelectBullets: (markers: readonly string[]) => void;
  readonly onSelectSingleBullet: (marker: string) => void;
  /** The marker is none of those that are shown. */
  readonly onMoreSelect: () => void;
  /** What only a list in the document has; the choice of new lists' markers goes without. */
  readonly line?: {
    /**
     * Counted from 0, so 4 stands for the number 5. Undefined means that no number is set; 0 is a
     * set number like the others.
     */
    readonly listItemResetIndex: number | undefined;
    readonly onResetNumbering: (index: number | undefined) => void;
    readonly onDefaultSettingsSelect: () => void;
  };
}

/** The markers to choose from: for whole lists as small pictures, and for single items. */
export function ListPresets(props: ListPresetsProps) {
  const { kind, textFont, listType, line, onSelectBullets, onSelectSingleBullet, onMoreSelect } =
    props;
  const { templates, markers, builtInMarkers } = listKinds[kind];
  const fontFamily = mathFontTables.textFontFamilyFromKey(textFont);
  // String joins an array with commas, so templates are compared by their markers and not by
  // identity. A listType equal to kind stands for the built-in markers, which is why those are put
  // in its place before the comparison. Without a listType this is the text "undefined", which has
  // no comma and so equals no template of several markers.
  const current = String(listType === kind ? builtInMarkers : listType);
  return (
    <div className="format-presets">
      <div className="caption">{line ? "Change Templates for related lines" : "All levels"}</div>
      <div className="preset-grid">
        {templates.map((template) => (
          <PresetPreviewItem
            key={template.join()}
            ariaLabel={template.join(" ")}
            fontFamily={fontFamily}
            selected={current === String(template)}
            getPrefix={(level, counters) => listBullets.getBuletText(template, level, counters)}
            onSelect={() => onSelectBullets(template)}
          />
        ))}
      </div>
      <div className="caption">{line ? "Change List Item for selected lines" : "This level"}</div>
      <div className="marker-cells">
        {markers.map((marker) => (
          <MarkerCell
            key={marker}
            text={marker}
            style={{ fontFamily }}
            onSelect={() => onSelectSingleBullet(marker)}
          />
        ))}
        {line && (
          <MarkerCell
            text="Skip"
            title="No marker: the line stays in its list and isn't counted"
            onSelect={() => onSelectSingleBullet("Skip")}
          />
        )}
        <MarkerCell
          text="More ..."
          className="more"
          title="Any character as marker"
          onSelect={onMoreSelect}
        />
      </div>
      {line && kind === "order" && <NumberingRestart {...line} />}
      {line && (
        <div className="preset-row">
          Default settings:
          <Button compact {...pressOrKey(false, line.onDefaultSettingsSelect)}>
            Change
          </Button>
        </div>
      )}
    </div>
  );
}

/** People count from 1, lines from 0. */
function NumberingRestart({
  listItemResetIndex: index,
  onResetNumbering,
}: NonNullable<ListPresetsProps["line"]>) {
  // Reset is tested against undefined and not for a falsy index, since a list set to start at 1
  // has index 0 and must still offer it. Without an index the form shows 1.
  return (
    <div className="preset-row">
      {index !== undefined && (
        <Button
          compact
          title="The number that follows from its place in the list"
          {...pressOrKey(false, () => onResetNumbering(undefined))}
        >
          Reset
        </Button>
      )}
      <CustomValueForm
        fields={[{ label: "Start numbering at", value: (index ?? 0) + 1 }]}
        onApply={([text]) => {
          // The number is rounded, held between 1 and 9999, and only then moved down to count from
          // 0: 12.6 becomes 13 and goes out as 12, 0 becomes 1 and goes out as 0, and 20000 goes
          // out as 9998.
          const first = Math.round(parseNumberOr(text, 1));
          onResetNumbering(Math.min(Math.max(first, 1), 9999) - 1);
        }}
      />
    </div>
  );
}
