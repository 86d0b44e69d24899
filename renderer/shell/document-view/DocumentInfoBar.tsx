/*
 * Draws the corner bar with spell check status, full view switch, zoom and element count. Zoom and
 * full view belong to the owner, who hears of changes through callbacks, while spell check events
 * and models are passed by method call to the child that needs them. The bar's own state is only
 * whether the document scrolls sideways, and that decides how high it sits.
 */
import { Component, createRef } from "react";
import type { SpellCheckLoadingEvent } from "../../editor-view/types.ts";
import type { EditorModel, SpellCheckLanguage } from "../../model/records/types.ts";
import { DocLangElementCountingInfo } from "../../spellcheck/DocLangElementCountingInfo.tsx";
import { SelectBox, type SelectBoxItem } from "../../ui/controls/SelectBox.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import "../elements.ts";
import "./DocumentInfoBar.css";
import { SpellCheckStatus } from "./SpellCheckStatus.tsx";

interface DocumentInfoBarProps {
  readonly spellCheckLanguage: SpellCheckLanguage;
  readonly onRetryLoadingSpellCheck: () => void;
  /** Percent. */
  readonly docZoom: number;
  readonly onDocZoomChange: (percent: number) => void;
  readonly fullScreen: boolean;
  readonly onFullScreenToggle: () => void;
  /** The document doesn't show, so nothing of it can be measured. */
  readonly hidden: boolean;
  readonly requestScrollContainer: () => HTMLElement | null;
  readonly isReadonly: boolean;
  readonly requestRootEditArea: () => HTMLElement | null | undefined;
  readonly requestOpenPageSettings: () => void;
}

/**
 * The number is the key and the text is just for show: 75 becomes key 75 with "75%", and the owner
 * is given 75.
 */
const zooms: readonly SelectBoxItem<number>[] = [50, 75, 100, 125, 150, 200, 250, 300, 400].map(
  (percent) => ({ key: percent, value: `${percent}%` }),
);
/**
 * Milliseconds. The document can grow wider without this bar being rendered, which the checks on
 * mount and update would miss.
 */
const scrollBarCheckInterval = 2000;

/** The small bar in the corner of a document: how it is looked at. */
export class DocumentInfoBar extends Component<
  DocumentInfoBarProps,
  { readonly scrollBarVisible: boolean }
> {
  override state = { scrollBarVisible: false };
  private readonly spellCheckStatus = createRef<SpellCheckStatus>();
  private readonly counter = createRef<DocLangElementCountingInfo>();
  private interval: ReturnType<typeof setInterval> | undefined;

  override componentDidMount() {
    this.checkScrollBar();
    this.interval = setInterval(this.checkScrollBar, scrollBarCheckInterval);
  }

  override componentDidUpdate() {
    this.checkScrollBar();
  }

  override componentWillUnmount() {
    // The timer would otherwise go on measuring for a bar that is gone, and keep it in memory.
    clearInterval(this.interval);
  }

  /**
   * Goes to the status through its ref, without a render of the bar. An event that comes while the
   * status isn't mounted is dropped.
   */
  handleSpellCheckLoadingEvent = (language: SpellCheckLanguage, event: SpellCheckLoadingEvent) =>
    this.spellCheckStatus.current?.handleSpellCheckLoadingEvent(language, event);

  setDocumentModel = (model: EditorModel) => this.counter.current?.setDocumentModel(model);

  /** The bar gives way to a horizontal scroll bar. */
  private readonly checkScrollBar = () => {
    const scroll = this.props.requestScrollContainer();
    // Keeps the last answer, as sizes read now would say nothing about the document once it shows.
    if (this.props.hidden || !scroll) return;
    // Content 900 wide in a container 800 wide has to scroll, and the bar then sits at 15 pixels
    // instead of 5.
    const scrollBarVisible = scroll.scrollWidth > scroll.clientWidth;
    // This also runs after each update, so setting the state without a change would render again
    // and again.
    if (scrollBarVisible !== this.state.scrollBarVisible) this.setState({ scrollBarVisible });
  };

  override render() {
    const { docZoom, onDocZoomChange, fullScreen, onFullScreenToggle } = this.props;
    // A zoom of 0 is shown as 100%. In full view the counter is told to hide but stays mounted, so
    // its ref goes on taking models.
    return (
      <document-info-container>
        <document-info-bar
          style={{ bottom: this.state.scrollBarVisible ? 15 : 5 }}
          data-key-station="5"
        >
          <SpellCheckStatus
            ref={this.spellCheckStatus}
            lang={this.props.spellCheckLanguage}
            onRetry={this.props.onRetryLoadingSpellCheck}
          />
          <button
            type="button"
            title={`${fullScreen ? "Exit " : ""}Content View Only (Alt+Shift+E)`}
            onClick={onFullScreenToggle}
          >
            <Icon name={fullScreen ? "exit-full-view" : "full-view"} />
          </button>
          <SelectBox
            data={zooms}
            value={docZoom || 100}
            onChange={onDocZoomChange}
            width={68}
            variant="compact"
            standoutOnHover
            expandDirection="up"
            ariaLabel="Zoom"
          />
          <DocLangElementCountingInfo
            ref={this.counter}
            lang={this.props.spellCheckLanguage}
            isReadonly={this.props.isReadonly}
            hidden={fullScreen}
            requestRootEditArea={this.props.requestRootEditArea}
            requestOpenPageSettings={this.props.requestOpenPageSettings}
          />
        </document-info-bar>
      </document-info-container>
    );
  }
}
