/*
 * Lets the user switch three options for brackets and shows for each one a formula rendered
 * without and with it. The dialog edits its own copy of the settings and hands it to onClose when
 * it closes, so the owner sees no change before that. The examples are real read-only editors, fed
 * with models built from the symbol registry by the helpers at the end.
 */
import { useState } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type {
  Block,
  BracketSettings,
  CompositeBlock,
  EditorModel,
} from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { SettingsChecksDialog } from "./SettingsChecksDialog.tsx";

interface BracketSettingsDialogProps {
  readonly settings: BracketSettings;
  readonly onClose: (settings: BracketSettings) => void;
}

const options: readonly {
  readonly key: keyof BracketSettings;
  readonly name: string;
  /**
   * A function, not finished blocks: single is a const declared further down, so calling it while
   * this list is being set up would throw. It also puts off building the blocks until an example
   * is rendered.
   */
  readonly createExample: () => readonly Block[];
}[] = [
  {
    key: "disabledBracketsExtending",
    name: "Keep brackets at the size of the text",
    createExample: () => [single("("), fill("\\frac", "a", "b"), single(")")],
  },
  {
    key: "extendOnLevels",
    name: "Make outer brackets larger than inner ones",
    // Gives ((a+b)c), where one pair encloses another, so that the two sizes can be compared.
    createExample: () => [
      single("("),
      single("("),
      modelFactory.createTextBlock("a+b"),
      single(")"),
      modelFactory.createTextBlock("c"),
      single(")"),
    ],
  },
  {
    key: "extendBracketsForOversymbol",
    name: "Extend brackets around symbols with an accent or a line above",
    createExample: () => [single("("), fill("\\overline", "x"), single(")")],
  },
];

/** How far brackets grow with what they enclose. Each option shows what it does. */
export function BracketSettingsDialog(props: BracketSettingsDialogProps) {
  // The prop is read on the first render only; later changes of props.settings don't reach an open
  // dialog.
  const [settings, setSettings] = useState(props.settings);
  return (
    <SettingsChecksDialog title="Bracket settings" onClose={() => props.onClose(settings)}>
      {options.map(({ key, name, createExample }) => (
        <div key={key}>
          <CheckBox
            name={name}
            checked={settings[key]}
            onValueChanged={(checked) => setSettings({ ...settings, [key]: checked })}
          />
          <InfoIconTooltip
            label={`${name} example`}
            popupStyle={{ pointerEvents: "none" }}
            msg={<Example option={key} createContent={createExample} />}
          />
        </div>
      ))}
    </SettingsChecksDialog>
  );
}

interface ExampleProps {
  readonly option: keyof BracketSettings;
  readonly createContent: () => readonly Block[];
}

/** The same formula without and with the option. */
function Example({ option, createContent }: ExampleProps) {
  // The initialiser runs once per mounted example, so both editors share one formula and a new
  // render doesn't build it again.
  const [formula] = useState(() => createFormula(createContent()));
  // Sets just the option in question, so the two editors differ in nothing else.
  const render = (isSet: boolean) => (
    <MathEditor
      readOnly
      preventFocusOnCreated
      model={{ ...formula, pageSettings: { bracketSettings: { [option]: isSet } } }}
    />
  );
  return (
    <div className="bracket-example">
      {render(false)}
      <span>→ </span>
      {render(true)}
    </div>
  );
}

/**
 * Puts the blocks on a single line, makes that line the mathValue of an inline formula and wraps
 * the formula in an editor model, since the blocks are to be laid out as mathematics and not as
 * text.
 */
function createFormula(blocks: readonly Block[]): EditorModel {
  const area = symbolRegistry.getModelByName("\\inline-math") as CompositeBlock;
  const mathValue = modelFactory.createEditorWithSingleLineBlocks(blocks);
  return modelFactory.createEditorWith({ ...area, elements: { mathValue } });
}

const single = (command: string) => symbolRegistry.getModelByName(command) as Block;

/** The command with a text in each of its elements. */
function fill(command: string, ...texts: readonly string[]): Block {
  // Texts are matched to elements by the order of the block's keys: for "\\frac" the first key
  // gets "a" and the second "b". An element without a text gets an empty one, and surplus texts
  // are dropped. The result is a new block, so the elements of the one from the registry aren't
  // replaced.
  const block = single(command) as CompositeBlock;
  const elements = Object.keys(block.elements).map((key, index) => [
    key,
    modelFactory.createOneTextEditor(texts[index] ?? ""),
  ]);
  return { ...block, elements: Object.fromEntries(elements) };
}
