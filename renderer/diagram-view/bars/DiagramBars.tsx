import { useLayoutEffect, useMemo } from "react";
import { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import type { FreeDrawingInfo } from "../../diagram/paths/freeDrawing.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import { DiagramSettings } from "../../diagram-settings/DiagramSettings.tsx";
import type { DiagramSettingsHost } from "../../diagram-settings/settingsHost.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { DiagramHotkeys } from "./DiagramHotkeys.ts";
import { type DiagramItemActions, DiagramItemsBar } from "./DiagramItemsBar.tsx";

interface DiagramBarsProps {
  /** Of the document: the bars don't follow the gestures on their way. */
  readonly diagram: DiagramBlock;
  /**
   * Compared by identity below, like the diagram: a new route object rebuilds the settings even if
   * it leads to the same place.
   */
  readonly selected: CursorRoute | undefined;
  readonly freeDrawingInfo: FreeDrawingInfo | undefined;
  readonly isFullView: boolean;
  readonly fixedContextHandler: FixedContextHandler;
  readonly hotkeys: DiagramHotkeys;
  /**
   * Has to stay the same object between renders, or the items bar gets a new element each time.
   * The same holds for settingsHost and the settings.
   */
  readonly itemActions: DiagramItemActions;
  readonly settingsHost: DiagramSettingsHost;
}

/**
 * What a selected diagram has outside its canvas: items to insert, and settings. The editor shows
 * them and wants them after each render; an unchanged bar it knows by its element.
 */
export function DiagramBars({
  diagram,
  fixedContextHandler,
  freeDrawingInfo,
  hotkeys,
  isFullView,
  itemActions,
  selected,
  settingsHost,
}: DiagramBarsProps): null {
  const editor = fixedContextHandler.getMtFuncs();
  // Asked anew on each render, since the permission is not among the props; a change of it reaches
  // the bars with the next render.
  const isDisabled = !editor.allowEdit();
  // Reduced to a boolean so that a new freeDrawingInfo during a drawing leaves the items bar
  // alone. The settings receive the object itself and follow its changes.
  const isDrawing = Boolean(freeDrawingInfo);
  const items = useMemo(
    () => (
      <DiagramItemsBar
        {...itemActions}
        isFullView={isFullView}
        isDisabled={isDisabled}
        freeDrawingSelected={isDrawing}
        barRef={hotkeys.items}
      />
    ),
    [hotkeys, isDisabled, isDrawing, isFullView, itemActions],
  );
  const settings = useMemo(() => {
    // Made inside the memo, so the selection is worked out again just when the settings are
    // rebuilt.
    const carrier = new SelectionCarrier(diagram, selected);
    return (
      <DiagramSettings
        diagram={diagram}
        entities={carrier.getSelectedEntities()}
        subSelection={carrier.getSubSelection()}
        freeDrawingInfo={freeDrawingInfo}
        isDisabled={isDisabled}
        fixedContextHandler={fixedContextHandler}
        host={settingsHost}
        barRef={hotkeys.settings}
      />
    );
  }, [diagram, fixedContextHandler, freeDrawingInfo, hotkeys, isDisabled, selected, settingsHost]);
  // Has no dependency list on purpose: both requests go out after every render, with the memoized
  // elements. Being a layout effect, it runs before the browser paints.
  useLayoutEffect(() => {
    editor.requestRenderItemsBarComponent(items, { requestType: "diagram", noWrap: isFullView });
    editor.requestRenderToolBarComponent({
      type: "add",
      key: "DiagramSettings",
      component: settings,
    });
  });
  // Nothing is drawn in this place; the elements reach the page through the editor.
  return null;
}
