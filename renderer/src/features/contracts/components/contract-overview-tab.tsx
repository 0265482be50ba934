/*
 * Shows one contract as fields that save one by one. Text, dates, the renewal switch and the
 * status go through `save`, which writes a single column and then calls `onEdited`; closing
 * through the status field's dialog calls `onEdited` directly instead. Users without edit
 * permission get the same facts as plain text. The hint under the end date is worked out from all
 * of the client's contracts, since another contract can change when this one really ends.
 */
import { isClosed } from '@shared/contracts/contract-changes';
import { contractEnds } from '@shared/contracts/contract-life';
import { dateOnly } from '@shared/days/civil-day';
import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { Fact } from '@/components/fact-group';
import { ErrorState, Input, type InputProps, Textarea } from '@/components/ui';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import { SwitchRow } from '@/components/ui/switch-row';
import { useFieldDraft } from '@/features/tasks/hooks/use-field-draft';
import { useClientContracts, useContractStates } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { ClientContract } from '@/lib/contract-name';
import { formatCalendarDate, formatPercent, NO_VALUE } from '@/lib/format';
import { isRenewable } from '@/lib/renewable';
import { useContractGoalCompletion } from '../hooks/use-contracts';
import { ContractStatusField } from './contract-status-field';
import { TrainerRoster } from './trainer-roster';

type TextColumn = 'title' | 'contract_number' | 'start_date' | 'end_date' | 'notes';

export function ContractOverviewTab({
  contract,
  onEdited,
}: {
  contract: ClientContract;
  onEdited: () => void;
}) {
  const { t } = useTranslation();
  const { canEdit } = useTablePermission('client_contracts');
  const update = useEntityUpdate('clientContracts');
  const { today } = useClientDay(contract.client_id);
  // An absent date becomes '', which the inputs show as empty, and `|| undefined` further down
  // then drops the matching `min` or `max` bound. `start < today` compares text, which gives the
  // right order for year-first dates: '2025-01-31' sorts before '2025-02-01'.
  const [start, end] = [dateOnly(contract.start_date) ?? '', dateOnly(contract.end_date) ?? ''];
  async function save(column: keyof ClientContract, value: string | boolean | null): Promise<void> {
    const changes = { [column]: value };
    // Without a start it would count as one that has always been running.
    const begins = column === 'status' && value === 'active' && !start && !contract.started_at;
    // Spreading `false` adds nothing, so the start date is written only in the case above. Setting
    // 'active' on a contract without any start on 2025-03-10 sends both `status: 'active'` and
    // `start_date: '2025-03-10'` in one update.
    const updates = { ...changes, ...(begins && { start_date: today }) };
    await update.mutateAsync({ id: contract.id, updates });
    // Reached only once the write has resolved. A failed write rejects to the caller of `save`,
    // and the parent is not told of an edit.
    onEdited();
  }
  // The draft holds text, so the flag travels as 'true' or 'false' and is turned back into a
  // boolean on saving. A null flag counts as 'false'.
  const renewsItself = useFieldDraft(String(contract.auto_renew === true), (text) =>
    save('auto_renew', text === 'true'),
  );
  // Common props for a text column. The date fields spread this first and pass their own `stored`
  // afterwards, so the date-only value replaces the raw column; reversing that order would undo
  // it.
  const field = (column: TextColumn) => ({
    label: t(`contracts.detail.fields.${column}`),
    stored: contract[column] ?? '',
    canEdit,
    // Blank input clears the column to null rather than storing spaces. Other text is saved as
    // typed, without trimming: '  ' becomes null, ' A ' stays ' A '.
    onSave: (text: string) => save(column, text.trim() ? text : null),
  });

  return (
    <div className="flex flex-col gap-6">
      <CompletionTiles contractId={contract.id} />
      <div className="flex flex-wrap items-start gap-6 border-hairline border-t pt-6">
        <div className="grid max-w-160 flex-1 basis-96 grid-cols-2 gap-4">
          <div className="col-span-2">
            <ContractTextField {...field('title')} />
          </div>
          <ContractTextField {...field('contract_number')} />
          <ContractStatusField
            contract={contract}
            canEdit={canEdit}
            onSave={(status) => save('status', status)}
            onClosed={onEdited}
          />
          <ContractTextField
            {...field('start_date')}
            type="date"
            stored={start}
            hint={
              canEdit && contract.status === 'pending' && start && start < today
                ? t('contracts.detail.coversPast')
                : undefined
            }
            max={end || undefined}
            required
          />
          <ContractTextField
            {...field('end_date')}
            type="date"
            stored={end}
            min={start || undefined}
            hint={useEndHint(contract, canEdit)}
          />
          {!isClosed(contract) && (
            <div className="col-start-2">
              {canEdit ? (
                <SwitchRow
                  label={t('columns.autoRenew')}
                  checked={renewsItself.value === 'true'}
                  onChange={(checked) => renewsItself.commit(String(checked))}
                />
              ) : (
                <Fact label={t('columns.autoRenew')}>
                  {t(contract.auto_renew ? 'common.yes' : 'common.no')}
                </Fact>
              )}
            </div>
          )}
          <div className="col-span-2">
            <ContractTextField {...field('notes')} multiline />
          </div>
          {!canEdit && (
            <p className="col-span-2 text-foreground-muted">{t('common.managementEdits')}</p>
          )}
        </div>
        <TrainerRoster contract={contract} />
      </div>
    </div>
  );
}

