/*
 * Draws the panel with a code block's language, line numbers, theme, background and font size. It
 * keeps no state: values come from the block, and each control calls onChange with just the fields
 * it changes, for the owner to merge. Theme and background are tied together, as choosing a theme
 * also sets its background.
 */
import type { ReactNode } from "react";
import { SettingsPanel } from "../../editor-view/SettingsPanel.tsx";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { fontSizePixelOptions } from "../../fields/fontSizePixelOptions.ts";
import "../../math-composites/elements.ts";
import {
  type CodeSectionBlock,
  type CodeTheme,
  codeLanguages,
} from "../../conversion/codeLanguages.ts";
import type { CustomLanguageProvider } from "../../model/records/codeLanguageRecords.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";

interface CodeSectionSettingsProps {
  /**
   * CodeSection passes it with the theme worked out, so on a dark page the panel can show "Night"
   * though the block stores no theme.
   */
  readonly block: CodeSectionBlock;
  readonly zoom: DocZoomContainer;
  /** Without it the user can't have languages of their own. */
  readonly customLanguageProvider: CustomLanguageProvider | undefined;
  readonly requestPickerSettings: () => ColorPickerSettings;
  /**
   * The merge is shallow, which is why the controls below spread codeBlockStyle before they set
   * bgColor; otherwise its other styles would be lost.
   */
  readonly onChange: (changed: Partial<CodeSectionBlock>) => void;
  /**
   * The panel only asks for the dialog; CodeSection holds the flag and draws it.
   */
  readonly onOpenLanguages: () => void;
}

/**
 * The keys are stored in the block and also name a CSS class there, "theme-" and the key, so
 * renaming one affects saved blocks and the style sheet.
 */
const themes: readonly { readonly key: CodeTheme; readonly value: string }[] = [
  { key: "default", value: "Default" },
  { key: "tomorrow-night", value: "Night" },
];

/**
 * Used in two ways: stored as the background when a theme is chosen, replacing a colour the user
 * had picked, and shown in the colour field while the block has none of its own. The Record type
 * demands an entry for each theme.
 */
const themeBackgrounds: Readonly<Record<CodeTheme, string>> = {
  default: "rgb(238, 238, 237)",
  "tomorrow-night": "#2d2d2d",
};

/**
 * The key -1 matches the default for a missing fontSize below, so a block without a size shows
 * "Default". Choosing that entry stores -1, which CodeSection reads the same way.
 */
const fontSizes = [{ key: -1, value: "Default" }, ...fontSizePixelOptions];

export function CodeSectionSettings(props: CodeSectionSettingsProps): ReactNode {
  const { block, customLanguageProvider: provider, onChange, zoom } = props;
  // These defaults are for display; nothing is written to the block until the user changes a
  // control. The background control then sends the theme along with the colour: a colour alone
  // would end the following of a dark page and turn a block shown as "Night" into "default".
  const { codeBlockStyle, fontSize = -1, lineNumber = false, theme = "default" } = block;
  const chooseLanguage = (key: string) => {
    const language = codeLanguages.findLanguage(key, provider);
    // A key that no language answers to changes nothing, and the select box goes on showing the
    // block's language.
    if (language) onChange({ language });
  };
  return (
    <SettingsPanel zoom={zoom} className="code-section-settings">
      <div>
        <span className="first-label">Language: </span>
        <SelectBox
          data={codeLanguages.buildLangSelectItems(block, provider)}
          value={codeLanguages.getLanguageKey(block)}
          width={110}
          expansionWidth={150}
          itemsStyle={{ maxHeight: 300, overflowY: "auto" }}
          ariaLabel="Language"
          onChange={chooseLanguage}
        />
        <span>Line Number: </span>
        <CheckBox
          checked={lineNumber}
          ariaLabel="Line Number"
          onValueChanged={(checked) => onChange({ lineNumber: checked })}
        />
        {provider && (
          <Button compact style={{ width: 142 }} onClick={props.onOpenLanguages}>
            Custom Languages
          </Button>
        )}
      </div>
      <div>
        <span className="first-label">Theme: </span>
        <SelectBox
          data={themes}
          value={theme}
          width={110}
          ariaLabel="Theme"
          onChange={(key) =>
            onChange({
              theme: key,
              codeBlockStyle: { ...codeBlockStyle, bgColor: themeBackgrounds[key] },
            })
          }
        />
        <span>Background: </span>
        <ColorSelect
          title="Background"
          value={codeBlockStyle?.bgColor ?? themeBackgrounds[theme]}
          requestPickerSettings={props.requestPickerSettings}
          stopPropagation
          onItemSelect={(color) =>
            onChange({ theme, codeBlockStyle: { ...codeBlockStyle, bgColor: color ?? undefined } })
          }
        />
        <span>Font Size: </span>
        <SelectBox
          data={fontSizes}
          value={fontSize}
          width={80}
          itemsStyle={{ height: 200, overflowY: "auto", fontSize: 12 }}
          ariaLabel="Font Size"
          onChange={(size) => onChange({ fontSize: size })}
        />
      </div>
    </SettingsPanel>
  );
}
