/*
 * Keeps a working copy of a figure's data while it is edited and hands it over on confirming; the
 * shape from the props is only its starting point. Geometry, parameter values and label lists are
 * derived from that copy on each render, so preview and fields agree. Edits go through functions
 * that return new data, while text typed for parameters is held separately, so an invalid entry
 * can stay in its field without reaching the figure.
 */
import { type ReactNode, useMemo, useRef, useState } from "react";
import { entityUpdater } from "../../diagram/entities/entityUpdater.ts";
import { mapDiagrams } from "../../diagram/entities/mapDiagrams.ts";
import { readNumber } from "../../model/environment/numericText.ts";
import type { Box, PageSettings } from "../../model/records/types.ts";
import { mergePageSettings } from "../../model/styles/mergePageSettings.ts";
import { CollapsibleView } from "../../ui/controls/CollapsibleView.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { activeTemplateLabels, resolveFigureParameters } from "../figureSettings.ts";
import type { LabelBox } from "../labels/labelBoxes.ts";
import { figureLabelIdentity } from "../labels/labelPlacement.ts";
import { getDrawingTemplate } from "../templates/drawingTemplates.ts";
import { FigureLabelFields } from "./FigureLabelFields.tsx";
import { FigureLabelSettings } from "./FigureLabelSettings.tsx";
import { FigureLibrary } from "./FigureLibrary.tsx";
import { FigureParameters } from "./FigureParameters.tsx";
import { FigurePreview } from "./FigurePreview.tsx";
import {
  changeTemplate,
  getParameterError,
  setLabel,
  setParameter,
  setPlacement,
  startFigureData,
} from "./figureDialogData.ts";
import { LabelPlacementControl, type PlacementTarget } from "./LabelPlacementControl.tsx";
import { getFigureLabelName } from "./measurePreview.ts";
import "./scientificFigureDialog.css";
import { showFigureGeometry } from "../showFigureGeometry.ts";
import type { FigureLabel, FigureShape, LabelPlacement, ScientificFigureData } from "../types.ts";

/**
 * The presence of `shape` decides the mode: with it the dialog edits and hides the library,
 * without it the dialog inserts. If both shapes are given, `shape` wins.
 */
interface ScientificFigureDialogProps {
  /** The figure to change; it keeps its template. */
  readonly shape?: FigureShape | undefined;
  /** A new figure, whose template is chosen here. */
  readonly insertionShape?: FigureShape | undefined;
  /** How wide a new figure may be. */
  readonly room?: number;
  readonly pageSettings: PageSettings | undefined;
  readonly onCancel: () => void;
  /** With the place that the drawing takes with its labels, once it is measured. */
  readonly onConfirm: (data: ScientificFigureData, drawn: Box | undefined) => void;
}

/**
 * Fetched once outside rendering, because a component type that changed between renders would make
 * React remount the content and lose its state.
 */
const DialogLayer = modalService.getModalDialog();
/**
 * Keyed by parameter; a missing key means that the field has no text of its own waiting.
 */
const nothingTyped: { readonly [key: string]: string } = {};

type Section = "parameters" | "labels" | "settings" | "calculated" | "details";

/** Chooses a figure, sets its parameters and its labels, and places these. */
export function ScientificFigureDialog(props: ScientificFigureDialogProps): ReactNode {
  return (
    <DialogLayer show>
      <FigureDialogContent {...props} />
    </DialogLayer>
  );
}

/**
 * Without a `room` the limit is infinite, so `changeTemplate` gets a scale of min(1, Infinity) = 1
 * and draws a new figure at its template's full size.
 */
