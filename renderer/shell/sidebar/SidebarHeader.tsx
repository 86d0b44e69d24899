/*
 * Draws the row of controls above the document tree and passes clicks and search text on to the
 * owner's callbacks. It keeps no state of its own: what is enabled or visible follows from the
 * props at each render. The size of the selection decides between creating and moving: with
 * several nodes selected the create buttons are off, and a bar with counts and a Move button
 * appears unless a search is active.
 */
import type { DocumentTreeNodes, TreeNodeRef } from "../../model/records/storeTypes.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DocumentSearchBox } from "./DocumentSearchBox.tsx";
import "./SidebarHeader.css";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";

interface SidebarHeaderProps {
  /** As it is shown. */
  tree: DocumentTreeNodes;
  searchText: string;
  selectedNodes: readonly TreeNodeRef[];
  /**
   * Turns off the two create buttons; searching, the actions menu, hiding and moving stay
   * available.
   */
  isDisable: boolean;
  onCreate: () => void;
  onDirectoryCreate: () => void;
  onLocateCurDoc: () => void;
  onCollapseAll: () => void;
  onSearchChange: (text: string) => void;
  onMove: () => void;
  onHide: () => void;
}

/**
 * The change handler tests for "locate-doc" and treats any other key as collapsing, so a third
 * entry here needs a branch of its own there.
 */
const actions = [
  { key: "locate-doc", value: "Locate Open Document" },
  { key: "collapse-all", value: "Collapse All" },
];
/**
 * Worked out once at module load and used for the two create icons: 16 * 1.3 makes them 20.8 wide
 * on phones and tablets.
 */
const iconScale = appEnvironment.isMobileOrTablet() ? 1.3 : 1;

export function SidebarHeader(props: SidebarHeaderProps) {
  const { tree, searchText, selectedNodes, isDisable } = props;
  const isSeveral = selectedNodes.length > 1;
  // Three documents without a directory don't bring up the menu and the search box, a fourth does.
  // The search text has to count as well: the tree is the one shown, so a search with few matches
  // would otherwise remove the box that is being typed in.
  const hasMuch = searchText || tree.directories.length > 0 || tree.documents.length > 3;
  return (
    <div className="sidebar-header">
      <button
        type="button"
        className="sidebar-button"
        title="Create New Document"
        aria-label="Create New Document"
        disabled={isDisable || isSeveral}
        onClick={props.onCreate}
      >
        <SidebarIcon name="newDocument" width={16 * iconScale} />
      </button>
      <button
        type="button"
        className="sidebar-button"
        title="Create New Directory"
        aria-label="Create New Directory"
        disabled={isDisable || isSeveral}
        onClick={props.onDirectoryCreate}
      >
        <SidebarIcon name="newDirectory" width={16 * iconScale} />
      </button>
      {hasMuch && (
        <>
          <SelectBox
            title="Sidebar actions"
            className="sidebar-actions"
            width={24}
            expansionWidth={200}
            hideCaret
            stopPropagationOnSelect
            data={actions}
            value="locate-doc"
            onRenderValue={() => <SidebarIcon name="moreVertical" />}
            onChange={(key) =>
              key === "locate-doc" ? props.onLocateCurDoc() : props.onCollapseAll()
            }
          />
          <DocumentSearchBox searchText={searchText} onSearchChange={props.onSearchChange} />
        </>
      )}
      <button
        type="button"
        className="sidebar-button sidebar-hide"
        title="Hide Sidebar"
        aria-label="Hide Sidebar"
        onClick={props.onHide}
      >
        <SidebarIcon name="doubleLeft" />
      </button>
      {isSeveral && !searchText && <SelectionBar nodes={selectedNodes} onMove={props.onMove} />}
    </div>
  );
}

/**
 * Being a status, the bar is announced by screen readers when its counts change. Each number and
 * its icon form one labelled image, read as "3 documents" and not as a bare 3.
 */
function SelectionBar({ nodes, onMove }: { nodes: readonly TreeNodeRef[]; onMove: () => void }) {
  const documents = nodes.filter(({ type }) => type === "document").length;
  // Relies on there being two node types: of 5 nodes with 3 documents, 2 are directories.
  const directories = nodes.length - documents;
  return (
    <div className="selection-bar" role="status">
      Select:
      <span role="img" aria-label={`${documents} documents`}>
        {documents}
        <SidebarIcon name="document" />
      </span>
      <span role="img" aria-label={`${directories} directories`}>
        {directories}
        <SidebarIcon name="directory" />
      </span>
      <Button compact onClick={onMove}>
        Move
      </Button>
    </div>
  );
}
