/*
 * Decides which settings the toolbar shows for a diagram and turns their input into edits. An
 * active pen comes first, then the selected entities, and with neither the panel of the diagram
 * itself. For entities, EntitySettings builds the updaters and hands them to the sections, each of
 * which shows itself only if it fits the selection. Edits of the drawing reach the host as
 * functions from the current diagram to the next one, with a mode for unfinished changes or a new
 * selection. The sections keep no copies of the values, so they depend on being rendered again
 * after an edit.
 */
import type { ReactNode, Ref } from "react";
import { diagramOperations } from "../diagram/diagramOperations.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import { entityUpdater } from "../diagram/entities/entityUpdater.ts";
import { growForEntity } from "../diagram/growCanvas.ts";
import type { FreeDrawingInfo } from "../diagram/paths/freeDrawing.ts";
import { changeBoxedLine, getBoxedLine } from "../diagram/paths/lineConversions.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  EntityStyle,
  PropertyGroup,
  ShapeEntity,
  SubSelection,
} from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { xyMatrixService } from "../diagram-shapes/xymatrix/xyMatrixService.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { StrokeColorPicker } from "../fields/ColorPickers.tsx";
import { DraggedColor } from "../fields/DraggedColor.tsx";
import { sharedIcons } from "../ui/icons/sharedIcons.tsx";
import { StrokeThicknessPicker } from "../ui/pickers/StrokeThicknessPicker.tsx";
import { ArrowSettings, isLine } from "./ArrowSettings.tsx";
import { BoxShadowSettings } from "./BoxShadowSettings.tsx";
import { ConnectionTypeSettings } from "./ConnectionTypeSettings.tsx";
import { DiagramPanel } from "./DiagramPanel.tsx";
import "../ui/menus/hotkeyBadges.css";
import "./diagramSettings.css";
import { CoveredSettings } from "../fields/CoveredSettings.tsx";
import { NumberField } from "../fields/NumberField.tsx";
import { FrameStrokeTypePicker, SimpleShaftTypePicker } from "../fields/ShaftTypePickers.tsx";
import { FillPicker } from "./fill/FillPicker.tsx";
import { GroupCombineMenu, UngroupButton } from "./GroupSettings.tsx";
import { IntersectionToggles, IntersectionTypeSettings } from "./IntersectionSettings.tsx";
import { LabelEditorSettings } from "./LabelEditorSettings.tsx";
import { LinePointSettings } from "./LinePointSettings.tsx";
import { selectedEntities } from "./selectedEntities.ts";
import type { ChangeProperties, DiagramSettingsHost } from "./settingsHost.ts";
import { TurnFields } from "./TurnFields.tsx";
import { XyMatrixButtons } from "./xymatrix/XyMatrixButtons.tsx";

/**
 * The entities must be those of the given diagram, since their ids are used to find them again
 * when an edit runs.
 */
export interface DiagramSettingsProps {
  readonly diagram: DiagramBlock;
  /** What is selected in it; a group counts as one. */
  readonly entities: readonly DiagramEntity[];
  readonly subSelection: SubSelection | undefined;
  /** While the hand draws. */
  readonly freeDrawingInfo: FreeDrawingInfo | undefined;
  readonly isDisabled: boolean;
  readonly fixedContextHandler: FixedContextHandler;
  readonly host: DiagramSettingsHost;
  readonly barRef: Ref<HTMLDivElement>;
}

/** The toolbar's settings of what is selected in a diagram, or of the diagram itself. */
export function DiagramSettings(props: DiagramSettingsProps): ReactNode {
  // The order of the cases below matters: while drawing, the pen settings win even if entities are
  // still selected. The cover for the disabled state wraps all three cases.
  const { barRef, diagram, entities, fixedContextHandler, freeDrawingInfo, host, isDisabled } =
    props;
  // The mode decides whether the diagram panel adds export, accessibility and caption: they are
  // left out when it is "diagram".
  const { getOneMode } = fixedContextHandler.getMtFuncs();
  return (
    <div ref={barRef} className="diagram-settings" role="group" aria-label="Diagram settings">
      <CoveredSettings isCovered={isDisabled}>
        {freeDrawingInfo ? (
          <PenSettings {...props} pen={freeDrawingInfo} />
        ) : entities.length > 0 ? (
          <EntitySettings {...props} />
        ) : (
          <DiagramPanel
            diagram={diagram}
            fixedContextHandler={fixedContextHandler}
            host={host}
            showMoreOptions={getOneMode() !== "diagram"}
          />
        )}
      </CoveredSettings>
    </div>
  );
}

