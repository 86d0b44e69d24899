/*
 * Draws three places with their bars and the latest log text from one `ImportProgress`; it keeps
 * no state, so each step has to come in as new props.
 */
import { ProgressBar } from "../../ui/controls/ProgressBar.tsx";
import type { ImportProgress } from "./ArchiveImporter.ts";

/** How far an import is: documents, the images of one, and the image that is being sent. */
export function ImportExportProgressLog({ progressing }: { readonly progressing: ImportProgress }) {
  const { entityCount, entityIdx, resourceCount, resourceIdx } = progressing;
  const { resourceProgressRatio: ratio, logText } = progressing;
  return (
    <div className="archive-progress">
      Entity: {describePlace(entityIdx, entityCount)}
      <ProgressBar progress={getFraction(entityIdx, entityCount)} />
      Resources: {describePlace(resourceIdx, resourceCount)}
      <ProgressBar progress={getFraction(resourceIdx, resourceCount)} />
      Resource Uploading {Math.round(ratio * 100)}%
      <ProgressBar progress={ratio} />
      <div role="status">{logText}</div>
    </div>
  );
}

/**
 * Indexes count from 0 and the text from 1, so index 2 of 5 reads "3/5".
 */
const describePlace = (index: number, count: number) =>
  count === 0 ? "0/0" : `${index + 1}/${count}`;

/**
 * The item in work counts as done: index 0 of 4 gives 0.25, and the last one gives 1. Without the
 * test a count of 0 would divide by zero.
 */
const getFraction = (index: number, count: number) => (count === 0 ? 0 : (index + 1) / count);
