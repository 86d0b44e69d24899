/*
 * Puts together the toolbar group for the caret's line: alignment, list and indent buttons, and a
 * menu for the rest. What is shown follows from the kind of place and the line info in the props,
 * while each choice leaves through one shared object of triggers. The component keeps only two
 * things itself: whether the section dialog is open, and the last settings drawn, which stay on
 * screen when no line can be set. Page settings and list defaults that only dialogs need are
 * requested when those are drawn.
 */
import { Component, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import type {
  LineAlign,
  PageSection,
  ParagraphSpacing,
  TextDirection,
} from "../model/records/types.ts";
import type { ListItemDefaults } from "../model/styles/liDefaultsService.ts";
import type { MergedPageSettings } from "../model/styles/pageSettingsDefaults.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import { AlignOptions } from "./AlignOptions.tsx";
import { LineMenu } from "./LineMenu.tsx";
import { ListButton } from "./ListButton.tsx";
import type { LineContextKind, LineInfo } from "./lineContext.ts";
import "../fields/elements.ts";
import { CoveredSettings } from "../fields/CoveredSettings.tsx";
import "./LineSettings.css";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";
import type { ListKind } from "./listKinds.ts";
import { SectionButton } from "./SectionButton.tsx";
import { SectionSettingsDialog } from "./SectionSettingsDialog.tsx";

/** Through these the toolbar reports what the user chose for the selected lines. */
export interface LineSettingTriggers {
  /**
   * Used wherever the kind isn't "latex-table"; there changeCellAlign takes its place.
   */
  readonly changeLineAlign: (align: LineAlign) => void;
  /** Of the selected cells. */
  readonly changeCellAlign: (align: LineAlign) => void;
  /** Ends the list or section that the caret's line is in, or makes one of the selected lines. */
  readonly toggleLineList: (kind: ListKind | "section") => void;
  /** Of the whole lists that the selected lines are in. */
  readonly setListMarkers: (markers: readonly string[]) => void;
  /** A marker for the selected items alone; "Skip" leaves them without one. */
  readonly onSingleBulletSelect: (marker: string) => void;
  /** Lets the user pick any character, as a marker. */
  readonly chooseCharacter: (onChosen: (character: string) => void) => void;
  readonly indent: () => void;
  readonly outdent: () => void;
  /**
   * Undefined removes the line's own direction.
   */
  readonly onTextDirectionSelect: (direction: TextDirection | undefined) => void;
  /**
   * Undefined returns the line to the page's line height; a number typed in the menu arrives
   * limited to 0.1 up to 100.
   */
  readonly onLineHeightChange: (lineHeight: number | undefined) => void;
  readonly onParagraphSpacingChange: (spacing: ParagraphSpacing | undefined) => void;
  /** Counted from 0; without index the numbering goes on. */
  readonly onResetNumbering: (index: number | undefined) => void;
  readonly onPageSectionChange: (pageSection: PageSection) => void;
  /**
   * Must reject when saving fails: the markers dialog closes on success and shows its error only
   * on a rejection.
   */
  readonly onListItemDefaultChange: (defaults: ListItemDefaults) => Promise<void>;
  readonly onSaveSectionAsDefault: () => Promise<void>;
}

/** All that decides how the settings look. */
export interface LineSettingsInfo {
  readonly kind: LineContextKind;
  readonly lineInfo: LineInfo;
  /** The line stands in a composite, which may hand it a writing direction. */
  readonly inheritsStyle: boolean;
  /**
   * Just the page settings that the row itself shows. The section dialog needs all of them and
   * gets them through requestPageSettings.
   */
  readonly pageSettings: Pick<
    MergedPageSettings,
    "fontName" | "pageSection" | "paragraph" | "textLineHeight"
  >;
}

interface LineSettingsProps extends LineSettingsInfo {
  readonly triggers: LineSettingTriggers;
  readonly fixedContextHandler: FixedContextHandler;
  /**
   * Called while rendering with the section dialog open, so it should only read and may run more
   * than once per opening.
   */
  readonly requestPageSettings: () => MergedPageSettings;
  readonly requestListItemDefaults: () => ListItemDefaults;
}

interface LineSettingsState {
  readonly showSectionAdvancedSettings: boolean;
}

/**
 * Only these kinds get the list and indent buttons. Others, such as "latex-table", show alignment
 * and the line menu alone.
 */
const kindsWithLists: readonly LineContextKind[] = [
  "root",
  "list-bullet",
  "table",
  "boxed-container",
  "exercise",
  "text-mode-grouping",
];

/** The toolbar's settings of the caret's line. It changes nothing itself, it reports. */
export class LineSettings extends Component<LineSettingsProps, LineSettingsState> {
  override state: LineSettingsState = { showSectionAdvancedSettings: false };
  /**
   * Created once per instance: a component type made anew in render would make React unmount the
   * dialog and lose its state each time.
   */
  private readonly SectionDialog = modalService.getModalDialog();
  /**
   * Written during render and read by the next one. It is a plain field because a change to it
   * must not cause another render.
   */
  private lastRenderSettings: ReactNode;

  private readonly openSectionSettings = () => this.setState({ showSectionAdvancedSettings: true });

  /**
   * Gets the new section settings, or undefined when there is nothing to take over; then the
   * dialog just closes and no trigger runs.
   */
  private readonly closeSectionSettings = (pageSection: PageSection | undefined) => {
    this.setState({ showSectionAdvancedSettings: false });
    if (pageSection) this.props.triggers.onPageSectionChange(pageSection);
  };

  override render(): ReactNode {
    const { kind, requestPageSettings, fixedContextHandler } = this.props;
    const { showSectionAdvancedSettings } = this.state;
    // With "none" the row is covered and keeps its old content. If the caret goes from a table to
    // nowhere, the table's buttons stay visible under the cover. The very first render draws the
    // settings even for "none", as there is nothing older to show.
    const isDisabled = kind === "none";
    // Where nothing can be set those of the last place stay, so that the row doesn't jump.
    if (!isDisabled || !this.lastRenderSettings) this.lastRenderSettings = this.renderSettings();
    // The dialog stands outside the kept settings, so it opens and closes by the state even while
    // those are frozen. Its content is created only when shown, so each opening starts from page
    // settings requested at that time.
    return (
      <line-setting role="group" aria-label="Line settings">
        <CoveredSettings isCovered={isDisabled}>{this.lastRenderSettings}</CoveredSettings>
        <this.SectionDialog show={showSectionAdvancedSettings}>
          {showSectionAdvancedSettings && (
            <SectionSettingsDialog
              pageSettings={requestPageSettings()}
              requestPickerSettings={fixedContextHandler.getMtFuncs().requestColorPickerSettings}
              onClose={this.closeSectionSettings}
            />
          )}
        </this.SectionDialog>
      </line-setting>
    );
  }

  /**
   * Builds the row from the current props. Since render may keep the result for later, its buttons
   * hold the triggers and line info of the time it was built.
   */
  private renderSettings(): ReactNode {
    const { kind, lineInfo, triggers, inheritsStyle, pageSettings } = this.props;
    return (
      <detail>
        <AlignOptions kind={kind} lineInfo={lineInfo} triggers={triggers} />
        {kindsWithLists.includes(kind) && (
          <>
            <separate-hbar />
            {this.renderListOptions()}
            <separate-hbar />
            {this.renderIndentOptions()}
          </>
        )}
        <separate-hbar />
        <LineMenu
          kind={kind}
          lineInfo={lineInfo}
          triggers={triggers}
          inheritsStyle={inheritsStyle}
          pageSettings={pageSettings}
        />
      </detail>
    );
  }

  /**
   * When the selection consists of cells, the list buttons stay in place but are covered. The
   * section button exists only at the root, and counts as selected when the line's list type is
   * "section".
   */
  private renderListOptions(): ReactNode {
    const { kind, lineInfo, triggers, pageSettings, requestListItemDefaults } = this.props;
    // The section button takes only the font from here; the two list buttons also get the line
    // info, the triggers and the access to the defaults.
    const popup = { textFont: pageSettings.fontName };
    const shared = { ...popup, lineInfo, triggers, requestListItemDefaults };
    return (
      <list-items-options>
        <CoveredSettings isCovered={Boolean(lineInfo.areCells)}>
          {kind === "root" && (
            <SectionButton
              {...popup}
              selected={lineInfo.listType === "section"}
              pageSection={pageSettings.pageSection}
              onSectionSelect={() => triggers.toggleLineList("section")}
              onPageSectionChange={triggers.onPageSectionChange}
              onOpenAdvancedSettings={this.openSectionSettings}
              onSaveSectionAsDefault={triggers.onSaveSectionAsDefault}
            />
          )}
          <ListButton kind="order" {...shared} />
          <ListButton kind="unorder" {...shared} />
        </CoveredSettings>
      </list-items-options>
    );
  }

  private renderIndentOptions(): ReactNode {
    const { triggers, lineInfo } = this.props;
    // Only a look: further selected lines may have other levels.
    const { indentIndex, maxIndentIndex } = lineInfo;
    // With indentIndex 0 the outdent button gets the "disabled" class, and with an index of 2 and
    // a maximum of 2 the indent button does. Both keep their onPress, so a press still reports and
    // the receiver has to cope with lines that can't move further.
    return (
      <indent-outdent-options>
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey("increase-indent")}
          className={indentIndex >= maxIndentIndex ? "disabled" : undefined}
          onPress={triggers.indent}
        >
          <Icon name="indent" />
        </ToolbarButton>
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey("decrease-indent")}
          className={indentIndex <= 0 ? "disabled" : undefined}
          onPress={triggers.outdent}
        >
          <Icon name="outdent" />
        </ToolbarButton>
      </indent-outdent-options>
    );
  }
}
