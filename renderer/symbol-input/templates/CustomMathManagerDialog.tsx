/*
 * Shows a tree of math templates beside an editor for the selected one, and keeps the work in the
 * component's state until Save. The tree and the items are joined by id and both hold the name, so
 * a change has to keep them in step. Selecting wraps a template's lines into a model for the
 * editor, and the editor's changes return to the item with that model's id. Changes pass through
 * `edit`, which marks the state as dirty, and Save hands the templates to the caller.
 */
import { Component, createRef, type ReactElement, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { mathFieldModel } from "../../fields/mathFieldModel.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { EditorModel } from "../../model/records/types.ts";
import type { MathTemplates, TemplateFolder } from "../../services/MathTemplateProvider.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { EditorToolbarSlot } from "../EditorToolbarSlot.tsx";
import "./customMathManager.css";
import { TemplateTreeView } from "./TemplateTreeView.tsx";
import { templateTreeOps } from "./templateTreeOps.ts";

interface CustomMathManagerDialogProps {
  readonly templates: MathTemplates;
  readonly mtSettings: Partial<GeneralSettings>;
  /**
   * If it rejects, the error's message is shown and the changes stay unsaved in the dialog.
   */
  readonly onSaveTemplates: (templates: MathTemplates) => Promise<void>;
  /**
   * Save doesn't call this, so the user can go on working afterwards.
   */
  readonly onClose: () => void;
}

/** What the user changes: with folders, also where the stored record had none. */
interface Templates extends MathTemplates {
  readonly tree: TemplateFolder;
}

interface Selection {
  /**
   * May be a folder's id too. No item bears that, so the model is then wrapped from no lines.
   */
  readonly selectedTemplateId?: string | undefined;
  /** The selected template as the editor got it. Its id tells which template a change belongs to. */
  readonly model: EditorModel;
}

interface CustomMathManagerDialogState extends Selection {
  readonly templates: Templates;
  /**
   * Set by every `edit`, undoing a deletion included, and cleared only when a save succeeds.
   */
  readonly isDirty: boolean;
  readonly isSaving: boolean;
  readonly errorMessage?: string | undefined;
  readonly successMessage?: string | undefined;
  /** What "Undo Delete" brings back. */
  readonly beforeDelete?: { readonly templates: Templates; readonly id: string } | undefined;
}

/**
 * Taken once at load: a component type that changed between renders would make React mount
 * everything inside it anew.
 */
const ModalDialog = modalService.getModalDialog();

/** Where the user writes, names and arranges pieces of mathematics. Nothing is kept before Save. */
export class CustomMathManagerDialog extends Component<
  CustomMathManagerDialogProps,
  CustomMathManagerDialogState
> {
  /**
   * Read once, when the component is created. Later `templates` props don't replace what the user
   * is working on.
   */
  override state = createState(this.props.templates);
  private readonly toolbar = createRef<EditorToolbarSlot>();
  private readonly editor = createRef<MathEditor>();
  private readonly nameField = createRef<HTMLInputElement>();

  /**
   * Goes past `edit`, since a selection is no change: it neither marks the state as dirty nor
   * takes Undo Delete away.
   */
  private readonly select = (id: string): void => {
    // Selecting the same entry again would only give the editor a newly wrapped model.
    if (id === this.state.selectedTemplateId) return;
    this.setState(({ templates }) => selectTemplate(templates, id));
  };

  /** Every change makes what was deleted before it final, apart from the deletion itself. */
  private edit(change: (state: CustomMathManagerDialogState) => Partial<Selection> & EditResult) {
    // The order of the spreads matters. `beforeDelete` is cleared before the change is applied, so
    // a change that returns one keeps it, while the last two fields can't be overridden. The
    // updater form lets edits in quick succession build on each other.
    this.setState((state) => ({
      ...state,
      beforeDelete: undefined,
      ...change(state),
      isDirty: true,
      successMessage: undefined,
    }));
  }

  /**
   * Writes the name in both places. A folder has no item, so for it only the tree changes.
   */
  private readonly rename = (name: string): void =>
    this.edit(({ selectedTemplateId: id = "", templates: { items, tree } }) => ({
      templates: {
        tree: templateTreeOps.changeName(tree, id, name),
        items: items.map((item) => (item.id === id ? { ...item, name } : item)),
      },
    }));

  private readonly changeMath = (model: EditorModel): void =>
    this.edit(({ templates }) => ({ templates: takeMath(templates, model) }));

  /**
   * Hands `beforeDelete` back, as `edit` would otherwise clear it and Undo Delete would vanish
   * with the next change in the tree.
   */
  private readonly changeTree = (tree: TemplateFolder): void =>
    this.edit(({ beforeDelete, templates }) => ({
      templates: { ...templates, tree },
      beforeDelete,
    }));

  private readonly addItem = (): void => {
    this.edit(({ selectedTemplateId, templates }) => {
      const [tree, node] = templateTreeOps.addItem(templates.tree, selectedTemplateId);
      if (!node) return { templates };
      // Sharing the node's id is what ties the item to its place in the tree.
      const item = { id: node.id, name: node.name, lines: [modelFactory.createEmptyLine()] };
      const changed = { tree, items: [...templates.items, item] };
      return { templates: changed, ...selectTemplate(changed, node.id) };
    });
    this.focusName();
  };

  /**
   * A folder gets no item. Selecting it still enables the name field, which goes by the tree,
   * while the editor is hidden.
   */
  private readonly addFolder = (): void => {
    this.edit(({ selectedTemplateId, templates }) => {
      const [tree, node] = templateTreeOps.addFolder(templates.tree, selectedTemplateId);
      const changed = { ...templates, tree };
      return { templates: changed, ...selectTemplate(changed, node?.id) };
    });
    this.focusName();
  };

  /** The dialog's layer is drawn after this component. */
  private focusName(): void {
    // If nothing was selected, the field is disabled until the new state is drawn, and a disabled
    // input takes no focus. Selecting the text lets the first key replace the given name.
    scheduler.next(() => {
      this.nameField.current?.focus();
      this.nameField.current?.select();
    });
  }

  private readonly delete = (): void => {
    const { selectedTemplateId: id, templates } = this.state;
    // Without a selection, or if nothing was removed, the method ends before `edit`, so the state
    // doesn't become dirty.
    const [tree, removed] = id ? templateTreeOps.removeNode(templates.tree, id) : [];
    if (!id || !tree || !removed) return;
    // A folder takes the items in it along. With items a, b and c, and a and b in the folder, only
    // c stays and is selected next.
    const removedIds = new Set(templateTreeOps.findAllChildItemIds(removed));
    const items = templates.items.filter((item) => !removedIds.has(item.id));
    // Keeps the templates from before the deletion as a whole, so undoing needs no merging. With
    // no items left, nothing is selected.
    this.edit(() => ({
      templates: { tree, items },
      beforeDelete: { templates, id },
      ...selectTemplate({ tree, items }, items[0]?.id),
    }));
  };

  /**
   * Returns no `beforeDelete`, so `edit` clears it and the button goes away after one use.
   */
  private readonly undoDelete = (): void =>
    this.edit(({ beforeDelete, templates }) =>
      beforeDelete
        ? {
            templates: beforeDelete.templates,
            ...selectTemplate(beforeDelete.templates, beforeDelete.id),
          }
        : { templates },
    );

  private readonly save = async (): Promise<void> => {
    // The editor reports a change only once it has drawn it.
    const model = this.editor.current?.getModel();
    // Goes by the model's id. If no item has it, as with a folder, the items go out unchanged.
    const templates = model ? takeMath(this.state.templates, model) : this.state.templates;
    this.setState({ isSaving: true, errorMessage: undefined, successMessage: undefined });
    try {
      await this.props.onSaveTemplates(templates);
      this.setState({ isDirty: false, successMessage: "Saved." });
    } catch (error) {
      // `isDirty` stays true here, so Save remains enabled for another try.
      this.setState({ errorMessage: (error as Error).message });
    }
    // Reached after success and failure alike, because the catch doesn't throw again.
    this.setState({ isSaving: false });
  };

  /**
   * Passes the editor's toolbar to the slot by its ref rather than through the state, so the
   * dialog itself isn't drawn again for it.
   */
  private readonly showToolbar = (toolbar: ReactElement): void =>
    this.toolbar.current?.requestRender(toolbar);

  override render(): ReactNode {
    // An error takes precedence over a success message. Unsaved changes enable Save and turn Close
    // into Cancel.
    const { errorMessage, isDirty, isSaving, successMessage } = this.state;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Custom math manager"
          size="wide"
          style={{
            ...modalService.getCenterStyle(),
            width: "min(calc(100vw - 100px), 1300px)",
            height: "min(calc(100vh - 100px), 900px)",
          }}
          contentStyle={{ flex: 1 }}
          disableEscapeToClose
          hasChanges={() => isDirty}
          okLabel="Save"
          isOkDisabled={!isDirty}
          cancelLabel={isDirty ? "Cancel" : "Close"}
          isProgressing={isSaving}
          contentDisabled={isSaving}
          message={errorMessage ?? successMessage}
          isMessageOk={!errorMessage}
          onOk={this.save}
          onCancel={this.props.onClose}
        >
          <div className="custom-math-manager">
            {this.renderTree()}
            {this.renderTemplate()}
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderTree(): ReactNode {
    const { beforeDelete, selectedTemplateId, templates } = this.state;
    return (
      <div className="template-list">
        <div className="template-actions">
          <Button compact onClick={this.addItem}>
            New Item
          </Button>
          <Button compact onClick={this.addFolder}>
            New Folder
          </Button>
          {beforeDelete && (
            <Button compact className="undo-delete" onClick={this.undoDelete}>
              Undo Delete
            </Button>
          )}
          <Button
            variant="toolbar"
            className="delete"
            title="Delete"
            disabled={!selectedTemplateId}
            onClick={this.delete}
          >
            <Icon name="delete" />
          </Button>
        </div>
        <TemplateTreeView
          tree={templates.tree}
          selectedNameId={selectedTemplateId}
          selectedNameIdChanged={this.select}
          onTreeChange={this.changeTree}
          onDelete={this.delete}
        />
      </div>
    );
  }

  private renderTemplate(): ReactNode {
    const { model, selectedTemplateId, templates } = this.state;
    // Looked up in the tree, not in the items, because folders can be renamed too.
    const node = selectedTemplateId && templateTreeOps.findNode(selectedTemplateId, templates.tree);
    // For a folder the editor is only hidden, not unmounted, so its ref stays usable for saving.
    const isTemplate = node && node.nodeType === "item";
    return (
      <div className="template-content">
        <TextInput
          inputRef={this.nameField}
          aria-label="Name"
          placeholder={node ? "Name" : "Make a new item, or select one"}
          disabled={!node}
          value={node ? node.name : ""}
          onChange={({ target }) => this.rename(target.value)}
        />
        <EditorToolbarSlot ref={this.toolbar} hidden={!isTemplate} />
        <div className="template-math" style={{ visibility: isTemplate ? undefined : "hidden" }}>
          <MathEditor
            ref={this.editor}
            model={model}
            settings={this.props.mtSettings}
            oneMode="math-mode"
            restrictedView
            preventFocusOnCreated
            cursorHiddenOnLostFocus
            mathTemplatesDisable
            mathModeAdditionalSymbolSupports={["\\cursor-placement"]}
            toolbarEnabled
            toolbarMathOptionOnly
            toolbarExportOptionsHide
            requestRenderToolbar={this.showToolbar}
            onModelChanged={this.changeMath}
          />
        </div>
      </div>
    );
  }
}

/**
 * `templates` is required, so a change that alters nothing has to return them as they are.
 */
type EditResult = Pick<CustomMathManagerDialogState, "templates" | "beforeDelete">;

function createState(stored: MathTemplates): CustomMathManagerDialogState {
  const templates = { ...stored, tree: templateTreeOps.buildOrGetTree(stored) };
  // The first in sorted order, which needn't be the first one stored. Without templates nothing is
  // selected.
  const [first] = templateTreeOps.sort(templates.items);
  return { templates, isDirty: false, isSaving: false, ...selectTemplate(templates, first?.id) };
}

/**
 * Has to get templates that already contain the id: a new item looked up in the old ones would
 * open without its lines.
 */
function selectTemplate({ items }: MathTemplates, id: string | undefined): Selection {
  const template = items.find((item) => item.id === id);
  return { selectedTemplateId: id, model: mathFieldModel.wrap(template?.lines ?? [], id) };
}

function takeMath(templates: Templates, model: EditorModel): Templates {
  const lines = mathFieldModel.read(model);
  // An id that is no longer there matches nothing, so a late report from the editor can't bring a
  // deleted template back.
  const items = templates.items.map((item) => (item.id === model.id ? { ...item, lines } : item));
  return { ...templates, items };
}
