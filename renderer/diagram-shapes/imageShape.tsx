/*
 * Draws a picture in the box of a shape and stores a picture file that comes with a new one. On
 * mounting, the view takes the file off the shape, uploads it and hands the resulting url to
 * onShapeChanged. When a changed url arrives in the props, the status starts again, and the events
 * of the image element then settle it. A finished load also leaves the natural size on the shape
 * object, where the settings panel finds it for restoring the ratio.
 */
import { Component, type ReactNode, type SyntheticEvent } from "react";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type { CompositeShapeEntity, ShapeSettingsProps, ShapeViewProps } from "../diagram/types.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { asyncUtils, CancellationToken } from "../model/environment/asyncUtils.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { TransformChain } from "../model/geometry/TransformChain.ts";
import type { ShapeRect } from "../model/records/types.ts";
import { imageUploader } from "../services/imageUploader.ts";
import { imageUrlResolver } from "../services/imageUrlResolver.ts";
import { uploadService } from "../services/uploadService.ts";
import { SvgSpinner } from "../ui/controls/SvgSpinner.tsx";
import { getSides, RectShapeManagement } from "./RectShapeManagement.ts";
import { HitOutline, ShapeGroup } from "./ShapeView.tsx";
import { drawIcon } from "./shapeIcon.tsx";
import { PanelButton, PanelRow } from "./shapePanels.tsx";

interface ImageShape extends CompositeShapeEntity<ShapeRect & { readonly url?: string }> {
  /** Waits to be stored. The view that takes it over removes it. */
  ___uploadFile?: File | undefined;
  /** Of the picture itself, once known. */
  ___size?: { readonly width: number; readonly height: number } | undefined;
}

export class ImageManagement extends RectShapeManagement<ImageShape> {
  getType(): string {
    return "image";
  }

  getComponent() {
    return ImageView;
  }

  override getSettingsComponent() {
    return ImageSettings;
  }

  override getIcon() {
    return drawIcon("image", <path d="M11.1,4.6 L17.3,10 L11.1,15.4 L4.9,10 Z" />);
  }

  override getSnapablePoints({ data }: ImageShape) {
    return getSides(data).map(({ p1 }) => p1);
  }

  override styleSupports(): readonly string[] {
    return ["rotation", "skewX"];
  }

  protected override getDefaultSize(): readonly [number, number] {
    return [70, 70];
  }
}

function ImageSettings(props: ShapeSettingsProps<ImageShape>): ReactNode {
  const { entity, fixedContextHandler, forManyEntities, onEntityPropertyChanged } = props;
  // Both buttons work from the url and size of one picture, so several entities get no panel.
  if (forManyEntities) return null;
  const { p1, p2, url } = entity.data;
  const change = () =>
    (fixedContextHandler as FixedContextHandler)
      .getMtFuncs()
      .requestImageSelection(url, (chosen) =>
        onEntityPropertyChanged(entity, "data", "url", chosen),
      );
  // Width and upper left corner stay, and only the lower edge moves. A picture of 400 by 200 in a
  // box 100 wide gets the height 100 * 200 / 400 = 50. Until a load has told the size, the button
  // does nothing.
  const resetRatio = () => {
    const size = entity.___size;
    if (!size) return;
    const height = (geometry.rectWidth(entity.data) * size.height) / size.width;
    onEntityPropertyChanged(entity, "data", "p2", { x: p2.x, y: p1.y + height });
  };
  return (
    <PanelRow>
      <PanelButton title="Change Image" onPress={change}>
        Change Image
      </PanelButton>
      <PanelButton title="Reset Size Ratio" onPress={resetRatio}>
        Reset Size Ratio
      </PanelButton>
    </PanelRow>
  );
}

interface ImageViewState {
  /**
   * A shape without a url counts as "shown" too: nothing is awaited, so it needs neither spinner
   * nor broken picture.
   */
  readonly status: "loading" | "shown" | "failed";
  /** The fraction that the online host has of the file. */
  readonly uploaded?: number | undefined;
}

class ImageView extends Component<ShapeViewProps<ImageShape>, ImageViewState> {
  override state: ImageViewState = { status: getFirstStatus(this.props.shape) };
  /**
   * Lives as long as the view and is never renewed: once cancelled, it tells a running upload that
   * its view is gone.
   */
  private readonly uploading = new CancellationToken();

  /**
   * The file has to be on the shape before the view mounts, as later updates don't look for one.
   * It is taken off before the upload starts, so mounting the same shape again doesn't store it
   * twice.
   */
  override componentDidMount(): void {
    const { shape } = this.props;
    const file = shape.___uploadFile;
    if (!file) return;
    // The record goes into the history, where a file has no place.
    shape.___uploadFile = undefined;
    this.upload(file);
  }

  override componentDidUpdate(previous: ShapeViewProps<ImageShape>): void {
    const { shape } = this.props;
    // Compares urls and not shapes, because a moved or resized shape is a new object with the same
    // picture. Going back to "loading" then would leave the spinner turning, with no new load
    // event to end it.
    if (previous.shape.data.url !== shape.data.url) {
      this.setState({ status: getFirstStatus(shape) });
    }
  }

