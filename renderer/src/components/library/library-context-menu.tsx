import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { ContextMenu } from '../ui/context-menu';

export interface LibraryContextAction {
  readonly label: string;
  readonly destructive?: boolean;
  readonly run: () => void;
}

export interface LibraryContextMenuProps {
  x: number;
  y: number;
  /** The element from which it was opened. */
  anchor: Element;
  label: string;
  actions: readonly LibraryContextAction[];
  close: () => void;
}

/** The actions of a folder or template. It closes as soon as its anchor may have moved away. */
export function LibraryContextMenu({
  x,
  y,
  anchor,
  label,
  actions,
  close,
}: LibraryContextMenuProps) {
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    const onScroll = ({ target }: Event) =>
      target instanceof Node && target.contains(anchor) && close();
    window.addEventListener('resize', close, { signal });
    window.addEventListener('blur', close, { signal });
    window.addEventListener('scroll', onScroll, { signal, capture: true });
    return () => listening.abort();
  }, [anchor, close]);

  const entries = actions.map((action) => ({
    label: action.label,
    danger: action.destructive,
    onSelect: action.run,
  }));
  return createPortal(
    <div
      role="none"
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
      }}
    >
      <ContextMenu at={{ x, y }} aria-label={label} groups={[entries]} onClose={close} />
    </div>,
    document.body,
  );
}
