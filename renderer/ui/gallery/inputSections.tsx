/*
 * Builds the gallery's samples of buttons, check boxes, radio buttons, toggle groups, select boxes
 * and form fields. Samples that should react are wrapped in `Try`, which passes them a value and
 * stores what their handler reports; each `Try` keeps its own value, so samples don't affect one
 * another. The rest have fixed props and show one state each, such as disabled, loading or an
 * error. The option lists stand outside the sections because several samples share them or find
 * their selected entry by key.
 */
import { Button } from "../controls/Button.tsx";
import { CheckBox } from "../controls/CheckBox.tsx";
import { FormField, FormLayout, TextArea, TextInput } from "../controls/formParts.tsx";
import { RadioButton } from "../controls/RadioButton.tsx";
import { SelectBox } from "../controls/SelectBox.tsx";
import { ToggleButtonGroup } from "../controls/ToggleButtonGroup.tsx";
import { Icon } from "../icons/icons.tsx";
import { type GallerySection, Try } from "./Try.tsx";

/**
 * Group headings are ordinary entries marked `noSelect`, so the list stays flat and an entry
 * belongs to the heading above it. They need keys of their own, hence "heading" and "heading-2".
 * The sample starts at "cm", which must stay one of these keys. "ex" shows a disabled choice, as
 * distinct from a heading.
 */
const units = [
  { key: "heading", value: "Metric", noSelect: true },
  { key: "mm", value: "Millimetres" },
  { key: "cm", value: "Centimetres" },
  { key: "heading-2", value: "Typographic", noSelect: true },
  { key: "pt", value: "Points" },
  { key: "pc", value: "Picas" },
  { key: "ex", value: "x-heights", disabled: true },
];

/**
 * Key and shown text are the same, so the searchable sample can start from the name "Latin
 * Modern". Four select boxes share the list; the other three are given no value and show the state
 * without a choice.
 */
const fonts = ["Asana", "Fira Math", "Latin Modern", "Libertinus", "Neo Euler", "STIX Two"].map(
  (name) => ({ key: name, value: name }),
);

/**
 * Both variants of the toggle group use this list. "text" is disabled by the group's
 * `disabledKeys` and not by a flag here, so renaming that key means changing it there too.
 */
const modes = [
  { key: "math", element: "Math" },
  { key: "latex", element: "LaTeX" },
  { key: "text", element: "Text" },
];

/**
 * The orientation buttons share one `Try`, and each compares its own name with the value: after
 * choosing "landscape", `value === name` is false for "portrait" and true for "landscape", so
 * exactly one is checked. The toggle groups are made from a list of variants, where `as const`
 * keeps "segmented" a literal type instead of any string, and the undefined variant takes "plain"
 * as its React key. The form fields get a `defaultValue` and no handler, so what is typed there
 * isn't stored by the gallery. Titles must be unique among all sections, as the page uses them as
 * keys.
 */
export const inputSections: GallerySection[] = [
  {
    title: "Buttons",
    content: (
      <>
        <div className="gallery-row">
          <Button>Normal</Button>
          <Button variant="primary">Primary</Button>
          <Button variant="danger">Delete</Button>
          <Button variant="toolbar" aria-label="Settings">
            <Icon name="settings" />
          </Button>
          <Button variant="toolbar" aria-label="Settings, open" aria-expanded="true">
            <Icon name="settings" />
          </Button>
        </div>
        <div className="gallery-row">
          <Button disabled>Normal</Button>
          <Button variant="primary" disabled>
            Primary
          </Button>
          <Button variant="danger" disabled>
            Delete
          </Button>
          <Button loading>Saving</Button>
        </div>
        <div className="gallery-row">
          <Button compact>Compact</Button>
          <Button dialogAction>Cancel</Button>
          <Button dialogAction variant="primary">
            OK
          </Button>
        </div>
        <div className="gallery-row header">
          <Button variant="header">Share</Button>
          <Button variant="header" disabled>
            Share
          </Button>
        </div>
      </>
    ),
  },
  {
    title: "Choices",
    content: (
      <>
        <div className="gallery-row">
          <Try initial={true}>
            {(checked, change) => (
              <CheckBox name="Page numbers" checked={checked} onValueChanged={change} />
            )}
          </Try>
          <Try initial={false}>
            {(checked, change) => (
              <CheckBox name="Line numbers" checked={checked} onValueChanged={change} />
            )}
          </Try>
          <CheckBox name="On" checked disabled />
          <CheckBox name="Off" disabled />
        </div>
        <div className="gallery-row">
          <Try initial="portrait">
            {(value, change) =>
              ["portrait", "landscape"].map((name) => (
                <RadioButton
                  key={name}
                  name="orientation"
                  value={name}
                  label={name === "portrait" ? "Portrait" : "Landscape"}
                  checked={value === name}
                  onSelect={() => change(name)}
                />
              ))
            }
          </Try>
          <RadioButton name="fixed" value="on" label="On" checked disabled />
          <RadioButton name="fixed" value="off" label="Off" checked={false} disabled />
        </div>
        <div className="gallery-row">
          {([undefined, "segmented"] as const).map((variant) => (
            <Try key={variant ?? "plain"} initial="math">
              {(value, change) => (
                <ToggleButtonGroup
                  ariaLabel="Input mode"
                  variant={variant}
                  items={modes}
                  selectedKeys={[value]}
                  disabledKeys={["text"]}
                  onSelect={({ key }) => change(key)}
                />
              )}
            </Try>
          ))}
        </div>
      </>
    ),
  },
  {
    title: "Select boxes",
    content: (
      <>
        <div className="gallery-row">
          <Try initial="cm">
            {(value, change) => (
              <SelectBox
                ariaLabel="Unit"
                data={units}
                value={value}
                onChange={change}
                width={170}
              />
            )}
          </Try>
          <Try initial="Latin Modern">
            {(value, change) => (
              <SelectBox
                ariaLabel="Font"
                data={fonts}
                value={value}
                onChange={change}
                width={170}
                searchable
              />
            )}
          </Try>
        </div>
        <div className="gallery-row">
          <SelectBox ariaLabel="Compact" data={fonts} width={120} variant="compact" />
          <SelectBox ariaLabel="Quiet" data={fonts} width={120} standoutOnHover />
          <SelectBox ariaLabel="Disabled" data={fonts} width={100} disabled />
        </div>
      </>
    ),
  },
  {
    title: "Form",
    content: (
      <FormLayout>
        <FormField label="Name" description="Shown in the list of documents.">
          <TextInput defaultValue="Lecture notes" />
        </FormField>
        <FormField label="Author">
          <TextInput placeholder="Nobody yet" />
        </FormField>
        <FormField label="Folder" error="A folder of this name exists.">
          <TextInput defaultValue="Analysis" />
        </FormField>
        <FormField label="Owner">
          <TextInput defaultValue="This computer" disabled />
        </FormField>
        <FormField label="Description" layout="column">
          <TextArea rows={2} defaultValue="Limits, series and integrals." />
        </FormField>
      </FormLayout>
    ),
  },
];
