import { Component, type ReactNode } from "react";
import type { Block } from "../../model/records/types.ts";

interface BlockGuardProps {
  readonly block: Block;
  readonly children: ReactNode;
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
    const { block, children } = this.props;
    if (!this.state.hasFailed) return children;
    return (
      <compositeblock
        className="broken-block"
        title={`${block.text} is damaged and can't be shown. It stays in the document as it is.`}
      >
        {`⚠ ${block.text}`}
      </compositeblock>
    );
  }
}
