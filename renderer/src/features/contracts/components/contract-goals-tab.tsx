/*
 * Lists the goals attached to a contract and lets them be attached or detached. Table permissions
 * on `client_goals` decide which of the two is offered. Reading and detaching belong to the tab,
 * while the form for a new goal keeps its own draft and mutation, so typing in it doesn't render
 * the list again.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { AddRowButton, EmptyState } from '@/components/ui';
import { InlineForm } from '@/features/admin/components/inline-form';
import { useTablePermission } from '@/hooks/use-table-permission';
import {
  useAttachContractGoal,
  useDetachContractGoal,
  useGoalsForContract,
} from '../hooks/use-contracts';
import { GoalRow } from './goal-row';
import { EMPTY_GOAL_SEED, GoalSeedFields, isWholeSeed } from './goal-seed-fields';

export function ContractGoalsTab({ contractId }: { contractId: string }) {
  const { t } = useTranslation();
  // Without `canCreate` the form isn't mounted at all. Without `canDelete` the rows get no
  // `onDetach`; the list itself stays visible in both cases.
  const { canCreate, canDelete } = useTablePermission('client_goals');
  const goals = useGoalsForContract(contractId);
  const detach = useDetachContractGoal(contractId);
  return (
    <div className="flex max-w-160 flex-col gap-3">
      {canCreate && <AttachGoal contractId={contractId} />}
      <ReadView read={goals}>
        {(rows) =>
          rows.length === 0 ? (
            <EmptyState
              icon="goal"
              title={t('contracts.detail.noGoals')}
              description={t('contracts.detail.noGoalsBody')}
            />
          ) : (
            <ul>
              {rows.map((goal) => (
                <GoalRow
                  key={goal.id}
                  goal={goal}
                  onDetach={canDelete ? () => detach.mutateAsync(goal.id) : undefined}
                />
              ))}
            </ul>
          )
        }
      </ReadView>
    </div>
  );
}

function AttachGoal({ contractId }: { contractId: string }) {
  const { t } = useTranslation();
  // The draft doubles as the open state: undefined shows the add button, a seed shows the form.
  // There is no separate flag that could disagree with it.
  const [seed, setSeed] = useState<typeof EMPTY_GOAL_SEED>();
  const attach = useAttachContractGoal(contractId);
  const label = t('contracts.detail.attachGoal');
  // Serves both cancelling and success, and throws the draft away. A failed attach doesn't call
  // it, so what was typed is kept. The title is trimmed on sending, not while typing.
  const close = () => setSeed(undefined);
  if (!seed) return <AddRowButton onClick={() => setSeed(EMPTY_GOAL_SEED)}>{label}</AddRowButton>;
  return (
    <InlineForm
      title={label}
      draft={seed}
      submitLabel={label}
      canSubmit={isWholeSeed(seed)}
      busy={attach.isPending}
      onSubmit={() => attach.mutate({ ...seed, title: seed.title.trim() }, { onSuccess: close })}
      onCancel={close}
    >
      <GoalSeedFields seed={seed} onChange={setSeed} />
    </InlineForm>
  );
}
