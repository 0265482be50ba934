/*
 * Describes the timeline element under the pointer or focus in a single line of text, or shows a
 * hint when there is none. The parent passes in the element and its bpm; the title comes from the
 * same hook the plot uses, so both name it alike.
 */
import { use } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { NO_VALUE } from '@/lib/format';
import { useSetWords } from '../../hooks/use-set-words';
import { type Inspected, useTimelineTexts } from '../../hooks/use-timeline-texts';
import {
  actualSide,
  formatClock,
  formatDelta,
  formatDerivedLoad,
  formatRest,
  formatRpe,
  plannedSide,
} from '../../lib/session-detail-format';

interface TimelineInspectorProps {
  inspected: Inspected | null;
  bpm: number | undefined;
}

/** Always one row high, so that hovering never moves the tables below. */
export function TimelineInspector({ inspected, bpm }: TimelineInspectorProps) {
  const { t } = useTranslation();
  const { titleOf } = useTimelineTexts();
  const words = useSetWords();
  const timezone = use(ClientZoneContext);
  // Gives a falsy result for null and for NO_VALUE, so the prescribed label never stands in front
  // of a missing value.
  const plan = (value: string | null) =>
    value &&
    value !== NO_VALUE &&
    `${t('clients.sessionDetail.timeline.prescribedShort')} ${value}`;

  // The order of the checks narrows the type: once transitions are gone, the target is known to
  // carry a set. Rests show only their planned length here.
  function factsOf({ kind, target }: Inspected) {
    if (kind === 'transition') return [];
    const { set } = target;
    if (kind === 'rest') return [plan(formatRest(set.planned_rest_seconds))];
    const delta = formatDelta(set, words);
    // Array order is display order. Falsy entries are filtered out before joining, so an undefined
    // bpm leaves no gap.
    return [
      actualSide(set, words),
      formatDerivedLoad(set, words),
      plan(plannedSide(set, words)),
      delta && `Δ ${delta}`,
      formatRpe(set.actual_rpe),
      set.planned_tempo,
      formatClock(set.completed_at, timezone),
      bpm && t('clients.sessionDetail.timeline.hr.atSet', { bpm: Math.round(bpm) }),
    ];
  }
  return (
    <output className="figures mt-1 block h-4 truncate">
      {inspected ? (
        <>
          <b className="mr-3 font-medium text-foreground">{titleOf(inspected)}</b>
          {factsOf(inspected).filter(Boolean).join(' · ')}
          {inspected.kind !== 'set' && (
            <i className="ml-3">{t(`clients.sessionDetail.timeline.${inspected.kind}Caveat`)}</i>
          )}
        </>
      ) : (
        <span className="text-foreground-subtle">
          {t('clients.sessionDetail.timeline.inspectHint')}
        </span>
      )}
    </output>
  );
}
