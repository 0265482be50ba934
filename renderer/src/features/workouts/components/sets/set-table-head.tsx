/*
 * Draws the heading line of the set table on the grid columns of its parent, with the name and
 * unit of each metric.
 */
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import type { SetColumn, SetRowSemantics } from '../../lib/set-cells';

interface SetTableHeadProps {
  columns: readonly SetColumn[];
  semantics: SetRowSemantics;
}

/** Hidden from screen readers: every cell names its field itself. */
export function SetTableHead({ columns, semantics }: SetTableHeadProps) {
  const { t } = useTranslation();
  // The heading starts at column 2, as the row numbers have none, and the rest follows in the
  // order of the cells in `SetRow`. Tempo gets a wider minimum than the other metrics.
  return (
    <div
      aria-hidden
      className="col-span-full grid grid-cols-subgrid whitespace-nowrap text-2xs text-foreground-subtle leading-5"
    >
      <span className="col-start-2 uppercase">{t(`workouts.setEditor.${semantics}.head`)}</span>
      {columns.map(({ key, label, unit }) => (
        <span
          key={key}
          className={cn('pr-2 text-right', key === 'tempo' ? 'min-w-18' : 'min-w-15')}
        >
          <span className="uppercase">{enumLabel(t, 'metricField', key, label)}</span> {unit}
        </span>
      ))}
      <span className="pl-[9px] uppercase">{t('common.note')}</span>
    </div>
  );
}
