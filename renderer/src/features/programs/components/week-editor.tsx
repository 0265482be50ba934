import type { StudioPreviewEntry, StudioPreviewWeek } from '@shared/programs/studio-preview';
import type { StudioEntry, StudioSession, StudioWeek } from '@shared/programs/studio-source';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AddRowButton, Badge, Dialog, Input, Select } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { STUDIO_DAYS } from '../lib/studio-days';
import {
  duplicateStudioSession,
  isSwimming,
  metricsOf,
  newStudioSession,
} from '../lib/studio-structure';
import { formatStudioValue } from '../lib/studio-values';
import { EntryPicker } from './entry-picker';
import { ListActions } from './list-actions';

interface WeekEditorProps {
  week: StudioWeek;
  /** The values of the week that is shown. */
  computed: StudioPreviewWeek | undefined;
  companyContext: boolean;
  onChange: (sessions: StudioSession[]) => void;
  onOpenEntry: (sessionId: string, entry: StudioEntry) => void;
}

export function WeekEditor({
  week: { sessions },
  computed,
  companyContext,
  onChange,
  onOpenEntry,
}: WeekEditorProps) {
  const { t } = useTranslation();
  const [addingTo, setAddingTo] = useState<StudioSession>();
  const values = new Map(
    computed?.sessions.flatMap(({ entries }) => entries.map((entry) => [entry.id, entry])),
  );
  const change = (id: string, part: Partial<StudioSession>) =>
    onChange(sessions.map((each) => (each.id === id ? { ...each, ...part } : each)));
  const freeDay = STUDIO_DAYS.findIndex((_, day) =>
    sessions.every((session) => session.day !== day),
  );

  return (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(300px,1fr))] items-start gap-3">
      {sessions
        .toSorted((a, b) => a.day - b.day)
        .map((session) => {
          const { id, name, day, entries } = session;
          return (
            <article
              key={id}
              aria-label={name}
              className="flex flex-col gap-2 rounded-card border border-hairline p-3"
            >
              <div className="grid grid-cols-[1fr_92px_auto] items-center gap-1">
                <Input
                  aria-label={t('programStudio.sessionName')}
                  value={name}
                  onChange={({ target }) => change(id, { name: target.value })}
                />
                <Select
                  aria-label={t('programStudio.day')}
                  value={String(day)}
                  options={STUDIO_DAYS.map((key, index) => ({
                    value: String(index),
                    label: t(key),
                  }))}
                  onChange={({ target }) => change(id, { day: Number(target.value) })}
                />
                <ListActions
                  kind="session"
                  list={sessions}
                  index={sessions.indexOf(session)}
                  duplicate={duplicateStudioSession}
                  onChange={onChange}
                />
              </div>
              {entries.map((entry) => (
                <div key={entry.id} className="flex items-center gap-1">
                  <button
                    type="button"
                    onClick={() => onOpenEntry(id, entry)}
                    className="min-w-0 flex-1 rounded-control px-2 py-1 text-left hover:bg-surface-2"
                  >
                    <EntrySummary entry={entry} computed={values.get(entry.id)} />
                  </button>
                  <GlyphButton
                    icon="close"
                    label={t('programStudio.remove.entry')}
                    onClick={() =>
                      change(id, { entries: entries.filter((other) => other !== entry) })
                    }
                  />
                </div>
              ))}
              <AddRowButton size="sm" onClick={() => setAddingTo(session)}>
                {t('programStudio.addEntry')}
              </AddRowButton>
            </article>
          );
        })}
      <AddRowButton onClick={() => onChange([...sessions, newStudioSession(Math.max(0, freeDay))])}>
        {t('programStudio.addSession')}
      </AddRowButton>
      {addingTo && (
        <Dialog open title={t('programStudio.addEntry')} onClose={() => setAddingTo(undefined)}>
          <EntryPicker
            companyContext={companyContext}
            onAdd={(entry) => {
              change(addingTo.id, { entries: [...addingTo.entries, entry] });
              setAddingTo(undefined);
              onOpenEntry(addingTo.id, entry);
            }}
          />
        </Dialog>
      )}
    </div>
  );
}

function EntrySummary({
  entry,
  computed,
}: {
  entry: StudioEntry;
  computed: StudioPreviewEntry | undefined;
}) {
  const { t } = useTranslation();
  const values = computed?.values ?? {};
  const figures = metricsOf(values).map((metric) =>
    t(`programStudio.short.${metric}`, {
      value: formatStudioValue(metric, values[metric] ?? 0, isSwimming(entry)),
    }),
  );
  return (
    <>
      <span className="flex items-center justify-between gap-2">
        <span className="truncate font-medium">{entry.label}</span>
        {computed?.exception && <Badge variant="info">{t('programStudio.exception')}</Badge>}
      </span>
      <span className="figures block text-2xs text-foreground-muted">{`${computed?.sets ?? entry.sets} × ${figures.join(' · ')}`}</span>
    </>
  );
}
