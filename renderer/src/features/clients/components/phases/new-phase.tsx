/*
 * Starts a new phase for a client, either from an empty form or from a template. Both ways write
 * through the same editing object, whose busy flag blocks them while a write runs. The template
 * way has its own dates and search, and it applies the chosen template with them. Closing clears
 * the adding flag on the editing object.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Segments } from '@/components/ui/segments';
import { PhaseForm } from '@/features/phases/components/phase-form';
import { usePhaseTemplates } from '@/features/phases/hooks/use-phases';
import { emptyPhaseForm } from '@/features/phases/lib/phase-records';
import { hasUnreadableEntry } from '@/lib/editors/unreadable-entry';
import { enumLabel } from '@/lib/enum-label';
import type { PhaseEditing } from '../../hooks/use-phase-editing';
import { TemplateRows } from '../template-rows';

interface NewPhaseProps {
  today: string;
  editing: PhaseEditing;
}

export function NewPhase({ today, editing }: NewPhaseProps) {
  const { t } = useTranslation();
  // Switching the way merely hides the scratch form, so what was typed there survives a look at
  // the templates. The template part is unmounted instead and loses its search and dates.
  const [way, setWay] = useState<'scratch' | 'template'>('scratch');
  const close = () => editing.setAdding(false);
  return (
    <section aria-label={t('clients.phases.newPhase')} className="flex flex-col gap-4 py-2">
      <div className="flex items-center justify-between">
        <Segments
          aria-label={t('clients.phases.newPhase')}
          value={way}
          onChange={setWay}
          options={(['scratch', 'template'] as const).map((value) => ({
            value,
            label: t(`clients.habits.from.${value}`),
          }))}
        />
        <GlyphButton icon="close" label={t('common.close')} onClick={close} />
      </div>
      {way === 'template' && <FromTemplate today={today} editing={editing} />}
      <div hidden={way !== 'scratch'}>
        <PhaseForm
          initial={emptyPhaseForm(today)}
          submitLabel={t('clients.phases.start')}
          busy={editing.isBusy}
          guardUnsavedChanges="ask"
          onSubmit={editing.create}
          onCancel={close}
        />
      </div>
    </section>
  );
}

function FromTemplate({ today, editing }: NewPhaseProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // Undefined means untouched, and the start then follows today. A cleared field holds an empty
  // string, which ?? lets through, so clearing shows the required error instead of jumping back to
  // today.
  const [typedStart, setStart] = useState<string>();
  const start = typedStart ?? today;
  const [end, setEnd] = useState('');
  const dates = useRef<HTMLDivElement>(null);
  const read = usePhaseTemplates(search.trim(), { followNavigation: false });
  const startError = start ? undefined : t('phases.form.startRequired');
  // Date inputs give year-month-day text, so comparing strings compares days. An end equal to the
  // start passes, and an empty end is no error because it means that none was chosen.
  const endError = end && end < start ? t('phases.form.endBeforeStart') : undefined;
  return (
    <>
      <div ref={dates} className="grid grid-cols-3 items-start gap-4">
        <Input
          type="date"
          label={t('phases.form.startDate')}
          value={start}
          error={startError}
          onChange={({ target }) => setStart(target.value)}
        />
        <Input
          type="date"
          label={t('phases.form.endDate')}
          value={end}
          error={endError}
          hint={t('clients.phases.endOfTemplate')}
          onChange={({ target }) => setEnd(target.value)}
        />
      </div>
      <TemplateRows
        search={search}
        onSearch={setSearch}
        read={read}
        describe={({ intent }) => enumLabel(t, 'phaseIntent', intent)}
        action={(template) => (
          <Button
            variant="secondary"
            size="sm"
            disabled={editing.isBusy || Boolean(startError ?? endError)}
            onClick={() => {
              // A half-typed date input reports an empty value, the same as one left blank.
              // Without this check such an end would be sent as null, as if no end had been
              // chosen.
              if (hasUnreadableEntry(dates.current)) return;
              // A failure has had its toast.
              editing.apply(template, start, end || null).catch(() => {});
            }}
          >
            {t('clients.phases.start')}
          </Button>
        )}
      />
    </>
  );
}