  override componentWillUnmount(): void {
    this.uploading.cancel();
  }

  private async upload(file: File): Promise<void> {
    // Zero differs from undefined here: it shows the bar at once, with 0%.
    this.setState({ uploaded: 0 });
    try {
      const { folderName, key } = await imageUploader.uploadImage(
        file,
        (uploaded) => this.setState({ uploaded }),
        this.uploading,
      );
      // Read after the wait, not before it: the shape may have been moved or restyled during the
      // upload, and spreading an older one would undo that.
      const { onShapeChanged, shape } = this.props;
      const url = imageUrlResolver.getComponentUrl(key, folderName);
      onShapeChanged({ ...shape, data: { ...shape.data, url } });
    } catch (error) {
      // An aborted upload ends silently, without a message or a change of state. Any other failure
      // is reported and goes on to the line that removes the bar.
      if (asyncUtils.isAbortError(error)) return;
      console.warn("The image was not stored", error);
      const context = this.props.fixedContextHandler as FixedContextHandler | undefined;
      context?.getMtFuncs().showMessage(uploadService.describeFailure(error), "error");
    }
    if (!this.uploading.cancelled) this.setState({ uploaded: undefined });
  }

  private readonly handleLoad = ({ currentTarget }: SyntheticEvent<SVGImageElement>): void => {
    // An image of a drawing doesn't tell its own size; the same address comes from the cache.
    const picture = new Image();
    // Runs after the visible image has loaded. The size is written straight onto the shape that
    // the props hold by then, not through onShapeChanged, so it makes no change of the diagram.
    picture.onload = () => {
      const { naturalHeight: height, naturalWidth: width } = picture;
      this.props.shape.___size = { width, height };
    };
    picture.src = currentTarget.href.baseVal;
    this.setState({ status: "shown" });
  };

  override render(): ReactNode {
    const { data } = this.props.shape;
    const { status, uploaded } = this.state;
    const { height, width } = geometry.rectWidthHeight(data);
    const { x, y } = geometry.getCenterPoint(data);
    // The chain has the centre of the box as its origin, so turning, skewing and mirroring leave
    // the centre in place.
    const transform = new TransformChain({ x, y })
      .rotate(data.rotation)
      .skew(data.skewX)
      .scale(data.flipX ? -1 : 1, 1)
      .toSVG();
    // Without an address no image element is rendered, so neither of its events can come. The
    // status must therefore be right without them.
    const address = imageUrlResolver.getComponentUrlToRawUrl(data.url);
    return (
      <ShapeGroup view={this.props}>
        <HitOutline view={this.props} d={svgPathData.pathsD(getSides(data))} />
        <g transform={transform}>
          <g transform={`translate(${data.p1.x} ${data.p1.y})`}>
            {address && (
              <image
                href={address}
                width={width}
                height={height}
                preserveAspectRatio="none"
                onLoad={this.handleLoad}
                onError={() => this.setState({ status: "failed" })}
              />
            )}
            {status === "loading" && <SvgSpinner width={width} height={height} />}
            {status === "failed" && <BrokenPicture width={width} height={height} />}
          </g>
        </g>
        {uploaded !== undefined && <UploadBar box={data} uploaded={uploaded} />}
      </ShapeGroup>
    );
  }
}

/**
 * A url that resolves to no address fails at once, since there will be no image element to report
 * an error.
 */
function getFirstStatus({ data: { url } }: ImageShape): ImageViewState["status"] {
  if (!url) return "shown";
  return imageUrlResolver.getComponentUrlToRawUrl(url) ? "loading" : "failed";
}

/**
 * The sign keeps its size and is centred by half of its own extent: in a box of 70 by 70 it moves
 * to 20, 25.
 */
const BrokenPicture = ({ height, width }: { readonly width: number; readonly height: number }) => (
  <>
    <rect width={width} height={height} fill="rgba(0, 0, 0, 0.35)" stroke="none" />
    <path
      transform={`translate(${width / 2 - 15} ${height / 2 - 10})`}
      d="M1 1 H29 V21 H1 Z M4 18 L11 9 L16 14 L21 7 L27 18 M8 5.5 h0.1"
      fill="none"
      stroke="red"
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </>
);

/**
 * Stands outside the transformed group, so the bar stays level at p2.y however the picture is
 * turned. At 0.5, a box 70 wide has 35 filled and the text 50%.
 */
function UploadBar({ box, uploaded }: { readonly box: ShapeRect; readonly uploaded: number }) {
  const { p1, p2 } = box;
  const width = geometry.rectWidth(box);
  return (
    <g className="no-print">
      <rect x={p1.x} y={p2.y} width={width} height={7} fill="white" stroke="lightgray" />
      <rect
        x={p1.x}
        y={p2.y}
        width={width * geometry.round2(uploaded)}
        height={7}
        fill="#4caf4f"
        stroke="none"
      />
      <text x={p1.x + width / 2} y={p2.y + 20} textAnchor="middle" fill="gray" fontSize={14}>
        {Math.round(100 * uploaded)}%
      </text>
    </g>
  );
}
