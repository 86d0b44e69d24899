/*
 * Wraps one diagram block in a small document and runs the document's own editor on it, inside a
 * scroll area three times the size of the drawing. The inner editor owns the live diagram; this
 * component keeps only the zoom, the drawing's size and the bars that the editor hands over to be
 * placed here. Edits come back through handleChange, which adapts the size and informs the parent.
 * Each change of zoom or size goes through change, so that the scroll position is corrected after
 * the new layout is drawn. Diagrams changed outside arrive as a new model prop and are merged into
 * the running editor.
 */
import {
  Component,
  type ComponentClass,
  cloneElement,
  createRef,
  type ReactElement,
  type ReactNode,
} from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { scheduler } from "../../model/environment/scheduler.ts";
import { clamp } from "../../model/geometry/clamp.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { EditorModel, PageSettings, Point } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import type { DiagramView } from "../DiagramView.tsx";
import "./fullView.css";
import { holdScrollPosition, roomFactor, type Size, zoomSteps } from "./fullViewZoom.ts";

export interface FullViewEditorProps {
  readonly model: DiagramBlock;
  readonly pageSettings: PageSettings;
  readonly mtSettings: MathEditorProps["settings"];
  /** The document's own editor. */
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  /** Of a diagram that is as wide as its document. */
  readonly mtWidth: number;
  readonly inColMode: boolean;
  readonly onUserSettingsChange: MathEditorProps["onUserSettingsChange"];
  readonly onMtColEvent: NonNullable<MathEditorProps["onColEvent"]>;
  readonly onChange: () => void;
}

interface FullViewEditorState {
  readonly zoom: number;
  /**
   * In diagram units at zoom 1; render multiplies it by the zoom.
   */
  readonly size: Size;
  // What the editor would draw around a document
  readonly toolbar?: ReactElement;
  /**
   * Filled by callbacks of the inner editor, like the toolbar and the controls, so these are empty
   * until it has called them.
   */
  readonly itemsBar?: ReactElement | null;
  readonly controls?: ReactNode;
}

const middle: Point = { x: 0.5, y: 0.5 };
/**
 * Points at the first block of the first line, which is where wrapDiagramBlock puts the diagram.
 */
const selectedDiagram = { lineIndex: 0, charIndex: 0, controlled: true };
// One record for all, since an editor redraws when it gets another one.
const editorStyle = { width: "100%" };
// The bar of the diagram stays while a text in it is edited.
const diagramBarOnly = { diagramOnlyMode: true, hiddenOnDefaultItemsBar: true };
const rootStyle = { minHeight: 0, padding: 0 };

/** A diagram alone, with room around it to zoom and scroll: an editor on a document of one block. */
export class FullViewEditor extends Component<FullViewEditorProps, FullViewEditorState> {
  override state: FullViewEditorState = {
    zoom: 1,
    size: getSize(this.props.model, this.props.mtWidth),
  };
  /**
   * Created once and never reassigned. Each render passes this same object, so drawing again for a
   * zoom doesn't give the editor a new document; changes from outside take the way through
   * componentDidUpdate.
   */
  private readonly root = wrapDiagramBlock(this.props.model, this.props.pageSettings);
  private readonly editor = createRef<MathEditor>();
  private readonly scroll = createRef<HTMLDivElement>();
  private readonly wheelZoom = scheduler.createLaterRunObject("first-request", 150);

  /**
   * Starts with the drawing in the middle: with a scroll width of 1800 and a visible width of 800,
   * scrollLeft becomes 500. The wheel listener is added by hand because React registers its own as
   * passive, where preventDefault has no effect and the browser would zoom the whole page.
   */
  override componentDidMount(): void {
    const scroll = this.scroll.current as HTMLElement;
    scroll.scrollLeft = (scroll.scrollWidth - scroll.clientWidth) / 2;
    scroll.scrollTop = (scroll.scrollHeight - scroll.clientHeight) / 2;
    scroll.addEventListener("wheel", this.handleWheel, { passive: false });
  }

  /**
   * Renders for zoom, size or bars keep the same model and end here. A diagram that was stored
   * from this editor and returns as the prop is the same object as the live one, so it isn't
   * applied a second time.
   */
  override componentDidUpdate({ model: previous }: FullViewEditorProps): void {
    const { model } = this.props;
    if (model === previous || model === this.getDiagram()) return;
    // Somebody else changed the diagram.
    try {
      // The update is built on root, so the ids of the document and its line stay those the editor
      // was started with.
      this.editor.current?.colIncrementUpdate({ model: replaceDiagramModel(this.root, model) });
    } catch (error) {
      console.warn("The diagram goes on without a change of somebody else", error);
    }
  }

