/*
 * Shows the font list as one select box whose rows mix font keys with two keys that stand for
 * local fonts. The rows are built anew from the props on each render, and a choice comes back
 * through one handler, which either reports a font key or asks for the list of local fonts. No
 * state is kept here, so the font shown changes only when the caller passes a new fontName.
 */
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { TextFontKey } from "../model/records/types.ts";
import { SelectBox, type SelectBoxItem } from "../ui/controls/SelectBox.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import "./styleSelects.css";

interface FontNameSelectProps {
  readonly fontName: TextFontKey;
  readonly onFontNameChange: (key: string) => void;
  /** Opens the list of the machine's own fonts; without it there is no such choice. */
  readonly onRequestLocalFont?: (() => void) | undefined;
  /** Offers the document's own font. */
  readonly showDefault?: boolean;
  readonly width?: number;
  readonly expansionWidth?: number;
}

const shippedFonts = [
  "pcr",
  "helvet",
  "ptm",
  "cmun-serif",
  "thickercm-serif",
  "cmun-sans",
  "cmun-typewriter",
] as const;
/**
 * This key and the next one name rows, not fonts. They must never reach onFontNameChange, which is
 * why choose sorts them out.
 */
const currentLocal = "--local-custom";
const selectLocal = "--local-select-font";

/** The text fonts, each name in its own letters. */
export function FontNameSelect(props: FontNameSelectProps) {
  const { fontName, onFontNameChange, onRequestLocalFont, showDefault } = props;
  // A local font is an object with a name, not a plain key, so its row goes under currentLocal and
  // the select box still compares strings.
  const localFont = mathFontTables.isLocalFont(fontName) ? fontName : undefined;
  const canSelectLocal = onRequestLocalFont && appEnvironment.supportLocalCustomFonts();
  const keys = [...(showDefault ? ["default"] : []), ...shippedFonts];
  const items: SelectBoxItem<string>[] = [
    ...keys.map((key) => ({ key, value: mathFontTables.textFontDisplayFromKey(key) })),
    ...(localFont
      ? [
          {
            key: currentLocal,
            value: `${mathFontTables.getFontNameWithoutQuote(localFont.name)} (*)`,
          },
        ]
      : []),
    ...(canSelectLocal ? [{ key: selectLocal, value: "Select Local Fonts..." }] : []),
  ];
  // Choosing the row of the current local font reports nothing, because that font is already in
  // use.
  const choose = (key: string) => {
    if (key === selectLocal) onRequestLocalFont?.();
    else if (key !== currentLocal) onFontNameChange(key);
  };
  return (
    <SelectBox
      title={toolbarTooltips.getToolTipByKey("font-name")}
      variant="compact"
      width={props.width ?? 100}
      expansionWidth={props.expansionWidth ?? 200}
      data={items}
      value={localFont ? currentLocal : (fontName as string)}
      onChange={choose}
      onRenderValue={(item) => item.value}
      onRenderItem={({ key, value }) =>
        key === selectLocal ? (
          <span className="select-local-fonts">{value}</span>
        ) : (
          <span
            style={{
              // The document's own font may be any: its row is in the letters of the list.
              fontFamily:
                key === "default"
                  ? undefined
                  : mathFontTables.textFontFamilyFromKey(key === currentLocal ? localFont : key),
            }}
          >
            {value}
          </span>
        )
      }
    />
  );
}
