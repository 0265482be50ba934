import type { ReactNode } from 'react';
import { AnchoredPopover, type AnchoredPopoverProps } from './anchored-popover';

interface TooltipProps extends Pick<AnchoredPopoverProps, 'anchorRef' | 'anchorEl' | 'id'> {
  children: ReactNode;
}

/** The name of the thing under the pointer or with the focus. */
export function Tooltip(props: TooltipProps) {
  return (
    <AnchoredPopover
      {...props}
      role="tooltip"
      className="pointer-events-none z-tooltip max-w-80 rounded-control px-2 py-1 text-2xs"
    />
  );
}
