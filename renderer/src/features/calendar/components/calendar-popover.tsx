/*
 * Gives the calendar's popovers a common frame, with a heading and a close button above the
 * content. The button and PopoverCard share one "onClose", so the owner has a single way to remove
 * it.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PopoverCard } from '@/components/ui/popover-card';
import { cn } from '@/lib/cn';

interface CalendarPopoverProps {
  anchor: HTMLElement;
  /**
   * Names the popover for screen readers, in plain text, because "heading" may hold glyphs and
   * other elements.
   */
  label: string;
  heading: ReactNode;
  onClose: () => void;
  className?: string;
  children: ReactNode;
}

/** Presses and Escape in a dialog opened from here, such as the video player, leave it open. */
export function CalendarPopover({
  anchor,
  label,
  heading,
  onClose,
  className,
  children,
}: CalendarPopoverProps) {
  const { t } = useTranslation();
  return (
    <PopoverCard
      anchorEl={anchor}
      onClose={onClose}
      aria-label={label}
      className={cn('min-w-60 max-w-85 p-3', className)}
    >
      <header className="mb-1 flex items-center justify-between gap-3">
        <div className="flex min-w-0 items-center gap-2">{heading}</div>
        <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
      </header>
      {children}
    </PopoverCard>
  );
}
