/*
 * Renders one session of a list as a wide button that opens it, beside an optional glyph button
 * for the override of its day. The override sets the look: a skipped session is dimmed, struck
 * through and badged, a replaced one just gets its badge, and a note appears as an icon with its
 * text as the title. The row holds no state, so whether the override editor is expanded is up to
 * the parent.
 */
import { joinFacts } from '@shared/text/join-facts';
import type { SessionListItem } from '@shared/training/session-views';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { DayOverrideView } from '@/features/day-overrides/lib/day-override-view';
import { DAY_OVERRIDES_UI_ENABLED } from '@/features/day-overrides/lib/ui-switch';
import { cn } from '@/lib/cn';
import { formatRpe, formatTime } from '@/lib/format';
import { formatSessionDate, overrideDateKey } from '../lib/session-format';
import { SessionStatusDot } from './session-status-badge';

interface SessionRowProps {
  session: SessionListItem;
  /** The client's. */
  timezone: string | undefined;
  override: DayOverrideView | null;
  expanded: boolean;
  onOpen: (id: string, name: string) => void;
  onOverride: () => void;
}

/**
 * The rest pattern gathers the two handlers in `on`. A prop added to the interface but not named
 * here would end up there, too.
 */
export function SessionRow({ session, timezone, override, expanded, ...on }: SessionRowProps) {
  const { t } = useTranslation();
  // Without startedAt the date shown is the scheduled one. The two numbers are compared with null
  // further down, so that 0 minutes would still be shown.
  const { startedAt, durationMinutes, overallRpe } = session;
  const name = session.displayName ?? t('workouts.sessionsPanel.workoutSession');
  const isSkipped = override?.mode === 'skip';
  // Names the glyph button while the editor is closed. With an override and expanded false the
  // label is editOverride; once expanded it is closeOverrideEditor, with or without an override.
  const closedAction = override ? 'editOverride' : 'skipReplaceDay';
  return (
    <div className={cn('flex items-center gap-2', isSkipped && 'opacity-60')}>
      <button
        type="button"
        className="-ml-2 grid min-h-8 min-w-0 flex-1 @min-[600px]:grid-cols-[minmax(0,20rem)_7rem_10rem_minmax(8rem,1fr)] grid-cols-[1fr_auto] items-center gap-x-2 rounded-control px-2 text-left hover:bg-surface-2"
        onClick={() => on.onOpen(session.id, name)}
      >
        <span className="flex min-w-0 items-center gap-2">
          <span title={name} className={cn('truncate font-medium', isSkipped && 'line-through')}>
            {name}
          </span>
          {isSkipped && (
            <Badge variant="warning">{t('workouts.sessionsPanel.skippedOverride')}</Badge>
          )}
          {override?.mode === 'replace' && (
            <Badge variant="info">{t('workouts.sessionsPanel.replacedOverride')}</Badge>
          )}
          {override?.note && <UIcon name="note" size={14} title={override.note} />}
        </span>
        <SessionStatusDot status={session.status} />
        <span className="figures text-foreground-muted">
          {formatSessionDate(startedAt ?? session.scheduledDate, timezone)}{' '}
          {formatTime(startedAt, '', timezone)}
        </span>
        <span className="figures @min-[600px]:text-left text-right text-foreground-muted">
          {joinFacts(
            durationMinutes !== null &&
              t('workouts.sessionsPanel.minutesShort', { count: durationMinutes }),
            overallRpe !== null && `RPE ${formatRpe(overallRpe)}`,
          )}
        </span>
      </button>
      {DAY_OVERRIDES_UI_ENABLED && overrideDateKey(session, timezone) && (
        <GlyphButton
          icon="calendar"
          label={t(`workouts.sessionsPanel.${expanded ? 'closeOverrideEditor' : closedAction}`)}
          aria-expanded={expanded}
          className={cn(expanded && 'bg-surface-2')}
          onClick={on.onOverride}
        />
      )}
    </div>
  );
}
