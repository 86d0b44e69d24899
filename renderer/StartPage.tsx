/*
 * Fetches the store's document tree once after mounting and draws it as nested lists. The state
 * ends up with either a tree or a failure text, and render shows whichever is there; until then
 * only the heading stands.
 */
import { Component } from "react";
import {
  type DirectoryNode,
  type DocumentTreeNodes,
  type InitAnswer,
  storePaths,
} from "./model/storeTypes.ts";
import "./StartPage.css";

interface State {
  readonly tree?: DocumentTreeNodes;
  readonly failure?: string;
}

/** Lists the documents of the store, until the workspace takes this place. */
export class StartPage extends Component<object, State> {
  override readonly state: State = {};

  override async componentDidMount() {
    try {
      const response = await fetch(storePaths.init);
      const answer = await response.json();
      // The body is parsed before the status is looked at, because a refusal carries its reason in
      // the message of the same JSON. A body that isn't JSON throws on parsing, and that error's
      // text is shown instead.
      if (!response.ok) throw new Error(answer.message);
      this.setState({ tree: (answer as InitAnswer).tree });
    } catch (error) {
      this.setState({ failure: (error as Error).message });
    }
  }

  override render() {
    const { tree, failure } = this.state;
    return (
      <main className="start-page">
        <h1>Documents</h1>
        {failure && <p role="alert">{failure}</p>}
        {tree && <TreeNodes {...tree} />}
      </main>
    );
  }
}

/**
 * Draws itself again for each directory, so the nesting of the lists follows the tree and ends at
 * a directory without subdirectories.
 */
function TreeNodes({ directories, documents }: Pick<DirectoryNode, "directories" | "documents">) {
  return (
    <ul>
      {directories.map((directory) => (
        <li key={directory.id}>
          <span className="start-page-directory">{directory.name}</span>
          <TreeNodes {...directory} />
        </li>
      ))}
      {documents.map((document) => (
        <li key={document.id}>
          <span>{document.name}</span>
        </li>
      ))}
    </ul>
  );
}
