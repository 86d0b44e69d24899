/*
 * Fills two slots of the toolbar, line settings and table settings, from the place of the caret,
 * and runs the edits chosen there. On the way in, handleLineSetting schedules a refresh, which
 * reads the container model and hands plain info objects to the slot functions; these draw only
 * when the info differs as JSON. On the way out, each trigger wraps its change as an Edit, and
 * apply runs it against the controller and model of that moment and passes the result to the
 * editor. The list defaults kept here feed both the settings' menus and the toggling of lists.
 */
import type { CellVerticalAlign } from "../doc-composites/tables/CellSettingsMenu.tsx";
import type { Table } from "../doc-composites/tables/Table.tsx";
import {
  type EditorContainerController,
  getController,
} from "../editor-input/editorContainerController.ts";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { HandledResults } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { ChangeInfo, UserSettingsChange } from "../editor-view/types.ts";
import {
  LineSettings,
  type LineSettingsInfo,
  type LineSettingTriggers,
} from "../format/LineSettings.tsx";
import { type LineContext, lineContext } from "../format/lineContext.ts";
import { type ListKind, listKinds } from "../format/listKinds.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import type { PageSection } from "../model/records/types.ts";
import { LiDefaultsService, type ListItemDefaults } from "../model/styles/liDefaultsService.ts";
import type { BorderPreset } from "../model/tables/tableBorders.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { createSlotContent } from "./createSlotContent.ts";
import { TableSettings } from "./TableSettings.tsx";

/**
 * A change that is described first and run later: apply supplies the controller and the model, so
 * an Edit never holds on to an older model.
 */
type Edit = (controller: EditorContainerController, cm: ContainerModel) => HandledResults;

/**
 * Keeps the toolbar's line and table settings in step with the caret, and turns what the user
 * chooses there into edits. It also knows the markers that the user's new lists get.
 */
export class LineTableSettingsHandler extends EditorHandler {
  private readonly liDefaultsService = new LiDefaultsService();
  private readonly runLaterObj = scheduler.createLaterRunObject("latest", "a-little-while");
  /**
   * Built once, so a redraw of LineSettings gets the same triggers object. The arrow puts off the
   * lookup of apply until a trigger fires.
   */
  private readonly lineSettingTriggers = createTriggers(this.target, (edit) => this.apply(edit));
  /**
   * The draw function runs only when the info's JSON changes. A value read inside it, such as the
   * fixed context handler, is therefore as old as the last change of info; what must stay current
   * belongs in the info or behind a function.
   */
  private readonly showLineSettings = createSlotContent(
    this.target,
    "LineSettings",
    (info: LineSettingsInfo) => (
      <LineSettings
        {...info}
        triggers={this.lineSettingTriggers}
        fixedContextHandler={this.target.getFixedContextHandler()}
        requestPageSettings={this.target.getPageSettings}
        requestListItemDefaults={this.getListItemDefaults}
      />
    ),
  );
  /**
   * Only the cell count decides whether this is drawn anew. Moving the caret from one table to
   * another with the same count keeps the old element, so the callbacks look up the table when
   * they are pressed and not when they are drawn.
   */
  private readonly showTableSettings = createSlotContent(
    this.target,
    "TableSettings",
    ({ cellCount }: { readonly cellCount: number }) => (
      <TableSettings
        cellCount={cellCount}
        onVAlignChange={this.changeVAlign}
        onBorderSelect={this.changeBorders}
        onOpenCellSettings={() => this.findTable()?.openCellSettings()}
        onOpenTableSettings={() => this.findTable()?.openTableSettings()}
        onRequestAddCaption={() => this.findTable()?.addCaption()}
      />
    ),
  );

  updateSettings(settings: Parameters<LiDefaultsService["updateSettings"]>[0]): void {
    this.liDefaultsService.updateSettings(settings);
  }

  getLiDefaultsProvider = (): LiDefaultsService => this.liDefaultsService;

  /** Called after a change that may concern them; a burst of those redraws the settings once. */
  handleLineSetting(): void {
    if (this.deactivated) return;
    // The batch lets the table slot and the line slot, both requested by one refresh, reach the
    // screen in one update.
    this.runLaterObj.later(() => batchedUpdates.in(() => this.refresh()));
  }

  private refresh(): void {
    // Asked again here because the editor may have left the page while the call was waiting.
    if (this.target.unMounted) return;
    const cm = this.target.getContainerModel();
    // Neither the small fields of dialogs nor a selected diagram has settings for lines.
    if (cm.isToolbarBasic() || cm.isDiagramSelected) return;
    // Without a caret in text that may be edited, the line settings are shown with the empty
    // context, and the table slot gets no request at all.
    if (!cm.isSelected() || cm.isBlockSelected() || cm.selectOnly()) {
      this.showLine(cm, lineContext.none);
      return;
    }
    if (cm.isTableSelected() || blockKinds.isTable(cm.findGridAround())) {
      // A bare caret in a cell selects no cells, so the count is 0 and becomes 1: the menu then
      // speaks of the cell that holds the caret. With three cells selected it stays 3.
      this.showTableSettings({ cellCount: cm.getTabularCellKeysSelected().length || 1 });
    }
    this.showLine(cm, lineContext.describe(cm));
  }

