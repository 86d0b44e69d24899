/*
 * Draws an image with an SVG layer of handles over it and turns drags and arrow keys into new crop
 * values. Both kinds of input are brought to the image's own pixels and handed to the owner
 * through `onChange`; the crop returns as a prop, and only then do the handles move. The state
 * holds just the displayed size, which links screen and image pixels, so no handles exist and no
 * drag starts before it has been measured.
 */
import {
  Component,
  type CSSProperties,
  createRef,
  type KeyboardEvent,
  type ReactNode,
  type SVGProps,
  type SyntheticEvent,
} from "react";
import { controlMetrics } from "../diagram/arrows/controlMetrics.ts";
import { controlPointOptions } from "../diagram/arrows/controlPointOptions.ts";
import type { Point } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { ElementMovingHandler } from "../ui/dom/ElementMovingHandler.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { Icon } from "../ui/icons/icons.tsx";
import {
  type CropMode,
  changeCrop,
  cropGeometry,
  cropHandles,
  defaultCropEdits,
  isCropEdited,
  normalizeCropEdits,
} from "./cropGeometry.ts";
import "./equationImage.css";
import type { CropEdits } from "./types.ts";

interface EquationImageCropperProps {
  readonly image: Blob;
  readonly edits: CropEdits;
  readonly height: number;
  /**
   * Receives the complete new crop, not a difference.
   */
  readonly onChange: (edits: CropEdits) => void;
  /** A drag has begun, and ended; a press alone is none. */
  readonly onInteractionStart: () => void;
  readonly onInteractionEnd: () => void;
}

interface EquationImageCropperState {
  /** As the image is shown; 0 until it is there. */
  readonly width: number;
  readonly height: number;
  readonly error?: string | undefined;
}

/** Around the image, for the handles. */
const margin = 36;
/**
 * Unit steps with y growing downwards, as on the screen. Rotation adds x and y, so right and down
 * turn one way, left and up the other.
 */
const arrows: Readonly<Record<string, Point>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** Shows an image and lets the user choose the part of it that counts. The owner keeps the choice. */
export class EquationImageCropper extends Component<
  EquationImageCropperProps,
  EquationImageCropperState
