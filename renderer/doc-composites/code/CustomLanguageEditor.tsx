/*
 * Keeps the languages being edited, and which of them is selected, in component state, starting
 * from the settings it is given. A field reports its new value to `change`, which replaces the
 * selected language in a new array. The update then notifies the sample's connector, through which
 * the grammar of the selected language can be asked for again. Nothing is stored here:
 * LanguageDefineDialog holds a ref, asks `isDirty` before closing and takes the result from
 * `getData`.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { CustomLanguageList } from "./CustomLanguageList.tsx";
import "./customLanguages.css";
import type {
  CodeSectionConnector,
  CustomLanguage,
  CustomLanguageSettings,
} from "../../model/records/codeLanguageRecords.ts";
import { customLanguageGrammar } from "./customLanguageGrammar.ts";
import { KeywordListEditor, LabeledSection } from "./KeywordListEditor.tsx";
import { NumberRuleEditor } from "./NumberRuleEditor.tsx";

interface CustomLanguageEditorProps {
  readonly customLanguageSettings: CustomLanguageSettings;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
}

interface CustomLanguageEditorState {
  readonly items: readonly CustomLanguage[];
  readonly selectedId: string | undefined;
}

/**
 * The names of the fields whose type fits `Value`. `-?` takes the optional mark away, as otherwise
 * `undefined` would get into the union of names.
 */
type FieldsOf<Value> = {
  [Name in keyof CustomLanguage]-?: CustomLanguage[Name] extends Value | undefined ? Name : never;
}[keyof CustomLanguage];

interface WordField<Name> {
  readonly name: Name;
  readonly label: string;
  readonly placeHolder: string;
}

/**
 * Each of these is stored as one plain string, while a keyword field holds a record with `source`
 * and `caseInsensitive`. The rows appear in this order. `id` is left out because it is not for the
 * user to edit, and `name` because it has an input of its own.
 */
const spanFields: readonly WordField<Exclude<FieldsOf<string>, "id" | "name">>[] = [
  { name: "mullineComments", label: "Comments (start and end)", placeHolder: "/* */" },
  { name: "singlelineComments", label: "Comments (to the line's end)", placeHolder: "// #" },
  { name: "boldMulline", label: "Bold (start and end)", placeHolder: "<b> </b>" },
  { name: "boldSingleline", label: "Bold (to the line's end)", placeHolder: "##" },
  { name: "italicMulline", label: "Italic (start and end)", placeHolder: "<i> </i>" },
  { name: "italicSingleline", label: "Italic (to the line's end)", placeHolder: "--" },
  { name: "importantMulline", label: "Important (start and end)", placeHolder: "<!> </!>" },
  { name: "importantSingleline", label: "Important (to the line's end)", placeHolder: "!!" },
  { name: "string", label: "Quotes of strings", placeHolder: "\" '" },
  { name: "operators", label: "Operators", placeHolder: "+ - * / = < >" },
  { name: "punctuations", label: "Punctuation", placeHolder: "( ) { } , ;" },
];

const keywordFields: readonly WordField<"keywords" | "bold" | "italic" | "important">[] = [
  { name: "keywords", label: "Keywords", placeHolder: "if else while function" },
  { name: "bold", label: "Bold words", placeHolder: "bold" },
  { name: "italic", label: "Italic words", placeHolder: "italic" },
  { name: "important", label: "Important words", placeHolder: "important" },
];

/**
 * The words bold, italic and important occur here too, so that typing them into their fields gives
 * the sample something to match. The numbers 1.354 and 1,345.42 tell the decimal separators apart.
 */
const sampleCode = `function(arg1, arg2){
 bold italic important;

  const str = "this is string";
  if (2+3=5) {
  a=1.354;
  b= 1,345.42
 } else {
   //This is comments
   /* Multiline comments
   and we have comments here */
 }
}


`;

/** Edits a copy of the user's languages, and shows on a sample what the chosen one does. */
export class CustomLanguageEditor extends Component<
  CustomLanguageEditorProps,
  CustomLanguageEditorState
