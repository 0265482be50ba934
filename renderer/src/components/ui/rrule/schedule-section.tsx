/*
 * Folds an editor away behind a button that sums up the schedule in one line, with its times
 * beside the text. Whether it is open is kept here and starts as closed; everything else comes
 * from the caller. The caller's controls are mounted only while it is open, so state held inside
 * them is gone after closing.
 */
import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { UIcon } from '../uicon';

export interface ScheduleSectionProps {
  /** What the schedule says, shown whether open or closed. */
  summary: string;
  /** The times of day, `HH:MM`. */
  times?: readonly string[];
  /** The controls that edit it. */
  children: ReactNode;
  className?: string;
}

/** A schedule in one line that opens into its editor. */
export function ScheduleSection({
  summary,
  times = [],
  children,
  className,
}: ScheduleSectionProps) {
  const { t } = useTranslation();
  // Given to aria-controls only while open, since the body that it names is not in the page
  // otherwise.
  const bodyId = useId();
  const [open, setOpen] = useState(false);
  // Blank times are left out, so ['08:00', ''] shows "08:00" without a stray comma; if none
  // remain, the clock goes as well.
  const named = times.filter((time) => time.trim());
  return (
    <div className={cn('rounded-card border border-hairline', className)}>
      <button
        type="button"
        title={t(open ? 'rrule.summaryToggleHide' : 'rrule.summaryToggleShow')}
        aria-expanded={open}
        aria-controls={open ? bodyId : undefined}
        onClick={() => setOpen(!open)}
        className="flex min-h-[38px] w-full items-center gap-2 rounded-card px-3 py-1 text-left focus-visible:-outline-offset-4"
      >
        <UIcon name="calendar" className="shrink-0" />
        <span className="flex min-w-0 flex-1 flex-wrap gap-x-2">
          {summary}
          {named.length > 0 && (
            <span className="figures flex items-center gap-1 text-foreground-muted">
              <UIcon name="clock" size={14} />
              {named.join(', ')}
            </span>
          )}
        </span>
        <span className="flex shrink-0 items-center gap-1">
          <span className="text-foreground-muted">{t(open ? 'common.close' : 'common.edit')}</span>
          <UIcon name={open ? 'chevron-up' : 'chevron-down'} size={14} />
        </span>
      </button>
      {open && (
        <div id={bodyId} className="border-hairline border-t p-3">
          {children}
        </div>
      )}
    </div>
  );
}