/**
 * The pen is replaced as a whole, so each change spreads the present one and sets a single field.
 * Setting it to undefined ends drawing, after which the toolbar falls back to the selection or the
 * diagram. A stroke colour that comes back empty is ignored, because the pen needs one.
 */
function PenSettings({
  fixedContextHandler,
  host,
  pen,
}: DiagramSettingsProps & { readonly pen: FreeDrawingInfo }): ReactNode {
  const { requestColorPickerSettings } = fixedContextHandler.getMtFuncs();
  return (
    <PanelRow>
      <StrokeThicknessPicker
        value={pen.thickness}
        onItemSelect={(thickness) => host.setPen({ ...pen, thickness })}
      />
      <StrokeColorPicker
        enableMoving
        disableNoColor
        value={pen.strokeColor}
        requestPickerSettings={requestColorPickerSettings}
        onItemSelect={(strokeColor) => strokeColor && host.setPen({ ...pen, strokeColor })}
      />
      <PanelButton title="Exit Drawing Mode" onPress={() => host.setPen(undefined)}>
        Exit Drawing Mode
      </PanelButton>
    </PanelRow>
  );
}

/**
 * Rendered with at least one entity, which the checks with "every" below rely on: for an empty
 * list they would all hold. Sections for one entity hang on single, those for several on the
 * count.
 */
function EntitySettings(props: DiagramSettingsProps): ReactNode {
  const { diagram, entities, fixedContextHandler, host } = props;
  const editor = fixedContextHandler.getMtFuncs();
  // The updaters keep ids instead of the entity objects, because an edit creates new objects and
  // the rendered ones may be outdated by the time the next edit runs.
  const ids = new Set(entities.map(({ id }) => id));
  // A selected group counts as one entity, but style and label checks need what it contains, so
  // they work on this list. Checks that concern the selection itself, such as those for lines, use
  // entities.
  const members = selectedEntities.listMembers(diagram, entities);
  const labels = members.filter(entityClassifier.isDiagramEditor);
  // True if the selection comes down to labels alone. One shape among them makes the lengths
  // differ and hides the label settings.
  const hasOnlyLabels = labels.length === members.length;
  // Undefined as soon as two or more entities are selected, which switches off all the sections
  // that edit exactly one.
  const [single] = entities.length === 1 ? entities : [];
  const xyMatrix =
    single && xyMatrixService.getShape(xyMatrixService.normalizeDiagram(diagram), single.id);
  // The general updater for the sections. It applies one set of values to the whole selection, and
  // the mode travels beside the edit so the host can tell a drag from a final value.
  const change: ChangeProperties = (group, values, mode) =>
    host.edit(
      (current, refs) => selectedEntities.changeProperties(current, ids, group, values, refs),
      mode,
    );
  // Entities without a boxed line drop out of this list. The second arrow settings therefore
  // appear only when the lengths match, that is when each selected entity has one: two boxed lines
  // and a plain shape give 2 against 3 and no settings.
  const boxedLines = entities.flatMap((entity) => getBoxedLine(entity) ?? []);
  // Has the same signature as change, so ArrowSettings can't tell them apart. The values have to
  // be converted per entity by changeBoxedLine, since the line shown was derived from the entity
  // and is not what the diagram stores.
  const changeBoxed: ChangeProperties = (group, values, mode) =>
    host.edit(
      (current) =>
        entityUpdater.changeEntitiesInData(
          current,
          diagramOperations
            .getEntities(current, ids)
            .map((entity) => changeBoxedLine(entity, group, values)),
        ),
      mode,
    );
  // The display mode is a field of the label itself and lies outside the property groups, so it is
  // set directly. The filter keeps it from being put on entities that are not labels.
  const changeDisplayStyle = (isMathDisplayMode: boolean) =>
    host.edit((current) =>
      entityUpdater.changeEntitiesInData(
        current,
        diagramOperations
          .getEntities(current, ids, true)
          .filter(entityClassifier.isDiagramEditor)
          .map((label) => ({ ...label, isMathDisplayMode })),
      ),
    );
  // The selection is emptied in the same edit; otherwise it would still name the ids that were
  // just removed. What relates to the removed entities goes as well.
  const remove = () =>
    host.edit((current) => diagramOperations.removeEntitiesAndRelating(current, ids), {
      selectedIds: [],
    });
  return (
    <>
      {entities.every(isLine) && <ArrowSettings lines={entities} change={change} />}
      {boxedLines.length === entities.length && (
        <ArrowSettings lines={boxedLines} change={changeBoxed} />
      )}
      {single && entityClassifier.isConnection(single) && (
        <ConnectionTypeSettings connection={single} host={host} />
      )}
      {single &&
        entityClassifier.getEntityType(single) === "intersection" &&
        diagram.intersections && (
          <IntersectionTypeSettings record={diagram.intersections} change={change} />
        )}
      <StyleSettings {...props} members={members} change={change} />
      {single && entityClassifier.isLineOrPolygon(single) && (
        <LinePointSettings
          line={single}
          subSelection={props.subSelection}
          onReplace={(next) => replaceShapes(host, new Map([[single.id, next]]))}
        />
      )}
      {single && <TurnFields entity={single} change={change} host={host} />}
      <ShapePanel {...props} change={change} />
      {xyMatrix && <XyMatrixButtons shape={xyMatrix} host={host} />}
      {hasOnlyLabels && (
        <LabelEditorSettings
          labels={labels}
          change={change}
          editor={editor}
          onDisplayStyleChange={changeDisplayStyle}
        />
      )}
      {entities.length > 1 && <GroupCombineMenu host={host} />}
      {single && entityClassifier.isGroupedEntity(single) && <UngroupButton host={host} />}
      {single && canCross(single) && (
        <IntersectionToggles shape={single} diagram={diagram} host={host} change={change} />
      )}
      {sharedIcons.getRemoveItem(remove)}
    </>
  );
}

