// What the pages of a document show of themselves. Printing finds the fields by their classes and
// puts the page's own values in place of the samples.
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { CompositeBlock } from "../model/types.ts";
import { CheckBox } from "../ui/CheckBox.tsx";
import { classNames } from "../ui/classNames.ts";
import { SelectBox } from "../ui/SelectBox.tsx";
import { BlockSettings } from "./BlockSettings.tsx";
import "./pageFields.css";

type NumberForm = "1" | "i" | "I";

interface PageNumberBlock extends CompositeBlock {
  /**
   * When missing, the field shows "1", the arabic form.
   */
  readonly displayType?: NumberForm | undefined;
}

export interface PageSectionBlock extends CompositeBlock {
  /** The heading takes the style of the header. */
  readonly isolateStyle?: boolean | undefined;
}

const numberForms: readonly { readonly key: NumberForm; readonly value: string }[] = [
  { key: "1", value: "1,2,.." },
  { key: "i", value: "i,ii,.." },
  { key: "I", value: "I,II,.." },
];

/**
 * Gives both kinds of field the same rule for showing settings and the same way to store them. A
 * subclass passes its control to renderSettings and sends what the user chose through change.
 */
abstract class PageField<B extends CompositeBlock> extends CompositeBlockView<B> {
  protected renderSettings(settings: ReactNode): ReactNode {
    // The settings belong to a selected field in an editor that allows edits; in any other case
    // the field is drawn without them.
    if (!this.isSelected() || !this.getMtFuncs().allowEdit()) return null;
    return (
      <BlockSettings zoom={this.getDzContainer()} style={{ left: -13, top: -20 }}>
        {settings}
      </BlockSettings>
    );
  }

  protected change(changed: Partial<B>): void {
    // The changed properties are laid over a copy of the block, so { displayType: "i" } leaves its
    // text and other data as they were. The copy is shallow: a nested object given here replaces
    // the old one whole.
    this.props.onDataChanged({ ...this.props.data, ...changed });
  }
}

interface NumberKind {
  readonly name: string;
  /**
   * This class marks the element that holds the value. Printing looks for it, so a new name has to
   * be changed there as well.
   */
  readonly valueClass: string;
  readonly samples: Readonly<Record<NumberForm, string>>;
}

const pageNumber: NumberKind = {
  name: "Page Number",
  valueClass: "role-page-number-value",
  samples: { "1": "1", i: "i", I: "I" },
};
/**
 * The samples show ten in each form, which tells a count apart from the page number's sample of
 * one.
 */
const pageCount: NumberKind = {
  name: "Page Count",
  valueClass: "role-page-count-value",
  samples: { "1": "10", i: "x", I: "X" },
};

/** The number of the page, or how many there are. */
export class PageNumberField extends PageField<PageNumberBlock> {
  protected override renderComponent(): ReactNode {
    const { displayType = "1", text } = this.props.data;
    // One view serves two commands. Any text other than "\\page-count" is drawn as a page number.
    // For a count with form "i", the sample is "x" and the value's class is role-page-count-value.
    const { name, samples, valueClass } = text === "\\page-count" ? pageCount : pageNumber;
    return (
      <span className="page-print-item">
        <div className="role-page-info-bg" />
        <span className={valueClass} data-display-type={displayType}>
          {samples[displayType]}
        </span>
        <span className="page-print-item-hover">{name}</span>
        {this.renderSettings(
          <SelectBox
            data={numberForms}
            value={displayType}
            width={70}
            itemsStyle={{ maxHeight: 150, overflow: "auto" }}
            usePositionFixedOnExpand
            ariaLabel="Form of the number"
            onChange={(form) => this.change({ displayType: form })}
          />,
        )}
      </span>
    );
  }
}

/** The heading that the page stands under. */
export class PageSectionField extends PageField<PageSectionBlock> {
  protected override renderComponent(): ReactNode {
    const { isolateStyle = false, text } = this.props.data;
    // The level is the last character of the command, kept as a string: a command ending in 2
    // gives "2" and the class role-page-section-level-2. This works for levels of a single digit;
    // an ending of 10 would be read as 0.
    const level = text.at(-1);
    return (
      <span
        className={classNames(
          "page-print-item",
          `role-page-section-level-${level}`,
          isolateStyle && "isolate-style",
        )}
      >
        <div className="role-page-info-bg" />
        <span>Section Level {level}</span>
        {this.renderSettings(
          <CheckBox
            name="Do not Copy Section Style"
            checked={isolateStyle}
            onValueChanged={(isOn) => this.change({ isolateStyle: isOn })}
          />,
        )}
      </span>
    );
  }
}
