/*
 * Lists the clients a triggered generator skips and, where permitted, adds or removes such
 * exceptions. `ClientExceptions` reads the overrides and words each as a running snooze, an ended
 * one or a lasting exclusion. `NewException` keeps the draft of the next one in local state and
 * empties it once the create has succeeded. Writes in both go through `useAction`.
 */
import { addDays } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PersonName } from '@/components/person-name';
import { ReadView } from '@/components/read-view';
import { Button, Input } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { RemoveButton } from '@/components/ui/remove-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useAction } from '@/hooks/use-action';
import { useLocalToday } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { endOfDay, formatDate } from '@/lib/format';
import { useClientOptions } from '../../hooks/use-client-options';
import {
  useCreateTriggerOverride,
  useDeleteTriggerOverride,
  useTriggerOverrides,
} from '../../hooks/use-task-generators';

/**
 * An instant that is missing or cannot be parsed gives NaN, and a comparison with NaN is false, so
 * such a snooze counts as still running. The clock is read at render: a snooze that runs out while
 * the list is on screen changes its wording at the next render.
 */
const hasPassed = (instant: string | null | undefined) => Date.parse(instant ?? '') <= Date.now();

/** The clients for whom a triggered generator creates no task, for a while or for good. */
export function ClientExceptions({ generatorId }: { generatorId: string }) {
  const { t } = useTranslation();
  // The two rights are independent: one shows the form, the other the remove buttons.
  const { canCreate, canDelete } = useTablePermission('trigger_client_overrides');
  const remove = useDeleteTriggerOverride();
  const { run } = useAction();
  // An override without a `generator_id` applies to all generators and is marked so. Its remove
  // button works on that same shared row, so it affects more than the generator on screen.
  // Whatever is not 'snoozed' is worded as excluded.
  return (
    <section className="flex flex-col gap-2">
      <h3 className="font-semibold">{t('taskGenerators.exceptions')}</h3>
      <ReadView read={useTriggerOverrides(generatorId)}>
        {(overrides) =>
          overrides.length === 0 ? (
            <EmptyNote>{t('taskGenerators.noExceptions')}</EmptyNote>
          ) : (
            <ul>
              {overrides.map(
                ({ id, generator_id, client_id, override_type, snooze_until, reason }) => (
                  <li key={id} className="flex h-8 items-center gap-2">
                    <span className="w-40 shrink-0 truncate font-medium">
                      <PersonName userId={client_id} />
                    </span>
                    <span className="flex-1 truncate text-foreground-muted" title={reason ?? ''}>
                      {override_type === 'snoozed'
                        ? t(`taskGenerators.${hasPassed(snooze_until) ? 'ended' : 'until'}`, {
                            date: formatDate(snooze_until),
                          })
                        : t('taskGenerators.excluded')}
                      {!generator_id && ` · ${t('taskGenerators.allGenerators')}`}
                      {reason && ` · ${reason}`}
                    </span>
                    {canDelete && (
                      <RemoveButton
                        icon="trash"
                        label={t('common.remove')}
                        onClick={() => run(() => remove(id))}
                      />
                    )}
                  </li>
                ),
              )}
            </ul>
          )
        }
      </ReadView>
      {canCreate && <NewException generatorId={generatorId} />}
    </section>
  );
}

function NewException({ generatorId }: { generatorId: string }) {
  const { t } = useTranslation();
  const today = useLocalToday();
  const create = useCreateTriggerOverride();
  const { run, isBusy } = useAction();
  const [clientId, setClientId] = useState('');
  // Undefined means that no day has been picked. The default is then worked out at each render, so
  // it follows `today`: on 2024-05-01 it is 2024-05-08, a day later 2024-05-09. An initial state
  // would keep the first date.
  const [day = addDays(today, 7), setDay] = useState<string>();
  const [reason, setReason] = useState('');
  // Only the reason counts as typed text here; a chosen client or day is not passed to the guard.
  useTypedTextGuard([reason], () => setReason(''), isBusy);
  // Day keys are compared as strings, which for YYYY-MM-DD is the order of the dates. Today, an
  // earlier day or a cleared field gives undefined, which shows the error and blocks the snooze
  // but not the exclusion, as that needs no day.
  const snoozeUntil = day > today ? endOfDay(day) : undefined;

  // An exclusion passes no `snoozeUntil`, although the date field still shows a day.
  const add = (kind: { overrideType: 'snoozed' | 'disabled'; snoozeUntil?: string | undefined }) =>
    run(async () => {
      // Awaited before the resets, so a rejected create leaves client, day and reason in place for
      // another try.
      await create({ generatorId, clientId, reason: reason.trim(), ...kind });
      setClientId('');
      // Undefined, not a date, so that the default of a week applies again for the next client.
      setDay(undefined);
      setReason('');
    });
  // Both buttons are off while a create is pending, so a second click cannot add the same
  // exception twice.
  return (
    <div className="grid grid-cols-3 gap-3">
      <SearchableSelect
        label={t('common.client')}
        options={useClientOptions()}
        value={clientId}
        onChange={setClientId}
      />
      <Input
        label={t('taskGenerators.reason')}
        value={reason}
        onChange={({ target }) => setReason(target.value)}
      />
      <Input
        type="date"
        label={t('taskGenerators.snoozeUntil')}
        min={addDays(today, 1)}
        value={day}
        error={snoozeUntil ? undefined : t('taskGenerators.futureDay')}
        onChange={({ target }) => setDay(target.value)}
      />
      <div className="col-span-full flex justify-end gap-2">
        <Button
          variant="secondary"
          disabled={!clientId || isBusy}
          onClick={() => add({ overrideType: 'disabled' })}
        >
          {t('taskGenerators.disable')}
        </Button>
        <Button
          disabled={!clientId || !snoozeUntil || isBusy}
          onClick={() => add({ overrideType: 'snoozed', snoozeUntil })}
        >
          {t('taskGenerators.snooze')}
        </Button>
      </div>
    </div>
  );
}