/**
 * Lines and polygons qualify outright. Composite shapes are asked through their registry entry, as
 * that depends on the type and the shape at hand; other entities get no intersection menu.
 */
const canCross = (entity: DiagramEntity): boolean =>
  entityClassifier.isLineOrPolygon(entity) ||
  (entityClassifier.isCompositeShape(entity) &&
    compositeShapeRegistry.getShapeManagement(entity).isSupportStyle("intersection", entity));

/** Others may take the place of shapes, which then are selected. */
function replaceShapes(
  host: DiagramSettingsHost,
  nextById: ReadonlyMap<string, readonly ShapeEntity[]>,
): void {
  // One shape may be replaced by several, so the ids are collected from the flattened lists.
  const ids = [...nextById.values()].flat().map(({ id }) => id);
  // Tells whether the replacements kept their ids. If shape a becomes a new a, the selection is
  // left alone by passing undefined. If a becomes b and c, neither is a key of the map, and both
  // are selected in its place. Shapes missing from the map stay where they are, and replacements
  // take the position of the shape they replace.
  const isSame = ids.every((id) => nextById.has(id));
  host.edit(
    ({ shapes, ...rest }) => ({
      ...rest,
      shapes: shapes?.flatMap((shape) => nextById.get(shape.id) ?? [shape]),
    }),
    { selectedIds: isSame ? undefined : ids },
  );
}

/**
 * Sections get the shared updater instead of building their own, so a change reaches the whole
 * selection in the same way wherever it is made.
 */
interface SectionProps extends DiagramSettingsProps {
  readonly change: ChangeProperties;
}

/**
 * Shows the style of one representative entity but writes to the entire selection. For a mixed
 * selection the pickers therefore display that entity's values, and a picked value replaces the
 * differing ones.
 */
