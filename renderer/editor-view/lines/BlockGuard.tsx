import { Component, type ComponentType, type ReactNode } from "react";
import type { Block } from "../../model/records/types.ts";

export interface FrameProps {
  readonly block: Block;
  readonly children: ReactNode;
}

interface BlockGuardProps extends FrameProps {
  /** Mounts anew for each element: that of the block, or the sign in its place. */
  readonly Frame: ComponentType<FrameProps> | undefined;
}

interface BlockGuardState {
  readonly hasFailed: boolean;
  readonly block?: Block | undefined;
}

/**
 * Stands around the blocks of a line in which one couldn't be drawn. That one leaves a sign in its
 * place and stays in the document as it is.
 */
export class BlockGuard extends Component<BlockGuardProps, BlockGuardState> {
  override state: BlockGuardState = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  /** Another record, as after an undo, may be sound. */
  static getDerivedStateFromProps = ({ block }: BlockGuardProps, state: BlockGuardState) =>
    block === state.block ? null : { block, hasFailed: false };

  override render(): ReactNode {
    const { block, children, Frame } = this.props;
    const { hasFailed } = this.state;
    const shown = hasFailed ? <BrokenBlock block={block} /> : children;
    if (!Frame) return shown;
    return (
      <Frame key={String(hasFailed)} block={block}>
        {shown}
      </Frame>
    );
  }
}

const BrokenBlock = ({ block: { text } }: { readonly block: Block }): ReactNode => (
  <compositeblock
    className="broken-block"
    title={`${text} is damaged and can't be shown. It stays in the document as it is.`}
  >
    {`⚠ ${text}`}
  </compositeblock>
);
