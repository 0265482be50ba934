/*
 * Shows the form that creates a contract for a client, with optional trainers, title and dates.
 * The panel holds the fields itself and takes the client options from the company's profiles, less
 * the coaches. While the user fills it in, it warns of a contract the client already has and
 * blocks an end that is too early. Submitting sends everything in one mutation, and the parent
 * hears of the new contract only when that succeeds.
 */
import { todayLocalKey } from '@shared/text/format-date';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui/error-state';
import { Input } from '@/components/ui/input';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { personNameOf } from '@/lib/person-name';
import { trackUsage } from '@/lib/usage/reporting';
import { useCoaches } from '../hooks/use-coaches';
import { useCreateContractWithTrainers } from '../hooks/use-company-contracts';
import { useCompanyProfiles } from '../hooks/use-members';
import { CoachChecklist } from './coach-checklist';
import { InlineForm } from './inline-form';
import { PresentContract } from './present-contract';

interface TakeOnClientPanelProps {
  /** One that arrives while the form is open is chosen too; the other fields keep what they hold. */
  initialClientId: string;
  /**
   * The title may be the client's name, when the contract has none of its own.
   */
  onCreated: (contract: { readonly id: string; readonly title: string }) => void;
  onCancel: () => void;
}

/** Creates a contract together with all its trainers. */
export function TakeOnClientPanel({
  initialClientId,
  onCreated,
  onCancel,
}: TakeOnClientPanelProps) {
  const { t } = useTranslation();
  const [clientId, setClientId] = useState(initialClientId);
  // Remembers the last client the parent passed in, so a new one can be told from the user's own
  // choice.
  const [arrivedWith, setArrivedWith] = useState(initialClientId);
  // Runs during rendering, so React starts over with the new client before it shows the old one.
  // Updating arrivedWith makes the condition false on the next pass; without that it would loop.
  // If the form opened with 'a', the user picked 'b' and the parent now passes 'c', then 'c' is
  // chosen.
  if (arrivedWith !== initialClientId) {
    setArrivedWith(initialClientId);
    setClientId(initialClientId);
  }
  // May stay empty: a contract can be created without a trainer.
  const [trainerIds, setTrainerIds] = useState<readonly string[]>([]);
  const [title, setTitle] = useState('');
  const [startDate, setStartDate] = useState('');
  const [endDate, setEndDate] = useState('');
  const { options, error, refetch } = useClientOptions();
  const create = useCreateContractWithTrainers();
  // Date inputs give year, month and day in that order, so comparing the strings compares the
  // dates. A start in the past brings a hint but doesn't stop the form.
  const isPast = startDate !== '' && startDate < todayLocalKey();
  // An end on the day of the start is allowed. With a start of 2024-05-10, an end of 2024-05-10
  // passes and 2024-05-09 blocks the form.
  const endsTooEarly = endDate !== '' && endDate < (startDate || todayLocalKey());

  // Dates left blank are handed over as empty strings, and a title of spaces becomes an empty one.
  const submit = () =>
    create.mutate(
      { clientId, trainerIds, title: title.trim(), startDate, endDate },
      {
        onSuccess(created) {
          trackUsage('contract_saved', { kind: 'new', from_template: 'no' });
          // The fallback for a contract without a title. The steps below use ||, so empty strings
          // are passed over too: with no title stored or typed, a client labelled Kim gives 'Kim'.
          const clientName = options.find(({ value }) => value === clientId)?.label ?? '';
          onCreated({ id: created.id, title: created.title || title.trim() || clientName });
        },
      },
    );

  // The draft lists all five fields, so a new field has to be added there as well as to the
  // mutation. Only the client is required.
  return (
    <InlineForm
      title={t('admin.contractsList.takeOn')}
      draft={{ title, clientId, trainerIds, startDate, endDate }}
      submitLabel={t('admin.contractsList.create')}
      canSubmit={clientId !== '' && !endsTooEarly}
      busy={create.isPending}
      onSubmit={submit}
      onCancel={onCancel}
    >
      {error && <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />}
      <div className="grid grid-cols-2 gap-4">
        <SearchableSelect
          label={t('common.client')}
          placeholder={t('common.chooseClient')}
          options={options}
          value={clientId}
          onChange={setClientId}
        />
        <Input
          label={t('common.title')}
          value={title}
          onChange={(event) => setTitle(event.target.value)}
        />
        <Input
          type="date"
          label={t('admin.contractsList.start_date')}
          hint={isPast ? t('contracts.detail.coversPast') : undefined}
          value={startDate}
          onChange={(event) => setStartDate(event.target.value)}
        />
        <Input
          type="date"
          label={t('admin.contractsList.end_date')}
          value={endDate}
          error={endsTooEarly ? t('common.endBeforeStart') : undefined}
          onChange={(event) => setEndDate(event.target.value)}
        />
      </div>
      <PresentContract clientId={clientId} />
      <CoachChecklist value={trainerIds} onChange={setTrainerIds} />
    </InlineForm>
  );
}

/** Everybody in the company who isn't a coach, with a contract or without. */
function useClientOptions() {
  const { t } = useTranslation();
  const { data: profiles, error, refetch } = useCompanyProfiles();
  const { coaches } = useCoaches();
  // The list is empty until the profiles are loaded. The set spares a search through all coaches
  // for each profile, and the email helps to tell people of the same name apart.
  const options = useMemo(() => {
    const staff = new Set(coaches.map(({ id }) => id));
    return (profiles ?? [])
      .filter(({ id }) => !staff.has(id))
      .map((profile) => ({
        value: profile.id,
        label: personNameOf(profile) || t('common.unknownPerson'),
        hint: profile.email ?? '',
      }));
  }, [profiles, coaches, t]);
  // The error and the retry belong to the profiles alone, not to the coaches.
  return { options, error, refetch };
}
