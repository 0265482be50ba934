import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { AnchoredPopover } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useFocusReturn } from '@/components/ui/use-focus-return';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { useOutsidePress } from '@/components/ui/use-outside-press';
import { cn } from '@/lib/cn';

interface CalendarPopoverProps {
  anchor: HTMLElement;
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
  const ref = useRef<HTMLDivElement>(null);
  useLayerEscape(true, onClose);
  useOutsidePress(true, [ref, { current: anchor }], onClose);
  useFocusReturn(ref);
  useLayoutEffect(() => ref.current?.querySelector('button')?.focus({ preventScroll: true }), []);
  return (
    <AnchoredPopover
      anchorEl={anchor}
      contentRef={ref}
      role="dialog"
      aria-label={label}
      className={cn('min-w-60 max-w-85 p-3', className)}
    >
      <header className="mb-1 flex items-center justify-between gap-3">
        <div className="flex min-w-0 items-center gap-2">{heading}</div>
        <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
      </header>
      {children}
    </AnchoredPopover>
  );
}
