/*
 * Lets the user filter a fetched list of citation styles, select one and see it applied to sample
 * items before taking it. The list is fetched once, on mounting, and the filter then works on what
 * is in the state. Selecting a row mounts or updates the preview, which reports its load state
 * back, and that state together with the filter decides whether OK can be pressed. The chosen
 * style leaves through `onOk`; closing the dialog is up to the owner.
 */
import { Component, type ReactNode } from "react";
import { List, type RowComponentProps } from "react-window";
import { logService } from "../../model/environment/logService.ts";
import type { CslStyleRef } from "../../model/records/citationRecords.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { type BibLoadState, BibPreview, type BibRenderData } from "./BibPreview.tsx";
import { cslLoader } from "./cslLoader.ts";
import { createSampleItems } from "./cslSampleBibtex.ts";

interface CslStylesDialogProps {
  readonly onOk: (style: CslStyleRef) => void;
  readonly onClose: () => void;
}

interface CslStylesDialogState {
  readonly styles: readonly CslStyleRef[] | undefined;
  readonly errorMessage: string;
  readonly filter: string;
  readonly selected: CslStyleRef | undefined;
  readonly loadState: BibLoadState;
}

/**
 * Obtained once for the module and not in `render`: if the component type differed between two
 * renders, React would unmount the whole dialog and lose what was typed.
 */
const DialogLayer = modalService.getModalDialog();
/**
 * In pixels, the same for all rows, from which the list works out what is in view. At a list
 * height of 170 that is 170 / 25, so not quite seven rows.
 */
const rowHeight = 25;
const repository = "https://github.com/citation-style-language/styles";
/**
 * One object for all renders, as are the sample items below, so the preview gets the same
 * references while the user types in the filter.
 */
const renderData: BibRenderData = { type: "preview-all" };

/** The catalogue of published styles, each to be tried before it is taken. */
export class CslStylesDialog extends Component<CslStylesDialogProps, CslStylesDialogState> {
  override state: CslStylesDialogState = {
    styles: undefined,
    errorMessage: "",
    filter: "",
    selected: undefined,
    loadState: "loaded",
  };
  private readonly sampleItems = createSampleItems();

  override async componentDidMount(): Promise<void> {
    try {
      this.setState({ styles: await cslLoader.fetchMetas() });
    } catch (error) {
      logService.error(error);
      // The set-up fetches them while the application already runs.
      this.setState({
        errorMessage: "The styles are not there yet. Please try again in a few minutes.",
      });
    }
  }

  /**
   * The style is forgotten before the state changes, and so before a preview of it is rendered.
   * The load state is reset because it still belongs to the style selected before: after a failed
   * one, it would otherwise keep OK disabled for the next until the preview reports.
   */
  private readonly select = (selected: CslStyleRef | undefined): void => {
    if (selected) cslLoader.forgetStyle(selected.key);
    this.setState({ selected, loadState: "loaded" });
  };

  /**
   * The words may stand in any order and in either the name or the key: "note chicago" finds a
   * style whose name has "Chicago" and whose key has "note". An empty filter splits into one empty
   * word, which every text includes, so nothing is hidden. The same holds for a blank at the end.
   */
  private getShownStyles(): readonly CslStyleRef[] {
    const { filter, styles = [] } = this.state;
    const words = filter.toLowerCase().split(/\s+/);
    return styles.filter(({ display, key }) => {
      const text = `${display} ${key}`.toLowerCase();
      return words.every((word) => text.includes(word));
    });
  }

  override render(): ReactNode {
    const { onClose, onOk } = this.props;
    const { errorMessage, filter, loadState, selected, styles } = this.state;
    const shownStyles = this.getShownStyles();
    // What the filter has hidden isn't taken unseen.
    const isShown = shownStyles.some(({ key }) => key === selected?.key);
    // Without a selection `isShown` is false too, since no key equals undefined, so OK is also
    // disabled before anything was chosen.
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="CSL Styles"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 530 }}
          okLabel="OK"
          isOkDisabled={!isShown || loadState !== "loaded"}
          message={errorMessage}
          isMessageWarning
          onOk={() => selected && onOk(selected)}
          onCancel={onClose}
        >
          <div className="bib-panel">
            <div className="bib-row">
              <span>Filter </span>
              <TextInput
                autoFocus
                aria-label="Filter"
                spellCheck={false}
                value={filter}
                onChange={(event) => this.setState({ filter: event.target.value })}
              />
            </div>
            <div>
              Csl styles from{" "}
              <a href={repository} target="_blank" rel="noopener noreferrer">
                {repository}
              </a>
            </div>
            <div className="bib-styles">
              {styles ? (
                <List
                  rowComponent={StyleRow}
                  rowCount={shownStyles.length}
                  rowHeight={rowHeight}
                  rowProps={{ styles: shownStyles, selected, onSelect: this.select }}
                  style={{ height: 170 }}
                />
              ) : (
                <div className="bib-note">Loading..</div>
              )}
            </div>
            <div>Preview:</div>
            <div className="bib-preview" style={{ height: 180 }}>
              {selected && (
                <BibPreview
                  bibDbName="main"
                  bibDbItems={this.sampleItems}
                  cslStyle={selected}
                  cslLocale="en-US"
                  renderData={renderData}
                  onLoadStateChange={(state) => this.setState({ loadState: state })}
                />
              )}
            </div>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}

/**
 * What the dialog passes as `rowProps`. The list itself adds `index` and `style` for each row.
 */
interface StyleRowProps {
  readonly styles: readonly CslStyleRef[];
  readonly selected: CslStyleRef | undefined;
  readonly onSelect: (style: CslStyleRef | undefined) => void;
}

/**
 * Must put the given `style` on its outer element, since the list positions the rows with it.
 * Ticking a row replaces the selection and unticking the selected one clears it, so the check
 * boxes act as a single choice.
 */
function StyleRow({ index, onSelect, selected, style, styles }: RowComponentProps<StyleRowProps>) {
  const shown = styles[index];
  // An index beyond the filtered styles gives an empty row instead of failing on the destructuring
  // below.
  if (!shown) return null;
  const { display, key } = shown;
  return (
    <div className="bib-style" style={style} title={`${display} (${key})`}>
      <CheckBox
        name={
          <>
            {display} <span className="bib-style-key">({key})</span>
          </>
        }
        checked={key === selected?.key}
        onValueChanged={(checked) => onSelect(checked ? shown : undefined)}
      />
    </div>
  );
}