> {
  /**
   * Read from the props only once, and the array is kept as it is, not copied, because `isDirty`
   * compares by identity. With no languages `selectedId` is undefined.
   */
  override state: CustomLanguageEditorState = {
    items: this.props.customLanguageSettings.items,
    selectedId: sortByName(this.props.customLanguageSettings.items)[0]?.id,
  };
  /**
   * Made once for each editor, so that every render hands over the same model.
   */
  private readonly sample = createSample();
  private readonly connector: CodeSectionConnector = {
    // Looks up the selection when it is called, so the connector can stay the same object while
    // the state changes. With nothing selected it converts a language that has no rules.
    requestLanguageData: () => customLanguageGrammar.convert(this.getSelected() ?? { id: "" }),
  };

  /**
   * Selecting another language leaves the array alone and does not count. Typing a letter and
   * deleting it again does count, as each edit makes a new array.
   */
  get isDirty(): boolean {
    return this.state.items !== this.props.customLanguageSettings.items;
  }

  /**
   * Settings other than the languages pass through unchanged.
   */
  getData = (): CustomLanguageSettings => ({
    ...this.props.customLanguageSettings,
    items: this.state.items,
  });

  /**
   * Runs once the new state is in place, so a grammar asked for from this callback is the current
   * one. It also runs after a mere change of selection, which needs other colours as well.
   */
  override componentDidUpdate(): void {
    this.connector.onLangeDataChange?.();
  }

  private getSelected(): CustomLanguage | undefined {
    return this.state.items.find(({ id }) => id === this.state.selectedId);
  }

  /**
   * The merge is shallow: a nested value such as `keywords` must be passed whole. The updater form
   * lets two changes in one batch build on each other, and the other languages keep their records.
   */
  private readonly change = (changed: Partial<CustomLanguage>): void =>
    this.setState(({ items, selectedId }) => ({
      items: items.map((item) => (item.id === selectedId ? { ...item, ...changed } : item)),
    }));

  private readonly add = (): void => {
    // Taken outside the updater, since React may run an updater twice in strict mode and both runs
    // must give the same id.
    const id = idGenerator.nextId();
    this.setState(({ items }) => ({
      items: [...items, { id, name: "New language" }],
      selectedId: id,
    }));
  };

  private readonly remove = (): void =>
    this.setState(({ items, selectedId }) => {
      // The selection moves to the first name of the rest: with A, B and C, deleting B selects A.
      // After the last one it is undefined, and the fields and "Delete" go away.
      const others = items.filter(({ id }) => id !== selectedId);
      return { items: others, selectedId: sortByName(others)[0]?.id };
    });

  override render(): ReactNode {
    const { items, selectedId } = this.state;
    const { MathTypeClss } = this.props;
    const selected = this.getSelected();
    return (
      <div className="custom-lange-area">
        <div className="lang-list">
          <CustomLanguageList
            items={sortByName(items)}
            selectedId={selectedId}
            onSelectedIdChange={(id) => this.setState({ selectedId: id })}
          />
          <Button compact onClick={this.add}>
            New language
          </Button>
          {selected && (
            <Button compact onClick={this.remove}>
              Delete
            </Button>
          )}
        </div>
        {selected ? (
          // Another language gets fields of its own, with nothing left of what was typed.
          <div key={selected.id} className="lang-fields">
            {this.renderFields(selected)}
          </div>
        ) : (
          <div className="lang-fields lang-hint">
            Describe a language by its words and signs, and code sections can show it in colours.
          </div>
        )}
        <div className="lang-sample">
          <MathTypeClss
            oneMode="code-section"
            model={this.sample}
            codeSectionConnector={this.connector}
            preventFocusOnCreated
            rootEditorStyle={{ padding: 0 }}
          />
        </div>
      </div>
    );
  }

  /**
   * Works only for the selected language, because `change` finds its target by `selectedId` and
   * not by the language passed here.
   */
  private renderFields(language: CustomLanguage): ReactNode {
    return (
      <>
        <LabeledSection label="Name">
          <TextInput
            value={language.name ?? ""}
            aria-label="Name"
            onChange={({ target }) => this.change({ name: target.value })}
          />
        </LabeledSection>
        {keywordFields.map(({ label, name, placeHolder }) => (
          <KeywordListEditor
            key={name}
            label={label}
            placeHolder={placeHolder}
            value={language[name]?.source}
            caseInsensitive={language[name]?.caseInsensitive}
            showCaseInsensitive
            onValueChange={(source, caseInsensitive) =>
              this.change({ [name]: { source, caseInsensitive } })
            }
          />
        ))}
        {spanFields.map(({ label, name, placeHolder }) => (
          <KeywordListEditor
            key={name}
            label={label}
            placeHolder={placeHolder}
            value={language[name]}
            onValueChange={(words) => this.change({ [name]: words })}
          />
        ))}
        <NumberRuleEditor
          numbers={language.numbers}
          onNumbersChange={(numbers) => this.change({ numbers })}
        />
      </>
    );
  }
}

/**
 * `toSorted` returns a copy, so showing the list in order never makes the state look changed. A
 * language without a name comes first.
 */
function sortByName(items: readonly CustomLanguage[]): readonly CustomLanguage[] {
  return items.toSorted((a, b) => (a.name ?? "").localeCompare(b.name ?? ""));
}

/**
 * The sample is a document with a single code section, whose lines lie in the nested editor
 * `rawCode`.
 */
function createSample() {
  const lines = sampleCode.split("\n").map((text) => modelFactory.createPureTextLine(text));
  return modelFactory.createEditorWithSingleLineBlocks([
    {
      ...modelFactory.createComposite("\\code-section"),
      elements: { rawCode: modelFactory.createEditorWith(lines) },
    },
  ]);
}
