/*
 * Offers two forms for an added language, one for preset languages and one for languages the user
 * describes. Both are controlled by the language prop: each input yields a whole new record
 * through onChange, and both leave the dictionary files to DictionarySourceEditor. The one piece
 * of local state is the typed text of the Unicode ranges, which is filled when the form is mounted
 * and does not follow later changes of the record.
 */
import { Component, type ReactNode } from "react";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import type { AddedDictionary } from "../../model/records/types.ts";
import { FormField, TextArea, TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DictionarySourceEditor } from "./DictionarySourceEditor.tsx";
import { unicodeRanges } from "./unicodeRanges.ts";

interface LanguageEditorProps {
  readonly language: AddedDictionary;
  readonly onChange: (language: AddedDictionary) => void;
}

/**
 * Built once, when the module loads, since the preset languages are the same for each editor.
 */
const presetItems = Array.from(spellLanguages.presetLanguages.keys(), (key) => ({
  key,
  value: spellLanguages.langToDisplay(key),
}));
const rangesItems = [
  { key: "all", value: "All" },
  { key: "custom", value: "Custom" },
] as const;
/**
 * Longer input is cut while it is typed or pasted; the limits count string units, as slice does.
 */
const longestCode = 10;
const longestName = 50;

/** A language that the program knows, with a dictionary of the user's choice. */
export function PresetLanguageEditor({ language, onChange }: LanguageEditorProps) {
  // A new choice replaces only lang. The id and the source stay, and the address shown for a
  // "tv-url" source follows, because it is computed from lang.
  return (
    <>
      <FormField label="Language:">
        <SelectBox
          width={250}
          itemsStyle={{ maxHeight: 200 }}
          searchable
          data={presetItems}
          value={language.lang}
          onChange={(lang) => onChange({ ...language, lang })}
        />
      </FormField>
      <DictionarySourceEditor
        language={language}
        onChange={(dic) => onChange({ ...language, dic })}
      />
    </>
  );
}

/** A language that the user describes. */
export class DefinedLanguageEditor extends Component<
  LanguageEditorProps,
  { readonly ranges: string }
> {
  // What is typed stays as it is; only its meaning goes into the record.
  override state = { ranges: unicodeRanges.format(this.props.language.unicodeRanges ?? []) };

  override render(): ReactNode {
    const { language, onChange } = this.props;
    // Lays the changed fields over the record from the current props, so the other fields keep
    // their values.
    const change = (part: Partial<AddedDictionary>) => onChange({ ...language, ...part });
    return (
      <>
        <FormField label="Language Code:">
          <TextInput
            spellCheck={false}
            value={language.lang}
            onChange={({ target }) => change({ lang: target.value.slice(0, longestCode) })}
          />
        </FormField>
        <FormField label="Language Name:">
          <TextInput
            spellCheck={false}
            value={language.name ?? ""}
            onChange={({ target }) => change({ name: target.value.slice(0, longestName) })}
          />
        </FormField>
        <FormField label="Unicode Ranges:">
          <SelectBox
            width={250}
            data={rangesItems}
            value={language.unicodeRangesType ?? "all"}
            onChange={(unicodeRangesType) => change({ unicodeRangesType })}
          />
        </FormField>
        {language.unicodeRangesType === "custom" && (
          <FormField label="Unicode Ranges:" labelHidden>
            <TextArea
              className="unicode-ranges"
              spellCheck={false}
              value={this.state.ranges}
              onChange={({ target }) => {
                this.setState({ ranges: target.value });
                // Parsed on each keystroke, so the record may hold half-typed ranges; findProblem
                // in dictionaryRecords judges them.
                change({ unicodeRanges: unicodeRanges.parse(target.value) });
              }}
            />
          </FormField>
        )}
        <DictionarySourceEditor language={language} onChange={(dic) => change({ dic })} />
      </>
    );
  }
}