/** The field keeps what was agreed, also after the contract was closed or replaced before that. */
function useEndHint(contract: ClientContract, canEdit: boolean): string {
  // The parent calls this hook while building its JSX, so it counts among the parent's own hooks.
  // Moving that call into a conditional branch would break the hook order between renders.
  const { t } = useTranslation();
  const { id, client_id: clientId, end_date } = contract;
  const { data: contracts = [] } = useClientContracts(clientId);
  // The contract passed in takes the place of its listed copy, so it appears exactly once. It also
  // means the calculation has this contract to work with while the list is still empty.
  const all = [contract, ...contracts.filter((other) => other.id !== id)];
  const states = useContractStates(clientId, contract);
  // A trial calculation that saves nothing: which states would result if this contract were active
  // with no end date?
  const reopened = useContractStates(clientId, { ...contract, status: 'active', end_date: null });
  const lastDay = contractEnds(all).get(id);
  // Closed now, yet active in the trial above. Without the second check the hint would also appear
  // where clearing the end leaves the contract in some other state.
  const mayRunAgain =
    canEdit && isClosed({ state: states.get(id) }) && reopened.get(id) === 'active';
  const meaning = [
    t('contracts.detail.reopened'),
    isRenewable(contract, all, states) && t('contracts.detail.renewInstead'),
  ];
  // The last day is mentioned only when it differs from the agreed end. With an agreed end of
  // 2025-06-30 and a calculated one of 2025-05-31 the hint names May 31; if both are the same,
  // that part is left out.
  return joinFacts(
    lastDay &&
      lastDay !== dateOnly(end_date) &&
      t('contracts.detail.lastDay', { date: formatCalendarDate(lastDay) }),
    mayRunAgain && meaning.filter(Boolean).join(' '),
  );
}

interface ContractTextFieldProps extends Pick<InputProps, 'type' | 'min' | 'max' | 'required'> {
  label: string;
  hint?: string | undefined;
  /**
   * The saved value as text, with '' standing for an empty column.
   */
  stored: string;
  /** Whoever can't gets plain text. */
  canEdit: boolean;
  multiline?: boolean;
  /**
   * Receives the text as the draft hands it over; turning blanks into null is left to the caller.
   */
  onSave: (text: string) => Promise<unknown>;
}

function ContractTextField(props: ContractTextFieldProps) {
  // Takes out the props that the form controls don't know, so that `field` can be spread onto them
  // as it is.
  const { stored, canEdit, multiline, onSave, ...field } = props;
  // Not disabled while it saves, which would take the focus from whoever pressed Enter.
  const { input } = useFieldDraft(stored, onSave);
  // Has to stay below the draft hook: returning earlier would change the number of hooks when the
  // permission changes between renders.
  if (!canEdit) {
    const text = field.type === 'date' ? formatCalendarDate(stored, '') : stored;
    return <Fact label={field.label}>{joinFacts(text, field.hint)}</Fact>;
  }
  // `input` is spread last, so the draft's value and handlers win over any prop of the same name.
  const control = { ...field, ...input };
  return multiline ? <Textarea {...control} rows={3} /> : <Input {...control} />;
}

function CompletionTiles({ contractId }: { contractId: string }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'contracts.detail.figures' });
  const { data, error, refetch } = useContractGoalCompletion(contractId);
  // The error replaces the tiles only if there are no figures at all. When a later fetch fails,
  // the figures already loaded stay on screen.
  if (error && !data)
    return (
      <ErrorState variant="compact" title={t('total_goals')} error={error} onRetry={refetch} />
    );
  // Null is kept apart from zero because `null * 100` is 0 in JavaScript and would show as a real
  // rate. A rate of 0.75 is passed on as 75, a missing one as null.
  const rate = data?.completion_rate ?? null;
  return (
    <KpiRow>
      {(['total_goals', 'active_goals', 'completed_goals'] as const).map((figure) => (
        <KpiTile key={figure} label={t(figure)} value={data?.[figure] ?? NO_VALUE} />
      ))}
      <KpiTile
        label={t('completion_rate')}
        value={formatPercent(rate === null ? null : rate * 100)}
      />
    </KpiRow>
  );
}