function FigureDialogContent({
  insertionShape,
  onCancel,
  onConfirm,
  pageSettings: givenSettings,
  room = Number.POSITIVE_INFINITY,
  shape,
}: ScientificFigureDialogProps): ReactNode {
  // Set on the first render only, so later changes of the props do not reset the edits. It also
  // remains the reference that `hasNewLabels` compares with.
  const [start] = useState(() => startFigureData(shape ?? insertionShape));
  const [data, setData] = useState(start);
  const [typed, setTyped] = useState(nothingTyped);
  const [sections, setSections] = useState<readonly Section[]>(["parameters", "labels"]);
  // Hovered, focused and placed hold label keys, not identities, since one key can be drawn in
  // several places. `getTargets` turns a key into those places.
  const [hovered, setHovered] = useState<string>();
  const [focused, setFocused] = useState<string>();
  const [placed, setPlaced] = useState<string>();
  // Reported by the preview and passed on to the label fields; it has no part in `highlighted`.
  const [selected, setSelected] = useState<string>();
  const [hasMatches, setHasMatches] = useState(true);
  // A ref, since a new measurement needs no render: it is read only on confirming.
  const drawn = useRef<Box>(undefined);
  // Gives the same object while the prop is unchanged; the model memo in PreviewPaper depends on
  // it and would be rebuilt for a new one.
  const pageSettings = useMemo(() => mergePageSettings(givenSettings), [givenSettings]);

  const template = getDrawingTemplate(data.figure);
  const figure: FigureShape = {
    id: "dp-preview",
    type: "scientific-figure",
    style: (shape ?? insertionShape)?.style,
    data,
  };
  const geometry = showFigureGeometry(figure, pageSettings);
  const values = resolveFigureParameters(data);
  const labels = activeTemplateLabels(template, values, geometry);
  const getTargets = (key: string | undefined) =>
    geometry.labels.filter((label) => label.key === key).map(toTarget);
  // Labels without a key belong to no label field, so they get a section with placement controls
  // alone.
  const calculated = getTargets(undefined);
  // Focus goes before hover, and hover before placing: pointing at b while a has the focus leaves
  // a highlighted.
  const highlighted = focused ?? hovered ?? placed;
  // Compares by reference, which works because edits build new objects; retyping a label's old
  // text therefore counts as a change. Parameters are not looked at.
  const hasNewLabels = (["labels", "labelModels", "labelPlacements"] as const).some(
    (key) => data[key] !== start[key],
  );
  // Fields without typed text are passed over, as their values come from the data.
  const isInvalid = template.parameters.some((parameter) => {
    const text = typed[parameter.key];
    return text !== undefined && getParameterError(parameter, text) !== undefined;
  });

  // The library's own confirming checks this too, because it does not go through the OK button.
  const isOkDisabled = isInvalid || !hasMatches;
  const confirm = () => onConfirm(data, drawn.current);

  // The new template has its own parameters and labels, so typed texts and marks kept under the
  // old keys must go along with the old data.
  const selectTemplate = (key: string) => {
    setData(changeTemplate(data, key, room));
    setTyped(nothingTyped);
    setSections(sections.filter((section) => section !== "details" && section !== "calculated"));
    for (const forget of [setHovered, setFocused, setPlaced, setSelected]) forget(undefined);
  };
  // A value set directly replaces what was typed for that parameter, so an earlier invalid text no
  // longer blocks OK.
  const changeParameter = (key: string, value: number) => {
    const { [key]: _, ...others } = typed;
    setTyped(others);
    setData(setParameter(data, key, value));
  };
  // The text is kept in any case, but only a valid one changes the figure. With a range of 1 to
  // 10, typing 12 first draws 1 and then, at "12", keeps drawing 1 while OK is disabled.
  const typeParameter = (key: string, text: string) => {
    setTyped({ ...typed, [key]: text });
    const parameter = template.parameters.find((one) => one.key === key);
    if (parameter && !getParameterError(parameter, text)) {
      setData(setParameter(data, key, readNumber(text)));
    }
  };
  // Builds on `current` instead of the rendered `data`: placements can change several times before
  // the next render, and an older copy would undo the edits in between.
  const changePlacement = (identity: string, placement: LabelPlacement | undefined) =>
    setData((current) => setPlacement(current, identity, placement));

  const renderSection = (section: Section, title: string, content: ReactNode) => (
    <CollapsibleView
      title={title}
      expanded={sections.includes(section)}
      onExpandedChange={(isOpen) =>
        setSections(isOpen ? [...sections, section] : sections.filter((one) => one !== section))
      }
      content={content}
    />
  );

  return (
    <DialogFrame
      show
      title={shape ? `Edit Figure: ${template.name}` : "Scientific Figures"}
      className="scientific-figure-dialog"
      okLabel={shape ? "Apply" : "Insert"}
      isOkDisabled={isOkDisabled}
      hasChanges={() => hasNewLabels}
      addTo={(document) =>
        mapDiagrams(document, (diagram) =>
          shape ? entityUpdater.changeEntityInData(diagram, { ...shape, data }) : diagram,
        )
      }
      onOk={confirm}
      onCancel={onCancel}
    >
      <div className="scientific-figure-columns">
        {!shape && (
          <FigureLibrary
            figure={template.key}
            pageSettings={pageSettings}
            onSelect={selectTemplate}
            onConfirm={() => isOkDisabled || confirm()}
            onFilter={setHasMatches}
          />
        )}
        <FigurePreview
          shape={figure}
          pageSettings={pageSettings}
          label={`Preview of ${template.name}`}
          highlightIds={highlighted ? getTargets(highlighted).map(toIdentity) : undefined}
          onPlacementChange={changePlacement}
          onPlacementCancel={(labelPlacements) =>
            setData((current) => ({ ...current, labelPlacements }))
          }
          onLabelSelect={setSelected}
          onMeasured={(content) => {
            // Without a measurement this becomes undefined, and so does the box given to
            // `onConfirm`.
            drawn.current = content && toBox(content);
          }}
        />
        <div className="scientific-figure-settings">
          {template.parameters.length > 0 &&
            renderSection(
              "parameters",
              "Figure",
              <FigureParameters
                template={template}
                values={values}
                typed={typed}
                onChange={changeParameter}
                onType={typeParameter}
              />,
            )}
          {labels.length > 0 &&
            renderSection(
              "labels",
              "Labels",
              <FigureLabelFields
                data={data}
                labels={labels}
                getTargets={getTargets}
                pageSettings={pageSettings}
                selected={selected}
                placed={placed}
                onPlace={setPlaced}
                onChange={(key, model) => setData((current) => setLabel(current, key, model))}
                onPlacementChange={changePlacement}
                onHover={setHovered}
                onFocus={setFocused}
              />,
            )}
          {renderSection(
            "settings",
            "Label Settings",
            <FigureLabelSettings data={data} pageSettings={pageSettings} onChange={setData} />,
          )}
          {calculated.length > 0 &&
            renderSection(
              "calculated",
              "Calculated Values",
              calculated.map((target) => (
                <div key={target.identity} className="scientific-figure-label">
                  <span>{target.name}</span>
                  <LabelPlacementControl
                    targets={[target]}
                    placements={data.labelPlacements}
                    onChange={changePlacement}
                  />
                </div>
              )),
            )}
          {renderSection("details", "About This Figure", <p>{template.description}</p>)}
        </div>
      </div>
    </DialogFrame>
  );
}

const toTarget = (label: FigureLabel): PlacementTarget => ({
  identity: figureLabelIdentity(label),
  name: getFigureLabelName(label),
});

/**
 * Turns a size into a far corner: x 10, y 20, width 30 and height 40 give p1 (10, 20) and p2 (40,
 * 60).
 */
const toBox = ({ height, width, x, y }: LabelBox): Box => ({
  p1: { x, y },
  p2: { x: x + width, y: y + height },
});

const toIdentity = ({ identity }: PlacementTarget): string => identity;
