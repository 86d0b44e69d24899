/*
 * Shows a list of symbols with a drawing area in the place of its filter. At first the list holds
 * all symbols that can be drawn. Each finished stroke sends the whole drawing to be recognized,
 * and the matches replace the list. The recognizer loads in the meantime, so the latest strokes
 * are kept and read again once it is ready.
 */
import { Component, type ReactNode } from "react";
import type { SymbolInfo } from "../../symbols/types.ts";
import { autoCompleteSymbolProvider } from "../autoCompleteSymbolProvider.ts";
import { SymbolList, type SymbolListProps } from "../SymbolList.tsx";
import { HandwritingCanvas } from "./HandwritingCanvas.tsx";
import { handwrittenSymbolRecognizer } from "./handwrittenSymbolRecognizer.ts";
import type { HandwritingStrokes } from "./types.ts";

type DrawingTabProps = Omit<SymbolListProps, "data" | "renderFilter">;

interface DrawingTabState {
  readonly filteredData: readonly SymbolInfo[];
  readonly isFailed: boolean;
}

/** Finds a symbol whose name the user doesn't know: by drawing it. */
export class DrawingTab extends Component<DrawingTabProps, DrawingTabState> {
  private readonly all = autoCompleteSymbolProvider.getForDrawing();
  /**
   * Fields are set in the order they are written, so "all" has to stand above this.
   */
  override state: DrawingTabState = { filteredData: this.all, isFailed: false };
  private strokes: HandwritingStrokes = [];
  private isClosed = false;

  override componentDidMount(): void {
    // React's StrictMode unmounts and mounts the same instance again in development, and the flag
    // would otherwise stay set.
    this.isClosed = false;
    handwrittenSymbolRecognizer.load().then(
      // Somebody may have drawn already.
      () => this.strokes.length > 0 && this.recognize(this.strokes),
      (error) => {
        console.error("Drawings can't be read", error);
        if (!this.isClosed) this.setState({ isFailed: true });
      },
    );
  }

  override componentWillUnmount(): void {
    this.isClosed = true;
  }

  private readonly recognize = (strokes: HandwritingStrokes): void => {
    this.strokes = strokes;
    const filteredData = autoCompleteSymbolProvider.getForDrawing(strokes);
    // When nothing is found, the list stays as it was and doesn't become empty.
    if (!this.isClosed && filteredData.length > 0) this.setState({ filteredData });
  };

  private readonly renderCanvas = (): ReactNode => (
    <HandwritingCanvas
      hint={
        this.state.isFailed
          ? "Drawings can't be read: a file of the program is missing"
          : `Draw to find (support ${this.all.length} symbols)`
      }
      onStrokesReceived={this.recognize}
    />
  );

  override render(): ReactNode {
    return (
      <SymbolList
        {...this.props}
        data={this.state.filteredData}
        itemsHeight={125}
        mainContainerFocus
        renderFilter={this.renderCanvas}
      />
    );
  }
}
