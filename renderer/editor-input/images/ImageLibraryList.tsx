/*
 * Shows the stored images as a grid of buttons, with a bar for refreshing and deleting above it.
 * It keeps no state: the selection comes in as keys, and a click reports the complete new list,
 * which the parent has to hand back for the change to show. Loading and failure are shown beside
 * the images, which stay visible meanwhile.
 */
import type { MouseEvent, ReactNode } from "react";
import { imageUrlResolver } from "../../services/imageUrlResolver.ts";
import type { LibraryImage } from "../../services/uploadService.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { formatBytes } from "./formatBytes.ts";
import "./insertImageDialog.css";

interface ImageLibraryListProps {
  readonly images: readonly LibraryImage[];
  readonly imageFolder: string;
  readonly selectedKeys: readonly string[];
  readonly isLoading: boolean;
  readonly error: string | undefined;
  readonly onSelect: (keys: readonly string[]) => void;
  /**
   * Gets no key: the clicks that precede a double click have already gone through onSelect.
   */
  readonly onDoubleClick: () => void;
  /**
   * Receives the whole selection; the button is disabled while that is empty.
   */
  readonly onRemove: (keys: readonly string[]) => void;
  readonly onRefresh: () => void;
}

/** The user's online images. With Ctrl or Cmd a click adds to the selection. */
export function ImageLibraryList(props: ImageLibraryListProps): ReactNode {
  const { error, images, isLoading, onRefresh, onRemove, onSelect, selectedKeys } = props;
  // With a and b selected, a plain click on c gives [c]. With Ctrl, c gives [a, b, c] and b gives
  // [a]. New keys go to the end, so the first one chosen stays first, and that is the one the
  // dialog previews and inserts.
  const select = (key: string, { ctrlKey, metaKey }: MouseEvent) => {
    if (!ctrlKey && !metaKey) onSelect([key]);
    else if (selectedKeys.includes(key)) onSelect(selectedKeys.filter((other) => other !== key));
    else onSelect([...selectedKeys, key]);
  };
  return (
    <div className="image-library">
      <div className="image-library-bar">
        <Button compact disabled={isLoading} onClick={onRefresh}>
          Refresh
        </Button>
        <Button compact disabled={selectedKeys.length === 0} onClick={() => onRemove(selectedKeys)}>
          Delete
        </Button>
        {isLoading && <span>Loading images …</span>}
        {error && <span className="image-upload-problem">{error}</span>}
      </div>
      <div className="image-library-items">
        {images.map(({ key, size }) => (
          <button
            key={key}
            type="button"
            aria-pressed={selectedKeys.includes(key)}
            className={classNames("image-library-item", selectedKeys.includes(key) && "selected")}
            onClick={(event) => select(key, event)}
            onDoubleClick={props.onDoubleClick}
          >
            <img src={imageUrlResolver.getThumbnailUrl(key, props.imageFolder)} alt="" />
            <span>{imageUrlResolver.getImageDisplayName(key)}</span>
            <small>{formatBytes(size)}</small>
          </button>
        ))}
      </div>
    </div>
  );
}