  private showLine(cm: ContainerModel, { kind, lineInfo }: LineContext): void {
    const { fontName, pageSection, paragraph, textLineHeight } = this.target.getPageSettings();
    // Everything that changes the look of the line settings must be in this object, since its JSON
    // is what gets compared. Just four page settings are picked out, so a change of another one
    // causes no redraw.
    this.showLineSettings({
      kind,
      lineInfo,
      inheritsStyle: cm.getStyleCascadeContext().length > 0,
      pageSettings: { fontName, pageSection, paragraph, textLineHeight },
    });
  }

  /** The view of the table that holds the caret. */
  private findTable(): Table | undefined {
    // Without a caret there is no table, and the callbacks that use this then do nothing.
    const { cursorPos } = this.target.getContainerModel();
    return cursorPos && (editAreaDom.findTableComponentInstance(cursorPos) as Table | undefined);
  }

  private readonly changeVAlign = (align: CellVerticalAlign) =>
    this.apply((controller, cm) => controller.setTabularEditorsStyle(cm, "v-align", align));

  private readonly changeBorders = (preset: BorderPreset) => {
    // The menu keeps the focus and stays open.
    const info = { focusAcquired: true };
    // The info goes on to handleResult with the change, which is how the editor learns that the
    // focus belongs elsewhere. The other edits here pass none.
    this.apply((controller, cm) => controller.setTabularEditorsStyle(cm, "border", preset), info);
  };

  private readonly getListItemDefaults = (): ListItemDefaults => ({
    orders: this.liDefaultsService.getOrderDefaults(),
    unorders: this.liDefaultsService.getUnOrderDefaults(),
  });

  private apply(edit: Edit, info?: ChangeInfo): void {
    const { target } = this;
    const result = edit(getController(target), target.getContainerModel());
    target.handleResult(result, undefined, info);
  }
}

/**
 * Maps each control of the line settings to an edit or to a call on the editor. Triggers that
 * change lines or cells go through apply; page settings, user settings and the symbol dialog have
 * paths of their own.
 */
function createTriggers(editor: MathEditor, apply: (edit: Edit) => void): LineSettingTriggers {
  return {
    changeLineAlign: (align) =>
      apply((controller, cm) => controller.changeLineAlignment(cm, align)),
    changeCellAlign: (align) =>
      apply((controller, cm) => controller.setTabularEditorsStyle(cm, "align", align)),
    toggleLineList: (kind) =>
      apply((controller, cm) => {
        // What the toolbar shows may be older than the caret.
        if (isInList(cm, kind)) return controller.setLineStyle(cm, "listType", "none");
        // A section has no markers among the list defaults, so its kind is set directly as the
        // list type.
        if (kind === "section") return controller.setLineStyle(cm, "listType", kind);
        const { liDefaultsProvider: defaults } = cm;
        const markers =
          kind === "order" ? defaults?.getOrderDefaults() : defaults?.getUnOrderDefaults();
        // The user's default markers win; without a provider, or without defaults for this kind,
        // the bare kind is passed. For "order" that means the result of getOrderDefaults, or else
        // the string "order".
        return controller.handleSetLineListType(cm, markers ?? kind, true);
      }),
    setListMarkers: (markers) =>
      apply((controller, cm) => controller.setLineStyle(cm, "listType", markers)),
    onSingleBulletSelect: (marker) =>
      apply((controller, cm) => controller.setBulletLine(cm, marker)),
    chooseCharacter: (onChosen) =>
      editor.handlers.specialSymbolDialogHandler?.showSpecialSymbolDialog("single", onChosen),
    indent: () => apply((controller, cm) => controller.indentLine(cm)),
    outdent: () => apply((controller, cm) => controller.outdentLine(cm)),
    onTextDirectionSelect: (direction) =>
      apply((controller, cm) => controller.setLineStyle(cm, "textDirection", direction)),
    onLineHeightChange: (lineHeight) =>
      apply((controller, cm) => controller.setLineStyle(cm, "lineHeightEm", lineHeight)),
    onParagraphSpacingChange: (spacing) =>
      apply((controller, cm) => controller.setLineStyle(cm, "pSpacing", spacing)),
    onResetNumbering: (index) =>
      apply((controller, cm) => controller.setListItemResetIndex(cm, index)),
    onPageSectionChange: (pageSection) => setPageSection(editor, pageSection),
    onListItemDefaultChange: (liDefaults) =>
      saveUserSettings(editor, { type: "list-defaults", liDefaults }),
    // Reads the page section when pressed, so the default saved is the one the document has then.
    onSaveSectionAsDefault: () =>
      saveUserSettings(editor, {
        type: "default-page-section",
        pageSection: editor.getPageSettings().pageSection,
      }),
  };
}

/**
 * Describes the caret's line afresh. A section is matched by its name alone, while the other kinds
 * also need the indent, because listKinds judges the list type together with its level.
 */
function isInList(cm: ContainerModel, kind: ListKind | "section"): boolean {
  const { listType, indentIndex } = lineContext.describe(cm).lineInfo;
  return kind === "section" ? listType === kind : listKinds[kind].isSelected(listType, indentIndex);
}

/** Fails where the host keeps no settings: nothing would be saved. */
async function saveUserSettings(editor: MathEditor, change: UserSettingsChange): Promise<void> {
  const { onUserSettingsChange } = editor.props;
  // In an async function this throw reaches the caller as a rejected promise.
  if (!onUserSettingsChange) throw new Error("The user's settings can't be changed here.");
  await onUserSettingsChange(change);
}

/**
 * Copies the model's page settings and replaces the section alone, so the other settings survive
 * the change.
 */
function setPageSection(editor: MathEditor, pageSection: PageSection): void {
  editor.setPageSettings({ ...editor.getModel().pageSettings, pageSection });
}
