/*
 * Edits the trajectories of one Poincaré disc: their start points, colours and visibility, and the
 * boundary. Changes go out as a copied expression, and the list is read from the props again
 * whenever it is needed. A click on the disc comes in through `poincareModeManager`, with which
 * the component registers under the model's id, and the hovered row goes out through
 * `poincareHoverStore`. Both are keyed by that id, so it must stay the same from mounting to
 * unmounting.
 */
import { Component, type ReactNode } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { ColorValue } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { getMainColor } from "../poincare/PoincareDiscView.tsx";
import { poincareHoverStore } from "../poincare/poincareHoverStore.ts";
import { poincareModeManager } from "../poincare/poincareModeManager.ts";
import type { PlotTrajectory, PoincareExpression } from "../types.ts";
import { SteppingNumberInput } from "./SteppingNumberInput.tsx";

interface PoincareDiscSettingsProps {
  readonly expression: PoincareExpression;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onExpressionChange: (expression: PoincareExpression) => void;
}

/** The trajectories of a phase portrait, and the two ways to add one. */
export class PoincareDiscSettings extends Component<
  PoincareDiscSettingsProps,
  { readonly isClickToAddOn: boolean }
> {
  /**
   * A mirror of the manager's mode, set only by `modeChangeHandler`, so the button also follows
   * when the mode ends elsewhere.
   */
  override state = { isClickToAddOn: false };

  override componentDidMount() {
    poincareModeManager.register(this.getId(), {
      // One activation adds one trajectory: the mode is switched off right after the click.
      clickHandler: (_modelId, x0, y0) => {
        this.addTrajectory({ x0, y0 });
        poincareModeManager.deactivateMode();
      },
      modeChangeHandler: (isClickToAddOn) => this.setState({ isClickToAddOn }),
    });
  }

  override componentWillUnmount() {
    const id = this.getId();
    // The check leaves the mode alone if it is on for another expression. Deactivating comes
    // first, while this component's handlers are still registered.
    if (poincareModeManager.isActive(id)) poincareModeManager.deactivateMode();
    poincareModeManager.unregister(id);
    poincareHoverStore.cleanup(id);
  }

  private getId = () => this.props.expression.model.id;

  private getTrajectories = () => this.props.expression.trajectories ?? [];

  private change(part: Partial<PoincareExpression>): void {
    this.props.onExpressionChange({ ...this.props.expression, ...part });
  }

  private addTrajectory(trajectory: PlotTrajectory): void {
    this.change({ trajectories: [...this.getTrajectories(), trajectory] });
  }

  /**
   * All edits of an existing trajectory pass here, so a typed coordinate can't leave the disc. An
   * index without a trajectory is ignored, which also spares `with` from throwing a RangeError.
   */
  private changeTrajectory(index: number, part: Partial<PlotTrajectory>): void {
    const trajectory = this.getTrajectories()[index];
    if (!trajectory) return;
    const changed = keepInDisc({ ...trajectory, ...part });
    this.change({ trajectories: this.getTrajectories().with(index, changed) });
  }

  /**
   * Doesn't set the state itself; the manager reports the new mode back.
   */
  private readonly toggleClickToAdd = () => {
    if (this.state.isClickToAddOn) poincareModeManager.deactivateMode();
    else poincareModeManager.activateMode(this.getId());
  };

  private readonly addAtRandom = () => {
    const angle = Math.random() * 2 * Math.PI;
    // Below 0.7, so the point keeps well clear of the rim and needs no `keepInDisc`. The radius is
    // drawn evenly, which makes points denser towards the centre. For example, a quarter turn with
    // radius 0.5 gives (0, 0.5).
    const radius = Math.random() * 0.7;
    this.addTrajectory({
      x0: round(radius * Math.cos(angle), 4),
      y0: round(radius * Math.sin(angle), 4),
    });
  };

  /** Not within the change of the pointer's place, which may be part of a drawing. */
  private hover(index: number | undefined): void {
    // Taken before the delay, so the call still names this disc when it runs later.
    const id = this.getId();
    scheduler.next(() => poincareHoverStore.setHoveredTrajectory(id, index));
  }

  override render(): ReactNode {
    const { expression } = this.props;
    const { isClickToAddOn } = this.state;
    const trajectories = this.getTrajectories();
    // A missing value counts as shown. The first toggle thus writes false, and later ones write a
    // plain boolean.
    const hasBoundary = expression.showBoundary !== false;
    return (
      <div className="poincare-settings">
        <div className="poincare-settings-header">
          <b>Trajectories ({trajectories.length})</b>
          <Button
            compact
            title="Click inside the disc to add a trajectory"
            aria-pressed={isClickToAddOn}
            className={isClickToAddOn ? "selected" : undefined}
            onClick={this.toggleClickToAdd}
          >
            <PointerIcon />
            {isClickToAddOn ? "Click Disc..." : "Click to Add"}
          </Button>
          <Button compact onClick={this.addAtRandom}>
            <Icon name="add" size={12} />
            Add
          </Button>
        </div>
        <div className="poincare-settings-row">
          <Eye
            isOpen={hasBoundary}
            title={hasBoundary ? "Hide boundary" : "Show boundary"}
            onPress={() => this.change({ showBoundary: !hasBoundary })}
          />
          <span className="poincare-settings-name">Boundary</span>
          {this.renderColor(expression.boundaryColor, (boundaryColor) =>
            this.change({ boundaryColor }),
          )}
        </div>
        {trajectories.map((trajectory, index) => this.renderTrajectory(trajectory, index))}
        {trajectories.length === 0 && (
          <div className="poincare-settings-hint">
            {isClickToAddOn
              ? "Click inside the disc to add a trajectory."
              : 'Use "Click to Add" or "Add" to create trajectories.'}
          </div>
        )}
      </div>
    );
  }

  private renderTrajectory(trajectory: PlotTrajectory, index: number): ReactNode {
    // As with the boundary, only an explicit false hides it.
    const isVisible = trajectory.visible !== false;
    // Counts from 1 for the reader, while `index` counts from 0. It is also the React key, so a
    // row belongs to a position: after a removal the next trajectory moves into the same row.
    const name = `#${index + 1}`;
    // Bounds for each coordinate alone. A pair within them may still lie outside the disc, such as
    // (0.9, 0.9), which `changeTrajectory` then pulls in.
    const limits = { min: -0.99, max: 0.99, width: 60 };
    return (
      <div
        key={name}
        className="poincare-settings-row"
        onPointerEnter={() => this.hover(index)}
        onPointerLeave={() => this.hover(undefined)}
      >
        <Eye
          isOpen={isVisible}
          title={isVisible ? "Hide trajectory" : "Show trajectory"}
          onPress={() => this.changeTrajectory(index, { visible: !isVisible })}
        />
        <span className="poincare-settings-name">{name}</span>
        X:
        <SteppingNumberInput
          {...limits}
          label={`X of ${name}`}
          value={trajectory.x0}
          onChange={(x0) => this.changeTrajectory(index, { x0 })}
        />
        Y:
        <SteppingNumberInput
          {...limits}
          label={`Y of ${name}`}
          value={trajectory.y0}
          onChange={(y0) => this.changeTrajectory(index, { y0 })}
        />
        {this.renderColor(trajectory.color, (color) => this.changeTrajectory(index, { color }))}
        <button
          type="button"
          className="plot-hover-button"
          title="Remove trajectory"
          aria-label="Remove trajectory"
          onClick={() => {
            // The button lies in the hovered row, which is about to go and may never get its leave
            // event. Without this the highlight could stay on an index that now means another
            // trajectory.
            this.hover(undefined);
            this.change({ trajectories: this.getTrajectories().toSpliced(index, 1) });
          }}
        >
          <Icon name="close" size={12} />
        </button>
      </div>
    );
  }

  /** Without a colour of its own it has the expression's. */
  private renderColor(
    own: ColorValue | undefined,
    onChange: (color: ColorValue | undefined) => void,
  ): ReactNode {
    // An inherited colour is shown at half opacity to set it apart from a chosen one. Picking
    // "none" or clearing stores undefined, which returns to the main colour rather than making the
    // line invisible.
    return (
      <ColorSelect
        shape="circle"
        title={own ? "Click to change color" : "Using main color (click to override)"}
        value={own ?? getMainColor(this.props.expression)}
        itemStyle={own ? undefined : { opacity: 0.5 }}
        requestPickerSettings={this.props.requestPickerSettings}
        onItemSelect={(color) => onChange(color && color !== "none" ? color : undefined)}
      />
    );
  }
}

