import {
  type CSSProperties,
  type ReactNode,
  type RefObject,
  use,
  useLayoutEffect,
  useMemo,
  useReducer,
} from "react";
import type { DiagramBlock, DiagramEntity, EntityPress } from "../../diagram/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import type { LabelBox } from "../../figures/labels/labelBoxes.ts";
import {
  hasLabelLayout,
  type ScientificLabel,
  type ScientificLabelManager,
  scientificLabelPrefix,
} from "../../figures/labels/ScientificLabelManager.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import { LabelArea } from "./LabelArea.tsx";
import { LabelEditor, type LabelEditorProps } from "./LabelEditor.tsx";

interface FigureLabelsProps
  extends Pick<
    LabelEditorProps,
    "isDarkMode" | "zoomRatio" | "getBaseElement" | "getMtFuncs" | "requestCycle"
  > {
  readonly diagram: DiagramBlock;
  readonly manager: ScientificLabelManager;
  readonly canvas: RefObject<HTMLElement | null>;
  readonly onPress: EntityPress;
}

/**
 * The labels of scientific figures. They are edited where the figure is, and a press on one takes
 * the figure. Figures arrange their labels by the sizes these have on the page.
 */
export function FigureLabels({
  canvas,
  diagram,
  manager,
  onPress,
  ...shared
}: FigureLabelsProps): ReactNode {
  const { getMtFuncs, requestCycle } = shared;
  const [, showLayout] = useReducer((count: number) => count + 1, 0);
  const settings = getMtFuncs().getPageSettings();
  const labels = manager.getEditors(diagram, settings);

  // biome-ignore lint/correctness/useExhaustiveDependencies: labels stay the same as long as all do
  useLayoutEffect(() => {
    if (!labels.some(({ shape }) => hasLabelLayout(shape))) return;
    let isCurrent = true;
    const measure = () => {
      if (!isCurrent || !canvas.current) return;
      const boxes = measureLabels(canvas.current, getMtFuncs().getDocZoomContainer());
      if (manager.measure(diagram, settings, boxes)) showLayout();
      // The first measuring may have found a font that has to be loaded.
      else if (document.fonts.status === "loading") measureWithFonts();
    };
    const measureWithFonts = async () => {
      // Asking for `ready` alone lays the whole page out.
      if (document.fonts.status === "loading") await document.fonts.ready;
      // A turned label is drawn upright first; it turns in the first of these cycles.
      requestCycle(() => requestCycle(measure));
    };
    measureWithFonts();
    return () => {
      isCurrent = false;
    };
  }, [labels]);

  return labels.map((label) => (
    <LabelEditor
      key={label.editor.id}
      {...shared}
      editor={label.editor}
      isSelected={false}
      isEditing={false}
      editingSelected={undefined}
      isRemotedSelected={false}
      remoteSelectedColor={undefined}
      onSelectItem={(event, { id }) => {
        // Asked for at the press: a figure may get into a group without its labels being redrawn.
        const owner = manager.getOwner(id);
        if (owner) onPress(event, owner as DiagramEntity);
      }}
      renderEditArea={(_, style) => <FigureLabelArea label={label} style={style} />}
    />
  ));
}

function measureLabels(
  canvas: HTMLElement,
  zoom: Parameters<typeof zoomRectGeometry.getBCRect>[1],
): ReadonlyMap<string, LabelBox> {
  const origin = zoomRectGeometry.getBCRect(canvas, zoom);
  const boxes = new Map<string, LabelBox>();
  const selector = `dg-editor-container[data-editor-id^="${scientificLabelPrefix}"]`;
  for (const element of canvas.querySelectorAll<HTMLElement>(selector)) {
    const { bottom, left, right, top } = zoomRectGeometry.getBCRect(element, zoom);
    const [width, height] = [right - left, bottom - top];
    if (width <= 0 || height <= 0) continue;
    const box = { x: left - origin.left, y: top - origin.top, width, height };
    boxes.set(element.dataset.editorId as string, box);
  }
  return boxes;
}

/** In the sizes that the figure asks for, in place of the document's. */
function FigureLabelArea({
  label,
  style,
}: {
  readonly label: ScientificLabel;
  readonly style: CSSProperties;
}): ReactNode {
  const { editor, mathSize, textSize } = label;
  const outer = use(EditorContext);
  const context = useMemo(
    () => ({ ...outer, mathFontSizeBase: mathSize, fontSizeBase: textSize }),
    [outer, mathSize, textSize],
  );
  return (
    <EditorContext value={context}>
      <LabelArea
        data={editor}
        id={editor.id}
        keyName={editor.id}
        readOnly
        className="scientific-label-editor"
        label={editor}
        style={style}
        subMathFont={outer.fixedContextHandler.getMtFuncs().getSubMathFont()}
      />
    </EditorContext>
  );
}
