import type { EditorModel, LineModel } from "../../model/records/types.ts";
import { LazyDisableMap } from "../lazy/LazyDisableMap.ts";
import type { ViewElement } from "../types.ts";

interface MountedBlock {
  readonly compositeBlock: HTMLElement | null;
  readonly willComponentUnmount: boolean;
}

export interface LineEditorIds {
  readonly editorId: string;
  readonly lineId: string;
}

export const lineEditorIdFinder = {
  /**
   * For a block that keeps its line drawn: the ids of the lazy area and the line around it, or no
   * promise when there is no such area. The answer waits until the views around it have mounted.
   */
  findLineEditorIds(block: MountedBlock): Promise<LineEditorIds | undefined> | undefined {
    if (!block.compositeBlock) return undefined;
    const [line, area] = LazyDisableMap.findClosetEditArea(block.compositeBlock);
    if (!line || !area) return undefined;
    return Promise.resolve().then(() => {
      const lineView = (line as ViewElement<{ getLineData(): LineModel }>).componentInstance;
      const areaView = (area as ViewElement<{ getModel(): EditorModel }>).componentInstance;
      if (block.willComponentUnmount || !lineView || !areaView) return undefined;
      return { editorId: areaView.getModel().id, lineId: lineView.getLineData().id };
    });
  },
};