  /**
   * The listener has to be removed with the same function it was added with, and a zoom still
   * waiting must not run on an unmounted component.
   */
  override componentWillUnmount(): void {
    this.scroll.current?.removeEventListener("wheel", this.handleWheel);
    this.wheelZoom.cancel();
  }

  /**
   * Called by the owner through a ref. It falls back to the given model if the first block is no
   * diagram.
   */
  getCurrentDiagramModel(): DiagramBlock {
    return this.getDiagram() ?? this.props.model;
  }

  /**
   * The editor's model holds the latest edits; root is only the starting state and serves until
   * the editor is mounted.
   */
  private getDiagram(): DiagramBlock | undefined {
    return extractDgModel(this.editor.current?.getModel() ?? this.root);
  }

  /**
   * A diagram can be resized by an edit, and the paper has to follow. The old size is kept when
   * the document has no diagram block, and change is called only for a real difference, which
   * spares a scroll correction at each edit.
   */
  private readonly handleChange: MathEditorProps["onModelChanged"] = (root, _isLine, reason) => {
    // Measured sizes alone are nothing that the user has done.
    if (reason) return;
    const model = extractDgModel(root);
    const { size, zoom } = this.state;
    const next = model ? getSize(model, this.props.mtWidth) : size;
    if (next.width !== size.width || next.height !== size.height) {
      this.change({ size: next, zoom }, middle);
    }
    this.props.onChange();
  };

  // Zoom

  private readonly handleWheel = (event: WheelEvent): void => {
    // Only Ctrl with a vertical turn zooms. Everything else returns before preventDefault, so
    // plain scrolling still works.
    if (!event.ctrlKey || event.altKey || event.shiftKey || event.metaKey || !event.deltaY) return;
    event.preventDefault();
    event.stopPropagation();
    this.wheelZoom.later(() => this.zoomBy(event.deltaY > 0 ? "in" : "out"));
  };

  /**
   * From 1 the steps lead to 1.5 or 0.75. A step out of range is dropped and not clamped: from 0.5
   * the next would be 0.25, so nothing happens.
   */
  private zoomBy(direction: "in" | "out"): void {
    const { size, zoom } = this.state;
    const next =
      direction === "in"
        ? zoom + zoomSteps.getZoomInDelta(zoom)
        : zoom - zoomSteps.getZoomOutDelta(zoom);
    if (zoomSteps.isInRange(next)) this.change({ size, zoom: next }, this.findSelectedPlace());
  }

  private change(next: Pick<FullViewEditorState, "size" | "zoom">, anchor: Point): void {
    const { size, zoom } = this.state;
    // Must be measured before setState, while the old layout stands; the correction runs in the
    // callback, when the new layout is in the page. With width 600, a visible width of 800,
    // scrollLeft 500 and the middle as anchor, the held point is (500 + 400) / 600 = 1.5 widths.
    // At zoom 1.5 scrollLeft becomes 1.5 * 900 - 400 = 950.
    const keep = holdScrollPosition(this.scroll.current as HTMLElement, size, zoom, anchor);
    this.setState(next, () => keep(next.size, next.zoom));
  }

  /** What is selected stays where it is; without a selection it is the middle. */
  private findSelectedPlace(): Point {
    // The result is a fraction of the visible area: a center 300 pixels from the left edge of an
    // 800 pixel area gives 0.375. A selection scrolled out of sight is clamped to the nearest
    // edge.
    const scroll = this.scroll.current;
    const view = this.editor.current?.getSelectedDiagramInstance() as DiagramView | undefined;
    const center = view?.getSelectionCenter();
    if (!scroll || !center) return middle;
    const { left, top } = scroll.getBoundingClientRect();
    return {
      x: clamp((center.x - left) / scroll.clientWidth, 0, 1),
      y: clamp((center.y - top) / scroll.clientHeight, 0, 1),
    };
  }

  // Drawing

