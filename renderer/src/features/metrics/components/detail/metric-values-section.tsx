/*
 * Lists a metric's values below its chart, folded away until opened. The profile and subject
 * decide between single readings and one row a day; both lists take the same props, cut their rows
 * to the revealed steps and end in `ListEnd`. Whether it is open and how far it is revealed belong
 * to the parent, so the buttons here only report clicks.
 */
import type { MetricDetailEntry } from '@shared/activity/metric-detail';
import { healthSourceDisplayName } from '@shared/metrics/source-names';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { formatWeekdayDate } from '@/lib/format';
import { useMetricFormat } from '../../hooks/use-metric-format';
import {
  canLogManualEntry,
  dayValueRows,
  ENTRY_REVEAL_STEP,
  groupEntriesByDay,
  valuesModeFor,
} from '../../lib/entry-rules';
import type { MetricView } from '../../lib/metric-view';
import { EntryRow } from '../entry-row';

interface MetricValuesSectionProps {
  view: MetricView;
  open: boolean;
  /** How many steps of rows are shown. */
  revealed: number;
  onToggle: () => void;
  onMore: () => void;
  onLogEntry?: ((metricKey: string) => void) | undefined;
  onDeleteEntry?: ((entry: MetricDetailEntry) => void) | undefined;
}

/** The numbers behind the chart: single entries, or one value a day. */
export function MetricValuesSection(props: MetricValuesSectionProps) {
  const { view, open, onToggle, onLogEntry } = props;
  const { t } = useTranslation();
  const { subject } = view;
  // Both candidates are components at module level. One created in here would be a new type on
  // every render, and React would mount the list anew each time.
  const List = valuesModeFor(view.profile.valuesList, subject) === 'entries' ? Entries : DayValues;
  // The list is mounted only while open, so grouping and formatting its rows costs nothing when it
  // is folded.
  return (
    <section className="border-hairline border-t pt-2">
      <div className="flex items-center justify-between">
        <Button variant="ghost" size="sm" className="-ml-2" aria-expanded={open} onClick={onToggle}>
          <UIcon name={open ? 'chevron-down' : 'chevron-right'} size={14} />
          {t('clients.metricDetail.values')}
        </Button>
        {onLogEntry && canLogManualEntry(subject) && (
          <Button variant="secondary" size="sm" onClick={() => onLogEntry(subject.metricKey)}>
            <UIcon name="plus" size={14} />
            {t('clients.progress.logEntry')}
          </Button>
        )}
      </div>
      {open && <List {...props} />}
    </section>
  );
}

function Entries({ view, revealed, onMore, onDeleteEntry }: MetricValuesSectionProps) {
  const format = useMetricFormat();
  const { subject, secondary, data } = view;
  // Both series are grouped together before they are flattened, so readings of one day sit side by
  // side whichever series they come from. A view without a second series adds nothing.
  const all = groupEntriesByDay([...subject.entries, ...(secondary?.entries ?? [])]).flatMap(
    ({ entries }) => entries,
  );
  // Cuts single readings, not days, so the last day shown may continue after the next step.
  // Slicing past the end just gives all rows.
  const shown = all.slice(0, revealed * ENTRY_REVEAL_STEP);
  // A row starts a day when the one before has another day; the first row has none before it, so
  // it does too. Names appear only when a second series makes them necessary.
  return (
    <>
      <ul>
        {shown.map((entry, index) => (
          <EntryRow
            key={entry.id}
            entry={entry}
            timeZone={data.timeZone}
            startsDay={entry.day !== shown[index - 1]?.day}
            name={secondary && format.name(entry.metricKey)}
            value={format.reading(entry.metricKey, entry.value, entry.valueBoolean)}
            onDelete={onDeleteEntry && (() => onDeleteEntry(entry))}
          />
        ))}
      </ul>
      <ListEnd shown={shown.length} total={all.length} onMore={onMore} />
    </>
  );
}

/**
 * Has one row for each day, so the day serves as key. A row stands for a day's value and not a
 * single entry, hence it offers no delete.
 */
function DayValues({ view: { subject }, revealed, onMore }: MetricValuesSectionProps) {
  const format = useMetricFormat();
  const all = dayValueRows(subject);
  const shown = all.slice(0, revealed * ENTRY_REVEAL_STEP);
  return (
    <>
      <ul>
        {shown.map(({ day, value, source }) => (
          <li key={day} className="flex h-8 items-center gap-3">
            <span className="figures w-32 shrink-0 whitespace-nowrap">
              {formatWeekdayDate(day)}
            </span>
            <span className="flex-1 truncate text-foreground-muted">
              {healthSourceDisplayName(source)}
            </span>
            <span className="figures font-medium">{format.value(subject.metricKey, value)}</span>
          </li>
        ))}
      </ul>
      <ListEnd shown={shown.length} total={all.length} onMore={onMore} />
    </>
  );
}

/**
 * Closes either list: a note when there is nothing, a button while rows are hidden, and nothing
 * once all are shown.
 */
function ListEnd({ shown, total, onMore }: { shown: number; total: number; onMore: () => void }) {
  const { t } = useTranslation();
  if (total === 0) {
    return <EmptyNote className="py-1">{t('clients.metricDetail.noValues')}</EmptyNote>;
  }
  // The label counts all hidden rows, not the size of the next step: 45 rows with 20 shown leave
  // 25.
  return (
    shown < total && (
      <Button variant="ghost" size="sm" className="-ml-2" onClick={onMore}>
        {t('clients.metricDetail.more', { remaining: total - shown })}
      </Button>
    )
  );
}
