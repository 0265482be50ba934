/*
 * Shows one training session as a card: its name, its day and a line for each of its entries. The
 * session comes from the source, while the figures on a line come from the compiled preview,
 * matched by the entry's id. Edits leave as partial sessions through onChange, and adding or
 * opening an entry is left to the caller.
 */
import type { StudioPreviewEntry } from '@shared/programs/studio-preview';
import type { StudioEntry, StudioSession } from '@shared/programs/studio-source';
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { AddRowButton, Badge, Input, Select } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { STUDIO_DAYS } from '../lib/studio-days';
import { isSwimming, metricsOf } from '../lib/studio-structure';
import { formatStudioValue } from '../lib/studio-values';

interface SessionCardProps {
  session: StudioSession;
  /** By the id of the entry. */
  computed: ReadonlyMap<string, StudioPreviewEntry>;
  /**
   * Receives only the fields that changed, so the caller has to merge them into the session.
   */
  onChange: (part: Partial<StudioSession>) => void;
  onAddEntry: () => void;
  /**
   * Gets the entry as the source has it, not the computed one with this week's figures.
   */
  onOpenEntry: (entry: StudioEntry) => void;
  /** Its actions. */
  children: ReactNode;
}

/**
 * The day is a position in STUDIO_DAYS. The select works with strings, so position 2 goes in as
 * "2" and comes back through Number as 2; reordering that list would move existing sessions to
 * other days. An entry is removed by identity, which works because the rows are drawn from the
 * same array that is filtered.
 */
export function SessionCard({
  session: { name, day, entries },
  computed,
  onChange,
  onAddEntry,
  onOpenEntry,
  children,
}: SessionCardProps) {
  const { t } = useTranslation();
  return (
    <article
      aria-label={name}
      className="flex flex-col gap-2 rounded-card border border-hairline p-3"
    >
      <div className="grid grid-cols-[1fr_92px_auto] items-center gap-1">
        <Input
          aria-label={t('programStudio.sessionName')}
          value={name}
          onChange={({ target }) => onChange({ name: target.value })}
        />
        <Select
          aria-label={t('programStudio.day')}
          value={String(day)}
          options={STUDIO_DAYS.map((key, index) => ({ value: String(index), label: t(key) }))}
          onChange={({ target }) => onChange({ day: Number(target.value) })}
        />
        {children}
      </div>
      {entries.map((entry) => (
        <div key={entry.id} className="flex items-center gap-1">
          <button
            type="button"
            onClick={() => onOpenEntry(entry)}
            className="min-w-0 flex-1 rounded-control px-2 py-1 text-left hover:bg-surface-2"
          >
            <EntrySummary entry={entry} computed={computed.get(entry.id)} />
          </button>
          <RemoveButton
            icon="close"
            label={t('programStudio.remove.entry')}
            onClick={() => onChange({ entries: entries.filter((other) => other !== entry) })}
          />
        </div>
      ))}
      <AddRowButton size="sm" onClick={onAddEntry}>
        {t('programStudio.addEntry')}
      </AddRowButton>
    </article>
  );
}

interface EntrySummaryProps {
  entry: StudioEntry;
  /**
   * Undefined where the preview has no entry of this id, for example for one that was just added
   * while the preview is still compiled from the source before it.
   */
  computed: StudioPreviewEntry | undefined;
}

/** Stays as it is while somebody types a session's name. */
const EntrySummary = memo(function EntrySummary({ entry, computed }: EntrySummaryProps) {
  const { t } = useTranslation();
  // Without a computed entry there are no figures, and the number of sets falls back to the one in
  // the source.
  const values = computed?.values ?? {};
  // Metrics appear in the order that metricsOf gives them. Swimming is passed on because it
  // changes how a value is written.
  const figures = metricsOf(values).map((metric) =>
    t(`programStudio.short.${metric}`, {
      value: formatStudioValue(metric, values[metric] ?? 0, isSwimming(entry)),
    }),
  );
  // Computed sets win over the entry's own, since a week may differ from the rest. With 3 sets and
  // two figures the line reads "3 × first · second".
  return (
    <>
      <span className="flex items-center justify-between gap-2">
        <span className="truncate font-medium">{entry.label}</span>
        {computed?.exception && <Badge variant="info">{t('programStudio.exception')}</Badge>}
      </span>
      <span className="figures block text-2xs text-foreground-muted">{`${computed?.sets ?? entry.sets} × ${figures.join(' · ')}`}</span>
    </>
  );
});
