/*
 * Turns text that the user enters, or the text behind an existing item, into bibliography items.
 * The text, its type and its format form the input in state; saving hands them to parseItems and
 * the resulting items to the owner. Text that gave no items stays in the field together with the
 * reason, for another try. An existing item keeps its type and format, and one for which
 * isFetchedById holds can be viewed but not changed.
 */
import { Component, type ReactNode } from "react";
import type { BibInputType, BibItem } from "../../model/records/citationRecords.ts";
import { TextArea } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { bibExampleTexts, bibInputKinds } from "./bibInputKinds.ts";
import { bibtexWriter } from "./bibtexWriter.ts";
import { isFetchedById } from "./isFetchedById.ts";
import { type ItemInput, parseItems } from "./parseItems.ts";

interface BibItemEditDialogProps {
  /** Without one, items are added. */
  readonly item: BibItem | undefined;
  readonly existingItems: readonly BibItem[];
  /** `hasMore` when some of the text gave no items, and waits to be mended. */
  readonly onOk: (items: readonly BibItem[], hasMore: boolean) => void;
  readonly onClose: () => void;
}

interface BibItemEditDialogState extends ItemInput {
  readonly processing: boolean;
  readonly parsedError: string;
}

const DialogLayer = modalService.getModalDialog();

/** Enters items as text in one of many formats, or by their identifiers. */
export class BibItemEditDialog extends Component<BibItemEditDialogProps, BibItemEditDialogState> {
  /**
   * What the text field began with, kept for hasChanges; it stands before state because state
   * copies it.
   */
  private readonly given = toInput(this.props.item);
  override state: BibItemEditDialogState = {
    ...this.given,
    processing: false,
    parsedError: "",
  };

  /**
   * Has three outcomes. With everything parsed, onOk is called and processing stays set, so the
   * owner has to close the dialog. With a rest, the items that were found are handed over first
   * and the field keeps what is left: two items and a rest give "Added: 2." and the remaining
   * text. With an error, the text stays as it was and the message is shown.
   */
  private readonly save = async (): Promise<void> => {
    const { existingItems, item, onOk } = this.props;
    this.setState({ processing: true, parsedError: "" });
    try {
      const { items, rest } = await parseItems(this.state, existingItems, item);
      onOk(items, rest !== undefined);
      if (!rest) return;
      const added = `Added: ${items.length}. What is left above could not be added.`;
      this.setState({
        processing: false,
        text: rest.text,
        parsedError: `${added}\n${rest.problem}`,
      });
    } catch (error) {
      this.setState({ processing: false, parsedError: (error as Error).message });
    }
  };

  /**
   * A format belongs to a type, so the first one of the new type replaces the old format. The text
   * stays.
   */
  private readonly changeType = (type: BibInputType): void => {
    const kind = bibInputKinds.find(({ key }) => key === type);
    if (kind) this.setState({ type, dataFormat: kind.formats[0].key });
  };

  /**
   * Changes are judged by the text alone: choosing another type or format does not count, and
   * typing something and deleting it again counts as none.
   */
  override render(): ReactNode {
    const { item, onClose } = this.props;
    const { dataFormat, parsedError, processing, text, type } = this.state;
    const isReadOnly = isFetchedById(item);
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title={item ? "Edit Item" : "Add Item"}
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 600 }}
          centerButtons
          okLabel={item ? "Ok" : "Add"}
          isOkDisabled={isReadOnly}
          message={parsedError}
          isProgressing={processing}
          hasChanges={() => text !== this.given.text}
          onOk={this.save}
          onCancel={onClose}
        >
          <div className="bib-panel">
            {this.renderKind()}
            <TextArea
              inputRef={takeFocus}
              aria-label="Items"
              className="bib-source"
              style={{ height: 250 }}
              spellCheck={false}
              readOnly={isReadOnly}
              value={text}
              onChange={(event) => this.setState({ text: event.target.value })}
            />
            <div>{item ? "CSL-JSON:" : "Example:"}</div>
            <TextArea
              aria-label={item ? "CSL-JSON" : "Example"}
              className="bib-source"
              style={{ height: 100 }}
              readOnly
              value={
                item
                  ? JSON.stringify(item.cslObj, null, 2)
                  : type === "tolvane-json"
                    ? ""
                    : bibExampleTexts.getExampleText(dataFormat)
              }
            />
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }

  private renderKind(): ReactNode {
    const isEditing = this.props.item !== undefined;
    const { dataFormat, type } = this.state;
    const kinds = bibInputKinds.filter(({ key }) => !isEditing || key !== "tolvane-json");
    return (
      <div className="bib-row">
        <span>Input Type:</span>
        <SelectBox
          width={150}
          ariaLabel="Input type"
          data={kinds}
          value={type}
          disabled={isEditing}
          onChange={this.changeType}
        />
        <span>Data Format:</span>
        <SelectBox
          width={150}
          ariaLabel="Data format"
          data={kinds.find(({ key }) => key === type)?.formats ?? []}
          value={dataFormat}
          disabled={isEditing}
          onChange={(format) => this.setState({ dataFormat: format })}
        />
      </div>
    );
  }
}

/**
 * Defined once outside the class: React calls a ref callback again when it is a different
 * function, and one made in render would pull the focus back with each drawing. On unmount it
 * receives null.
 */
const takeFocus = (field: HTMLTextAreaElement | null): void => field?.focus();

function toInput(item: BibItem | undefined): ItemInput {
  const { data, dataFormat, type } = item?.meta ?? { type: "bibtex", dataFormat: "@bibtex/text" };
  return { type, dataFormat, text: data ?? (item ? writeItem(item, dataFormat) : "") };
}

/** An item that came with others in one text has none of its own. */
function writeItem({ cslObj }: BibItem, dataFormat: string): string {
  switch (dataFormat) {
    case "@bibtex/text":
      return bibtexWriter.toBibTex([cslObj]);
    case "@bibtxt/text":
      return bibtexWriter.toBibTxt([cslObj]);
    default:
      return "Data is inputted in multiple result set, can not edit";
  }
}
