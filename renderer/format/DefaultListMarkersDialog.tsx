/*
 * Lets the user edit one marker per list level in a dialog and saves them as defaults for one kind
 * of list. The markers start from the props, live in the state while they are edited, and go back
 * through onDefaultChange on Ok. Each level has a dropdown that can replace its own marker,
 * replace all levels by a template, or hand over to a character choice outside the dialog.
 */
import { Component, type ReactNode } from "react";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { TextFontKey } from "../model/records/types.ts";
import type { ListItemDefaults } from "../model/styles/liDefaultsService.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import { ExpandableComponent, type ExpandableProps } from "../ui/controls/ExpandableComponent.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import "./DefaultListMarkersDialog.css";
import type { LineSettingTriggers } from "./LineSettings.tsx";
import { ListPresets } from "./ListPresets.tsx";
import { type ListKind, listKinds } from "./listKinds.ts";

interface DefaultListMarkersDialogProps {
  readonly kind: ListKind;
  readonly textFont: TextFontKey;
  readonly defaults: ListItemDefaults;
  readonly chooseCharacter: LineSettingTriggers["chooseCharacter"];
  /**
   * The dialog waits for this promise: it closes when it resolves and stays open with an error
   * when it rejects.
   */
  readonly onDefaultChange: (defaults: ListItemDefaults) => Promise<void>;
  readonly onClose: () => void;
}

interface DefaultListMarkersDialogState {
  /**
   * One entry per level, outermost first; the index is the level.
   */
  readonly markers: readonly string[];
  readonly saving: boolean;
  readonly saveError: string;
}

/** Sets the markers that the user's new lists get at each of their levels. */
export class DefaultListMarkersDialog extends Component<
  DefaultListMarkersDialogProps,
  DefaultListMarkersDialogState
> {
  override state: DefaultListMarkersDialogState = {
    markers: this.getStartMarkers(),
    saving: false,
    saveError: "",
  };

  /**
   * The defaults hold either a list of markers or a string. A string gives no markers per level,
   * so the built-in ones of that kind are shown instead.
   */
  private getStartMarkers(): readonly string[] {
    const { kind, defaults } = this.props;
    const own = kind === "order" ? defaults.orders : defaults.unorders;
    return typeof own === "string" ? listKinds[kind].builtInMarkers : own;
  }

  /**
   * Builds on the state at the time of the update, so a character that is chosen late doesn't undo
   * other edits made meanwhile. The level must be an index of the current list, since with()
   * throws a RangeError outside it.
   */
  private setMarker(level: number, marker: string) {
    this.setState(({ markers }) => ({ markers: markers.with(level, marker) }));
  }

  private readonly save = async () => {
    const { kind, defaults, onDefaultChange, onClose } = this.props;
    const { markers } = this.state;
    // Clears the message of an earlier attempt, so that an old error isn't shown beside the new
    // progress.
    this.setState({ saving: true, saveError: "" });
    try {
      // The other fields of the defaults are passed on unchanged. For kind "order" only orders is
      // replaced, and unorders keeps its value.
      await onDefaultChange({ ...defaults, [kind === "order" ? "orders" : "unorders"]: markers });
      onClose();
    } catch {
      // The edited markers stay in the state, so Ok can be pressed again without choosing them
      // anew.
      this.setState({ saving: false, saveError: "Error on saving" });
    }
  };

  override render(): ReactNode {
    const { onClose } = this.props;
    const { markers, saving, saveError } = this.state;
    return (
      <DialogFrame
        show
        title="Default list markers"
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), width: 380 }}
        message={saveError}
        isProgressing={saving}
        onOk={this.save}
        onCancel={onClose}
      >
        <div className="default-list-markers">
          <p>Please select default bullet for each level</p>
          {markers.map((marker, level) => this.renderLevel(marker, level))}
        </div>
      </DialogFrame>
    );
  }

  /**
   * The row indents its sample by 28 pixels per level, so level 0 starts at the edge and level 2
   * at 56. The sample is made from the whole marker list, as edited so far, and not just from this
   * row's marker.
   */
  private renderLevel(marker: string, level: number): ReactNode {
    const { chooseCharacter, kind, textFont } = this.props;
    const { markers } = this.state;
    const fontFamily = mathFontTables.textFontFamilyFromKey(textFont);
    return (
      <div key={level} className="level">
        <span className="level-line" style={{ paddingLeft: level * 28, fontFamily }}>
          {listBullets.getBuletText(markers, level, [0, 0, 0, 0])}
          <span className="preset-bar" />
        </span>
        <MarkerSelect
          title={`Marker of level ${level + 1}`}
          marker={marker}
          fontFamily={fontFamily}
          renderPresets={(close) => (
            <ListPresets
              kind={kind}
              textFont={textFont}
              listType={markers}
              onSelectBullets={(template) => {
                // A template overwrites every level, including those set one by one before, and
                // its length decides how many rows are shown.
                this.setState({ markers: template });
                close();
              }}
              onSelectSingleBullet={(chosen) => {
                this.setMarker(level, chosen);
                close();
              }}
              onMoreSelect={() => {
                // The popup is closed before the character choice starts; the chosen character
                // arrives later through the callback.
                close();
                chooseCharacter((chosen) => this.setMarker(level, chosen));
              }}
            />
          )}
        />
      </div>
    );
  }
}

interface MarkerSelectProps extends ExpandableProps {
  readonly marker: string;
  readonly fontFamily: string;
  readonly renderPresets: (close: () => void) => ReactNode;
}

/**
 * The dropdown of one level: the closed part shows the marker, the open part whatever
 * renderPresets returns. It hands that function a way to close the popup, so the caller decides
 * which choices end it.
 */
class MarkerSelect extends ExpandableComponent<MarkerSelectProps> {
  override closedOnEscape = true;

  override getComponentClassName(): string {
    return "marker-select";
  }

  /**
   * The parent passes a new renderPresets function on each render, and the popup's content depends
   * on the parent's markers. Skipping updates could leave an old marker or old presets on screen.
   */
  override shouldComponentUpdate(): boolean {
    return true;
  }

  override renderComponent(): ReactNode {
    return (
      <span className="marker-select-value">
        <span style={{ fontFamily: this.props.fontFamily }}>{this.props.marker}</span>
        <Icon name="caret-down" size={12} />
      </span>
    );
  }

  override renderExpandComponent(): ReactNode {
    return (
      <div
        ref={this.registerExpandContainer}
        className="toolbar-popup"
        style={this.getSuggestExpandStyle()}
      >
        {this.props.renderPresets(() => this.closeExpand())}
      </div>
    );
  }
}
