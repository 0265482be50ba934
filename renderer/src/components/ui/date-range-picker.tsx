/*
 * Shows the chosen range on a button that opens a popover with presets and a calendar. The parent
 * holds the range, and only whether the popover is open is kept here. A preset reports its range
 * and closes at once; the calendar reports each step but closes only when both days are set.
 * Between the calendar and the parent, open ends are translated: null inside, a left-out key
 * outside.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { formatPastDay } from '@/lib/format';
import { Button } from './button';
import { DateRangeCalendar } from './date-range-calendar';
import { activePreset, type DateRange, PRESETS } from './date-range-presets';
import { PopoverCard } from './popover-card';
import { UIcon } from './uicon';

export type { DateRange };

export interface DateRangePickerProps {
  value: DateRange;
  onChange: (next: DateRange) => void;
  className?: string;
}

export function DateRangePicker({ value, onChange, className }: DateRangePickerProps) {
  const { t } = useTranslation();
  const triggerRef = useRef<HTMLButtonElement>(null);
  const [open, setOpen] = useState(false);
  const { from, to } = value;

  // Both ends are shown as soon as one is set, with '…' for the open one, as in "May 20 → …".
  return (
    <>
      <Button
        ref={triggerRef}
        type="button"
        variant="secondary"
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        className={className}
      >
        <UIcon name="calendar" />
        {from || to
          ? `${formatPastDay(from, from ?? '…')} → ${formatPastDay(to, to ?? '…')}`
          : t('common.dateRange.allTime')}
        <UIcon name="chevron-down" size={14} />
      </Button>
      {open && (
        <RangePopover
          triggerRef={triggerRef}
          value={value}
          onChange={onChange}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}

interface RangePopoverProps extends DateRangePickerProps {
  triggerRef: { readonly current: HTMLButtonElement | null };
  onClose: () => void;
}

/**
 * Mounted anew at each opening, so the calendar starts again from the month of the current range.
 */
function RangePopover({ triggerRef, value, onChange, onClose }: RangePopoverProps) {
  const { t, i18n } = useTranslation();
  // The first match wins: on January 7 the last 7 days and the year to date are the same range,
  // and '7d' is marked. Undefined for a custom range, in which case the focus starts on '7d'.
  const active = activePreset(value);

  return (
    <PopoverCard
      anchorRef={triggerRef}
      onClose={onClose}
      aria-label={t('common.dateRange.title')}
      className="w-70"
    >
      <div className="border-hairline border-b p-1">
        {PRESETS.map(({ key, label, build }) => (
          <button
            key={key}
            type="button"
            // biome-ignore lint/a11y/noAutofocus: keyboard users continue in the picker they opened
            autoFocus={key === (active ?? '7d')}
            aria-pressed={key === active}
            onClick={() => {
              // Built at the click, so the range ends on the day of the click even if the popover
              // was opened before midnight.
              onChange(build());
              onClose();
            }}
            className={cn(
              'flex h-7 w-full items-center justify-between rounded-inner px-2 text-left',
              key === active ? 'bg-highlight' : 'hover:bg-highlight',
            )}
          >
            {t(label)}
            {key === active && <UIcon name="checkmark" size={14} />}
          </button>
        ))}
      </div>
      <div className="mx-auto w-58 pt-2 pb-3">
        <p className="mb-1 text-2xs text-foreground-subtle">{t('common.dateRange.custom')}</p>
        <DateRangeCalendar
          locale={i18n.language}
          value={{ from: value.from ?? null, to: value.to ?? null }}
          onChange={({ from, to }) => {
            // A first click gives `from` and a null `to`, which becomes an object with `from`
            // alone. Spreading null adds nothing.
            onChange({ ...(from && { from }), ...(to && { to }) });
            if (from && to) onClose();
          }}
        />
      </div>
    </PopoverCard>
  );
}
