import { parsePrescription } from '@shared/training/prescription';
import { planSetForSetNumber } from '@shared/training/session-sets';
import { resolveItemDisplayStatus } from '@shared/training/session-status';
import { useTranslation } from 'react-i18next';
import { useEntityDetail } from '@/hooks/use-entity';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import type { SetRowContext } from '../hooks/use-session-set';
import type { SessionEntry } from '../lib/session-writes';
import { setFields } from '../lib/set-fields';
import { SET_ROW_ROOM } from '../lib/set-row-room';
import { SessionSetRow } from './session-set-row';

interface SessionEntrySetsProps extends SetRowContext {
  entry: SessionEntry;
}

export function SessionEntrySets({ entry: { row, sets }, ...shared }: SessionEntrySetsProps) {
  const { t } = useTranslation();
  const units = useUnitSystem();
  const plan = useEntityDetail('workoutExercises', row.planned_exercise_id).data;
  const prescription = plan && parsePrescription(plan.prescription);
  const next = sets.find((set) => resolveItemDisplayStatus(set.status, true) === 'not_done');
  const [first] = sets;
  if (!first) return <p className="text-foreground-subtle">{t('workouts.session.noSets')}</p>;
  return (
    <div className="@container">
      <div
        aria-hidden
        className={cn(
          'flex gap-2 pr-42 pb-1 pl-8 text-2xs text-foreground-subtle uppercase',
          SET_ROW_ROOM[shared.isActivity ? 'interval' : 'set'].head,
        )}
      >
        <span className="mr-auto">{t('workouts.session.planned')}</span>
        {setFields(first, shared.isActivity, units).map(({ key, label }) => (
          <span key={key} className="w-22 truncate text-right">
            {enumLabel(t, 'metricField', key, label)}
          </span>
        ))}
      </div>
      <ul>
        {sets.map((set) => (
          <SessionSetRow
            key={set.id}
            row={set}
            planSet={planSetForSetNumber(prescription, set.set_number ?? 0)}
            isNext={set === next}
            {...shared}
          />
        ))}
      </ul>
    </div>
  );
}