> {
  override state: EquationImageCropperState = { width: 0, height: 0 };
  private readonly element = createRef<HTMLImageElement>();
  /**
   * Made once for each instance, so another image needs a new instance, for example through a
   * different `key`.
   */
  private url = URL.createObjectURL(this.props.image);
  /**
   * The displayed size can change with the layout long after the load event.
   */
  private readonly resizeObserver = new ResizeObserver(() => this.measure());
  /**
   * Each drag carries its mode and the crop as it was at the press.
   */
  private readonly mover = new ElementMovingHandler<{ mode: CropMode; edits: CropEdits }>({
    stopPropagation: true,
    cacheBaseRect: true,
  });

  override componentDidMount(): void {
    const { element, mover, resizeObserver } = this;
    resizeObserver.observe(element.current as HTMLImageElement);
    // The props are looked up when a drag happens, so the owner's latest callbacks are used.
    mover.onMovingStarted = () => this.props.onInteractionStart();
    // Applies the whole distance since the press to the crop at the press. Adding it to the
    // current crop instead would count earlier movement again with each event.
    mover.onMoving = (distance, point, { customData: { edits, mode }, downPoint }) =>
      this.change(mode, edits, {
        distance: this.toImage(distance),
        from: this.toImage(downPoint),
        to: this.toImage(point),
      });
    // A press without movement has not reported a start, so it must not report an end either.
    mover.onMoved = ({ didMove }) => didMove && this.props.onInteractionEnd();
  }

  override componentWillUnmount(): void {
    // A drag still under way must not reach the owner after the unmount.
    this.mover.cancel();
    this.resizeObserver.disconnect();
    URL.revokeObjectURL(this.url);
  }

  private readonly measure = (): void => {
    const image = this.element.current;
    // The natural width is 0 until the image has loaded, and the size then stays 0.
    if (!image?.naturalWidth) return;
    const { clientHeight: height, clientWidth: width } = image;
    // The observer and the load event may report the same size; only a change causes a render.
    if (width !== this.state.width || height !== this.state.height)
      this.setState({ width, height });
  };

  private getSize(): { readonly width: number; readonly height: number } {
    const { naturalHeight = 0, naturalWidth = 0 } = this.element.current ?? {};
    return { width: naturalWidth, height: naturalHeight };
  }

  /** From pixels of the screen to the image's own. */
  private toImage({ x, y }: Point): Point {
    const size = this.getSize();
    return { x: (x * size.width) / this.state.width, y: (y * size.height) / this.state.height };
  }

  private change(mode: CropMode, edits: CropEdits, movement: Parameters<typeof changeCrop>[2]) {
    this.props.onChange(changeCrop(mode, edits, movement, this.getSize()));
  }

  private start(event: SyntheticEvent, mode: CropMode): void {
    // Without a displayed size `toImage` would divide by zero.
    if (!this.state.width || !pointerEvents.isLeftButtonOrTouch(event)) return;
    this.mover.cancel();
    this.mover.setBaseElement(this.element.current as HTMLImageElement);
    // Lets the arrow keys continue on the control just pressed, without scrolling the dialog to
    // it.
    (event.currentTarget as SVGElement).focus({ preventScroll: true });
    this.mover.mouseDown(event, { mode, edits: this.props.edits });
  }

  private move(event: KeyboardEvent, mode: CropMode): void {
    const arrow = arrows[event.key];
    if (!arrow) return;
    // Keeps the arrow from scrolling the page, and the next line keeps it from handlers further
    // up.
    event.preventDefault();
    event.stopPropagation();
    const { edits } = this.props;
    const step = event.shiftKey ? 10 : 1;
    if (mode === "rotate") {
      // Rotation is in degrees, so Shift with the left arrow turns by −10.
      const rotation = edits.rotation + (arrow.x + arrow.y) * step;
      this.props.onChange(normalizeCropEdits({ ...edits, rotation }, this.getSize()));
      return;
    }
    // Already in image pixels and therefore not passed through `toImage`: one key press is one
    // pixel of the image, however small it is shown.
    const distance = { x: arrow.x * step, y: arrow.y * step };
    this.change(mode, edits, { distance, from: { x: 0, y: 0 }, to: distance });
  }

  /** What makes a shape a control that is dragged, or moved by the arrow keys. */
  private getControlProps(mode: CropMode, label: string): SVGProps<SVGElement> {
    // The tab index makes the shape focusable, which both the arrow keys and the `focus` call in
    // `start` depend on.
    return {
      role: "button",
      tabIndex: 0,
      "aria-label": label,
      onMouseDown: (event) => this.start(event, mode),
      onTouchStart: (event) => this.start(event, mode),
      onKeyDown: (event) => this.move(event, mode),
    };
  }

  // Drawing

  override render(): ReactNode {
    const { edits, height, onChange } = this.props;
    const { error } = this.state;
    // The image leaves the margin free above and below: a height of 280 allows it 280 − 2 × 36 =
    // 208. Controls follow only after the first measurement.
    return (
      <div className="equation-crop-frame">
        <section className="equation-crop" aria-label="Equation crop" style={{ height }}>
          <div className="equation-crop-image">
            <img
              ref={this.element}
              src={this.url}
              alt="Original equation"
              draggable={false}
              style={{ maxHeight: height - 2 * margin }}
              onLoad={this.measure}
              onError={() => this.setState({ error: "Could not display this image." })}
            />
            {this.state.width > 0 && this.renderControls()}
          </div>
          {error && <p role="alert">{error}</p>}
        </section>
        {isCropEdited(edits) && (
          <Button
            variant="toolbar"
            compact
            className="equation-crop-reset"
            aria-label="Reset crop"
            title="Reset crop"
            onClick={() => onChange(defaultCropEdits)}
          >
            <Icon name="undo" />
          </Button>
        )}
      </div>
    );
  }

  private renderControls(): ReactNode {
    const { height, width } = this.state;
    const { edits } = this.props;
    const size = this.getSize();
    // Image pixels to SVG pixels. The SVG reaches past the image by the margin on each side, so x
    // = 400 in an image 800 wide, shown at 400, lies at 36 + 200 = 236.
    const place = ({ x, y }: Point): Point => ({
      x: margin + (x * width) / size.width,
      y: margin + (y * height) / size.height,
    });
    const { corners, point } = cropGeometry(edits, size);
    // Joins each corner's values in the order `place` writes them, so x must stay before y in its
    // result.
    const outline = `M${corners.map((corner) => Object.values(place(corner)).join(" ")).join("L")}Z`;
    const angle = (edits.rotation / 180) * Math.PI;
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
    // Positions within the crop are fractions from its centre, so −0.5 is the upper edge and 0.5
    // the lower.
    const top = place(point(0, -0.5));
    const bottom = place(point(0, 0.5));
    const rotateDistance = controlMetrics.rotateControlDistance();
    const skewDistance = controlMetrics.skewControlDistance();
    // Lies outwards from the upper edge along the crop's own direction: straight above at 0
    // degrees, to the right at 90. The distance is added after `place`, so it does not shrink with
    // the image.
    const rotate = { x: top.x + sin * rotateDistance, y: top.y - cos * rotateDistance };
    // The mirror of the rotation knob, outwards from the lower edge.
    const skew = { x: bottom.x - sin * skewDistance, y: bottom.y + cos * skewDistance };
    const side = controlMetrics.getRectControlSize();
    const style: CSSProperties = controlPointOptions.baseStyle(1);
    const knobStyle: CSSProperties = { ...style, fill: "orange" };
    // The first path joins the image's frame and the crop outline; the even-odd rule leaves the
    // crop as a hole, so a press outside it draws a new crop. Later shapes lie on top, which lets
    // handles win over the outline where they overlap.
    return (
      <svg
        aria-label="Crop selection controls"
        width={width + 2 * margin}
        height={height + 2 * margin}
      >
        <path
          className="equation-crop-shade"
          fillRule="evenodd"
          d={`M${margin} ${margin}h${width}v${height}h${-width}Z${outline}`}
          onMouseDown={(event) => this.start(event, "draw")}
          onTouchStart={(event) => this.start(event, "draw")}
        />
        <path
          {...(this.getControlProps("move", "Move crop") as SVGProps<SVGPathElement>)}
          className="equation-crop-outline"
          d={outline}
        />
        <path className="equation-crop-stem" d={`M${top.x} ${top.y}L${rotate.x} ${rotate.y}`} />
        {cropHandles.map((handle) => {
          // Halved to fit the fractions above: a handle with x = 1 and y = 0 sits at (0.5, 0), the
          // middle of the right edge.
          const { x, y } = place(point(handle.x / 2, handle.y / 2));
          // The handle object itself serves as the crop mode.
          const props = this.getControlProps(handle, `Resize crop ${handle.name}`);
          return (
            <rect
              key={handle.name}
              {...(props as SVGProps<SVGRectElement>)}
              x={x - side / 2}
              y={y - side / 2}
              width={side}
              height={side}
              style={style}
            />
          );
        })}
        <circle
          {...(this.getControlProps("rotate", "Rotate crop") as SVGProps<SVGCircleElement>)}
          cx={rotate.x}
          cy={rotate.y}
          r={controlMetrics.getRotationRadius()}
          style={knobStyle}
        />
        <path
          {...(this.getControlProps("skew", "Skew crop") as SVGProps<SVGPathElement>)}
          d={`M${skew.x} ${skew.y - 6}l6 6l-6 6l-6-6Z`}
          style={knobStyle}
        />
      </svg>
    );
  }
}
