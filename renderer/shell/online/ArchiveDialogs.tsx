import type { TreeNodeRef } from "../../model/records/storeTypes.ts";
import { documentTreeService } from "../../services/documentTreeService.ts";
import { LazyView } from "../../ui/controls/LazyView.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { setTree } from "../../workspace/stateChanges.ts";
import { treeNodeOps } from "../../workspace/treeNodeOps.ts";
import { LoadFailure } from "./LoadFailure.tsx";

interface ArchiveDialogsProps {
  /** What is saved to a file; without it one is imported. */
  readonly exported: TreeNodeRef | undefined;
  readonly onClose: () => void;
}

const loadImport = () => import("../../print/archive/ImportArchiveDialog.tsx");
const loadExport = () => import("../../print/archive/ExportArchiveDialog.tsx");

/** `.tolvane` files in a page without a host that reads and writes them. */
export function ArchiveDialogs({ exported, onClose }: ArchiveDialogsProps) {
  return exported ? (
    <LazyView load={loadExport}>
      {(archive, hasFailed) =>
        archive ? (
          <archive.ExportArchiveDialog
            nodeInfo={exported}
            isAnonymousUser={appStore.getState().user.isAnonymous}
            onClose={onClose}
          />
        ) : (
          hasFailed && <LoadFailure title="Export Tolvane file" onClose={onClose} />
        )
      }
    </LazyView>
  ) : (
    <LazyView load={loadImport}>
      {(archive, hasFailed) =>
        archive ? (
          <archive.ImportArchiveDialog onClose={onClose} onImportedDirInfoChange={showDirectory} />
        ) : (
          hasFailed && <LoadFailure title="Import .tolvane file" onClose={onClose} />
        )
      }
    </LazyView>
  );
}

/** Puts a directory as the store has it now into the tree, where it may stand from a first try. */
async function showDirectory(id: string) {
  const directory = await documentTreeService.getDirectory(id);
  const { tree } = appStore.getState().documents;
  appStore.dispatch(
    setTree(
      treeNodeOps.findDirectory(tree, id)
        ? treeNodeOps.updateMultipleDirectories(tree, (node) => (node.id === id ? directory : node))
        : treeNodeOps.addDirectory(tree, directory),
    ),
  );
}
