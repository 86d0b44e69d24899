/*
 * Edits one region's page range, and for the main region also the page where counting begins. The
 * values are copied from the props into the state when the dialog is created, and the owner hears
 * of them only when OK passes the check in `save`. Cancel therefore needs no undoing. A further
 * region gets a delete button in place of the counting field, with a confirmation before
 * `onDelete` is called.
 */
import { Component, type ReactNode } from "react";
import type { HeaderFooterRegion } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { FormField, FormLayout } from "../ui/controls/formParts.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { ConfirmDialog } from "../ui/dialogs/ConfirmDialog.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./headerFooter.css";

interface PageRangeDialogProps {
  readonly info: HeaderFooterRegion;
  /**
   * One less than the page shown in the counting field: a shift of 2 is shown as page 3.
   */
  readonly pageCountingShift: number;
  readonly isMainRegion: boolean;
  readonly onOk: (region: HeaderFooterRegion, pageCountingShift: number) => void;
  readonly onClose: () => void;
  readonly onDelete: () => void;
}

interface PageRangeDialogState {
  readonly pageStart: number;
  readonly pageEnd: number | undefined;
  /**
   * The shift plus 1, so that it can be picked from the same list of pages, which begins at 1.
   */
  readonly firstCountedPage: number;
  readonly errorMessage?: string | undefined;
  /**
   * Shows the confirmation on top of this dialog.
   */
  readonly isAskingToDelete: boolean;
}

const DeleteLayer = modalService.getModalDialog();
/**
 * Pages 1 to 150, each key being the page number itself, so a picked key goes into the state
 * unconverted.
 */
const pages = Array.from({ length: 150 }, (_, index) => ({
  key: index + 1,
  value: String(index + 1),
}));
/** No page has this number. */
const lastPage = 0;
/**
 * "End" stands first and has the key 0, as the select box works with numbers and the state's
 * undefined can't be a key.
 */
const endPages = [{ key: lastPage, value: "End" }, ...pages];

/** On which pages a header and footer stand, and from which page on pages are counted. */
export class PageRangeDialog extends Component<PageRangeDialogProps, PageRangeDialogState> {
  /**
   * Read from the props only once, so props that change while the dialog is open don't overwrite
   * what the user has picked. A stored 0 counts as unset: the start becomes 1 and the end
   * undefined.
   */
  override state: PageRangeDialogState = {
    pageStart: this.props.info.pageStart || 1,
    pageEnd: this.props.info.pageEnd || undefined,
    firstCountedPage: this.props.pageCountingShift + 1,
    isAskingToDelete: false,
  };

  private readonly save = (): void => {
    const { pageStart, pageEnd, firstCountedPage } = this.state;
    // An open end passes with whatever start. Start 5 with end 4 is refused, and start 5 with end
    // 5 is a range of one page.
    if (pageEnd && pageEnd < pageStart) {
      this.setState({ errorMessage: "Page End must larger/equal than Page Start" });
    } else {
      // The spread keeps the region's header and footer, as only its range is edited here.
      // Counting from page 3 is handed on as a shift of 2.
      this.props.onOk({ ...this.props.info, pageStart, pageEnd }, firstCountedPage - 1);
    }
  };

  override render(): ReactNode {
    const { isMainRegion, onClose, onDelete } = this.props;
    // The default turns an undefined end into 0, which selects "End" in the list; picking "End"
    // turns the 0 back into undefined.
    const { errorMessage, isAskingToDelete, pageEnd = lastPage, ...state } = this.state;
    return (
      <DialogFrame
        show
        title="Header/Footer Settings"
        size="small"
        style={modalService.getCenterStyle()}
        okLabel="OK"
        message={errorMessage}
        onOk={this.save}
        onCancel={onClose}
      >
        <FormLayout>
          <h4 className="page-range-heading">Header/Footer Showing</h4>
          {renderPage("Page Start:", pages, state.pageStart, (pageStart) =>
            this.setState({ pageStart }),
          )}
          {renderPage("Page End:", endPages, pageEnd, (page) =>
            this.setState({ pageEnd: page || undefined }),
          )}
          {isMainRegion ? (
            <>
              <h4 className="page-range-heading">Page Numbering/Counting</h4>
              {renderPage("Page Start:", pages, state.firstCountedPage, (firstCountedPage) =>
                this.setState({ firstCountedPage }),
              )}
            </>
          ) : (
            <Button onClick={() => this.setState({ isAskingToDelete: true })}>
              Delete This Header/Footer
            </Button>
          )}
        </FormLayout>
        <DeleteLayer show={isAskingToDelete}>
          <ConfirmDialog
            show
            title="Delete header/footer"
            label="Are you sure to delete current Header/Footer"
            okLabel="Delete"
            okVariant="danger"
            onClose={(confirmed) => {
              // Closed for both answers, and before `onDelete`, after which the owner may take
              // this whole dialog away.
              this.setState({ isAskingToDelete: false });
              if (confirmed) onDelete();
            }}
          />
        </DeleteLayer>
      </DialogFrame>
    );
  }
}

function renderPage(
  label: string,
  data: typeof pages,
  value: number,
  onChange: (page: number) => void,
): ReactNode {
  return (
    <FormField label={label}>
      <SelectBox width={90} data={data} value={value} onChange={onChange} />
    </FormField>
  );
}
