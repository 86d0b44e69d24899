/*
 * Connects an editor with the toolbar's controls for lines and tables, in both directions.
 * Outwards, a change schedules a refresh, which has the caret's place described and hands finished
 * components to the toolbar handler. Back, a press calls a trigger, which runs an edit on the
 * editor's controller and gives the result to the editor. The defaults for list markers are kept
 * here too, and the controls fetch them on request.
 */
import type { ReactElement } from "react";
import {
  type EditorContainerController,
  getController,
} from "../editor-input/editorContainerController.ts";
import type { ContainerModel } from "../editor-view/ContainerModel.ts";
import { EditorHandler } from "../editor-view/EditorHandler.ts";
import type { AllEditorHandlers, HandledResults } from "../editor-view/handlers.ts";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { LiDefaultsService, type ListItemDefaults } from "../model/liDefaultsService.ts";
import { scheduler } from "../model/scheduler.ts";
import type { PageSection } from "../model/types.ts";
import { batchedUpdates } from "../ui/batchedUpdates.ts";
import { LineSettings, type LineSettingTriggers } from "./LineSettings.tsx";
import { type LineContext, lineContext } from "./lineContext.ts";

import { TableSettings } from "./TableSettings.tsx";

/**
 * One edit, given the controller and the container model of the moment it is applied.
 */
type Edit = (controller: EditorContainerController, cm: ContainerModel) => HandledResults;
type Handler = AllEditorHandlers["lineTableSettingsHandler"];

/**
 * Keeps the toolbar's line and table settings in step with the caret, and turns what the user
 * chooses there into edits. It also knows the markers that the user's new lists get.
 */
export class LineTableSettingsHandler extends EditorHandler implements Handler {
  private readonly liDefaultsService = new LiDefaultsService();
  private readonly runLaterObj = scheduler.createLaterRunObject("latest", "a-little-while");
  /**
   * Made once per handler, so the controls get the same object at each redraw. The callbacks hold
   * no selection; `apply` looks it up when one is called.
   */
  private readonly lineSettingTriggers = createTriggers(this.target, (edit) => this.apply(edit));

  updateSettings(settings: Parameters<LiDefaultsService["updateSettings"]>[0]): void {
    this.liDefaultsService.updateSettings(settings);
  }

  /**
   * An arrow property, so it can be handed on as a plain function and still find this handler.
   */
  getLiDefaultsProvider = (): LiDefaultsService => this.liDefaultsService;

  /** Called after every change; a burst of them redraws the settings once. */
  handleLineSetting(): void {
    if (this.deactivated) return;
    this.runLaterObj.later(() => batchedUpdates.in(() => this.refresh()));
  }

  private refresh(): void {
    // The refresh runs later than the change that asked for it, and the editor may have been
    // unmounted in between.
    if (this.target.unMounted) return;
    const cm = this.target.getContainerModel();
    // Neither the small fields of dialogs nor a selected diagram has settings for lines.
    if (cm.isToolbarBasic() || cm.isDiagramSelected) return;
    // A selected list marker also counts as cursor-controlled, but it has settings of its own and
    // must get through to `lineContext.describe`.
    const isObjectSelected = Boolean(cm.isCursorControlled) && !cm.isListBulletSelected();
    if (!cm.isSelected() || isObjectSelected) {
      // The controls are still drawn here, with nothing to set, so that they don't go on showing
      // the previous line's values.
      this.renderLineSettings(cm, lineContext.none);
      return;
    }
    // There is no return after this: in a table the line settings are drawn as well, for the line
    // in the cell.
    if (cm.isTableSelected()) {
      this.render(
        "TableSettings",
        <TableSettings onRequestEditorContainer={this.target.getContainerModel} />,
      );
    }
    this.renderLineSettings(cm, lineContext.describe(cm));
  }

  private renderLineSettings(cm: ContainerModel, { kind, lineInfo }: LineContext): void {
    const { target } = this;
    this.render(
      "LineSettings",
      <LineSettings
        renderRequestType={kind}
        lineInfo={lineInfo}
        selected={target.getSafeSelected()}
        editorModel={target.getModel()}
        triggers={this.lineSettingTriggers}
        inheritsStyle={cm.getStyleCascadeContext().length > 0}
        fixedContextHandler={target.getFixedContextHandler()}
        requestPageSettings={target.getPageSettings}
        requestListItemDefaults={this.getListItemDefaults}
      />,
    );
  }

  /**
   * The markers are read when the controls ask for them, so defaults changed after the last redraw
   * are included.
   */
  private readonly getListItemDefaults = (): ListItemDefaults => ({
    orders: this.liDefaultsService.getOrderDefaults(),
    unorders: this.liDefaultsService.getUnOrderDefaults(),
  });

  private render(key: "LineSettings" | "TableSettings", component: ReactElement): void {
    // Without a toolbar handler the component is dropped.
    const { toolbarHandler } = this.target.handlers;
    toolbarHandler?.requestRenderToolBarComponent({ type: "add", key, component });
  }

  private apply(edit: Edit): void {
    const { target } = this;
    // The container model is fetched at the press and not at the redraw, so the edit meets the
    // current selection even if a refresh is still waiting.
    target.handleResult(edit(getController(target), target.getContainerModel()));
  }
}

function createTriggers(editor: MathEditor, apply: (edit: Edit) => void): LineSettingTriggers {
  return {
    changeLineAlign: (align) => apply((controller, cm) => controller.changeLineAlignment(cm, align)),
    changeCellAlign: (align) =>
      apply((controller, cm) => controller.setTabularEditorsStyle(cm, "align", align)),
    setLineList: (listType) =>
      apply((controller, cm) => {
        // A new list gets the user's default markers. Where the container has no provider for
        // them, the bare list type is passed instead.
        const { liDefaultsProvider: defaults } = cm;
        if (listType === "order") {
          const markers = defaults?.getOrderDefaults() ?? listType;
          return controller.handleSetLineListType(cm, markers, true);
        }
        if (listType === "unorder") {
          const markers = defaults?.getUnOrderDefaults() ?? listType;
          return controller.handleSetLineListType(cm, markers, true);
        }
        // What remains, such as "none", is stored as a plain line style.
        return controller.setLineStyle(cm, "listType", listType);
      }),
    onSingleBulletSelect: (marker) =>
      apply((controller, cm) => controller.setBulletLine(cm, marker)),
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
    // This belongs to the whole document and not to the caret's line, so it goes past `apply`.
    onPageSectionChange: (pageSection) => setPageSection(editor, pageSection),
    onListItemDefaultChange: (orders, unorders) =>
      saveUserSettings(editor, { type: "list-defaults", liDefaults: { orders, unorders } }),
    onSaveSectionAsDefault: () =>
      saveUserSettings(editor, {
        type: "default-page-section",
        pageSection: editor.getPageSettings().pageSection,
      }),
  };
}

function setPageSection(editor: MathEditor, pageSection: PageSection): void {
  // The spread keeps the document's other page settings, as the call is given a whole settings
  // object.
  editor.setPageSettings({ ...editor.getModel().pageSettings, pageSection });
}
