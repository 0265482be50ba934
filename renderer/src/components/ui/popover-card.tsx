import { useRef } from 'react';
import { cn } from '@/lib/cn';
import { AnchoredPopover, type AnchoredPopoverProps } from './anchored-popover';
import { useLayer } from './use-layer';
import { useOutsidePress } from './use-outside-press';

interface PopoverCardProps extends Omit<AnchoredPopoverProps, 'role' | 'contentRef' | 'tabIndex'> {
  'aria-label': string;
  /** Escape, a press beside it and the focus elsewhere ask for it. */
  onClose: () => void;
}

/** A small dialog beside what opened it. */
export function PopoverCard({ onClose, className, ...popover }: PopoverCardProps) {
  const layerRef = useRef<HTMLDivElement>(null);
  const { anchorEl = null, anchorRef = { current: anchorEl } } = popover;
  useOutsidePress(true, [anchorRef, layerRef], onClose);
  useLayer(layerRef, onClose);
  return (
    <AnchoredPopover
      {...popover}
      role="dialog"
      contentRef={layerRef}
      tabIndex={-1}
      className={cn('outline-none', className)}
    />
  );
}
