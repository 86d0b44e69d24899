import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import type * as OrbitPreview from "../orbit-preview/orbitPreview.tsx";
import type { OrbitPreviewInput } from "../orbit-preview/orbitPreview.tsx";

interface OrbitPreviewLoaderState {
  readonly module?: typeof OrbitPreview;
}

/** Computes orbits in the page, with code that is loaded when the first one is wanted. */
export class OrbitPreviewLoader extends Component<OrbitPreviewInput, OrbitPreviewLoaderState> {
  override state: OrbitPreviewLoaderState = {};
  private isLoading = false;
  private isMounted = false;

  override componentDidMount() {
    this.isMounted = true;
    this.load();
  }

  /** The pointer has moved: a load that has failed is tried again. */
  override componentDidUpdate() {
    this.load();
  }

  override componentWillUnmount() {
    this.isMounted = false;
  }

  private async load() {
    if (this.isLoading || this.state.module) return;
    this.isLoading = true;
    try {
      const module = await import("../orbit-preview/orbitPreview.tsx");
      if (this.isMounted) this.setState({ module });
    } catch (error) {
      logService.warn("Unable to load orbit preview");
      logService.warn(error);
    } finally {
      this.isLoading = false;
    }
  }

  override render(): ReactNode {
    return <g>{this.state.module?.compileAndRenderOrbitPreview(this.props)}</g>;
  }
}