function StyleSettings(
  props: SectionProps & { readonly members: readonly DiagramEntity[] },
): ReactNode {
  const { change, diagram, entities, fixedContextHandler, members } = props;
  const shown = selectedEntities.findShown(diagram, entities);
  // Asks whether the members support a style, which decides about each picker on its own. The key
  // type is taken from haveStyle, so a misspelled key fails to compile.
  const has = (key: Parameters<typeof selectedEntities.haveStyle>[0]) =>
    selectedEntities.haveStyle(key, members);
  // The radius makes sense for rectangles alone, whether drawn as a shape or as the frame of a
  // label. A single ellipse among the members hides the field.
  const hasRoundCorners = members.every(
    (entity) =>
      (entityClassifier.isCompositeShape(entity) && entity.type === "rectangle") ||
      (entityClassifier.isDiagramEditor(entity) && entity.shape.frameType === "rectangle"),
  );
  // The stroke colour is the entry condition for the whole row: without it none of the other
  // pickers are shown, even if a member supports them.
  if (!shown || !has("strokeColor")) return null;
  const isLabel = entityClassifier.isDiagramEditor(shown);
  // Labels keep their style inside their shape and other entities directly on themselves. Some
  // entity types declare no style at all, hence the cast with an optional field.
  const style = isLabel ? shown.shape.style : (shown as { readonly style?: EntityStyle }).style;
  const fill = style?.fillColor;
  // The fill picker gets the fill twice: the complete one, and as value only if it is a plain
  // colour. For a gradient or pattern the value is undefined, so no colour appears as chosen. A
  // missing fill counts as plain and gives undefined too.
  const isPlainFill = !entityStyles.isGradient(fill) && !entityStyles.isPattern(fill);
  const { requestColorPickerSettings } = fixedContextHandler.getMtFuncs();
  const colors = {
    enableMoving: true,
    showChangingPresetColorBtn: true,
    requestPickerSettings: requestColorPickerSettings,
  };
  // Frames have a picker of their own, used when all members are labels; one other entity switches
  // to the picker for lines. The capital first letter is required for JSX to treat the variable as
  // a component.
  const StrokeTypePicker = members.every(entityClassifier.isDiagramEditor)
    ? FrameStrokeTypePicker
    : SimpleShaftTypePicker;
  return (
    <PanelRow>
      {has("thickness") && (
        <StrokeThicknessPicker
          value={style?.thickness}
          onItemSelect={(thickness) => change("style", { thickness })}
        />
      )}
      <DraggedColor
        hotkey="S"
        onChange={(strokeColor, mode) => change("style", { strokeColor }, mode)}
      >
        {(report) => (
          <StrokeColorPicker
            {...colors}
            value={style?.strokeColor ?? fixedContextHandler.getDefaultBorderColor()}
            onItemSelect={report}
          />
        )}
      </DraggedColor>
      {has("fillColor") && (
        <DraggedColor
          hotkey="F"
          onChange={(fillColor, mode) => change("style", { fillColor }, mode)}
        >
          {(report) => (
            <FillPicker
              {...colors}
              fill={fill}
              value={isPlainFill ? fill : undefined}
              onItemSelect={report}
              onFillChange={(fillColor, mode) =>
                change("style", { fillColor }, { ...mode, keepFocus: true })
              }
            />
          )}
        </DraggedColor>
      )}
      {has("boxShadow") && (
        <BoxShadowSettings
          value={style?.boxShadow}
          requestPickerSettings={requestColorPickerSettings}
          onChange={(boxShadow, mode) => change("style", { boxShadow }, mode)}
        />
      )}
      {has("strokeType") && (
        <StrokeTypePicker
          part={style?.strokeType ?? "-"}
          onItemSelect={(strokeType) => change("style", { strokeType })}
        />
      )}
      {hasRoundCorners && (
        <NumberField
          title="Corner Radius"
          icon="M3 14V8A5 5 0 0 1 8 3H15"
          min={0}
          max={1000}
          value={Number(entitySettings.getSettings(shown, "cornerRadius"))}
          onChange={(cornerRadius, mode) => change("settings", { cornerRadius }, mode)}
        />
      )}
    </PanelRow>
  );
}

/** What only shapes of one type have. */
function ShapePanel(props: SectionProps): ReactNode {
  // The panel is written for one entity, yet the property callbacks ignore the entity they are
  // given and go through change, so they reach all selected shapes. A change of type is likewise
  // converted shape by shape. In contrast, onEntityChanged edits just the entity passed to it.
  const { change, entities, fixedContextHandler, host, subSelection } = props;
  const shapes = entities.filter(entityClassifier.isCompositeShape);
  const [shape] = shapes;
  // One entity that is not a composite shape is enough to hide the panel: two shapes and a label
  // give 2 < 3. The first test covers a selection without shapes and narrows the type for the code
  // below.
  if (!shape || shapes.length < entities.length) return null;
  // The panel is chosen by the first shape's type, so its fields would not fit shapes of another
  // type.
  if (shapes.some(({ type }) => type !== shape.type)) return null;
  const Panel = compositeShapeRegistry.getShapeManagement(shape).getSettingsComponent();
  // Wraps one key and value into the object that change expects. The callers differ in the mode:
  // changing marks a value still in motion, while the final one tells whether it was typed.
  const changeOne = (group: PropertyGroup, key: string, value: unknown, mode: object) =>
    change(group, { [key]: value }, mode);
  return (
    <Panel
      entity={shape}
      fixedContextHandler={fixedContextHandler}
      forManyEntities={entities.length > 1}
      subSelection={subSelection}
      onEntityPropertyChanging={(_, group, key, value) =>
        changeOne(group, key, value, { changing: true })
      }
      onEntityPropertyChanged={(_, group, key, value, isTyping) =>
        changeOne(group, key, value, { isTyping })
      }
      onNewTypeEntityChanged={(convert) =>
        replaceShapes(
          host,
          new Map(shapes.map((each) => [each.id, [convert(each) as ShapeEntity]])),
        )
      }
      onEntityChanged={(next, drawn) =>
        host.edit((diagram) => {
          // The change must go in first, as growForEntity looks up the entity by id in the diagram
          // it gets. It runs only if the panel also reports what was drawn; otherwise the changed
          // diagram is returned directly.
          const changed = entityUpdater.changeEntityInData(diagram, next);
          return drawn ? growForEntity(changed, next.id, drawn) : changed;
        })
      }
    />
  );
}
