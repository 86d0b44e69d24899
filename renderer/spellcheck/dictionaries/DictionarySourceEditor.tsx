/*
 * Edits the dic part of a language: a select box for the kind of source and one field for each of
 * the two files. It holds no state; each input builds a complete new source and passes it to
 * onChange, and the new value comes back through the language prop. The fields can be typed in
 * only for "url"; for "fs" a button asks the host for a path, and for "tv-url" the address is
 * computed for display.
 */
import { Component, type ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import type { AddedDictionary, DictionarySource } from "../../model/records/types.ts";
import { httpClient } from "../../services/httpClient.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { dictionaryRecords } from "./dictionaryRecords.ts";

interface DictionarySourceEditorProps {
  readonly language: AddedDictionary;
  readonly onChange: (dic: DictionarySource) => void;
}

/**
 * Typed as a Record over the source types, so a new type without a label here does not compile.
 */
const sourceNames: Readonly<Record<DictionarySource["sourceType"], string>> = {
  "tv-url": "Tolvane Dictionary Source",
  url: "Dictionary Url",
  fs: "Dictionary File Location",
};
const files = ["dic", "aff"] as const;

/** Where the two files of a dictionary come from. */
export class DictionarySourceEditor extends Component<DictionarySourceEditorProps> {
  /**
   * Lays the changed fields over the current source. A language without one starts from an empty
   * "url" source, the same fallback that render shows.
   */
  private change(change: Partial<DictionarySource>): void {
    const { language, onChange } = this.props;
    onChange({ ...(language.dic ?? dictionaryRecords.createSource("url")), ...change });
  }

  /**
   * The file name picks the field to fill: "dic" sets dicUrl and "aff" sets affUrl. An answer
   * without a path changes nothing, and errors that httpClient does not count as managed are
   * thrown on.
   */
  private async chooseFile(file: (typeof files)[number]): Promise<void> {
    try {
      const answer = await httpClient.httpGet("/api/commands/get-file-dialog");
      const { filePath } = (await answer.json()) as { readonly filePath?: string };
      if (filePath) this.change({ [`${file}Url`]: filePath });
    } catch (error) {
      // The user closed the dialog without a choice.
      if (!httpClient.isManagedError(error)) throw error;
    }
  }

  override render(): ReactNode {
    const { language, onChange } = this.props;
    const { lang, type } = language;
    // What remains in paths is dicUrl and affUrl, which the fields below look up by file name.
    const { sourceType, ...paths } = language.dic ?? dictionaryRecords.createSource("url");
    return (
      <>
        <FormField label="Dictionary Source:">
          <SelectBox
            width={250}
            data={dictionaryRecords
              .getSourceTypes(type)
              .map((key) => ({ key, value: sourceNames[key] }))}
            value={sourceType}
            onChange={(key) => onChange(dictionaryRecords.createSource(key))}
          />
        </FormField>
        {files.map((file) => (
          <FormField
            key={file}
            label={`Hunspell .${file} Url:`}
            action={
              sourceType === "fs" && <Button onClick={() => this.chooseFile(file)}>Select</Button>
            }
          >
            <TextInput
              spellCheck={false}
              disabled={sourceType !== "url"}
              value={
                sourceType === "tv-url"
                  ? spellLanguages.resolveTolvaneDicUrl(
                      appEnvironment.getDictionaryHost(),
                      lang || "en-us",
                      `.${file}`,
                    )
                  : paths[`${file}Url`]
              }
              onChange={({ target }) => this.change({ [`${file}Url`]: target.value })}
            />
          </FormField>
        ))}
      </>
    );
  }
}
