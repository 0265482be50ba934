/*
 * Shows the latest runs of one generator in a dialog and, for a triggered one, the clients it is
 * paused for. The two parts work on separate tables: `GeneratorRuns` only reads the log, while
 * `ClientExceptions` also adds and removes rows, each as far as the table permission allows. The
 * runs are printed without knowledge of their fields, through `detailsOf`.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PersonName } from '@/components/person-name';
import { ReadView } from '@/components/read-view';
import { Button, Dialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useAction } from '@/hooks/use-action';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { formatDateTime } from '@/lib/format';
import { whereEquals } from '@/lib/query/filters';
import { useAuthStore } from '@/stores/auth-store';
import { useClientOptions } from '../hooks/use-client-options';
import { useRowsWhere } from '../hooks/use-company-rows';
import { useRowWrites } from '../hooks/use-row-writes';
import { asJsonObject, textOf } from '../lib/board-filters';
import type { Generator } from '../lib/generator-form';

/** Whatever else the server recorded about a run, as it is. */
const detailsOf = (run: object) =>
  Object.entries(run)
    .filter(([key, value]) => value !== null && !/^_|(^|_)(id|at)$/.test(key))
    .map(([key, value]) => `${key}: ${JSON.stringify(value)}`)
    .join(' · ');

/**
 * A run is shown as its time followed by what `detailsOf` lets through. That skips null values,
 * keys with a leading underscore, and keys that are or end in `id` or `at` as a separate word: {
 * id: 'r1', generator_id: 'g', skipped: 2, error: null } becomes `skipped: 2`.
 */
export function GeneratorRuns({
  generator,
  onClose,
}: {
  generator: Generator;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  // A single page, newest first. Of 130 runs the latest 100 are shown and the 30 oldest are not
  // requested.
  const logs = useEntityPageAdvanced('taskGenerationLogs', {
    filters: [whereEquals('generator_id', generator.id)],
    orderBy: 'generated_at',
    orderDir: 'DESC',
    offset: 0,
    limit: 100,
  });
  // The exceptions are mounted only for a triggered generator, so their queries do not run for a
  // recurring one.
  return (
    <Dialog open title={generator.name} onClose={onClose} bodyClassName="flex flex-col gap-2">
      {generator.schedule_type === 'triggered' && <ClientExceptions generatorId={generator.id} />}
      <h3 className="font-semibold">{t('taskGenerators.runs')}</h3>
      <ReadView read={logs}>
        {({ items }) =>
          items.length === 0 ? (
            <p className="text-foreground-muted">{t('tasks.form.empty')}</p>
          ) : (
            items.map((run) => (
              <p key={run.id}>
                {formatDateTime(textOf(asJsonObject(run).generated_at))}{' '}
                <span className="text-foreground-muted">{detailsOf(run)}</span>
              </p>
            ))
          )
        }
      </ReadView>
    </Dialog>
  );
}

/**
 * A row with `snooze_until` is shown as snoozed until then, and a row without it as paused with no
 * end.
 */
function ClientExceptions({ generatorId }: { generatorId: string }) {
  const { t } = useTranslation();
  const { canCreate, canDelete } = useTablePermission('trigger_client_overrides');
  const userId = useAuthStore((auth) => auth.userId);
  // The default makes a list that has not loaded look like an empty one, so the form below can be
  // used meanwhile.
  const { data = [] } = useRowsWhere(
    'triggerClientOverrides',
    'generator_id',
    generatorId,
    'created_at',
    'DESC',
  );
  const { save, remove } = useRowWrites('triggerClientOverrides');
  const { run } = useAction();
  const clients = useClientOptions();
  const [clientId, setClientId] = useState('');
  // Both buttons go through here and pass only what differs; a disabled row carries no
  // `snooze_until`, which is how the list tells the two apart. The client is cleared in the
  // `then`, so a failed save keeps the choice. Clearing it also disables both buttons until
  // another client is picked.
  const add = (fields: Parameters<typeof save>[1]) =>
    run(() =>
      save(undefined, fields, {
        generator_id: generatorId,
        client_id: clientId,
        created_by: userId,
      }).then(() => setClientId('')),
    );
  // The snooze is counted from the moment of the click, not from a day boundary: a click at
  // 2024-03-04T10:00Z ends it at 2024-03-11T10:00Z. Both buttons need a client, as `add` takes it
  // from the state.
  return (
    <>
      <h3 className="font-semibold">{t('taskGenerators.exceptions')}</h3>
      {data.map(({ id, client_id, snooze_until }) => (
        <div key={id} className="flex items-center gap-2">
          <PersonName userId={client_id} />
          <span className="flex-1 text-foreground-muted">
            {snooze_until
              ? t('taskGenerators.until', { date: formatDateTime(snooze_until) })
              : t('taskGenerators.paused')}
          </span>
          {canDelete && (
            <GlyphButton
              icon="trash"
              label={t('common.remove')}
              onClick={() => run(() => remove(id))}
            />
          )}
        </div>
      ))}
      {canCreate && (
        <div className="flex flex-wrap gap-2">
          <SearchableSelect
            aria-label={t('taskGenerators.options.single_client')}
            options={clients}
            value={clientId}
            onChange={setClientId}
            className="w-44"
          />
          <Button
            variant="secondary"
            disabled={!clientId}
            onClick={() =>
              add({
                override_type: 'snoozed',
                snooze_until: new Date(Date.now() + 7 * DAY_MS).toISOString(),
              })
            }
          >
            {t('taskGenerators.snooze')}
          </Button>
          <Button
            variant="secondary"
            disabled={!clientId}
            onClick={() => add({ override_type: 'disabled' })}
          >
            {t('taskGenerators.disable')}
          </Button>
        </div>
      )}
    </>
  );
}
