import { slices } from '@shared/core/slices';
import { joinFacts } from '@shared/text/join-facts';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ConfirmDialog } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { formatDate } from '@/lib/format';
import { holdingRefreshes } from '@/lib/query/refresh-batch';
import { useDayOverrideMutations } from '../hooks/use-day-override-mutations';
import { useOverrideState } from '../hooks/use-override-state';
import type { DayOverrideView } from '../lib/day-override-view';

const REMOVED_AT_ONCE = 20;

interface StandingExceptionsProps {
  exceptions: readonly DayOverrideView[];
  onRemoved: () => void;
}

/** What a holiday would replace, and the way back from one. */
export function StandingExceptions({ exceptions, onRemoved }: StandingExceptionsProps) {
  const { t } = useTranslation();
  const { remove } = useDayOverrideMutations();
  const { run, isBusy } = useAction();
  const [isAsking, setAsking] = useState(false);
  const removeLabel = t('workouts.vacation.remove', { count: exceptions.length });

  async function removeAll(): Promise<void> {
    for (const slice of slices(exceptions, REMOVED_AT_ONCE)) {
      const results = await Promise.all(slice.map(({ id }) => remove(id)));
      const refused = results.find(({ success }) => !success);
      if (refused) throw new Error(refused.error);
    }
    setAsking(false);
    onRemoved();
  }
  return (
    <div className="space-y-1">
      <p>{t('workouts.vacation.replaces')}</p>
      <ul className="max-h-40 overflow-y-auto text-2xs text-foreground-muted">
        {exceptions.map((exception) => (
          <ExceptionLine key={exception.id} exception={exception} />
        ))}
      </ul>
      <Button type="button" variant="ghost" size="sm" onClick={() => setAsking(true)}>
        {removeLabel}
      </Button>
      <ConfirmDialog
        open={isAsking}
        title={removeLabel}
        message={t('workouts.vacation.removeMessage')}
        confirmLabel={t('common.remove')}
        loading={isBusy}
        onCancel={() => setAsking(false)}
        onConfirm={() => run(() => holdingRefreshes(removeAll()))}
      />
    </div>
  );
}

/** A long holiday has hundreds, beside a form that is being typed into. */
const ExceptionLine = memo(({ exception }: { exception: DayOverrideView }) => {
  const { t } = useTranslation();
  const { feature, overrideDate, note } = exception;
  const state = useOverrideState(exception) ?? exception.mode;
  const facts = [
    formatDate(overrideDate),
    t(`workouts.overrides.feature.${feature}`),
    t(`workouts.overrides.state.${state}`),
    note,
  ];
  return <li>{joinFacts(...facts)}</li>;
});