  override render(): ReactNode {
    const { controls, itemsBar, size, toolbar, zoom } = this.state;
    // A drawing of 600 by 400 at zoom 1.5 gives a paper of 900 by 600 in a room of 2700 by 1800.
    // The paper's offset equals its own size, which leaves the same room on each side.
    const [width, height] = [size.width * zoom, size.height * zoom];
    return (
      <div className="dg-full-view">
        <div className="dg-items-bar-container">{itemsBar}</div>
        <div className="dg-full-view-main">
          <div className="role-toolbar-wrapper dg-toolbar">{toolbar}</div>
          <div ref={this.scroll} className="dg-scroll-container">
            <div style={{ width: roomFactor * width, height: roomFactor * height }}>
              <div className="dg-paper" style={{ width, height, left: width, top: height }}>
                {this.renderEditor()}
              </div>
            </div>
          </div>
          <div className="dg-controls-container">
            {this.renderZoom("out", "M3 7h8")}
            {this.renderZoom("in", "M3 7h8M7 3v8")}
            {zoom !== 1 && <span>{zoom.toFixed(2)}x</span>}
            {controls}
          </div>
        </div>
      </div>
    );
  }

  private renderZoom(direction: "in" | "out", sign: string): ReactNode {
    const { zoom } = this.state;
    // A quarter is enough to find the ends of the range, though steps above 1 are a half. The
    // zooms reached from 1 are quarters down to 0.5 and halves up to 12, so the test fails exactly
    // at 0.5 and at 12.
    const delta = direction === "in" ? 0.25 : -0.25;
    const isLast = !zoomSteps.isInRange(zoom + delta);
    const title = direction === "in" ? "Zoom In" : "Zoom Out";
    return (
      <Button
        variant="toolbar"
        compact
        title={title}
        aria-label={title}
        disabled={isLast}
        {...pressOrKey(isLast, () => this.zoomBy(direction))}
      >
        <svg width="16" height="16" fill="none" stroke="currentColor" aria-hidden="true">
          <circle cx="7" cy="7" r="5.5" />
          <path d={`${sign}M11 11l4 4`} />
        </svg>
      </Button>
    );
  }

  private renderEditor(): ReactNode {
    const { MathTypeClss, inColMode, mtSettings, onMtColEvent, onUserSettingsChange } = this.props;
    return (
      <MathTypeClss
        ref={this.editor as React.Ref<Component<MathEditorProps>>}
        oneMode="diagram"
        model={this.root}
        selected={selectedDiagram}
        settings={mtSettings}
        docZoomPercentage={100 * this.state.zoom}
        deplayRenderEnabled
        hideUndoRedo
        preventFocusOnCreated
        enableContextMenu
        inColMode={inColMode}
        style={editorStyle}
        rootEditorStyle={rootStyle}
        requestDgExternalConnector={this.getConnector}
        requestRenderToolbar={(toolbar) => this.setState({ toolbar })}
        requestRenderItemsBar={(bar) =>
          this.setState({ itemsBar: bar && cloneElement(bar, diagramBarOnly) })
        }
        requestRenderDiagramExtraControls={(controls) => this.setState({ controls })}
        onModelChanged={this.handleChange}
        onColEvent={(event) => {
          // Other events of the inner editor stop here, as they concern the small document that
          // wraps the diagram.
          if (event.type === "undo" || event.type === "redo") onMtColEvent(event);
        }}
        onUserSettingsChange={onUserSettingsChange}
      />
    );
  }

  /** New shapes appear where the user looks. */
  private readonly getConnector = () => ({
    // Read at each call, so the rectangle fits the present layout of the window.
    getMathViewPort: () => ({ viewPort: this.scroll.current?.getBoundingClientRect() }),
  });
}

function wrapDiagramBlock(block: DiagramBlock, pageSettings: PageSettings): EditorModel {
  const lines = [{ id: idGenerator.nextId(), blocks: [block] }];
  return { id: "root-id", lines, pageSettings };
}

/**
 * The optional access covers a document without lines or blocks, and the text check one whose
 * first block is something else; both give undefined.
 */
function extractDgModel({ lines }: EditorModel): DiagramBlock | undefined {
  const block = lines[0]?.blocks[0];
  return block?.text === "\\diagram" ? (block as DiagramBlock) : undefined;
}

/**
 * Copies root instead of changing it. The document has a single line, so the block ends up in it
 * once.
 */
const replaceDiagramModel = (root: EditorModel, block: DiagramBlock): EditorModel => ({
  ...root,
  lines: root.lines.map((line) => ({ ...line, blocks: [block] })),
});

/**
 * An inline diagram has a width of its own; any other takes the width of the document. The height
 * comes from the diagram's settings in both cases.
 */
const getSize = (block: DiagramBlock, mtWidth: number): Size => ({
  width: block.isInline ? entitySettings.getSettings(block, "diagramWidth") : mtWidth,
  height: entitySettings.getSettings(block, "diagramHeight"),
});
