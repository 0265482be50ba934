/*
 * Lists the exceptions inside a chosen holiday range, one line each, with date, feature, state and
 * note. The holiday form does the filtering and sorting.
 */
import { joinFacts } from '@shared/text/join-facts';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { formatDate } from '@/lib/format';
import { useOverrideState } from '../hooks/use-override-state';
import type { DayOverrideView } from '../lib/day-override-view';

/** What a holiday would replace. */
export function StandingExceptions({ exceptions }: { exceptions: readonly DayOverrideView[] }) {
  const { t } = useTranslation();
  return (
    <div className="space-y-1">
      <p>{t('workouts.vacation.replaces')}</p>
      <ul className="max-h-40 overflow-y-auto text-2xs text-foreground-muted">
        {exceptions.map((exception) => (
          <ExceptionLine key={exception.id} exception={exception} />
        ))}
      </ul>
    </div>
  );
}

/** A long holiday has hundreds, beside a form that is being typed into. */
const ExceptionLine = memo(({ exception }: { exception: DayOverrideView }) => {
  const { t } = useTranslation();
  const { feature, overrideDate, note } = exception;
  // Where the hook gives no state, the mode serves as the key, as `skip`, `replace` and `note`
  // have a text under `state` too.
  const state = useOverrideState(exception) ?? exception.mode;
  const facts = [
    formatDate(overrideDate),
    t(`workouts.overrides.feature.${feature}`),
    t(`workouts.overrides.state.${state}`),
    note,
  ];
  // Gives a line such as `02.01.2031 · Nutrition · Replaced · Birthday`.
  return <li>{joinFacts(...facts)}</li>;
});
