/*
 * Shows one recorded entry as a line of fixed columns: date, metric name where given, facts about
 * its origin, value and a delete button. The caller formats the value and decides which row starts
 * a day.
 */
import type { MetricDetailEntry } from '@shared/activity/metric-detail';
import { isOneOf } from '@shared/core/guards';
import { healthSourceDisplayName } from '@shared/metrics/source-names';
import { useTranslation } from 'react-i18next';
import { RemoveButton } from '@/components/ui/remove-button';
import { formatWeekdayDate } from '@/lib/format';
import { isUserDeletableEntry, measuredClock } from '../lib/entry-rules';

/**
 * Types with a translated label of their own; a type added here also needs a text under
 * clients.progress.source. Others are named after their sourceId.
 */
const NAMED_SOURCES = ['manual', 'trainer', 'survey', 'habit', 'formula'] as const;

interface EntryRowProps {
  entry: Pick<MetricDetailEntry, 'id' | 'day' | 'measuredAt' | 'sourceType' | 'sourceId' | 'notes'>;
  /** The client's. */
  timeZone: string;
  /** The first row of a day carries its date. */
  startsDay: boolean;
  /** The metric, in a list of several. */
  name?: string | undefined;
  value: string;
  /**
   * Passing it isn't enough to show the button: the entry's source type must also be one a user
   * may delete.
   */
  onDelete?: (() => void) | undefined;
}

export function EntryRow({ entry, timeZone, startsDay, name, value, onDelete }: EntryRowProps) {
  const { t } = useTranslation();
  const { sourceType } = entry;
  // Filtering before the join drops a missing clock, name or note, so that no separator is left
  // dangling.
  const facts = [
    measuredClock(entry, timeZone),
    isOneOf(NAMED_SOURCES, sourceType)
      ? t(`clients.progress.source.${sourceType}`)
      : healthSourceDisplayName(entry.sourceId),
    entry.notes,
  ]
    .filter(Boolean)
    .join(' · ');
  // The date and delete columns keep their width even when empty, so that values line up from row
  // to row.
  return (
    <li className="flex h-8 items-center gap-3">
      <span className="figures w-32 shrink-0 whitespace-nowrap">
        {startsDay && formatWeekdayDate(entry.day)}
      </span>
      {name && (
        <span title={name} className="w-44 shrink-0 truncate font-medium">
          {name}
        </span>
      )}
      <span title={facts} className="min-w-0 flex-1 truncate text-foreground-muted">
        {facts}
      </span>
      <span className="figures whitespace-nowrap font-medium">{value}</span>
      <span className="flex w-6 shrink-0">
        {onDelete && isUserDeletableEntry(sourceType) && (
          <RemoveButton icon="trash" label={t('clients.progress.deleteEntry')} onClick={onDelete} />
        )}
      </span>
    </li>
  );
}