/**
 * Goes through text and back to a number, so trailing zeros vanish: 0.5 with 4 digits is "0.5000"
 * and then 0.5 again.
 */
const round = (value: number, digits: number) => Number(value.toFixed(digits));

/** The rim stands for points at infinity, from which nothing can start. */
function keepInDisc(trajectory: PlotTrajectory): PlotTrajectory {
  const { x0, y0 } = trajectory;
  // The square of the distance from the centre, so the limit of 0.98 means a radius of about 0.99.
  const distance = x0 * x0 + y0 * y0;
  if (distance <= 0.98) return trajectory;
  // Scales both coordinates alike, which keeps the direction. For (0.9, 0.9) the square is 1.62
  // and the factor 7/9, giving (0.7, 0.7); typing one coordinate can therefore change the other
  // too. The root is needed because the limit is a square.
  const factor = Math.sqrt(0.98 / distance);
  return { ...trajectory, x0: round(x0 * factor, 6), y0: round(y0 * factor, 6) };
}

interface EyeProps {
  readonly isOpen: boolean;
  readonly title: string;
  readonly onPress: () => void;
}

/**
 * The stroke across the eye appears only when it is closed; `title` names what a press will do,
 * not the present state.
 */
const Eye = ({ isOpen, onPress, title }: EyeProps): ReactNode => (
  <button type="button" className="poincare-eye" title={title} aria-label={title} onClick={onPress}>
    <svg width="16" height="16" fill="none" stroke="currentColor" aria-hidden="true">
      <path d="M1.5 8C4 3.5 12 3.5 14.5 8C12 12.5 4 12.5 1.5 8Z" />
      <circle cx="8" cy="8" r="2" fill="currentColor" />
      {!isOpen && <path d="M2.5 13.5L13.5 2.5" />}
    </svg>
  </button>
);

const PointerIcon = (): ReactNode => (
  <svg width="12" height="12" fill="none" stroke="currentColor" aria-hidden="true">
    <path d="M2 1.5L10 5L6.5 6.3L5 10Z" strokeLinejoin="round" />
  </svg>
);
